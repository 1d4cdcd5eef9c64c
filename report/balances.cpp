// What customers owe and what is owed to suppliers: the balances of all parties, and the debts collected.
#include "report/ledger.h"
#include "runtime/window/dialogs.h"

namespace {

// clang-format off

// Balances

definition_builder balances_of(const ledger &side)
{
    // The rows start from the side's own table, so a party found in the opposite table alone is
    // not listed, even when netting. With netting, 500 here and 200 there give 300. Rounding to 6
    // places turns the residue of floating-point sums into a true 0, which the last condition
    // drops. The join takes the lowest party id of a name, because a name entered twice would
    // otherwise double its row and the total.
    return grid(QString(side.table) + "_balances", QString(R"(
        WITH own AS (
            SELECT khmc, sum(ready_money) AS owed FROM %1 INDEXED BY %1_party
            WHERE cac_name = :cac_name AND rq >= :first AND rq < :end AND :empname IN ('', empname) GROUP BY khmc),
        balances AS MATERIALIZED (
            SELECT khmc, round(owed - iif(:netted_with = '', 0, ifnull((
                SELECT sum(ready_money) FROM %2 o INDEXED BY %2_party
                WHERE o.cac_name = :cac_name AND o.khmc = own.khmc AND rq >= :first AND rq < :end
                    AND :empname IN ('', empname)), 0)), 6) AS ready_money
            FROM own)
        SELECT b.khmc, b.ready_money, p.linkman, p.tel
        FROM balances b LEFT JOIN party p
            ON p.id = (SELECT min(id) FROM party INDEXED BY party_name WHERE cac_name = :cac_name AND khmc = b.khmc)
        WHERE b.ready_money <> 0)").arg(side.table, side.opposite_table))
        .column("khmc", side.party).width(320)
        .column("ready_money", QString(side.name) + "余额", amount_format).width(140).total()
        .column("linkman", "联系人").width(100)
        .column("tel", "电话").width(140);
}

report balance_list(const ledger &side, const char *title, const definition &rows, const char *statement_window)
{
    // Both answers return true: No does not stop the query, it just leaves netted_with unset. The
    // function is kept in the report and refers to the ledger itself, so side has to be an object
    // that lives as long as the report.
    const auto ask_about_netting = [&side](report_window &, arguments &asked) {
        if (ask("", QString("是否与%1账目相冲抵?").arg(side.opposite_name), message_icon::exclamation))
            asked["netted_with"] = side.opposite_name;
        return true;
    };
    // Without a first date the sum reaches back to the start and is a balance, even if an end date
    // is given. With one, earlier records are left out and the sum is just the change within the
    // period.
    const auto head_amounts = [&side](report_window &shown) {
        const bool all_dates = shown.asked()["first"].text().isEmpty();
        shown.rows.set_caption("ready_money_t", all_dates ? QString(side.name) + "余额" : "本期发生额");
    };
    return {
        .title = title, .choosers = {chooser_of::operators()}, .keys = {{"netted_with", "已冲抵"}},
        .pages = {{.rows = &rows, .order = "khmc A", .button_order = "ready_money D", .before = ask_about_netting,
                   .after = head_amounts, .opens = open_detail(statement_window, {"khmc"})}},
        .sort_caption = "按金额排序(&O)",
        .hint = "提示：双击名称查询往来明细、生成对账单。打开时显示全部余额，按日期查询显示本期发生额。",
        .wait = counting, .opened = query_all_dates};
}

// The reports hold the addresses of these definitions, so they have to be lasting objects. They
// stand above the registrations because variables of one file are initialised in the order of
// their definition.
const definition receivable_balances = balances_of(receivables), payable_balances = balances_of(payables);

const register_report
    all_customers("w_report_cred_group", balance_list(receivables, "应收款查询", receivable_balances, "w_report_cred")),
    all_suppliers("w_report_debt_group", balance_list(payables, "应付款查询", payable_balances, "w_report_debt"));

// Debts collected

const definition collections = grid("dw_report_in_ex_emp", R"(
        SELECT rq, bh, khmc, ready_money, itemmc, empname, ywy, demo FROM bill INDEXED BY bill_kind
        WHERE cac_name = :cac_name AND types = '收回欠款' AND rq >= :first AND rq < :end AND :empname IN ('', empname)
        ORDER BY rq, bh)")
    .column("rq", "日期", date_format)
    .column("bh", "单据编号").width(124)
    .column("khmc", "客户名称").width(240)
    .column("ready_money", "收回金额", amount_format).width(116).total()
    .column("itemmc", "资金帐户").width(100)
    .column("empname", "操作员").width(84)
    .column("ywy", "经办人").width(84)
    .column("demo", "备注").width(200);

// Lists bills of the single kind 收回欠款. The end of the period is exclusive, so a time of day on the
// last date still falls inside.
const register_report collected("w_report_in_ex_emp", {
    .title = "收回欠款明细表", .choosers = {chooser_of::operators()}, .pages = {{.rows = &collections}},
    .hint = "提示：选择日期范围后点击‘查询’按钮，不选操作员则查询全部。", .wait = counting});
// clang-format on

}
