// What was bought and sold of each product, and who bought one of them. Both are net of returns.
#include "core/bills/sales.h"
#include "forms/report_window.h"

// clang-format off

// Deposited grain that the farmer took home again adds no stock, and so is not bought.
static const definition goods_in_out = grid("goods_in_out", R"(
        SELECT splb, spmc, spbh, sum(abs(buys) * stock) AS jhsl, sum(buys * zkje) AS jhje,
               sum(sells * sl) AS xssl, sum(sells * zkje) AS xsje
        FROM bill_line l INDEXED BY bill_line_date CROSS JOIN kind_role k ON k.types = l.types
        WHERE cac_name = :cac_name AND rq >= :first AND rq < :end AND (sells OR buys) GROUP BY splb, spmc, spbh)")
    .column("splb", "分类").width(84)
    .column("spmc", "商品名称").width(250)
    .column("spbh", "货号").width(80)
    .column("jhsl", "进货数量", quantity_format).width(104).total()
    .column("jhje", "进货金额", amount_format).width(116).total().cost()
    .column("xssl", "销售数量", quantity_format).width(104).total()
    .column("xsje", "销售金额", amount_format).width(116).total();

static const register_report in_out("w_stock_sales_query", {
    .title = "商品进销汇总表",
    .pages = {{.rows = &goods_in_out, .order = "xsje D, spmc A", .button_order = "splb A, spmc A",
               .opens = open_detail("w_stock_sales_spmc_mdmc", {"spmc", "spbh"})}},
    .sort_caption = "按分类排序(&O)",
    .hint = "提示：双击选中行可查询该商品的客户销售明细", .wait = counting});

static const definition sales_of_product = grid("sales_of_product", QString(R"(
        SELECT l.rq, l.bh, l.types, khmc, mdmc, sl AS xssl, spsj, zkje AS xsje, abs(xscb) AS spjj,
               sl * abs(xscb) AS jhje
        FROM bill_line l INDEXED BY bill_line_prices CROSS JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh
        WHERE l.cac_name = :cac_name AND spmc = :spmc AND l.%1 AND l.rq >= :first
            AND l.rq < :end AND ifnull(spbh, '') = ifnull(:spbh, '') AND :khmc IN ('', khmc)
        ORDER BY l.rq, l.id)").arg(is_sale))
    .column("rq", "日期", date_format)
    .column("bh", "单据编号").width(124)
    .column("types", "单据类型").width(80)
    .column("khmc", "客户名称").width(220)
    .column("mdmc", "仓库").width(90)
    .column("xssl", "销售数量", quantity_format).width(96).total()
    .column("spsj", "单价", price_format).width(76)
    .column("xsje", "折后金额", amount_format).width(110).total()
    .column("spjj", "成本价", price_format).width(76).cost()
    .column("jhje", "成本金额", amount_format).width(110).total().cost();

static const register_report customers_of_product("w_stock_sales_spmc_mdmc", {
    .title = "商品客户销售明细", .days = period::none,
    .choosers = {{"khmc", "客户名称(&K)", names::parties, matching::exact, query_at_once}},
    .keys = {{"spmc", "商品名称"}, {"spbh"}},
    .pages = {{.rows = &sales_of_product}},
    .buttons = {{"全部客户(&L)", [](report_window &shown) { shown.choose("khmc", ""); }}}});
// clang-format on
