// Purchase orders and quotations of a period.
#include "forms/bill_lists.h"
#include "forms/report_window.h"

// clang-format off
static definition_builder orders_of_kind(const char *name, const char *types, const char *party, amounts secret)
{
    definition_builder list = grid(name, QString(R"(
            SELECT rq, bh, khmc, account_rec, empname, ywy, demo FROM bill INDEXED BY bill_kind
            WHERE cac_name = :cac_name AND types = '%1' AND rq >= :first AND rq < :end ORDER BY rq, bh)").arg(types))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124)
        .column("khmc", party).width(240)
        .column("account_rec", "单据金额", amount_format).width(116).total();
    if (secret == amounts::costs)
        list.cost();
    return list.column("empname", "操作员").width(84).column("ywy", "经办人").width(84).column("demo", "备注").width(220);
}

static const definition order_bills = orders_of_kind("purchase_orders", "采购订单", "供货商", amounts::costs);
static const register_report orders("w_ware_stock_title_temp", {
    .title = "采购订单明细表", .pages = {{.rows = &order_bills, .bills = &rules::orders}}, .hint = unasked_delete_hint});

static const definition quotation_bills = orders_of_kind("quotations", "报价单", "客户名称", amounts::open);
static const register_report quotations("w_ware_sales_title_temp", {
    .title = "报价单明细表", .pages = {{.rows = &quotation_bills, .bills = &rules::quotations}},
    .hint = unasked_delete_hint});
// clang-format on
