// One party's account: its rows of a ledger, and the statement that it is sent.
#include "report/ledger.h"

namespace {

// clang-format off

// A bill's memo may have gained the note on its party's debt since it was posted.
definition_builder records_of(const ledger &side)
{
    return grid(QString(side.table) + "_records", QString(R"(
        SELECT rq, bh, types, ready_money, empname, ywy,
               ifnull((SELECT demo FROM bill b WHERE b.cac_name = :cac_name AND b.bh = r.bh), demo) AS demo
        FROM %1 r INDEXED BY %1_party
        WHERE cac_name = :cac_name AND khmc IS :khmc AND rq >= :first AND rq < :end AND :empname IN ('', empname)
        ORDER BY rq, bh)").arg(side.table))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124)
        .column("types", "单据类型").width(90)
        .column("ready_money", QString(side.name) + "增减", amount_format).width(116).total()
        .column("empname", "操作员").width(84)
        .column("ywy", "经办人").width(84)
        .column("demo", "备注").width(220);
}

definition_builder with_goods(definition_builder built, const ledger &side)
{
    built.column("spmc", "商品名称").width(220)
        .column("ggdw", "单位").width(50)
        .column("sl", "数量", quantity_format).width(84)
        .column("price", "单价", price_format).width(72);
    if (side.shows_costs)
        built.cost();
    built.column("zk", "折扣", "0.###").width(50)
        .column("zkje", "金额", amount_format).width(100).total();
    if (side.shows_costs)
        built.cost();
    return built;
}

// Here and in the statement, lines have the sign of what is due: those of a buy-back are stored negative.
definition_builder lines_of(const ledger &side)
{
    return with_goods(grid(QString(side.table) + "_records.lines", QString(R"(
        SELECT spmc, ggdw, due * sl AS sl, %1 AS price, zk, due * zkje AS zkje, mdmc, spdemo
        FROM bill_line l INDEXED BY bill_line_bill CROSS JOIN bill_kinds k ON k.types = l.types
        WHERE cac_name = :cac_name AND bh = :bh ORDER BY idbh, id)").arg(side.price)), side)
        .column("mdmc", "仓库").width(90)
        .column("spdemo", "备注");
}

/// What was owed before, then each bill with its lines, also those paid in full. A loan counts as due.
definition_builder statement_of(const ledger &side)
{
    const QString sql = QString(R"(
        WITH bills AS (
            SELECT b.rq, b.bh, b.types, k.due AS factor, k.due * ifnull(account_rec, 0) AS total,
                   k.settled * ifnull(ready_money, 0) AS settled, k.due = 0 AND k.settled > 0 AS is_loan
            FROM bill b INDEXED BY bill_party CROSS JOIN bill_kinds k ON k.types = b.types
            WHERE b.cac_name = :cac_name AND b.khmc = :khmc AND k.ledger = '%1'
                AND b.rq >= :first AND b.rq < :end AND :empname IN ('', b.empname)),
        records AS (
            SELECT id, rq, bh, types, ready_money FROM %1 INDEXED BY %1_party
            WHERE cac_name = :cac_name AND khmc = :khmc AND :empname IN ('', empname)),
        entries(moment, number, place, types, due, paid, spmc, ggdw, sl, price, zk, zkje) AS (
            SELECT '', '', 0, '上期结转', ifnull(sum(ready_money), 0), 0, NULL, NULL, NULL, NULL, NULL, NULL
            FROM records WHERE rq < :first
            UNION ALL
            SELECT rq, '', id, types, ifnull(ready_money, 0), 0, NULL, NULL, NULL, NULL, NULL, NULL
            FROM records WHERE bh = '期初%2' AND rq >= :first AND rq < :end
            UNION ALL
            SELECT rq, bh, -1, types, iif(is_loan, settled, total), iif(is_loan, 0, -settled),
                   NULL, NULL, NULL, NULL, NULL, NULL
            FROM bills
            UNION ALL
            SELECT b.rq, b.bh, ifnull(l.idbh, l.id), NULL, NULL, NULL,
                   spmc, ggdw, factor * sl, %3, nullif(zk, 1), factor * zkje
            FROM bills b CROSS JOIN bill_line l INDEXED BY bill_line_bill ON l.cac_name = :cac_name AND l.bh = b.bh)
        SELECT *, iif(types IS NULL, NULL, nullif(moment, '')) AS rq, iif(types IS NULL, NULL, number) AS bh,
               iif(types IS NULL, NULL, sum(round(due - paid, 6)) OVER (ORDER BY moment, number, place)) AS balance
        FROM entries ORDER BY moment, number, place)").arg(side.table, side.name, side.price);
    return with_goods(grid(QString(side.table) + "_statement", sql)
            .column("rq", "日期", date_format)
            .column("bh", "单据编号").width(124)
            .column("types", "摘要").width(90), side)
        .column("due", side.due, amount_format).width(104).total()
        .column("paid", side.paid, amount_format).width(104).total()
        .column("balance", "结欠金额", amount_format).width(110).total("sum(due for all) - sum(paid for all)");
}
// clang-format on

/// A party's records, or its statement in their place.
class statement_window : public report_window {
public:
    explicit statement_window(const report &record) : report_window(record)
    {
        connect(&rows, &datawindow::clicked, this, [this](int row) {
            if (row >= 0 && shows_records())
                hint.setText("提示：双击单据编号修改编辑单据内容。");
        });
        // Printing the statement leads back to the records as they were listed.
        connect(print_button, &QPushButton::clicked, this, [this] {
            if (!shows_records())
                show_page(records_page, records_asked);
        });
    }

    QString heading() const override { return shows_records() ? record.title : "对账单"; }

    void show_statement()
    {
        if (shows_records())
            records_asked = asked();
        show_page(statement_page);
    }

private:
    static constexpr int records_page = 0, statement_page = 1;
    bool shows_records() const { return &page() == &record.pages[records_page]; }

    arguments records_asked;
};

void show_statement(report_window &shown) { static_cast<statement_window &>(shown).show_statement(); }

// clang-format off
report account_of(const ledger &side, const char *title, const definition &records, const definition &lines,
                  const definition &statement)
{
    return {
        .title = title, .choosers = {chooser_of::operators()}, .keys = {{"khmc", side.party}},
        .pages = {{.rows = &records, .lines = &lines,
                   .hint = "提示：双击单据编号修改单据明细。生成对账单报表前请先选择查询日期范围。",
                   .bills = &rules::statement},
                  {.rows = &statement, .hint = "提示：点击‘查询’按钮返回上一页面。"}},
        .buttons = {{"生成对账单(&Z)", show_statement}}, .opened = query_all_dates};
}

const definition receivable_records = records_of(receivables), payable_records = records_of(payables),
                 receivable_lines = lines_of(receivables), payable_lines = lines_of(payables),
                 receivable_statement = statement_of(receivables), payable_statement = statement_of(payables);

const register_report one_customer("w_report_cred",
    account_of(receivables, "应收款明细", receivable_records, receivable_lines, receivable_statement),
    subclass<statement_window>);
const register_report one_supplier("w_report_debt",
    account_of(payables, "应付款明细", payable_records, payable_lines, payable_statement),
    subclass<statement_window>);
// clang-format on

}
