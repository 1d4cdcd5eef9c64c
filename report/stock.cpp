// Own stock as it stands, and what it is worth.
#include "forms/report_window.h"

// clang-format off

// The status of a row with the quantity `sl` and the days `idle` since its last sale.
static const QString age_flag = R"(
    CASE WHEN sl < 0 THEN '负库存' WHEN sl = 0 THEN NULL WHEN idle > 60 THEN '积压' WHEN idle > 30 THEN '滞销'
         ELSE '正常' END)";

/// A row for each product and place that meets the condition. A place that lacks one of its keys is valued
/// from the lots of the product's name in all warehouses.
static definition_builder stock_by_place(const char *name, const QString &condition)
{
    return grid(name, QString(R"(
        WITH places AS MATERIALIZED (
            SELECT spmc, mdmc, splb, spbh, spys, ggxh, sl,
                   iif('' IN (spmc, mdmc, splb, spbh, spys, ggxh), lot_value(max(sl, 0), '9999', spmc),
                       lot_value(max(sl, 0), '9999', spmc, mdmc, splb, spbh, spys, ggxh)) AS je,
                   julianday(:today) - julianday(date((
                       SELECT max(rq) FROM bill_line l INDEXED BY bill_line_last_sale
                       WHERE l.cac_name = :cac_name AND l.spmc = s.spmc AND l.mdmc = s.mdmc AND types = '销售'))) AS idle
            FROM stock_on_hand s WHERE cac_name = :cac_name AND %1)
        SELECT *, %2 AS flag1 FROM places)").arg(condition, age_flag))
        .column("splb", "分类").width(84)
        .column("spmc", "商品名称").width(250)
        .column("spbh", "货号").width(80)
        .column("ggxh", "规格").width(64)
        .column("spys", "颜色").width(60)
        .column("mdmc", "仓库").width(90)
        .column("sl", "库存数量", quantity_format).width(104).total()
        .column("je", "库存金额", amount_format).width(116).total().cost()
        .column("flag1", "状态").width(70);
}

static const QStringList place_keys{"splb", "spmc", "spbh", "spys", "ggxh", "mdmc"};

static void open_moves_in_chosen_warehouse(report_window &shown)
{
    arguments more{{"view", "明细"}};
    if (const QString chosen = shown.field("mdmc").text(); !chosen.isEmpty())
        more["mdmc"] = chosen;
    open_detail("w_stock_sales_spmc", place_keys, more)(shown);
}

static const definition warehouse_stock = stock_by_place("warehouse_stock", ":mdmc IN ('', mdmc)");

static const register_report by_warehouse("w_stock_sales_query_mdmc", {
    .title = "仓库查询", .days = period::none,
    .choosers = {{"mdmc", "仓库(&K)", names::warehouses}, {"splb", "分类(&L)", names::categories, matching::filter}},
    .pages = {{.rows = &warehouse_stock, .order = "splb A, spmc A", .button_order = "sl A",
               .hint = "提示：双击商品名称查询进出仓库明细",
               .after = offer_to_hide_zero("sl"), .opens = open_moves_in_chosen_warehouse}},
    .sort_caption = "按数量排序(&O)",
    .hint = "提示：选择仓库后点击‘查询’按钮，不选则查询全部仓库。", .wait = counting_stock});
// clang-format on
