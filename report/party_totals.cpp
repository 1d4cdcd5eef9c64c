// Trade and money of a period by party, and the bills behind one party.
#include "forms/report_window.h"
#include "report/business_queries.h"

// clang-format off

static const QString concerns_party = "(money <> 0 OR ledger IS NOT NULL)";

// Money counts as it flows, so a refund to a customer is money paid. A name that is both a customer's and
// a supplier's is found under either kind.
static const definition party_totals = grid("party_totals", QString(R"(
        WITH totals AS MATERIALIZED (
            SELECT b.khmc, (SELECT flag FROM party p INDEXED BY party_name
                            WHERE p.cac_name = :cac_name AND p.khmc = b.khmc ORDER BY flag IS :flag DESC, id) AS flag,
                   sum(sells * account_rec) AS je_sales, sum(buys * account_rec) AS je_stock,
                   sum(max(money * ready_money, 0)) AS money_income, sum(max(-money * ready_money, 0)) AS money_outlay,
                   %1
            FROM %2 WHERE b.khmc <> '' AND %3 GROUP BY b.khmc)
        SELECT * FROM totals WHERE flag = :flag OR :flag IN ('', '全部'))")
        .arg(ledger_changes("cred_money", "debt_money"), dated_records(), concerns_party))
    .column("khmc", "往来单位").width(260)
    .column("flag", "类别").width(80)
    .column("je_sales", "销售金额", amount_format).width(132).total()
    .column("je_stock", "进货金额", amount_format).width(132).total()
    .column("money_income", "收款", amount_format).width(132).total()
    .column("money_outlay", "付款", amount_format).width(132).total()
    .column("cred_money", "应收款增减", amount_format).width(132).total()
    .column("debt_money", "应付款增减", amount_format).width(132).total();

static const definition party_bills = bills_and_opening_debts("party_totals.bills", "bill_party",
    "khmc = :khmc AND rq >= :first AND rq < :end", concerns_party);

static void show_bills_of_party(report_window &shown)
{
    shown.show_page(1, {{"khmc", shown.current({"khmc"}).first()}, {"flag", ""}});
}

// The totals stay those of the days that were queried.
static void show_chosen_kind(report_window &shown)
{
    arguments asked = shown.asked();
    if (asked.isEmpty() || shown.page().rows != &party_totals)
        return;
    asked.remove("flag");
    shown.query(asked);
}

static const register_report by_party("w_report_in_ex_khmc", {
    .title = "客户进销汇总表",
    .choosers = {{.name = "flag", .label = "类别(&L)", .names = fixed_names({"全部", "供货商", "客户", "收支科目"}),
                  .chosen = show_chosen_kind, .first = "全部"}},
    .keys = {{"khmc", "往来单位"}},
    .pages = {{.rows = &party_totals, .order = "khmc A", .button_order = "flag A, khmc A",
               .hint = "提示：双击客户名称可查询明细", .opens = show_bills_of_party},
              {.rows = &party_bills, .hint = "提示：点击‘查询’按钮返回上一页"}},
    .sort_caption = "按类别排序(&O)", .hint = "提示：选择日期范围后点击‘查询’按钮。", .wait = counting});
// clang-format on
