// Sales of a period with their cost and gross profit, net of returns: in groups, ranked, and against the stock.
#include "forms/report_window.h"
#include "runtime/window/dialogs.h"

// clang-format off
static constexpr char rate_format[] = "0.00%";

static const QString in_period = "l.cac_name = :cac_name AND l.rq >= :first AND l.rq < :end";
static const QString sums = "sum(sl) AS xssl, ifnull(sum(zkje), 0) AS xsje, ifnull(sum(cost), 0) AS xscb";

/// Adds gro_pro to rows that have xsje and xscb, and gro_rate, which is its share of one of the two.
static QString with_profit(const QString &rows, const char *base = "xsje")
{
    return QString(R"(
        SELECT *, round(xsje - xscb, 6) AS gro_pro, iif(%1 = 0, 0, round(xsje - xscb, 6) / abs(%1)) AS gro_rate
        FROM (%2))").arg(base, rows);
}

static definition_builder with_profit_columns(definition_builder left, const char *rate, const char *base)
{
    return left.column("xsje", "销售金额", amount_format).width(116).total()
        .column("xscb", "销售成本", amount_format).width(116).total().cost()
        .column("gro_pro", "毛利", amount_format).width(110).total().cost()
        .column("gro_rate", rate, rate_format).width(90)
            .total(QString("if(sum(%1 for all) = 0, 0, sum(gro_pro for all) / abs(sum(%1 for all)))").arg(base)).cost();
}

static definition_builder with_sales_columns(definition_builder keys)
{
    return with_profit_columns(keys.column("xssl", "销售数量", quantity_format).width(104).total(), "毛利率", "xsje");
}

static definition_builder product_grid(const char *name, const QString &sql)
{
    return grid(name, sql).column("splb", "分类").width(84).column("spmc", "商品名称").width(250);
}

// In groups

static const QString lines_alone = "sold_line l",
                     lines_with_bills = "sold_line l CROSS JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh";

static QString grouped_sales(const QString &keys, const QString &source)
{
    return with_profit(QString("SELECT %1, %2 FROM %3 WHERE %4 GROUP BY %1").arg(keys, sums, source, in_period));
}

static definition_builder sales_by(const char *column, const char *heading, const QString &source)
{
    return with_sales_columns(
        grid(QString("sales_analysis.") + column, grouped_sales(column, source)).column(column, heading).width(250));
}

static const definition
    by_product = with_sales_columns(product_grid("sales_analysis.spmc", grouped_sales("spmc, splb", lines_alone))),
    by_warehouse = sales_by("mdmc", "仓库", lines_alone),
    by_category = sales_by("splb", "分类", lines_alone),
    by_handler = sales_by("ywy", "业务员", lines_with_bills),
    by_customer = sales_by("khmc", "客户名称", lines_with_bills);

