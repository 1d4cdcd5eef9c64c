// Deposit, buy-back and exchange bills of a period, with their lines.
#include "forms/bill_lists.h"

#include "depotbook/depot_bills.h"
#include "forms/report_window.h"

// clang-format off
static report list_of(const char *title, const definition &bills, const definition &lines)
{
    return kind_list(title, bills, lines, {chooser_of::customers()});
}

static definition_builder priced_lines(const char *name, const char *columns)
{
    return lines_of_bill(name, columns)
        .column("spjj", "单价", price_format).cost()
        .column("ysje", "金额", amount_format).total().cost()
        .column("spdemo", "备注").width(160);
}

static const definition deposit_bills =
    bills_of_kind("deposit_bills", "代储入库", "客户名称", "实收金额", amounts::costs);
static const definition buy_back_bills =
    bills_of_kind("buy_back_bills", "代储收购", "客户名称", "实付金额", amounts::costs, -1);
static const definition deposited_lines = priced_lines("deposit_bills.lines", "je AS ysje");
static const definition bought_back_lines = priced_lines("buy_back_bills.lines", "-sl AS sl, -je AS ysje")
    .computed("business", "业务", withdrawal_or_purchase).width(48);

static const definition exchange_bills =
    bills_of_kind("exchange_bills", "兑换粮食", "客户名称", "实收金额", amounts::costs);
static const definition exchanged_lines = grid("exchange_bills.lines", R"(
        SELECT *, je AS tzje FROM bill_line INDEXED BY bill_line_bill
        WHERE cac_name = :cac_name AND bh = :bh ORDER BY idbh, id)")
    .column("flag", "兑换标志").width(80)
    .column("flag2", "加工方式").width(80)
    .column("spmc", "商品名称").width(240)
    .column("ggxh", "规格").width(60)
    .column("mdmc", "仓库").width(84)
    .column("ggdw", "单位").width(50)
    .column("sl", "数量", quantity_format)
    .column("spjj", "单价", price_format).cost()
    .column("tzje", "金额", amount_format).total(sum_handed_out).cost()
    .column("spdemo", "备注");

static const register_report registered[] = {
    {"w_ware_stock_storage_query_dj", list_of("代储明细表（客户名称）", deposit_bills, deposited_lines)},
    {"w_ware_stock_storagereback_query_dj", list_of("代储收购明细表（客户名称）", buy_back_bills, bought_back_lines)},
    {"w_ware_sales_storage_query_dj", list_of("兑换明细表（客户名称）", exchange_bills, exchanged_lines)}};
// clang-format on
