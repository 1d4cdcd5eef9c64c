#pragma once
// What the bills of deposits, buy-backs and exchanges have in common.
#include "core/directories/names.h"
#include "core/figures/deposits.h"
#include "forms/bill_window.h"

inline constexpr char depot_hint[] =
    "提示：新客户名称、新商品名称、新仓库名称等信息在栏目中直接填写，保存后可以自动更新至选项列表。输入关键字可快速查询。";

/// What a line of a buy-back is, also for an operator who doesn't see its price.
inline constexpr char withdrawal_or_purchase[] = "if(isnull(spmc), '', if(spjj = 0, '取粮', '收购'))";

/// The total of an exchange is the value of what is handed out.
inline constexpr char sum_handed_out[] = "sum(if(flag = '兑出商品', tzje, 0) for all)";

inline QString deposit_tip(const bill_line &line) { return round(deposit_of(line.text("spmc"), line.party), 2).text(); }

/// Their totals are those before discount, so the paper shows none.
inline paper_kind depot_paper(const char *form) { return {.form = form, .amount = "je", .headings = {{"zk", ""}}}; }

/// The next farmer pays or is paid in cash, whatever the one before did.
inline void begin_in_cash(bill_window &bill)
{
    QObject::connect(&bill, &bill_window::bill_begun, &bill, [&bill] { bill.account.set_text(usual_account()); });
}
