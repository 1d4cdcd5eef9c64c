// Purchase, sales and return bills of a period, with their lines. Returns stand positive, as on their paper.
#include "forms/bill_lists.h"
#include "forms/report_window.h"

// clang-format off
static definition_builder bought_lines(const char *name, const char *columns)
{
    // The caller's columns text has to yield ysje, the amount before discount: je for purchases,
    // -je for returns.
    return lines_of_bill(name, columns)
        .column("spjj", "进货价", price_format).cost()
        .column("ysje", "金额", amount_format).total().cost()
        .column("zk", "折扣", "0.###").width(50)
        .column("zkje", "折后金额", amount_format).total().cost()
        .column("spdemo", "备注");
}

// Here the amount before discount goes by xsje. Only the cost price is marked as a cost; the
// selling price and the amounts are not.
static definition_builder sold_lines(const char *name, const char *columns)
{
    return lines_of_bill(name, columns)
        .column("spsj", "单价", price_format).width(76)
        .column("xsje", "金额", amount_format).total()
        .column("zk", "折扣", "0.###").width(50)
        .column("zkje", "折后金额", amount_format).total()
        .column("xscb", "成本价", price_format).width(76).cost()
        .column("spdemo", "备注").width(100);
}

static const definition purchase_bills = bills_of_kind("purchase_bills", "进货", "供货商", "实付金额", amounts::costs);
static const definition purchase_lines = bought_lines("purchase_bills.lines", "je AS ysje");

static const definition sales_bills = bills_of_kind("sales_bills", "销售", "客户名称", "实收金额");
static const definition sales_lines = sold_lines("sales_bills.lines", "je AS xsje");

static const definition supplier_returns =
    bills_of_kind("supplier_returns", "库存退货", "供货商", "实收金额", amounts::costs, -1);
// Return lines are stored negative, so the quantity and both amounts change sign: sl -2 with je
// -30 is listed as 2 and 30. Unit price and discount are left as they are.
static const definition supplier_return_lines =
    bought_lines("supplier_returns.lines", "-sl AS sl, -je AS ysje, -zkje AS zkje");

static const definition customer_returns =
    bills_of_kind("customer_returns", "销售退货", "客户名称", "实付金额", amounts::open, -1);
// abs() gives a positive cost price whichever sign is stored, where a minus would suit only a
// negative one.
static const definition customer_return_lines =
    sold_lines("customer_returns.lines", "-sl AS sl, -je AS xsje, -zkje AS zkje, abs(xscb) AS xscb");

// Statics of one file are initialised from top to bottom, so the definitions must stay above this
// table.
static const register_report registered[] = {
    {"w_ware_stock_query_dj", kind_list("进货明细表", purchase_bills, purchase_lines, {chooser_of::suppliers()})},
    {"w_ware_sales_query_dj", kind_list("销售明细表", sales_bills, sales_lines, {chooser_of::customers()})},
    {"w_ware_stock_reback_dj",
     kind_list("库存退货明细表", supplier_returns, supplier_return_lines, {chooser_of::suppliers()})},
    {"w_ware_sales_reback_dj",
     kind_list("顾客退货明细表", customer_returns, customer_return_lines, {chooser_of::customers()})}};
// clang-format on
