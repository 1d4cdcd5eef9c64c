// What the stock reports show of the story's books.
#include "support/reports.h"

namespace {

// The exact text of the question that a stock query asks. The answers are matched by it, so it
// must change together with the window's wording.
constexpr char hide_zero[] = "是否隐藏库存数量为零的商品？";
constexpr char overview[] = "w_stock_sales_group", movement[] = "w_stock_sales_group_count";
// No keeps products with a stock of zero in the list, yes drops them.
const decltype(figures_case::answers) keep_zero{{hide_zero, no}}, no_zero{{hide_zero, yes}};
// Opening quantity, in, out, closing quantity and closing value, where the first plus the second
// less the third gives the fourth: 小麦 in October has 10000 + 10000 - 5000 = 15000. A transfer
// counts only when one warehouse is chosen. For 麸皮 the 1000 moved in October make 2000 out of 一号库
// and 1000 into 二号库, but over all warehouses only the 1000 sold go out.
constexpr char moved[] = "spmc qcsl insl outsl qmsl qmje";

// clang-format off
const figures_case cases[] = {
    {.name = "first_warehouse", .window = "w_stock_sales_query_mdmc", .choices = {{"mdmc", "一号库"}},
     .answers = {{hide_zero, yes}}, .columns = "spmc sl je flag1",
     .rows = {"面粉 500 1000 正常", "麸皮 1700 1360 滞销", "小麦 7000 9100 正常"}},
    {.name = "second_warehouse", .window = "w_stock_sales_query_mdmc", .choices = {{"mdmc", "二号库"}},
     .answers = {{hide_zero, no}}, .columns = "spmc sl je flag1",
     .rows = {"编织袋 1000 500 正常", "大米 400 1000 正常", "麸皮 500 400 正常", "稻谷 2000 2800 正常",
              "小麦 5000 7000 正常"}},
    {.name = "one_category_of_all_warehouses_by_quantity", .window = "w_stock_sales_query_mdmc",
     .answers = {{hide_zero, no}},
     .then = [](report_window &shown) { shown.query(), shown.choose("splb", "原粮"), shown.sort_button->click(); },
     .columns = "spmc mdmc sl", .rows = {"稻谷 二号库 2000", "小麦 二号库 5000", "小麦 一号库 7000"}},
    {.name = "by_name", .window = overview, .answers = keep_zero, .columns = "spmc sl je flag1 flag2",
     .rows = {"编织袋 1000 500 正常 -", "大米 400 1000 正常 -", "面粉 500 1000 正常 -", "麸皮 2200 1760 正常 -",
              "稻谷 2000 2800 正常 -", "小麦 12000 16100 正常 -"}},
    {.name = "in_detail", .window = overview, .choices = {{"view", "按商品明细查询"}}, .answers = keep_zero,
     .columns = "spmc mdmc sl je spjj flag1",
     .rows = {"麸皮 一号库 1700 1360 0.8 滞销", "麸皮 二号库 500 400 0.8 正常", "小麦 一号库 7000 9100 1.4 正常",
              "小麦 二号库 5000 7000 1.4 正常"}, .some_rows = true},
    {.name = "part_of_a_name", .window = "w_stock_sales_query_spmc", .choices = {{"spmc", "麦"}}, .answers = keep_zero,
     .columns = "spmc mdmc sl je", .rows = {"小麦 一号库 7000 9100", "小麦 二号库 5000 7000"}},
    {.name = "one_category", .window = "w_stock_sales_query_splb", .choices = {{"splb", "成品"}}, .answers = keep_zero,
     .columns = "spmc sl je", .rows = {"大米 400 1000", "面粉 500 1000"}},
    {.name = "category_in_a_warehouse", .window = "w_stock_sales_splb",
     .choices = {{"splb", "原粮"}, {"mdmc", "二号库"}}, .answers = no_zero, .columns = "spmc kcsl kcje",
     .rows = {"稻谷 2000 2800", "小麦 5000 7000"}},

    {.name = "moves_of_a_name", .window = "w_stock_sales_spmc", .keys = {{"view", "名称"}, {"spmc", "麸皮"}},
     .columns = "rq types mdmc jhsl spjj jhje xssl",
     .rows = {"09-30 期初库存 一号库 3000 0.8 2400 -", "10-08 销售 一号库 - - - 1000", "10-10 进货 一号库 1000 0.8 800 -",
              "10-12 库存调拨 一号库 - - - 1000", "10-12 库存调拨 二号库 1000 0.8 800 -",
              "11-03 销售退货 一号库 200 0.8 160 -", "11-05 库存退货 一号库 - - - 500", "11-30 销售 二号库 - - - 500"}},
    {.name = "moves_leave_out_what_is_the_clients", .window = "w_stock_sales_spmc",
     .keys = {{"view", "名称"}, {"spmc", "稻谷"}}, .columns = "rq sl", .rows = {"11-14 1000", "11-18 600", "11-18 400"}},

    {.name = "movement_in_october", .window = movement, .days = story::october, .answers = no_zero, .columns = moved,
     .rows = {"大米 1000 0 0 1000 2500", "面粉 2000 3000 3000 2000 4000", "麸皮 3000 1000 1000 3000 2400",
              "小麦 10000 10000 5000 15000 19000"}},
    {.name = "movement_with_a_transfer_out", .window = movement, .days = story::october,
     .choices = {{"mdmc", "一号库"}, {"splb", "副产品"}}, .answers = keep_zero, .columns = moved,
     .rows = {"麸皮 3000 1000 2000 2000 1600"}},
    {.name = "movement_with_a_transfer_in", .window = movement, .days = story::october, .choices = {{"mdmc", "二号库"}},
     .answers = no_zero, .columns = moved, .rows = {"大米 1000 0 0 1000 2500", "麸皮 0 1000 0 1000 800"}},
    {.name = "movement_in_november", .window = movement, .days = story::november, .answers = keep_zero,
     .columns = moved,
     .rows = {"编织袋 0 1000 0 1000 500", "大米 1000 0 600 400 1000", "面粉 2000 0 1500 500 1000",
              "麸皮 3000 200 1000 2200 1760", "稻谷 0 2000 0 2000 2800", "小麦 15000 5000 8000 12000 16100"}},
    {.name = "movement_ends_on_its_last_day_also_when_the_first_is_later", .window = movement,
     .days = {story::november.last, story::october.last}, .choices = {{"splb", "副产品"}}, .answers = keep_zero,
     .columns = moved, .rows = {"麸皮 3000 0 0 3000 2400"}},
    {.name = "movement_valued_from_the_lots_of_its_warehouse", .window = movement, .days = story::november,
     .choices = {{"mdmc", "一号库"}, {"splb", "原粮"}}, .answers = keep_zero, .columns = moved,
     .rows = {"小麦 15000 0 8000 7000 9100"}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(stock, story_figures, testing::ValuesIn(cases), case_name);

using stock_reports = story_test;

// Changes the story's books directly, without the windows that normally write them. The three
// texts become part of the SQL as they are: quotes inside a value must be doubled, and a condition
// with OR at its top level needs brackets of its own, as it follows an AND.
void change(const QString &table, const QString &assignment, const QString &condition)
{
    SQLCA.execute(QString("UPDATE %1 SET %2 WHERE cac_name = :cac_name AND %3").arg(table, assignment, condition));
}

// Queues the answer before the click, because the question comes up while the click is still
// running. Only for windows that will ask it. Returns the window so that a check can follow in the
// same expression.
report_window &queried(dialogs_test_hands &hands, report_window &shown, bool hides_zero = false)
{
    hands.expect(hide_zero, hides_zero ? yes : no);
    shown.query_button->click();
    return shown;
}

// Counts from the last sale of 小麦 on 2026-11-12: up to 30 days are 正常, 31 to 60 are 滞销, and from
// 61 on it is 积压. Both sides of each bound are tried.
TEST_F(stock_reports, the_status_goes_by_the_days_since_the_last_sale)
{
    report_window &shown = open(overview);
    for (const auto &[days, status] : {std::pair{30, "正常"}, {31, "滞销"}, {60, "滞销"}, {61, "积压"}}) {
        // Only the day taken as today moves, the books stay as they are. The same window is
        // queried again, so the status has to be worked out anew with each query.
        today_stand_in = QDate(2026, 11, 12).addDays(days);
        const QStringList rows = rows_of(queried(hands, shown).rows, "spmc flag1");
        // The rows come in the order of names, and the last two of six are 稻谷 and 小麦. 稻谷 has no
        // sale to count from and stays 正常 however late it gets.
        EXPECT_EQ(rows.mid(4), QStringList({"稻谷 正常", QString("小麦 ") + status})) << days;
    }
}

TEST_F(stock_reports, tell_of_stock_that_is_short_gone_or_below_zero)
{
    // 大米 has exactly 400 in stock, so reaching the minimum already counts as short. 编织袋 has 1000
    // and must not be reported.
    change("product", "kcslmin = 400", "spmc IN ('大米', '编织袋')");
    // 2000 of 面粉 were left at the end of October, so selling 2000 brings the stock to exactly 0.
    // Days are compared as text, and every day of November is greater than the shorter '2026-11'.
    change("bill_line", "sl = 2000", "spmc = '面粉' AND rq > '2026-11'");
    // Replaces the 8000 sold in November. Without that sale there would be 12000 + 8000 = 20000,
    // so 20020 leaves -20.
    change("bill_line", "sl = 20020", "spmc = '小麦' AND types = '销售' AND rq > '2026-11'");
    const char columns[] = "spmc sl je flag1 flag2";
    report_window &shown = open(overview);
    // 面粉 is short too, but its stock is 0 and the answer here is yes, so it is missing from this
    // list and turns up in the next one.
    EXPECT_EQ(rows_of(queried(hands, shown, true).rows, columns).filter("库存不足"),
              QStringList({"大米 400 1000 正常 库存不足", "小麦 -20 0 负库存 库存不足"}));
    EXPECT_EQ(rows_of(queried(hands, shown).rows, columns).filter("面粉"), QStringList("面粉 0 0 - 库存不足"));
    // The overview values a stock below zero at 0, while the movement goes on with the cost of
    // 1.4: -20 * 1.4 = -28.
    EXPECT_EQ(rows_of(queried(hands, open(movement)).rows, "spmc qmsl qmje").last(), "小麦 -20 -28");
}

TEST_F(stock_reports, a_row_leads_to_the_moves_that_make_up_its_quantity_and_value)
{
    const std::pair<const char *, const char *> lists[] = {{overview, "按商品名称查询"},
                                                           {overview, "按商品明细查询"},
                                                           {"w_stock_sales_query_mdmc", ""},
                                                           {"w_stock_sales_query_spmc", ""},
                                                           {"w_stock_sales_query_splb", ""}};
    // Gives the opening stock of 小麦 a ggxh of its own. A list that tells kinds apart then has more
    // than one row for it, and each must lead to its own moves only.
    change("bill_line", "ggxh = '一等'", "spmc = '小麦' AND types = '期初库存'");
    for (const auto &[name, view] : lists) {
        report_window &shown = open(name);
        shown.view.set_text(view);
        // Makes sure that there are rows to walk through; the loop below would pass on an empty
        // list.
        ASSERT_GT(queried(hands, shown).rows.row_count(), 5);
        for (int row = 0; row < shown.rows.row_count(); ++row) {
            shown.rows.go_to(row);
            QTest::keyClick(&shown.rows, Qt::Key_Return);
            const auto &moves = opened<report_window>("w_stock_sales_spmc");
            // sl carries a sign in the moves, so their plain sum has to be the stock in the row.
            // This holds only if the row hands over everything that sets it apart, such as its
            // warehouse.
            EXPECT_EQ(moves.rows.evaluate("sum(sl for all)", 0).num(), shown.rows.num(row, "sl")) << name << row;
            // The value is compared as text, since it appears only in the line above the moves.
            // The row's je is therefore put into the same format first.
            EXPECT_EQ(moves.coverage().section("库存金额：", 1), formatted(shown.rows.get(row, "je"), amount_format));
        }
    }
}

TEST_F(stock_reports, a_new_price_neither_comes_in_nor_goes_out)
{
    // Brings in the 库存调价 that this test is about, so it must run before the window opens.
    story::enter_other_kinds();
    const report_window &moves = open("w_stock_sales_spmc", {}, {{"view", "名称"}, {"spmc", "编织袋"}});
    EXPECT_EQ(rows_of(moves.rows, "types jhsl spjj jhje xssl"),
              QStringList({"进货 1000 0.5 500 -", "库存调价 - 0.6 - -"}));
    // The new price holds for what is in stock: 1000 * 0.6 = 600, no longer the 500 that was paid.
    EXPECT_EQ(moves.coverage().section("库存金额：", 1), "600.00");
}

TEST_F(stock_reports, a_product_number_is_found_by_its_ending_in_one_list_and_by_any_part_in_the_other)
{
    // The two products of this category get numbers that both contain 12, but only that of 大米 ends
    // with it. The doubled quote stores A'12, a number with a quote inside.
    change("bill_line", "spbh = iif(spmc = '大米', 'A''12', '120')", "splb = '成品'");
    report_window &category = queried(hands, open("w_stock_sales_query_splb"));
    // A quote in the filter has to be taken as a plain character and must not break the search.
    category.choose("spbh", "'12");
    EXPECT_EQ(rows_of(category.rows, "spmc"), QStringList("大米"));
    category.choose("spbh", "12");
    EXPECT_EQ(rows_of(category.rows, "spmc"), QStringList("大米"));
    EXPECT_EQ(category.coverage(), "货号尾数：12");
    category.choose("spbh", "");
    // All rows are back: 3 products in 一号库 and 5 in 二号库.
    EXPECT_EQ(category.rows.row_count(), 8);
    EXPECT_EQ(category.coverage(), "");

    report_window &selection = open("w_stock_sales_splb");
    // Here any part will do, so 120 is found as well as A'12.
    selection.field("spbh").set_text("12");
    EXPECT_EQ(rows_of(queried(hands, selection).rows, "spmc"), QStringList({"大米", "面粉"}));
    // The number typed above counts for one query only; the next one gives the full list again.
    EXPECT_EQ(queried(hands, selection).rows.row_count(), 8);
}

TEST_F(stock_reports, a_filter_that_is_typed_and_not_yet_left_counts_for_paper_workbook_and_order)
{
    // Both products of the category get the same number, so a filter that works leaves 2 rows of
    // 8.
    change("bill_line", "spbh = 'A12'", "splb = '成品'");
    report_window &shown = open("w_stock_sales_query_splb");
    for (QPushButton *button : {shown.print_button, shown.excel_button, shown.sort_button}) {
        // Changes the text without leaving the field, so the filter has not been applied when the
        // button is clicked. The query before it starts each round from the full list.
        queried(hands, shown).field("spbh").setEditText("12");
        // Printing and exporting each open a dialog, and the rows are counted while it is open:
        // the filter must work before anything is put out. Rejecting it ends the round there.
        // Sorting opens none, so only the count after the click applies.
        if (button != shown.sort_button)
            hands.expect(button == shown.print_button ? "w_print_preview" : "请选择输出到文件名:", [&](QDialog &) {
                EXPECT_EQ(shown.rows.row_count(), 2);
                return int(QDialog::Rejected);
            });
        button->click();
        EXPECT_EQ(shown.rows.row_count(), 2);
    }
}

TEST_F(stock_reports, the_buttons_to_other_lists_demand_what_the_menu_does)
{
    revoke(right::stock_summary);
    report_window &shown = open(overview);
    // Calls the actions themselves, so the right must be checked inside them and not only where
    // the menu is built.
    for (const report_button &each : shown.record.buttons)
        each.action(shown);
    EXPECT_EQ(hands.take_notices(), QStringList("您没有库存分类报表查询权限!"));
    EXPECT_FALSE(find_window("w_stock_sales_splb"));
    // The other buttons still open their lists; the missing right stops one of them only.
    EXPECT_EQ(open_windows().size(), 4);
}

TEST_F(stock_reports, a_movement_without_rows_says_so_and_asks_nothing)
{
    report_window &shown = open(movement);
    // A category that the story does not have, so the query finds nothing.
    shown.field("splb").set_text("油料");
    // Clicks without queried(), which would queue an answer. With no rows the notice must come
    // instead of the question about zero stock.
    shown.query_button->click();
    EXPECT_EQ(hands.take_notices(), QStringList("没有符合条件的查询结果"));
}

TEST_F(stock_reports, the_value_above_the_moves_is_hidden_with_the_costs)
{
    hide_costs();
    // With costs in sight the text goes on with 库存金额 and the value. Next to the quantities, that
    // sum would give the cost of a piece away.
    EXPECT_EQ(open("w_stock_sales_spmc", {}, {{"view", "名称"}, {"spmc", "小麦"}}).coverage(), "商品名称：小麦");
}

}
