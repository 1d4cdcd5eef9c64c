// Trade and money month by month.
#include "core/bills/sales.h"
#include "core/figures/today.h"
#include "forms/report_window.h"
#include "report/business_queries.h"

// clang-format off

// One short range sum for each month and kind spares sorting all bills. The year is chosen last, for the
// funds run on through all years.
static const definition business_months = grid("business_months", QString(R"(
        WITH RECURSIVE months(first, behind) AS (
            SELECT first, %6 FROM (SELECT date(min(rq), 'start of month') AS first FROM bill WHERE cac_name = :cac_name)
            UNION ALL
            SELECT behind, %7 FROM months
            WHERE behind <= (SELECT max(rq) FROM bill WHERE cac_name = :cac_name)),
        by_kind AS MATERIALIZED (
            SELECT first, behind, k.*,
                   (SELECT sum(account_rec) FROM bill b INDEXED BY bill_kind
                    WHERE cac_name = :cac_name AND b.types = k.types AND rq >= first AND rq < behind
                        AND %4) AS account_rec,
                   (SELECT sum(ready_money) FROM bill b INDEXED BY bill_kind
                    WHERE cac_name = :cac_name AND b.types = k.types AND rq >= first AND rq < behind) AS ready_money
            FROM months, kind_role k WHERE k.types <> '期初库存'
            UNION ALL
            SELECT first, %6, k.*, 0, paid
            FROM (SELECT date(rq, 'start of month') AS first, types, sum(ready_money) AS paid FROM opening_debt
                  WHERE cac_name = :cac_name AND rq <> '' GROUP BY first, types) o
                 CROSS JOIN kind_role k ON k.types = o.types),
        by_month AS (
            SELECT first, behind, ifnull(sum(money * ready_money), 0) AS moved,
                   sum(sells * ifnull(account_rec, 0)) AS money_xsje, sum(earns * ifnull(account_rec, 0)) AS money_qtsr,
                   sum(buys * ifnull(account_rec, 0)) AS money_jhje, sum(spends * ifnull(account_rec, 0)) AS money_qtzc,
                   %1
            FROM by_kind WHERE coalesce(account_rec, ready_money) IS NOT NULL GROUP BY first),
        running AS (
            SELECT *, strftime('%Y%m', first) AS month, sum(moved) OVER (ORDER BY first) AS moved_so_far FROM by_month)
        SELECT *, month AS rq, round(money_xsje + money_qtsr, 6) AS money_income,
               round(money_jhje + money_qtzc, 6) AS money_outlay,
               round(moved_so_far - moved + %2, 6) AS money_account, round(moved_so_far + %3, 6) AS money_sum,
               ifnull((SELECT round(sum(zkje) - ifnull(sum(sl * abs(xscb)), 0), 6)
                       FROM bill_line INDEXED BY bill_line_profit
                       WHERE cac_name = :cac_name AND rq >= first AND rq < behind AND %5), 0) AS money_ml
        FROM running WHERE month LIKE :year ORDER BY first)")
        .arg(ledger_changes("money_cred", "money_debt"), opening_funds("first"), opening_funds("behind"), is_owed,
             is_sale, end_of("month", "first"), end_of("month", "behind")))
    .column("rq", "月份").width(66)
    .column("money_account", "月初资金", amount_format).width(104)
    .column("money_sum", "月末资金", amount_format).width(104)
    .column("money_xsje", "销售", amount_format).width(108).total()
    .column("money_qtsr", "其他收入", amount_format).width(96).total()
    .column("money_income", "收入合计", amount_format).width(108).total()
    .column("money_cred", "应收款增减", amount_format).width(104).total()
    .column("money_jhje", "进货", amount_format).width(108).total()
    .column("money_qtzc", "其他支出", amount_format).width(96).total()
    .column("money_outlay", "支出合计", amount_format).width(108).total()
    .column("money_debt", "应付款增减", amount_format).width(104).total()
    .column("money_ml", "销售毛利", amount_format).width(104).total().cost();

static void show_all_years(report_window &shown)
{
    shown.query();
    shown.field("year").set_text(QString::number(today().year()));
}

static const register_report by_month("w_report_month_query", {
    .title = "营业月报表", .days = period::none, .choosers = {{"year", "年份(&Y)", {}, matching::keyword}},
    .pages = {{.rows = &business_months}},
    .hint = "提示：输入年份后点击‘查询’按钮，不输入则显示全部月份。", .wait = counting, .opened = show_all_years});
// clang-format on
