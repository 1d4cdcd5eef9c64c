// The lines of purchases, sales, returns and transfers of a period, found by product.
#include "forms/report_window.h"

// clang-format off
/// Up to the product's name. The amounts are after discount; a sign of -1 makes those of returns positive.
static definition_builder lines_of_kind(const char *name, const char *types, const char *party, const char *condition,
                                        int sign = 1)
{
    definition_builder list = grid(name, QString(R"(
            SELECT b.rq, b.bh, khmc, spmc, ggxh, mdmc, mdmc2, ggdw, spjj, spsj, nullif(zk, 1) AS zk, ywy, spdemo,
                   %3 * sl AS sl, %3 * zkje AS jhje, %3 * zkje AS xsje, je AS dbje
            FROM bill b INDEXED BY bill_kind
            CROSS JOIN bill_line l INDEXED BY bill_line_bill ON l.cac_name = b.cac_name AND l.bh = b.bh
            WHERE b.cac_name = :cac_name AND b.types = '%1' AND b.rq >= :first AND b.rq < :end AND %2
            ORDER BY b.rq, b.bh, l.idbh)").arg(types, condition, QString::number(sign)))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124);
    if (party)
        list.column("khmc", party).width(210);
    return list.column("spmc", "商品名称").width(214).column("ggxh", "规格").width(60);
}

static definition_builder with_quantity(definition_builder list)
{
    return list.column("ggdw", "单位").width(46).column("sl", "数量", quantity_format).total();
}

static definition_builder bought(definition_builder list)
{
    return with_quantity(list.column("mdmc", "仓库").width(76))
        .column("spjj", "进货价", price_format).width(72).cost()
        .column("zk", "折扣", "0.###").width(48)
        .column("jhje", "金额", amount_format).width(104).total().cost()
        .column("spdemo", "备注").width(100);
}

static definition_builder sold(definition_builder list)
{
    return with_quantity(list.column("mdmc", "仓库").width(76))
        .column("spsj", "单价", price_format).width(72)
        .column("zk", "折扣", "0.###").width(48)
        .column("xsje", "金额", amount_format).width(104).total()
        .column("spdemo", "备注").width(100);
}

static constexpr char of_product[] = "spmc LIKE :spmc";
static constexpr char of_product_and_party[] = "spmc LIKE :spmc AND :khmc IN ('', khmc)";
static constexpr char keyword_hint[] = "提示：商品名称可只填关键字，不填则查询全部商品。";

static const definition purchased = bought(lines_of_kind("purchase_query", "进货", "供货商", of_product_and_party));
static const register_report purchases("w_ware_stock_query", {
    .title = "进货明细表（商品名称）", .choosers = {chooser_of::suppliers(), chooser_of::product_keyword()},
    .pages = {{.rows = &purchased}}, .hint = keyword_hint});

static const definition sales_lines = sold(lines_of_kind("sales_query", "销售", "客户名称", of_product_and_party));
static const register_report sales("w_ware_sales_query", {
    .title = "销售明细表（商品名称）", .choosers = {chooser_of::customers(), chooser_of::product_keyword()},
    .pages = {{.rows = &sales_lines}}, .buttons = {{"货品销售汇总表(&H)", open_as_in_menu("w_ware_sales_khmc")}},
    .hint = keyword_hint});

static report history_of(const char *title, const definition &lines, const chooser &product, const char *hint)
{
    return {.title = title, .choosers = {product}, .pages = {{.rows = &lines, .bills = &rules::line_history}},
            .hint = hint};
}

static const definition sent_back = bought(lines_of_kind("supplier_return_query", "库存退货", "供货商", of_product, -1));
static const definition taken_back = sold(lines_of_kind("customer_return_query", "销售退货", "客户名称", of_product, -1));
static const definition transferred =
    with_quantity(lines_of_kind("transfer_query", "库存调拨", nullptr, ":spmc IN ('', spmc)")
                      .column("mdmc", "出货仓库").width(90)
                      .column("mdmc2", "收货仓库").width(90))
    .column("spjj", "成本价", price_format).width(72).cost()
    .column("dbje", "调拨金额", amount_format).width(104).total().cost()
    .column("spdemo", "备注");

static const register_report histories[] = {
    {"w_ware_stock_reback_h", history_of("库存退货明细表（商品名称）", sent_back, chooser_of::product_keyword(), keyword_hint)},
    {"w_ware_sales_reback_h", history_of("顾客退货明细表（商品名称）", taken_back, chooser_of::product_keyword(), keyword_hint)},
    {"w_ware_stock_remove_h", history_of("库存调拨明细表（商品名称）", transferred,
                                         {"spmc", "商品名称(&N)", names::products},
                                         "提示：选择完整的商品名称，不选则查询全部商品。")}};
// clang-format on
