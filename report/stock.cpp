// Own stock as it stands, and what it is worth.
#include "forms/report_window.h"

// clang-format off

// The status of a row with the quantity `sl` and the days `idle` since its last sale.
static const QString age_flag = R"(
    CASE WHEN sl < 0 THEN '负库存' WHEN sl = 0 THEN NULL WHEN idle > 60 THEN '积压' WHEN idle > 30 THEN '滞销'
         ELSE '正常' END AS flag1)";

/// A row for each product and place that meets the condition, with the columns of its keys. A place that lacks one
/// of them is valued from the lots of the product's name in all warehouses.
static definition_builder places(const char *name, const QString &condition, const QString &more_columns)
{
    return grid(name, QString(R"(
        WITH places AS MATERIALIZED (
            SELECT spmc, mdmc, splb, spbh, spys, ggxh, sl,
                   iif('' IN (spmc, mdmc, splb, spbh, spys, ggxh), lot_value(max(sl, 0), NULL, spmc),
                       lot_value(max(sl, 0), NULL, spmc, mdmc, splb, spbh, spys, ggxh)) AS je,
                   julianday(:today) - julianday(date((
                       SELECT max(rq) FROM bill_line l INDEXED BY bill_line_last_sale
                       WHERE l.cac_name = :cac_name AND l.spmc = s.spmc AND l.mdmc = s.mdmc AND types = '销售'))) AS idle
            FROM stock_on_hand s WHERE cac_name = :cac_name AND %1)
        SELECT *, %2 FROM places)").arg(condition, more_columns))
        .column("splb", "分类").width(84)
        .column("spmc", "商品名称").width(250)
        .column("spbh", "货号").width(80)
        .column("ggxh", "规格").width(64)
        .column("spys", "颜色").width(60)
        .column("mdmc", "仓库").width(90);
}

static definition_builder with_stock_columns(definition_builder keys)
{
    return keys.column("sl", "库存数量", quantity_format).width(104).total()
        .column("je", "库存金额", amount_format).width(116).total().cost()
        .column("flag1", "状态").width(70);
}

static definition_builder stock_by_place(const char *name, const QString &condition)
{
    return with_stock_columns(places(name, condition, age_flag));
}

static const QStringList place_keys{"splb", "spmc", "spbh", "spys", "ggxh", "mdmc"};
static const report_action open_moves_of_place = open_detail("w_stock_sales_spmc", place_keys, {{"view", "明细"}});
static constexpr char by_category_and_name[] = "splb A, spmc A", by_quantity[] = "按数量排序(&O)";

static report_page place_page(const definition &rows, const report_action &opens = open_moves_of_place)
{
    return {.rows = &rows, .order = by_category_and_name, .button_order = "sl A",
            .hint = "提示：双击商品名称查询进出仓库明细", .after = offer_to_hide_zero("sl"), .opens = opens};
}

// All stock, by name or by place

static const definition stock_by_name = with_stock_columns(grid("stock_by_name", QString(R"(
        WITH products AS MATERIALIZED (
            SELECT spmc, splb, sl, lot_value(max(sl, 0), NULL, spmc) AS je,
                   julianday(:today) - julianday(date((
                       SELECT max(rq) FROM bill_line l INDEXED BY bill_line_prices
                       WHERE l.cac_name = :cac_name AND l.spmc = s.spmc AND types = '销售'))) AS idle,
                   (SELECT kcslmin FROM product p WHERE p.cac_name = :cac_name AND p.spmc = s.spmc) AS kcslmin
            FROM (SELECT spmc, max(splb) AS splb, sum(sl) AS sl FROM stock_on_hand
                  WHERE cac_name = :cac_name GROUP BY spmc) s)
        SELECT *, %1, iif(ifnull(kcslmin, 0) >= sl, '库存不足', NULL) AS flag2 FROM products)").arg(age_flag))
        .column("splb", "分类").width(100)
        .column("spmc", "商品名称").width(280))
    .column("flag2", "库存提示").width(84);

static const definition stock_in_detail = with_stock_columns(places("stock_in_detail", "true", age_flag + R"(,
            (SELECT spjj FROM product p WHERE p.cac_name = :cac_name AND p.spmc = places.spmc) AS spjj)")
        .column("spjj", "进货价", price_format).width(80).cost());

static report_page overview_page(const char *name, const definition &rows, const report_action &opens)
{
    return {.name = name, .rows = &rows, .order = by_category_and_name, .button_order = "sl A, spmc A",
            .hint = "提示：双击选中行可查询商品进出仓库明细", .after = offer_to_hide_zero("sl"), .opens = opens};
}

static const register_report overview("w_stock_sales_group", {
    .title = "库存一览表", .days = period::none,
    .pages = {overview_page("按商品名称查询", stock_by_name, open_detail("w_stock_sales_spmc", {"spmc"}, {{"view", "名称"}})),
              overview_page("按商品明细查询", stock_in_detail, open_moves_of_place)},
    .sort_caption = by_quantity,
    .buttons = {{"商品查询(&N)", open_as_in_menu("w_stock_sales_query_spmc")},
                {"仓库查询(&K)", open_as_in_menu("w_stock_sales_query_mdmc")},
                {"分类查询(&L)", open_as_in_menu("w_stock_sales_query_splb")},
                {"库存分类查询(&T)", open_as_in_menu("w_stock_sales_splb")}},
    .hint = "提示：选择查询方式后点击‘查询’按钮。", .wait = counting_stock});

// By warehouse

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
    .choosers = {chooser_of::warehouses(), {"splb", "分类(&L)", names::categories, matching::filter}},
    .pages = {place_page(warehouse_stock, open_moves_in_chosen_warehouse)},
    .sort_caption = by_quantity,
    .hint = "提示：选择仓库后点击‘查询’按钮，不选则查询全部仓库；查询后可按分类筛选。", .wait = counting_stock});

