// What the reports on money, parties, days and months show of the story's books.
#include "support/reports.h"

namespace {

void open_first_row(report_window &shown)
{
    shown.query();
    QTest::keyClick(&shown.rows, Qt::Key_Return);
}

// clang-format off
const figures_case cases[] = {
    {.name = "funds_of_october", .window = "w_report_day_bank_query", .days = story::october,
     .columns = "itemmc money_account money_income money_outlay money_sum",
     .rows = {"现金 5000 4130 3400 5730", "银行 50000 32000 17000 65000"}},
    {.name = "funds_of_november", .window = "w_report_day_bank_query", .days = story::november,
     .columns = "itemmc money_account money_income money_outlay money_sum",
     .rows = {"现金 5730 1650 1850 5530", "银行 65000 13800 6000 72800"}},
    {.name = "funds_of_days_the_wrong_way_round", .window = "w_report_day_bank_query",
     .days = {story::november.first, story::october.first},
     .columns = "itemmc money_account money_income money_sum", .rows = {"现金 5730 0 5730", "银行 65000 0 65000"}},
    {.name = "sheet", .window = "w_account_sort",
     .columns = "item this_month last_month ever",
     .rows = {"销售 14050 12000 26050", "退货及代储收款 200 30 230", "收入合计 15450 33130 48580",
              "退货及代储付款 1050 0 1050", "支出合计 7850 17400 25250", "资金余额 78330 70730 78330",
              "应收款 2350 3180 6530", "应付款 1350 23000 26350"},
     .some_rows = true},
    {.name = "sheet_that_stood_open_over_the_end_of_a_month", .window = "w_account_sort",
     .then = [](report_window &) {
         today_stand_in = today().addMonths(1);
         open_window("w_account_sort");
     },
     .columns = "item this_month last_month", .rows = {"销售 0 14050", "资金余额 78330 78330"}, .some_rows = true},

    {.name = "parties_of_october", .window = "w_report_in_ex_khmc", .days = story::october,
     .columns = "khmc je_sales je_stock money_income money_outlay cred_money debt_money",
     .rows = {"供电所 0 0 0 400 0 200", "合作社 5000 13000 1000 10000 4000 3000", "粮站 0 6800 0 7000 0 -200",
              "面馆 2280 0 2800 0 -520 0", "养殖场 8500 0 9300 0 -300 0"},
     .some_rows = true},
    {.name = "parties_of_november", .window = "w_report_in_ex_khmc", .days = story::november,
     .columns = "khmc je_sales je_stock money_income money_outlay cred_money debt_money",
     .rows = {"合作社 12800 0 12800 1000 0 -1000", "面馆 3750 0 1750 0 2000 0", "王农户 0 1400 100 1000 0 400",
              "养殖场 300 0 500 50 -150 0"},
     .some_rows = true},
    {.name = "one_kind_of_party", .window = "w_report_in_ex_khmc", .days = story::october,
     .then = [](report_window &shown) { shown.query(), shown.choose("flag", "客户"), shown.choose("flag", "收支科目"); },
     .columns = "khmc money_outlay", .rows = {"供电所 400"}},
    {.name = "a_party_of_two_kinds_stands_under_either", .window = "w_report_in_ex_khmc", .days = story::october,
     .then = [](report_window &shown) { shown.query(), shown.choose("flag", "客户"); },
     .columns = "khmc flag je_sales", .rows = {"合作社 客户 5000"}, .some_rows = true},
    {.name = "a_party_of_two_kinds_stands_under_the_other", .window = "w_report_in_ex_khmc", .days = story::october,
     .choices = {{"flag", "供货商"}}, .columns = "khmc", .rows = {"合作社", "互助会", "粮站"}},
    {.name = "a_word_that_is_no_kind_lists_no_party", .window = "w_report_in_ex_khmc", .days = story::october,
     .choices = {{"flag", "供应商"}}, .columns = "khmc"},
    {.name = "bills_of_a_party", .window = "w_report_in_ex_khmc", .days = story::all_days,
     .then = [](report_window &shown) {
         shown.query();
         shown.rows.go_to(shown.rows.find_row("khmc = '王农户'"));
         QTest::keyClick(&shown.rows, Qt::Key_Return);
     },
     .columns = "types money_sum money_income money_outlay",
     .rows = {"代储入库 4200 30 -", "代储收购 1400 - 1000", "代储收购 0 - -", "兑换粮食 1500 100 -"}},

    {.name = "days", .window = "w_report_day_query", .days = story::all_days,
     .columns = "rq je_cha xsje xsje_ys income income_ys jhje jhje_yf outlay outlay_yf",
     .rows = {"10-02 45000 0 0 0 0 13000 3000 0 0", "10-05 47000 2280 280 0 0 0 0 0 0",
              "10-08 56000 8500 -500 0 0 0 0 0 0", "10-10 49000 0 0 0 0 6800 -200 0 0",
              "10-18 49400 0 0 0 0 0 0 600 200", "10-31 70730 0 0 500 200 0 0 0 0",
              "11-01 70730 0 0 0 0 7450 7450 0 0", "11-03 70680 -200 -150 0 0 0 0 0 0",
              "11-05 70780 0 0 0 0 -400 -300 0 0", "11-10 67530 3750 3000 0 0 0 0 0 0",
              "11-14 79330 0 0 0 0 1400 400 0 0", "11-22 78130 0 0 200 0 0 0 0 0",
              "11-24 77830 0 0 0 0 0 0 100 -200", "11-30 78330 500 0 0 0 0 0 0 0"},
     .some_rows = true},
    {.name = "days_with_bills_or_opening_debts", .window = "w_report_day_query", .days = {{2026, 9, 1}, {2026, 10, 5}},
     .columns = "rq djsl je_qc je_sumin je_sumout je_cred je_debt",
     .rows = {"09-30 0 55000 0 0 1000 2000", "10-02 1 55000 0 13000 0 3000", "10-05 1 55000 2280 0 280 0"}},
    {.name = "days_carry_the_funds_from_before", .window = "w_report_day_query",
     .days = {{2026, 10, 26}, {2026, 11, 1}},
     .columns = "rq je_cha je_sumin", .rows = {"10-31 70730 500", "11-01 70730 0"}},
    {.name = "a_day_shows_no_cost_of_a_transfer", .window = "w_report_day_query_mx", .keys = {{"rq", "2026-10-12"}},
     .columns = "types money_sum", .rows = {"库存调拨 -"}},
    {.name = "a_cash_bill_amounts_to_what_is_due", .window = "w_report_day_query_mx", .keys = {{"rq", "2026-10-18"}},
     .choices = {{"khmc", "供电所"}}, .columns = "types money_sum money_outlay", .rows = {"营业费用 600 400"}},
    {.name = "a_day_of_one_party", .window = "w_report_day_query_mx", .keys = {{"rq", "2026-09-30"}},
     .choices = {{"khmc", "粮站"}}, .columns = "types money_sum", .rows = {"期初应付款 2000"}},
    {.name = "a_day_opens_with_all_parties", .window = "w_report_day_query_mx", .keys = {{"rq", "2026-10-05"}},
     .then = [](report_window &shown) { shown.read_again(); }, .columns = "khmc", .rows = {"面馆"}},
    {.name = "an_empty_party_means_bills_without_one", .window = "w_report_day_query_mx",
     .keys = {{"rq", "2026-10-05"}}, .columns = "khmc"},
    {.name = "months", .window = "w_report_month_query",
     .columns = "rq money_account money_sum money_xsje money_qtsr money_jhje money_qtzc money_cred money_debt money_ml",
     .rows = {"202609 0 55000 0 0 0 0 1000 2000 0", "202610 55000 70730 15780 500 19800 600 3180 23000 3030",
              "202611 70730 78330 16850 200 8450 100 2350 1350 3210"}},
    {.name = "one_month_keeps_its_funds", .window = "w_report_month_query", .choices = {{"year", "202611"}},
     .columns = "money_account money_income money_outlay", .rows = {"70730 17050 8550"}},

    {.name = "sales_by_day", .window = "w_ware_sales_date", .days = story::all_days,
     .columns = "rq xssl xsje je_sum je_income je_cha",
     .rows = {"10-05 1000 2280 2280 2000 480", "10-08 6000 8500 8500 9000 1450", "10-22 2000 5000 5000 1000 1100",
              "11-03 -200 -200 -200 -50 -40", "11-10 1500 3750 3750 750 750", "11-12 8000 12800 12800 12800 2400",
              "11-30 500 500 500 500 100"}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(business, story_figures, testing::ValuesIn(cases), case_name);

using daily_business = story_test;

TEST_F(daily_business, amounts_of_millions_keep_their_last_digit_in_the_narrow_columns)
{
    const auto picture_with = [](double funds) {
        SQLCA.execute("UPDATE money_journal SET ready_money = iif(itemmc = '现金', ?, 0) "
                      "WHERE cac_name = :cac_name AND bh = '期初现金'",
                      funds);
        report_window &shown = open("w_report_day_query", story::october);
        shown.resize(shown.sizeHint());
        QApplication::processEvents();
        return shown.rows.grab().toImage();
    };
    const QImage first = picture_with(123456789.01);
    EXPECT_EQ(picture_with(123456789.01), first);
    EXPECT_NE(picture_with(123456789.02), first);
}

using daily_sales = story_test;

TEST_F(daily_sales, a_day_opens_its_lines_and_they_narrow_to_a_customer_or_a_product)
{
    report_window &days = open("w_ware_sales_date");
    days.set_period({2026, 10, 8}, {2026, 10, 31});
    open_first_row(days);
    auto &day = opened<report_window>("w_ware_sales_date_mx");
    EXPECT_EQ(day.coverage(), "销售日期：2026-10-08");
    EXPECT_EQ(rows_of(day.rows, "spmc xsje"), QStringList({"小麦 7500", "麸皮 1000"}));

    day.choose("khmc", "面馆");
    day.query();
    EXPECT_EQ(day.rows.row_count(), 0);
    day.choose("spmc", "麸皮");
    day.query();
    EXPECT_EQ(day.field("khmc").text(), "--");
    EXPECT_EQ(rows_of(day.rows, "khmc spmc"), QStringList("养殖场 麸皮"));

    days.rows.go_to(1);
    QTest::keyClick(&days.rows, Qt::Key_Return);
    EXPECT_EQ(rows_of(day.rows, "khmc spmc"), QStringList("合作社 面粉"));
}

}