// A product stands once, under whoever delivered it last, also where none of it was sold.
static const definition by_supplier = with_sales_columns(grid("sales_analysis.supplier", with_profit(QString(R"(
        SELECT (SELECT khmc FROM bill WHERE cac_name = :cac_name AND bh = (
                    SELECT bh FROM bill_line p INDEXED BY bill_line_prices
                    WHERE p.cac_name = :cac_name AND p.spmc = s.spmc AND p.types = '进货' AND p.rq < :end
                    ORDER BY p.rq DESC, p.id DESC)) AS khmc, spmc, splb, ggxh, %1
        FROM (SELECT spmc, ifnull(splb, '') AS splb, ifnull(ggxh, '') AS ggxh, sl, zkje, cost, 1 AS sold
              FROM sold_line l WHERE %2
              UNION ALL
              SELECT spmc, splb, ggxh, 0, 0, 0, 0 FROM stock_on_hand WHERE cac_name = :cac_name) s
        GROUP BY spmc, splb, ggxh HAVING max(sold) OR khmc IS NOT NULL)").arg(sums, in_period)))
    .column("khmc", "供货商").width(220)
    .column("splb", "分类").width(84)
    .column("spmc", "商品名称").width(250)
    .column("ggxh", "规格").width(64));

// The class goes by the share of all sales that a product and those before it make up: A up to 75 %, B up to 95 %,
// C below 100 %. Shares are compared without dividing, so that these bounds are met exactly.
// Here `spbh` is no article number: it holds the class.
static const definition by_class = with_sales_columns(product_grid("sales_analysis.abcz", with_profit(QString(R"(
        WITH sold AS (
            SELECT spmc, ifnull(splb, '') AS splb, %1
            FROM (SELECT spmc, splb, sl, zkje, cost FROM sold_line l WHERE %2
                  UNION ALL
                  SELECT spmc, splb, 0, 0, 0 FROM product WHERE cac_name = :cac_name)
            GROUP BY 1, 2),
        ranked AS (
            SELECT *, row_number() OVER best AS place, sum(xsje) OVER best AS so_far, sum(xsje) OVER () AS whole
            FROM sold WINDOW best AS (ORDER BY xsje DESC, spmc, splb))
        SELECT *, CASE WHEN whole = 0 THEN NULL
                       WHEN sign(whole) * round(so_far * 4 - whole * 3, 6) <= 0 THEN 'A 类'
                       WHEN sign(whole) * round(so_far * 20 - whole * 19, 6) <= 0 THEN 'B 类'
                       WHEN sign(whole) * (so_far - whole) < 0 THEN 'C 类' ELSE 'Z 类' END AS spbh
        FROM ranked)").arg(sums, in_period)))
    .column("spbh", "等级").width(60));

static report_page sales_page(const char *name, const definition &rows, const char *order,
                              const char *button_order = nullptr)
{
    return {.name = name, .rows = &rows, .order = order, .button_order = button_order,
            .after = offer_to_hide_zero("xssl", "是否过滤销售数量为零的商品？")};
}

// Against the stock

/// The products that meet the condition. These pages keep the column names of the others, and two mean something else:
/// `xssl` is no quantity sold but today's stock at cost, and `spbh` is no article number but the status `mark`.
/// `cover` is for how many weeks of the period's sales the stock lasts. `place` ranks a product by its sales among
/// all `products`.
static definition_builder turnover(const char *name, const char *mark, const char *condition)
{
    return with_profit_columns(product_grid(name, with_profit(QString(R"(
        WITH figures AS MATERIALIZED (
            SELECT spmc, splb, ifnull(sum(zkje), 0) AS xsje, ifnull(sum(cost), 0) AS xscb,
                   lot_value(max(sum(held), 0), NULL, spmc) AS xssl
            FROM (SELECT spmc, ifnull(splb, '') AS splb, zkje, cost, 0 AS held FROM sold_line l WHERE %1
                  UNION ALL
                  SELECT spmc, splb, 0, 0, sl FROM stock_on_hand WHERE cac_name = :cac_name)
            GROUP BY spmc, splb),
        covered AS (
            SELECT *, round(iif(xsje > :weeks, 1.0 * xssl * :weeks / xsje, xssl), 6) AS cover,
                   count(*) OVER () AS products, row_number() OVER (ORDER BY xsje DESC, spmc, splb) AS place
            FROM figures)
        SELECT *, '%2' AS spbh FROM covered WHERE %3)").arg(in_period, mark, condition), "xscb"))
        .column("spbh", "状态").width(60)
        .column("xssl", "库存金额", amount_format).width(116).total().cost(), "成本利润率", "xscb");
}

static const definition slow_goods = turnover("sales_analysis.slow", "滞销", "cover > 6");
// In a large range of goods only the best sellers can run short.
static const definition short_goods =
    turnover("sales_analysis.short", "缺货", "cover < 1 AND (products <= 800 OR place <= 300)");
// clang-format on

static bool count_whole_weeks(report_window &shown, arguments &asked)
{
    const int weeks = int(shown.first_day.date().daysTo(shown.last_day.date()) + 1) / 7;
    if (weeks < 2)
        message_box("", "查询日期范围不能小于14天！");
    asked["weeks"] = weeks;
    return weeks >= 2;
}

// clang-format off
static report_page turnover_page(const char *name, const definition &rows, const char *order)
{
    return {.name = name, .rows = &rows, .order = order, .button_order = "xssl D", .before = count_whole_weeks};
}

static const register_report analysis("w_stock_sales_query_gro", {
    .title = "销售统计分析",
    .pages = {sales_page("按销售金额查询", by_product, "xsje D", "gro_rate D"),
              sales_page("按销售数量查询", by_product, "xssl D, xsje D", "gro_rate D"),
              sales_page("按业务员查询", by_handler, "ywy A"),
              sales_page("按仓库查询", by_warehouse, "mdmc A"),
              sales_page("按客户查询", by_customer, "khmc A"),
              sales_page("按供货商查询", by_supplier, "khmc A, splb A, spmc A"),
              sales_page("按分类查询", by_category, "splb A"),
              sales_page("按ABCZ法分析", by_class, "place A"),
              turnover_page("按周转率分析滞销商品", slow_goods, "splb A, spmc A"),
              turnover_page("按周转率分析短缺商品", short_goods, "place A")},
    .wait = counting});
// clang-format on