// By a part of the name

static const definition product_stock = stock_by_place("product_stock", "spmc LIKE :spmc");

static const register_report by_product("w_stock_sales_query_spmc", {
    .title = "商品查询", .days = period::none,
    .choosers = {chooser_of::product_keyword()},
    .pages = {place_page(product_stock)},
    .sort_caption = by_quantity,
    .hint = "提示：输入商品名称或其中几个字后点击‘查询’按钮，不填则查询全部商品。", .wait = counting_stock});

// By category

static void keep_numbers_with_typed_ending(report_window &shown)
{
    const QString ending = shown.field("spbh").text();
    if (!shown.asked().isEmpty())
        shown.narrow("spbh like " + quoted('%' + ending), {{"spbh", ending}});
}

static const definition category_stock = stock_by_place("category_stock", ":splb IN ('', splb)");

static const register_report by_category("w_stock_sales_query_splb", {
    .title = "分类查询", .days = period::none,
    .choosers = {chooser_of::categories(),
                 {"spbh", "货号尾数(&N)", {}, matching::filter, keep_numbers_with_typed_ending}},
    .pages = {place_page(category_stock)},
    .sort_caption = by_quantity,
    .hint = "提示：选择分类后点击‘查询’按钮，不选则查询全部分类；查询后可按货号尾数筛选。", .wait = counting_stock});

// By category, warehouse and a part of the number at once

static const definition selected_stock =
    places("selected_stock", ":splb IN ('', splb) AND :mdmc IN ('', mdmc) AND spbh LIKE :spbh",
           "sl AS kcsl, je AS kcje")
        .column("kcsl", "库存数量", quantity_format).width(104).total()
        .column("kcje", "库存金额", amount_format).width(116).total().cost();

static void finish_selection(report_window &shown)
{
    offer_to_hide_zero("kcsl")(shown);
    shown.field("spbh").set_text("");
}

static const register_report by_selection("w_stock_sales_splb", {
    .title = "库存分类查询", .days = period::none,
    .choosers = {chooser_of::categories(), chooser_of::warehouses(),
                 {"spbh", "货号(&N)", {}, matching::keyword}},
    .pages = {{.rows = &selected_stock, .order = by_category_and_name, .after = finish_selection}},
    .wait = counting_stock});
// clang-format on
