// Trade and money day by day, and the bills of one day.
#include "forms/report_window.h"
#include "report/business_queries.h"

// clang-format off

static const definition business_days = grid("business_days", QString(R"(
        WITH days AS (
            SELECT substr(rq, 1, 10) AS day, sum(is_bill) AS djsl, sum(money * ready_money) AS moved,
                   sum(sells * account_rec) AS xsje, sum(sells * ready_money) AS xsje_paid,
                   sum(earns * account_rec) AS income, sum(earns * ready_money) AS income_paid,
                   sum(buys * account_rec) AS jhje, sum(buys * ready_money) AS jhje_paid,
                   sum(spends * account_rec) AS outlay, sum(spends * ready_money) AS outlay_paid, %1
            FROM %2 GROUP BY day),
        opened AS (SELECT *, %3 AS je_qc FROM days)
        SELECT *, day AS rq, round(xsje + income, 6) AS je_sumin, round(jhje + outlay, 6) AS je_sumout,
               round(xsje - xsje_paid, 6) AS xsje_ys, round(income - income_paid, 6) AS income_ys,
               round(jhje - jhje_paid, 6) AS jhje_yf, round(outlay - outlay_paid, 6) AS outlay_yf,
               round(je_qc + sum(moved) OVER (ORDER BY day) + (
                   SELECT sum(money * ifnull((
                       SELECT sum(ready_money) FROM bill b INDEXED BY bill_kind
                       WHERE b.cac_name = :cac_name AND b.types = k.types AND b.rq < :first), 0))
                   FROM bill_kinds k WHERE money <> 0), 6) AS je_cha
        FROM opened ORDER BY day)")
        .arg(ledger_changes("je_cred", "je_debt"), dated_records(), opening_funds(end_of("day", "day"))))
    .column("rq", "日期").width(84)
    .column("djsl", "单数", whole_format).width(42).total()
    .column("je_qc", "建账金额", amount_format).width(84)
    .column("je_cha", "资金余额", amount_format).width(84)
    .column("xsje", "销售", amount_format).width(88).total()
    .column("xsje_ys", "销售未收", amount_format).width(80).total()
    .column("income", "其他收入", amount_format).width(74).total()
    .column("income_ys", "其他未收", amount_format).width(70).total()
    .column("je_sumin", "收入合计", amount_format).width(88).total()
    .column("je_cred", "应收增减", amount_format).width(80).total()
    .column("jhje", "进货", amount_format).width(88).total()
    .column("jhje_yf", "进货未付", amount_format).width(80).total()
    .column("outlay", "其他支出", amount_format).width(74).total()
    .column("outlay_yf", "其他未付", amount_format).width(70).total()
    .column("je_sumout", "支出合计", amount_format).width(88).total()
    .column("je_debt", "应付增减", amount_format).width(80).total();

// A day without records gets no row, yet the next row still carries the right funds, for je_cha is
// a running sum and not a difference between neighbours. With je_qc 800, 100 moved before :first
// and days of +50 and -30, the rows show 950 and 920. The query names its day rq, the same key
// that one_day below expects.
static const register_report by_day("w_report_day_query", {
    .title = "营业日报表", .pages = {{.rows = &business_days, .opens = open_day("w_report_day_query_mx")}},
    .hint = "提示：选择日期范围后点击‘查询’按钮，双击日期查询当日单据。", .wait = counting});

// The condition is plain SQL around one inserted bound, and that bound is exclusive. :every_party
// comes first in the OR, so when it is 1 the comparison of names no longer matters.
static const definition day_bills = bills_and_opening_debts("business_days.bills", "bill_date",
    QString("rq >= :rq AND rq < %1 AND (:every_party OR ifnull(khmc, '') = :khmc)").arg(end_of("day", ":rq")));

// Runs when the window opens and is the one place here that sets every_party to 1, the mark that
// keep_to_party looks for.
static void show_whole_day(report_window &shown) { shown.query({{"every_party", 1}}); }

// The window opens with all parties. After that, an empty field means the bills without a party; the heading says so.
static bool keep_to_party(report_window &, arguments &asked)
{
    // The opening query passes unchanged, without a no_party text, so the heading does not claim
    // that the party is missing.
    if (asked.contains("every_party"))
        return true;
    // Gives the SQL parameter a definite 0, which leaves the decision to the comparison with
    // :khmc.
    asked["every_party"] = 0;
    // is_blank() decides the heading alone; the rows are chosen by khmc in day_bills, so the two
    // have to agree on what counts as blank.
    asked["no_party"] = asked["khmc"].is_blank() ? "未填写" : "";
    return true;
}

// before runs keep_to_party ahead of the query, in time for both the SQL parameters and the
// heading keys. The registered name is the one that by_day opens.
static const register_report one_day("w_report_day_query_mx", {
    .title = "营业日报明细", .days = period::none,
    .choosers = {{"khmc", "往来单位(&K)", names::parties}},
    .keys = {{"rq", "日期"}, {"no_party", "往来单位"}}, .pages = {{.rows = &day_bills, .before = keep_to_party}},
    .hint = "提示：选择往来单位后点击‘查询’按钮；不选则只显示未填写往来单位的单据。", .opened = show_whole_day});
// clang-format on
