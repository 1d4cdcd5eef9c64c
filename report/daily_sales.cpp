// Sales by day, and the lines of one day.
#include "core/bills/sales.h"
#include "forms/report_window.h"

// clang-format off

// Quantity, amount and profit are those of the lines; total and received those of the bills.
static const definition sales_days = grid("sales_days", QString(R"(
        SELECT day AS rq, sum(sl) AS xssl, sum(zkje) AS xsje, sum(total) AS je_sum, sum(received) AS je_income,
               round(sum(zkje) - sum(cost), 6) AS je_cha
        FROM (SELECT substr(rq, 1, 10) AS day, sl, zkje, sl * abs(xscb) AS cost, 0 AS total, 0 AS received
              FROM bill_line INDEXED BY bill_line_profit
              WHERE cac_name = :cac_name AND rq >= :first AND rq < :end AND %1
              UNION ALL
              SELECT substr(rq, 1, 10), 0, 0, 0, account_rec, ready_money FROM bill INDEXED BY bill_kind
              WHERE cac_name = :cac_name AND rq >= :first AND rq < :end AND %1)
        GROUP BY day ORDER BY day)").arg(is_sale))
    .column("rq", "日期").width(100)
    .column("xssl", "销售数量", quantity_format).width(140).total()
    .column("xsje", "销售金额", amount_format).width(140).total()
    .column("je_sum", "单据金额", amount_format).width(140).total()
    .column("je_income", "实收金额", amount_format).width(140).total()
    .column("je_cha", "毛利", amount_format).width(140).total().cost();

static const register_report daily_sales("w_ware_sales_date", {
    .title = "销售日报表",
    .pages = {{.rows = &sales_days, .button_order = "rq D", .opens = open_day("w_ware_sales_date_mx")}},
    .sort_caption = "按日期倒序(&O)",
    .hint = "提示：选择日期范围后点击‘查询’按钮，双击日期查询当日销售明细。", .wait = counting});

static const definition day_sales = grid("sales_days.lines", QString(R"(
        SELECT l.bh, l.types, khmc, spmc, ggxh, ggdw, mdmc, sl AS xssl, spsj, nullif(zk, 1) AS zk, zkje AS xsje
        FROM bill_line l INDEXED BY bill_line_date CROSS JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh
        WHERE l.cac_name = :cac_name AND l.rq >= :rq AND l.rq < %2 AND l.%1
            AND :khmc IN ('', khmc) AND :spmc IN ('', spmc)
        ORDER BY l.rq, l.bh, idbh)").arg(is_sale, end_of("day", ":rq")))
    .column("bh", "单据编号").width(124)
    .column("types", "单据类型").width(76)
    .column("khmc", "客户名称").width(220)
    .column("spmc", "商品名称").width(220)
    .column("ggxh", "规格").width(64)
    .column("mdmc", "仓库").width(84)
    .column("ggdw", "单位").width(50)
    .column("xssl", "数量", quantity_format).total()
    .column("spsj", "单价", price_format).width(76)
    .column("zk", "折扣", "0.###").width(50)
    .column("xsje", "金额", amount_format).width(110).total();
// clang-format on

// The day's sales are narrowed to a customer or to a product, never to both.
static constexpr char no_choice[] = "--";

static report_action cancels(const char *other_chooser)
{
    return [=](report_window &shown) { shown.field(other_chooser).set_text(no_choice); };
}

static bool keep_one_choice(report_window &, arguments &asked)
{
    if (asked["spmc"].text() == no_choice)
        asked["spmc"] = "";
    if (asked["khmc"].text() == no_choice || !asked["spmc"].text().isEmpty())
        asked["khmc"] = "";
    return true;
}

// clang-format off
static const register_report sales_of_day("w_ware_sales_date_mx", {
    .title = "销售日报明细", .days = period::none,
    .choosers = {{"khmc", "客户名称(&K)", names::customers, matching::exact, cancels("spmc")},
                 {"spmc", "商品名称(&N)", names::products, matching::exact, cancels("khmc")}},
    .keys = {{"rq", "销售日期"}}, .pages = {{.rows = &day_sales, .before = keep_one_choice}}});
// clang-format on
