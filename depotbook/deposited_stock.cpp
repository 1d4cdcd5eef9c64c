// The grain that clients have in store, and how it came and went.
#include "forms/report_window.h"

// clang-format off

/// A row for each product and each value of `client`, valued at the catalogue's purchase price.
static definition_builder deposits_by(const char *name, const QString &client, const QString &join = {})
{
    return grid(name, QString(R"(
        SELECT p.splb AS spfl, d.spmc, p.spbh, p.ggxh, p.spdw, flag1, sl, round(sl * p.spjj, 6) AS je
        FROM (SELECT %1 AS flag1, l.spmc, sum(l.deposit) AS sl FROM bill_line l INDEXED BY bill_line_deposit %2
              WHERE l.cac_name = :cac_name AND l.deposit <> 0 GROUP BY 1, 2) d
        LEFT JOIN product p ON p.id = (SELECT min(id) FROM product WHERE cac_name = :cac_name AND spmc = d.spmc))")
            .arg(client, join))
        .column("spfl", "分类").width(84)
        .column("spmc", "商品名称").width(250)
        .column("spbh", "货号").width(80)
        .column("ggxh", "规格").width(64);
}

static definition_builder with_figures(definition_builder rows)
{
    return rows.column("spdw", "单位").width(50)
        .column("sl", "代储数量", quantity_format).width(104).by_row(trait::colour, "if(sl < 0, '#b3261e', '')")
            .total()
        .column("je", "代储金额", amount_format).width(116).total().cost();
}

static const definition by_product = with_figures(deposits_by("deposits_by_product", "''"));
static const definition by_client = with_figures(
    deposits_by("deposits_by_client", "b.khmc",
                "CROSS JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh AND b.khmc LIKE :khmc")
        .column("flag1", "客户名称").width(220));

static constexpr char client_view[] = "按客户明细查询";

static report_page view_of(const char *name, const definition &rows,
                           bool (*before)(report_window &, arguments &) = nullptr)
{
    return {.name = name, .rows = &rows, .order = "spfl A, spmc A, flag1 A",
            .hint = "提示：双击商品名称查询进出仓库明细", .before = before, .after = offer_to_hide_zero("sl"),
            .opens = open_detail("w_stock_storage_group_spmc", {"spmc", "flag1"})};
}

// This view ignores the chosen client, so the heading must not name one.
static bool of_all_clients(report_window &shown, arguments &asked)
{
    shown.field("khmc").set_text("");
    asked["khmc"] = "%%";
    return true;
}

static const register_report summary("w_stock_storage_group", {
    .title = "代储库存汇总表", .days = period::none,
    .choosers = {{"khmc", "客户名称(&K)", names::customers, matching::keyword,
                  [](report_window &shown) { shown.view.set_text(client_view); }}},
    .pages = {view_of("按商品名称查询", by_product, of_all_clients), view_of(client_view, by_client)},
    .hint = "提示：选择查询方式或客户名称后点击‘查询’按钮。", .wait = counting_stock});

static const definition deposit_moves = grid("deposit_moves", R"(
        SELECT b.rq, b.bh, b.khmc, b.demo, spmc, mdmc, ggdw, spjj, deposit AS sl, round(deposit * spjj, 6) AS jhje,
               iif(b.types = '代储收购' AND spjj = 0, '取粮', b.types) AS business
        FROM bill_line l INDEXED BY bill_line_deposit CROSS JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh
        WHERE l.cac_name = :cac_name AND l.deposit <> 0 AND spmc = :spmc AND :flag1 IN ('', b.khmc)
        ORDER BY b.rq, b.bh, idbh)")
    .column("rq", "日期", date_format)
    .column("bh", "单据编号").width(124)
    .column("business", "业务").width(76)
    .column("khmc", "客户名称").width(220)
    .column("mdmc", "仓库").width(84)
    .column("ggdw", "单位").width(50)
    .column("sl", "数量", quantity_format).total()
    .column("spjj", "单价", price_format).width(72).cost()
    .column("jhje", "金额", amount_format).cost()
    .column("demo", "备注").width(160);

static const register_report moves("w_stock_storage_group_spmc", {
    .title = "代储商品进出明细", .days = period::none, .keys = {{"spmc", "商品名称"}, {"flag1", "客户名称"}},
    .pages = {{.rows = &deposit_moves, .button_order = "sl A, spmc A"}},
    .sort_caption = "按数量排序(&O)",
    .hint = "提示：正数是存入，负数是取粮、收购或兑换。"});
// clang-format on
