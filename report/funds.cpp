// The company's money: by account, and by what it came in and went out for.
#include "core/figures/today.h"
#include "forms/report_window.h"

// clang-format off

// Accounts that only a bill or a transfer names stand here too. Opening funds count whatever their date.
// A negative receipt is a payment, and the other way round.
static const definition account_funds = grid("account_funds", R"(
        WITH sums AS (
            SELECT itemmc, (SELECT money FROM bill_kinds k WHERE k.types = j.types) AS money,
                   sum(ready_money) FILTER (WHERE rq < :first OR types = '建账金额') AS earlier,
                   sum(ready_money) FILTER (WHERE rq >= :first AND rq < :end AND types <> '建账金额'
                                                  AND ready_money > 0) AS above,
                   sum(ready_money) FILTER (WHERE rq >= :first AND rq < :end AND types <> '建账金额'
                                                  AND ready_money < 0) AS below
            FROM money_journal j INDEXED BY money_journal_account WHERE cac_name = :cac_name GROUP BY itemmc, types
            UNION ALL
            SELECT iif(side > 0, account_in, account_out), side, iif(rq < :first, money_je, 0),
                   iif(rq >= :first, max(money_je, 0), 0), iif(rq >= :first, min(money_je, 0), 0)
            FROM account_transfer, (SELECT 1 AS side UNION ALL SELECT -1)
            WHERE cac_name = :cac_name AND rq < max(:first, :end)
            UNION ALL
            SELECT itemmc, 1, 0, 0, 0 FROM money_account WHERE cac_name = :cac_name)
        SELECT *, round(money_account + money_income - money_outlay, 6) AS money_sum
        FROM (SELECT ifnull(itemmc, '') AS itemmc, sum(money * ifnull(earlier, 0)) AS money_account,
                     sum(ifnull(iif(money > 0, above, -below), 0)) AS money_income,
                     sum(ifnull(iif(money > 0, -below, above), 0)) AS money_outlay
              FROM sums GROUP BY 1))")
    .column("itemmc", "资金帐户").width(200)
    .column("money_account", "期初余额", amount_format).width(150).total()
    .column("money_income", "本期收入", amount_format).width(150).total()
    .column("money_outlay", "本期支出", amount_format).width(150).total()
    .column("money_sum", "期末余额", amount_format).width(150).total();

static const register_report by_account("w_report_day_bank_query", {
    .title = "帐户资金汇总表", .pages = {{.rows = &account_funds, .order = "itemmc A"}},
    .hint = "提示：选择日期范围后点击‘查询’按钮。收入和支出含账户转存。", .wait = counting});

// A row for each figure: seven receipts, seven payments, their totals, the funds and the two ledgers.
// The funds at a month's end are today's, less what came after it.
static const definition period_sheet = grid("period_sheet", QString(R"(
        WITH periods(n, first, behind) AS (
            VALUES (1, date(:today, 'start of month'), date(:today, 'start of month', '+1 month')),
                   (2, date(:today, 'start of month', '-1 month'), date(:today, 'start of month')),
                   (3, '', '%1')),
        by_kind AS MATERIALIZED (
            SELECT n, family, money,
                   iif(class IS NULL, iif(family > 0, '退货及代储收款', '退货及代储付款'), k.types) AS item,
                   (SELECT sum(ready_money) FROM bill b INDEXED BY bill_kind
                    WHERE cac_name = :cac_name AND b.types = k.types AND rq >= first AND rq < behind) AS paid
            FROM periods, kind_role k WHERE money <> 0 AND k.types <> '建账金额'),
        entries(item, n, amount) AS (
            SELECT item, n, family * money * paid FROM by_kind
            UNION ALL
            SELECT iif(family > 0, '收入合计', '支出合计'), n, family * money * paid FROM by_kind
            UNION ALL
            SELECT '资金余额', n, (SELECT sum(ready_money) FROM money_journal INDEXED BY money_journal_bill
                                   WHERE cac_name = :cac_name AND bh = '期初现金') FROM periods
            UNION ALL
            SELECT '资金余额', p.n, money * paid FROM periods p, by_kind k WHERE k.n = 3
            UNION ALL
            SELECT '资金余额', n, -money * (SELECT sum(ready_money) FROM bill b INDEXED BY bill_kind
                                            WHERE cac_name = :cac_name AND b.types = k.types AND rq >= behind)
            FROM periods, bill_kinds k
            UNION ALL
            SELECT '应收款', n, (SELECT sum(ready_money) FROM receivable INDEXED BY receivable_party
                                 WHERE cac_name = :cac_name AND rq >= first AND rq < behind) FROM periods
            UNION ALL
            SELECT '应付款', n, (SELECT sum(ready_money) FROM payable INDEXED BY payable_party
                                 WHERE cac_name = :cac_name AND rq >= first AND rq < behind) FROM periods)
        SELECT item, ifnull(sum(amount) FILTER (WHERE n = 1), 0) AS this_month,
               ifnull(sum(amount) FILTER (WHERE n = 2), 0) AS last_month,
               ifnull(sum(amount) FILTER (WHERE n = 3), 0) AS ever,
               item IN ('收入合计', '支出合计', '资金余额') AS is_total,
               CASE WHEN item = '销售' THEN '开单时实收' WHEN item = '进货' THEN '开单时实付'
                    WHEN item = '资金余额' THEN '月末余额，含期初资金'
                    WHEN item IN ('应收款', '应付款') THEN '月份为发生额，累计为余额' END AS demo
        FROM entries GROUP BY item
        ORDER BY instr('销售 收回欠款 预收货款 营业收入 其他收入 借入款项 退货及代储收款 收入合计
                        进货 支付欠款 预付货款 营业费用 其他费用 借出款项 退货及代储付款 支出合计
                        资金余额 应收款 应付款', item))").arg(after_all_days))
    .column("item", "项目").width(140).by_row(trait::bold, "is_total = 1")
    .column("this_month", "本月", amount_format).width(125).by_row(trait::bold, "is_total = 1")
    .column("last_month", "上月", amount_format).width(125).by_row(trait::bold, "is_total = 1")
    .column("ever", "累计", amount_format).width(125).by_row(trait::bold, "is_total = 1")
    .column("demo", "说明").width(185);
// clang-format on

namespace {

/// Has nothing to choose, and room for all its rows.
class sheet_window : public report_window {
public:
    explicit sheet_window(const report &record) : report_window(record) { query_button->hide(); }
    QSize sizeHint() const override { return report_window::sizeHint() + QSize(0, 26); }
    void reopen(const QString &parameter) override { load(parameter); } // another month may have begun
};

}

static void show_sheet(report_window &shown) { shown.query({{"month", today().toString("yyyy-MM")}}); }

// clang-format off
static const register_report summary("w_account_sort", {
    .title = "营业汇总一览表", .days = period::none, .keys = {{"month", "本月"}}, .pages = {{.rows = &period_sheet}},
    .hint = "提示：收入和支出按实际收付的金额统计。", .wait = counting, .opened = show_sheet},
    subclass<sheet_window>);
// clang-format on
