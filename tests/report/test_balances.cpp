// Balances and statements of the story's parties.
#include "print/w_print_preview.h"
#include "support/paper.h"
#include "support/reports.h"
#include "support/xls_reader.h"

namespace {

constexpr char customers[] = "w_report_cred_group", suppliers[] = "w_report_debt_group",
               with_payables[] = "是否与应付款账目相冲抵?", with_receivables[] = "是否与应收款账目相冲抵?";

void as_opened(report_window &) {}
void make_statement(report_window &shown) { shown.record.buttons.front().action(shown); }

/// Without days it is the list that the window opens with.
figures_case balances(const char *name, const char *window, story::days days, QMessageBox::StandardButton netted,
                      const QStringList &rows)
{
    const char *question = window == customers ? with_payables : with_receivables;
    figures_case made{.name = name, .window = window, .days = days, .columns = "khmc ready_money", .rows = rows};
    if (days.first.isValid())
        made.answers.emplace_back(question, netted == yes ? no : yes);
    else
        made.then = as_opened;
    made.answers.emplace_back(question, netted);
    return made;
}

// clang-format off
const figures_case cases[] = {
    balances("receivables", customers, {}, no, {"合作社 4000", "李师傅 500", "面馆 2480", "养殖场 -450"}),
    balances("receivables_netted", customers, {}, yes, {"合作社 2000", "李师傅 500", "面馆 2480", "养殖场 -450"}),
    balances("receivables_october", customers, story::october, no, {"合作社 4000", "面馆 -520", "养殖场 -300"}),
    balances("receivables_october_netted", customers, story::october, yes, {"合作社 1000", "面馆 -520", "养殖场 -300"}),
    balances("receivables_november", customers, story::november, no, {"李师傅 500", "面馆 2000", "养殖场 -150"}),
    balances("payables", suppliers, {}, no, {"合作社 2000", "互助会 20000", "粮站 3950", "王农户 400"}),
    balances("payables_netted", suppliers, {}, yes, {"合作社 -2000", "互助会 20000", "粮站 3950", "王农户 400"}),
    balances("payables_october", suppliers, story::october, no,
             {"供电所 200", "合作社 3000", "互助会 20000", "粮站 -200"}),
    balances("payables_october_netted", suppliers, story::october, yes,
             {"供电所 200", "合作社 -1000", "互助会 20000", "粮站 -200"}),
    balances("payables_november", suppliers, story::november, no,
             {"供电所 -200", "合作社 -1000", "粮站 2150", "王农户 400"}),

    {.name = "records_of_a_customer", .window = "w_report_cred", .keys = {{"khmc", "面馆"}}, .then = as_opened,
     .columns = "rq types ready_money",
     .rows = {"09-30 期初应收款 1000", "10-05 销售 280", "10-15 收回欠款 -800", "11-08 预收货款 -1000", "11-10 销售 3000"}},
    {.name = "records_of_a_supplier", .window = "w_report_debt", .keys = {{"khmc", "粮站"}}, .then = as_opened,
     .columns = "rq types ready_money",
     .rows = {"09-30 期初应付款 2000", "10-10 进货 -200", "11-01 进货 7450", "11-05 库存退货 -300", "11-06 支付欠款 -5000"}},
    {.name = "records_have_the_memo_of_their_bill", .window = "w_report_cred", .days = {{2026, 10, 5}, {2026, 10, 5}},
     .keys = {{"khmc", "面馆"}}, .columns = "demo", .rows = {"累计应收款金额：1280"}},
    {.name = "statement", .window = "w_report_cred", .days = story::november, .keys = {{"khmc", "面馆"}},
     .then = make_statement, .columns = "types spmc zkje due paid balance",
     .rows = {"上期结转 - - 480 0 480", "预收货款 - - 0 1000 -520", "销售 - - 3750 750 2480", "- 面粉 3750 - - -"}},
    {.name = "statement_with_a_bill_paid_in_full", .window = "w_report_cred", .days = story::november,
     .keys = {{"khmc", "合作社"}}, .then = make_statement, .columns = "types due paid balance",
     .rows = {"上期结转 4000 0 4000", "销售 12800 12800 4000", "- - - -"}},
    {.name = "statement_of_a_buy_back", .window = "w_report_debt", .days = {{2026, 11, 14}, {2026, 11, 14}},
     .keys = {{"khmc", "王农户"}}, .then = make_statement, .columns = "types sl price due paid balance",
     .rows = {"上期结转 - - 0 0 0", "代储收购 - - 1400 1000 400", "- 1000 1.4 - - -"}},
    {.name = "statement_of_a_loan", .window = "w_report_debt", .days = story::october, .keys = {{"khmc", "互助会"}},
     .then = make_statement, .columns = "types due paid balance",
     .rows = {"上期结转 0 0 0", "借入款项 20000 0 20000"}},

    {.name = "collections", .window = "w_report_in_ex_emp", .days = story::all_days,
     .columns = "rq khmc ready_money", .rows = {"10-15 面馆 800"}},
    {.name = "collections_of_another_operator", .window = "w_report_in_ex_emp", .days = story::all_days,
     .choices = {{"empname", "无此人"}}, .columns = "khmc"},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(balances, story_figures, testing::ValuesIn(cases), case_name);

using statements = story_test;

TEST_F(statements, end_with_the_balance_of_the_row_that_opened_them)
{
    for (const auto &[list, question, detail] :
         {std::tuple{customers, with_payables, "w_report_cred"}, {suppliers, with_receivables, "w_report_debt"}}) {
        hands.expect(question, no);
        report_window &all = open(list);
        ASSERT_EQ(all.rows.row_count(), 4);
        for (int row = 0; row < all.rows.row_count(); ++row) {
            all.rows.go_to(row);
            QTest::keyClick(&all.rows, Qt::Key_Return);
            auto &one = opened<report_window>(detail);
            for (const story::days &days : {story::all_days, story::november}) {
                one.set_period(days.first, days.last);
                make_statement(one);
                EXPECT_EQ(one.rows.evaluate(one.rows.shown().find("balance_total")->text, 0).num(),
                          all.rows.num(row, "ready_money"))
                    << one.coverage().toStdString();
            }
        }
    }
}

TEST_F(statements, an_operator_restricts_both_sides_of_the_netting_and_a_period_heads_the_change)
{
    SQLCA.execute("UPDATE receivable SET empname = '小张' WHERE cac_name = :cac_name AND khmc = '合作社'");
    hands.expect(with_payables, no);
    report_window &shown = open(customers);
    const auto heading = [&] { return shown.rows.caption(*shown.rows.shown().find("ready_money_t")); };
    EXPECT_EQ(heading(), "应收款余额");

    shown.set_period(story::october.first, story::october.last);
    shown.field("empname").set_text("小张");
    hands.expect(with_payables, yes);
    shown.query();
    shown.read_again(); // asks nothing
    EXPECT_EQ(rows_of(shown.rows, "khmc ready_money"), QStringList("合作社 4000"));
    EXPECT_EQ(heading(), "本期发生额");
    EXPECT_EQ(shown.coverage(), "已冲抵：应付款　操作员：小张　日期：2026-10-01 至 2026-10-31");
}

TEST_F(statements, printing_one_leads_back_to_the_records_and_an_empty_list_says_so_on_paper)
{
    paper_tray tray;
    report_window &shown = open("w_report_cred", {}, {{"khmc", "面馆"}});
    const auto paper = [&] {
        hands.expect("w_print_preview", [](QDialog &preview) {
            dynamic_cast<w_print_preview &>(preview).cb_print.click();
            return QDialog::Accepted;
        });
        shown.print_button->click();
        return std::exchange(tray.jobs, {}).at(0).pages().join("");
    };
    const QString nothing_found = "没有符合条件的查询结果";
    make_statement(shown);
    const QString statement = paper();
    EXPECT_TRUE(statement.contains("上期结转") && !statement.contains(nothing_found)) << statement.toStdString();
    EXPECT_EQ(rows_of(shown.rows, "ready_money"), QStringList({"1000", "280", "-800", "-1000", "3000"}));

    shown.query_button->click();
    EXPECT_TRUE(paper().contains(nothing_found));
}

TEST_F(statements, a_workbook_says_whose_it_is_and_keeps_purchase_prices_hidden)
{
    hide_costs();
    report_window &shown = open("w_report_debt", story::november, {{"khmc", "粮站"}});
    make_statement(shown);
    hands.expect("请选择输出到文件名:", choosing_file(file("statement.xls")));
    shown.excel_button->click();
    const QJsonObject sheet = read_xls(file("statement.xls"))["sheets"].toObject().begin()->toObject();
    EXPECT_EQ(sheet["A1"]["value"], "对账单");
    EXPECT_EQ(sheet["A2"]["value"], "供货商：粮站　日期：2026-11-01 至 2026-11-30");
    QList<double> numbers;
    for (const QJsonValue &cell : sheet)
        numbers.append(cell["value"].toDouble());
    EXPECT_TRUE(numbers.contains(3950));
    for (const double cost : {1.4, 7000.0, 7050.0})
        EXPECT_FALSE(numbers.contains(cost)) << cost;
}

}
