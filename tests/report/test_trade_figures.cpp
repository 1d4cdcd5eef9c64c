// What the lists of purchases and sales show of the story's books.
#include "support/reports.h"

namespace {

// clang-format off
const figures_case cases[] = {
    {.name = "purchases", .window = "w_ware_stock_query_dj", .days = story::all_days,
     .columns = "rq khmc account_rec ready_money",
     .rows = {"10-02 合作社 13000 10000", "10-10 粮站 6800 7000", "11-01 粮站 7450 0"}},
    {.name = "purchases_of_a_supplier_up_to_the_last_day", .window = "w_ware_stock_query_dj",
     .days = {{2026, 10, 1}, {2026, 10, 10}}, .choices = {{"khmc", "粮站"}}, .columns = "rq", .rows = {"10-10"}},
    {.name = "half_a_name_finds_nothing", .window = "w_ware_stock_query_dj", .days = story::all_days,
     .choices = {{"khmc", "粮"}}, .columns = "rq"},
    {.name = "sales", .window = "w_ware_sales_query_dj", .days = story::all_days,
     .columns = "rq khmc account_rec ready_money ywy",
     .rows = {"10-05 面馆 2280 2000 小王", "10-08 养殖场 8500 9000 小李", "10-22 合作社 5000 1000 小王",
              "11-10 面馆 3750 750 小王", "11-12 合作社 12800 12800 小李", "11-30 养殖场 500 500 小李"}},
    {.name = "sales_of_today_at_first", .window = "w_ware_sales_query_dj", .columns = "rq", .rows = {"11-30"}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(trade, story_figures, testing::ValuesIn(cases), case_name);

// The reports stand on these; a fault in the loader shows here first.
TEST_F(story_test, the_books_hold_the_costs_debts_and_money_worked_out_by_hand)
{
    const auto listed = [](const QString &select) {
        QStringList rows;
        for (const record &row : SQLCA.all(select))
            rows.append(row[0].text() + ' ' + row[1].text());
        return rows.join(", ");
    };
    const QString sums = "SELECT %1, sum(%2) AS s FROM %3 WHERE cac_name = :cac_name GROUP BY 1 HAVING s ORDER BY 1";
    EXPECT_EQ(listed("SELECT substr(bh, 12), abs(xscb) FROM bill_line "
                     "WHERE cac_name = :cac_name AND types LIKE '销售%' ORDER BY bh, idbh"),
              "06 1.8, 07 1.25, 07 0.8, 13 1.95, 18 0.8, 22 2, 23 1.3, 32 0.8");
    EXPECT_EQ(listed(sums.arg("khmc", "ready_money", "receivable")), "养殖场 -450, 合作社 4000, 李师傅 500, 面馆 2480");
    EXPECT_EQ(listed(sums.arg("khmc", "ready_money", "payable")), "互助会 20000, 合作社 2000, 王农户 400, 粮站 3950");
    EXPECT_EQ(listed(sums.arg("itemmc", "ready_money", "money_move")), "现金 5530, 银行 72800");
    EXPECT_EQ(listed(sums.arg("spmc", "deposit", "bill_line")), "稻谷 900");
}

}
