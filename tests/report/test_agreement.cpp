// After random bills on top of the story, reports that tell of the same thing say the same.
#include "support/random_books.h"
#include "support/reports.h"

namespace {

const story::days september{story::all_days.first, story::october.first.addDays(-1)};

/// Opens a report, chooses and queries it.
report_window &queried(const QString &name, const story::days &days = story::all_days, const arguments &choices = {})
{
    report_window &shown = *open_report(name);
    shown.set_period(days.first, days.last);
    for (const auto &[chooser, text] : choices.asKeyValueRange())
        shown.field(chooser).set_text(text.text());
    shown.query();
    return shown;
}

/// The sums of a column for each value of an expression, as "小麦 12.5"; none for those that come to 0.
QStringList sums(const report_window &shown, const char *column, const char *key = "'all'")
{
    std::map<QString, number> by_key;
    for (int row = 0; row < shown.rows.row_count(); ++row) {
        number &sum = by_key[shown.rows.evaluate(key, row).text()];
        sum = sum.or_zero() + shown.rows.num(row, column).or_zero();
    }
    QStringList listed;
    for (const auto &[name, sum] : by_key)
        if (stored(sum) != 0)
            listed.append(name + ' ' + stored(sum).text());
    EXPECT_FALSE(listed.isEmpty()) << "nothing to compare in " << column << " of " << shown.record.title;
    return listed;
}

double total(const report_window &shown, const char *column)
{
    return sums(shown, column).value(0).section(' ', 1).toDouble();
}

double last(const report_window &shown, const char *column)
{
    EXPECT_GT(shown.rows.row_count(), 0) << shown.record.title;
    return shown.rows.num(shown.rows.row_count() - 1, column).real();
}

double of_month(QDate day, const char *column)
{
    const datastore &months = queried("w_report_month_query").rows;
    return months.num(months.find_row("rq = " + quoted(day.toString("yyyyMM"))), column).real();
}

constexpr double residue = 0.0001; // of rows that are rounded to six places each

void expect_stock_agrees()
{
    const char *overview = "w_stock_sales_group", *movement = "w_stock_sales_group_count";
    const QStringList by_name = sums(queried(overview), "sl", "spmc");
    EXPECT_EQ(sums(queried(overview, story::all_days, {{"view", "按商品明细查询"}}), "sl", "spmc"), by_name);
    for (const char *places : {"w_stock_sales_query_mdmc", "w_stock_sales_query_spmc", "w_stock_sales_query_splb"})
        EXPECT_EQ(sums(queried(places), "sl", "spmc"), by_name) << places;
    EXPECT_EQ(sums(queried("w_stock_sales_splb"), "kcsl", "spmc"), by_name);

    for (const char *mdmc : {"", "东库", "西库", "二号库"}) {
        SCOPED_TRACE(mdmc);
        const arguments in{{"mdmc", mdmc}};
        const QStringList held = sums(queried("w_stock_sales_query_mdmc", story::all_days, in), "sl", "spmc");
        EXPECT_EQ(sums(queried(movement, story::november, in), "qmsl", "spmc"), held);
        const QStringList carried = sums(queried(movement, {september.first, story::october.last}, in), "qmsl", "spmc");
        EXPECT_EQ(sums(queried(movement, story::november, in), "qcsl", "spmc"), carried);
        EXPECT_EQ(queried(movement, story::all_days, in).rows.find_row("qcsl <> 0"), -1) << "before the first bill";
    }
}

void expect_sales_agree(const story::days &month)
{
    SCOPED_TRACE(month.first.month());
    const report_window &daily = queried("w_ware_sales_date", month);
    const double amount = total(daily, "xsje"), profit = total(daily, "je_cha"), billed = total(daily, "je_sum");
    for (const char *view : {"按销售金额查询", "按销售数量查询", "按业务员查询", "按仓库查询", "按客户查询",
                             "按供货商查询", "按分类查询", "按ABCZ法分析"}) {
        const report_window &analysis = queried("w_stock_sales_query_gro", month, {{"view", view}});
        ASSERT_STREQ(analysis.page().name, view);
        EXPECT_NEAR(total(analysis, "xsje"), amount, residue) << view;
        EXPECT_NEAR(total(analysis, "gro_pro"), profit, residue) << view;
    }
    for (const char *view : {"按分类查询", "按往来单位查询", "按仓位查询"})
        EXPECT_NEAR(total(queried("w_ware_sales_khmc", month, {{"view", view}}), "xsje"), amount, residue) << view;
    EXPECT_NEAR(total(queried("w_stock_sales_query", month), "xsje"), amount, residue);
    EXPECT_NEAR(of_month(month.first, "money_ml"), profit, residue);

    // These read the bills' rounded totals.
    EXPECT_NEAR(of_month(month.first, "money_xsje"), billed, residue);
    EXPECT_NEAR(total(queried("w_report_day_query", month), "xsje"), billed, residue);
    EXPECT_NEAR(total(queried("w_report_in_ex_khmc", month), "je_sales"), billed, residue);
}

void expect_funds_agree(const story::days &month)
{
    const double funds = total(queried("w_report_day_bank_query", month), "money_sum");
    EXPECT_NEAR(last(queried("w_report_day_query", month), "je_cha"), funds, residue);
    EXPECT_NEAR(of_month(month.first, "money_sum"), funds, residue);
    if (const QDate next = month.last.addDays(1); next < today()) {
        EXPECT_NEAR(of_month(next, "money_account"), funds, residue);
        EXPECT_NEAR(total(queried("w_report_day_bank_query", {next, today()}), "money_account"), funds, residue);
    }
}

struct ledger {
    const char *table, *balances, *statement, *of_day, *of_month, *of_party;
};
constexpr ledger ledgers[] = {
    {"receivable", "w_report_cred_group", "w_report_cred", "je_cred", "money_cred", "cred_money"},
    {"payable", "w_report_debt_group", "w_report_debt", "je_debt", "money_debt", "debt_money"}};

void expect_changes_agree(const ledger &side, const story::days &month)
{
    SCOPED_TRACE(side.table);
    const double change = total(queried(side.balances, month), "ready_money");
    EXPECT_NEAR(total(queried("w_report_day_query", month), side.of_day), change, residue);
    EXPECT_NEAR(of_month(month.first, side.of_month), change, residue);
    EXPECT_NEAR(total(queried("w_report_in_ex_khmc", month), side.of_party), change, residue);
}

void expect_statements_agree(const ledger &side)
{
    const datastore &balances = queried(side.balances).rows;
    EXPECT_GE(balances.row_count(), 4);
    for (int row = 0; row < balances.row_count(); ++row) {
        const QString khmc = balances.text(row, "khmc");
        SCOPED_TRACE(khmc.toStdString() + ' ' + side.table);
        const QString ledger_sum = "SELECT sum(ready_money) FROM %1 WHERE khmc = ? AND cac_name = :cac_name";
        const double owed = SQLCA.get(ledger_sum.arg(side.table), khmc).real();
        EXPECT_NEAR(balances.num(row, "ready_money").real(), owed, residue);
        for (const story::days &days : {story::all_days, story::november}) {
            report_window &statement = *open_report(side.statement, {{"khmc", khmc}});
            statement.set_period(days.first, days.last);
            statement.show_page(1);
            statement.narrow("not isnull(balance)");
            EXPECT_NEAR(last(statement, "balance"), owed, residue);
        }
    }
}

void expect_deposits_agree()
{
    const char *deposits = "w_stock_storage_group";
    const QStringList by_product = sums(queried(deposits), "sl", "spmc");
    const double all = total(queried(deposits), "sl");
    EXPECT_EQ(sums(queried(deposits, story::all_days, {{"view", "按客户明细查询"}}), "sl", "spmc"), by_product);
    EXPECT_NEAR(total(queried("w_ware_storage_date"), "xssl"), all, residue);
}

TEST_F(story_test, reports_agree_after_any_order_of_bills)
{
    const random_books entered;
    dialog_answerer = [](QDialog &) { return int(no); };
    expect_stock_agrees();
    expect_deposits_agree();
    expect_sales_agree(story::october);
    expect_sales_agree(story::november);
    for (const ledger &side : ledgers)
        expect_statements_agree(side);
    for (const story::days &month : {september, story::october, story::november}) {
        SCOPED_TRACE(month.first.month());
        expect_funds_agree(month);
        for (const ledger &side : ledgers)
            expect_changes_agree(side, month);
    }
}

}
