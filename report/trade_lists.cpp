// Purchase and sales bills of a period, with their lines.
#include "forms/bill_lists.h"
#include "forms/report_window.h"

// clang-format off
static const definition purchase_bills = bills_of_kind("purchase_bills", "进货", "供货商", "实付金额", amounts::costs);
static const definition purchase_lines = lines_of_bill("purchase_bills.lines", "je AS ysje")
    .column("spjj", "进货价", price_format).cost()
    .column("ysje", "金额", amount_format).total().cost()
    .column("zk", "折扣", "0.###").width(50)
    .column("zkje", "折后金额", amount_format).total().cost()
    .column("spdemo", "备注");

static const register_report purchases("w_ware_stock_query_dj", {
    .title = "进货明细表",
    .choosers = {{"khmc", "供货商(&K)", names::suppliers}},
    .pages = {{.rows = &purchase_bills, .lines = &purchase_lines, .bills = &rules::kind_list}},
    .hint = bill_list_hint});

static const definition sales_bills = bills_of_kind("sales_bills", "销售", "客户名称", "实收金额");
static const definition sales_lines = lines_of_bill("sales_bills.lines", "je AS xsje")
    .column("spsj", "单价", price_format).width(76)
    .column("xsje", "金额", amount_format).total()
    .column("zk", "折扣", "0.###").width(50)
    .column("zkje", "折后金额", amount_format).total()
    .column("xscb", "成本价", price_format).width(76).cost()
    .column("spdemo", "备注").width(100);

static const register_report sales("w_ware_sales_query_dj", {
    .title = "销售明细表",
    .choosers = {{"khmc", "客户名称(&K)", names::customers}},
    .pages = {{.rows = &sales_bills, .lines = &sales_lines, .bills = &rules::kind_list}},
    .hint = bill_list_hint});
// clang-format on
