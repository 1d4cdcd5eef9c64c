// The lines of deposit, buy-back and exchange bills: by kind for a period, and all kinds day by day.
#include "depotbook/depot_bills.h"
#include "forms/report_window.h"

// clang-format off
static const QString all_kinds = "'代储入库', '代储收购', '兑换粮食'";

/// The lines of a period's bills, with what their headers say. Quantities and amounts are as on paper: positive
/// on buy-backs too. `deposit` keeps its sign.
static QString lines_of(const QString &kinds)
{
    return QString(R"(
        SELECT b.rq, b.bh, b.khmc, l.idbh, flag, flag2, spmc, ggxh, ggdw, mdmc, spjj, spdemo, deposit,
               iif(b.types = '代储收购', -sl, sl) AS sl, iif(b.types = '代储收购', -je, je) AS jhje,
               iif(flag = '兑入商品', sl, NULL) AS sl_in, iif(flag = '兑出商品', sl, NULL) AS sl_out,
               CASE WHEN b.types = '兑换粮食' THEN flag WHEN b.types = '代储收购' AND spjj = 0 THEN '取粮'
                    ELSE b.types END AS business
        FROM bill b INDEXED BY bill_kind
        CROSS JOIN bill_line l INDEXED BY bill_line_bill ON l.cac_name = b.cac_name AND l.bh = b.bh
        WHERE b.cac_name = :cac_name AND b.types IN (%1) AND b.rq >= :first AND b.rq < :end)").arg(kinds);
}

static definition_builder line_list(const char *name, const QString &kinds, const QString &condition)
{
    return grid(name, QString("SELECT *, jhje AS tzje FROM (%1) WHERE spmc LIKE :spmc AND %2 ORDER BY rq, bh, idbh")
                          .arg(lines_of(kinds), condition))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124)
        .column("khmc", "客户名称").width(150)
        .column("business", "业务").width(76)
        .column("spmc", "商品名称").width(236)
        .column("ggxh", "规格").width(52)
        .column("mdmc", "仓库").width(72)
        .column("ggdw", "单位").width(46);
}

// By kind

static definition_builder deposit_list(const char *name, const QString &kind)
{
    return line_list(name, kind, ":khmc IN ('', khmc)")
        .column("sl", "数量", quantity_format).total()
        .column("spjj", "单价", price_format).width(72).cost()
        .column("jhje", "金额", amount_format).total().cost()
        .column("spdemo", "备注").width(110);
}

static const definition deposits = deposit_list("deposit_query", "'代储入库'");
static const definition buy_backs = deposit_list("buy_back_query", "'代储收购'");
static const definition exchanges = line_list("exchange_query", "'兑换粮食'", ":flag IN ('', flag)")
    .column("flag2", "加工方式").width(76)
    .column("sl_in", "兑入数量", quantity_format).width(84).total()
    .column("sl_out", "兑出数量", quantity_format).width(84).total()
    .column("spjj", "单价", price_format).width(72).cost()
    .column("tzje", "金额", amount_format).total(sum_handed_out).cost();

static report query_of(const char *title, const definition &lines, const chooser &second,
                       const char *hint = "提示：输入商品名称关键字可快速查询，不填则查询全部商品。")
{
    return {.title = title, .choosers = {chooser_of::product_keyword(), second}, .pages = {{.rows = &lines}},
            .hint = hint};
}

static const chooser by_direction{"flag", "兑换标志(&K)", fixed_names({"兑入商品", "兑出商品"})};

static const register_report by_kind[] = {
    {"w_ware_stock_storage_query", query_of("代储明细表（商品名称）", deposits, chooser_of::customers())},
    {"w_ware_stock_storagereback_query", query_of("代储收购明细表（商品名称）", buy_backs, chooser_of::customers())},
    {"w_ware_sales_storage_query", query_of("兑换明细表（商品名称）", exchanges, by_direction,
                                            "提示：输入商品名称关键字可快速查询。金额合计只计兑出商品。")}};

