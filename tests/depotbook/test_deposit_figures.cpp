// What the lists and reports of deposits and exchanges show of the story's books.
#include "support/reports.h"

namespace {

constexpr char hide_zero[] = "是否隐藏库存数量为零的商品？";
const arguments exchange_day{{"first", "2026-11-18"}, {"end", "2026-11-19"}};

// clang-format off
const figures_case cases[] = {
    {.name = "deposit_bills", .window = "w_ware_stock_storage_query_dj", .days = story::all_days,
     .columns = "rq khmc account_rec ready_money", .rows = {"10-20 王农户 4200 30"}},
    {.name = "buy_back_bills", .window = "w_ware_stock_storagereback_query_dj", .days = story::all_days,
     .columns = "rq account_rec ready_money", .rows = {"11-14 1400 1000", "11-15 0 0"}},
    {.name = "exchange_bills", .window = "w_ware_sales_storage_query_dj", .days = story::november,
     .choices = {{"khmc", "王农户"}}, .columns = "rq account_rec ready_money", .rows = {"11-18 1500 100"}},

    {.name = "deposit_lines_by_part_of_a_name", .window = "w_ware_stock_storage_query", .days = story::october,
     .choices = {{"spmc", "稻"}}, .columns = "khmc spmc sl spjj jhje", .rows = {"王农户 稻谷 3000 1.4 4200"}},
    {.name = "deposit_lines_want_the_whole_client", .window = "w_ware_stock_storage_query", .days = story::october,
     .choices = {{"khmc", "王"}}, .columns = "khmc", .rows = {}},
    {.name = "buy_back_lines", .window = "w_ware_stock_storagereback_query", .days = story::november,
     .columns = "business sl jhje", .rows = {"代储收购 1000 1400", "取粮 500 0"}},
    {.name = "exchange_lines_of_one_direction", .window = "w_ware_sales_storage_query", .days = story::november,
     .choices = {{"flag", "兑入商品"}}, .columns = "flag2 sl_in tzje", .rows = {"代储加工 600 840", "来粮加工 400 560"}},

    {.name = "by_product_whatever_the_client", .window = "w_stock_storage_group", .choices = {{"khmc", "面馆"}},
     .answers = {{hide_zero, yes}}, .columns = "spfl spmc flag1 sl je", .rows = {"原粮 稻谷 - 900 1260"}},
    {.name = "choosing_a_client_goes_by_client", .window = "w_stock_storage_group",
     .answers = {{hide_zero, no}},
     .then = [](report_window &shown) { shown.choose("khmc", "农户"), shown.query(); },
     .columns = "spmc flag1 sl je", .rows = {"稻谷 王农户 900 1260"}},
    {.name = "so_does_a_client_that_is_typed_and_not_yet_left", .window = "w_stock_storage_group",
     .answers = {{hide_zero, no}},
     .then = [](report_window &shown) { shown.field("khmc").setEditText("农户"), shown.query_button->click(); },
     .columns = "spmc flag1 sl je", .rows = {"稻谷 王农户 900 1260"}},
    {.name = "a_client_without_deposits", .window = "w_stock_storage_group",
     .choices = {{"view", "按客户明细查询"}, {"khmc", "面馆"}}, .answers = {{hide_zero, no}},
     .columns = "spmc", .rows = {}},
    {.name = "moves_of_a_product", .window = "w_stock_storage_group_spmc", .keys = {{"spmc", "稻谷"}},
     .columns = "rq business sl jhje",
     .rows = {"10-20 代储入库 3000 4200", "11-14 代储收购 -1000 -1400", "11-15 取粮 -500 0", "11-18 兑换粮食 -600 -840"}},
    {.name = "moves_of_another_client", .window = "w_stock_storage_group_spmc",
     .keys = {{"spmc", "稻谷"}, {"flag1", "面馆"}}, .columns = "rq", .rows = {}},

    {.name = "days", .window = "w_ware_storage_date", .days = story::all_days,
     .columns = "rq xssl xsje sl_in sl_out je_sum je_income je_cha",
     .rows = {"10-20 3000 4200 0 0 4200 30 4170", "11-14 -1000 -1400 0 0 -1400 -1000 -400", "11-15 -500 0 0 0 0 0 0",
              "11-18 -600 -840 1000 600 1500 100 1400"}},
    {.name = "a_days_filter_replaces_the_one_before", .window = "w_ware_storage_date_mx", .keys = exchange_day,
     .then = [](report_window &shown) { shown.choose("khmc", "面馆"), shown.choose("spmc", "稻"); },
     .columns = "business spmc sl deposit", .rows = {"兑入商品 稻谷 600 -600", "兑入商品 稻谷 400 0"}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(deposits, story_figures, testing::ValuesIn(cases), case_name);

using deposit_reports = story_test;

TEST_F(deposit_reports, enter_on_a_row_opens_what_stands_behind_it)
{
    report_window &days = open("w_ware_storage_date", story::all_days);
    days.sort_button->click();
    QTest::keyClick(&days.rows, Qt::Key_Return);
    const auto &day = opened<report_window>("w_ware_storage_date_mx");
    EXPECT_EQ(day.coverage(), "日期：2026-11-18");
    EXPECT_EQ(rows_of(day.rows, "spmc"), QStringList({"稻谷", "稻谷", "大米"}));

    hands.expect(hide_zero, no);
    report_window &held = open("w_stock_storage_group", {}, {{"view", "按客户明细查询"}});
    QTest::keyClick(&held.rows, Qt::Key_Return);
    const auto &moves = opened<report_window>("w_stock_storage_group_spmc");
    EXPECT_EQ(moves.coverage(), "商品名称：稻谷　客户名称：王农户");
    EXPECT_EQ(moves.rows.row_count(), 4);

    held.field("khmc").set_text("王农户");
    held.view.set_text("按商品名称查询");
    hands.expect(hide_zero, no);
    query_at_once(held);
    EXPECT_EQ(held.field("khmc").text(), "") << "it adds up all clients";
}

}