// By day

// What leaves the deposits and what is paid out count negative. `first` and `end` are the day as a period.
static const definition depot_days = grid("depot_days", QString(R"(
        SELECT day AS rq, day AS first, %3 AS "end",
               sum(deposit) AS xssl, round(sum(deposit * spjj), 6) AS xsje, sum(sl_in) AS sl_in, sum(sl_out) AS sl_out,
               sum(account_rec) AS je_sum, sum(ready_money) AS je_income,
               round(sum(account_rec) - sum(ready_money), 6) AS je_cha
        FROM (SELECT date(rq) AS day, 0 AS deposit, 0 AS spjj, 0 AS sl_in, 0 AS sl_out, account_rec, ready_money
              FROM bill INDEXED BY bill_kind
              WHERE cac_name = :cac_name AND types IN (%1) AND rq >= :first AND rq < :end
              UNION ALL
              SELECT date(rq), deposit, spjj, sl_in, sl_out, 0, 0 FROM (%2))
        GROUP BY day ORDER BY day)").arg(all_kinds, lines_of(all_kinds), end_of("day", "day")))
    .column("rq", "日期", date_format)
    .column("xssl", "代储增减数量", quantity_format).width(112).total()
    .column("xsje", "代储增减金额", amount_format).width(112).total().cost()
    .column("sl_in", "兑入数量", quantity_format).width(100).total()
    .column("sl_out", "兑出数量", quantity_format).width(100).total()
    .column("je_sum", "单据金额", amount_format).width(112).total().cost()
    .column("je_income", "实收金额", amount_format).width(112).total()
    .column("je_cha", "差额", amount_format).width(112).total().cost();

static const register_report daily("w_ware_storage_date", {
    .title = "代储兑换日报表",
    .pages = {{.rows = &depot_days, .button_order = "rq D",
               .opens = open_detail("w_ware_storage_date_mx", {"first", "end"})}},
    .sort_caption = "按日期倒序(&O)",
    .hint = "提示：双击日期查询当日明细。负数是取出、收购的粮食和付给客户的款项。", .wait = counting});

static const definition day_lines = line_list("depot_day_lines", all_kinds, "khmc LIKE :khmc AND :ggxh IN ('', ggxh)")
    .column("sl", "数量", quantity_format)
    .column("spjj", "单价", price_format).width(72).cost()
    .column("jhje", "金额", amount_format).cost()
    .column("deposit", "代储增减数量", quantity_format).width(104).total();

static const definition specifications = grid("depot_specifications", R"(
        SELECT DISTINCT ggxh FROM product WHERE cac_name = :cac_name AND ggxh <> '--' ORDER BY ggxh)")
    .column("ggxh", "规格");
// clang-format on

static QStringList specification_names() { return names_in(specifications.name, "ggxh"); }

static const arguments all_rows{{"khmc", "%%"}, {"spmc", "%%"}, {"ggxh", ""}};

// Narrows by the field that was just changed, and ignores the other two.
static report_action only_by(const char *chosen)
{
    return [chosen](report_window &shown) {
        arguments others = all_rows;
        others.remove(chosen);
        if (!shown.field(chosen).text().isEmpty())
            shown.query(others);
    };
}

// clang-format off
static const register_report one_day("w_ware_storage_date_mx", {
    .title = "代储兑换日明细", .days = period::none,
    .choosers = {{"khmc", "客户名称(&K)", names::customers, matching::keyword, only_by("khmc")},
                 {"spmc", "商品名称(&N)", names::products, matching::keyword, only_by("spmc")},
                 {"ggxh", "规格(&G)", specification_names, matching::exact, only_by("ggxh")}},
    .pages = {{.rows = &day_lines}},
    .buttons = {{"显示全部(&L)", [](report_window &shown) { shown.query(all_rows); }}},
    .hint = "提示：选择客户、商品或规格筛选明细，也可输入关键字后按回车键。"});
// clang-format on
