// What the sales analysis and the summary of goods show of the story's books.
#include "support/reports.h"

namespace {

// In the views by amount gro_pro is xsje less xscb, and gro_rate is gro_pro divided by xsje. For
// 小麦 in October that is 7500 - 6250 = 1250 and 1250 / 7500 = 0.1667. The views by class and by
// turnover put other figures into some of these columns.
constexpr char analysis[] = "w_stock_sales_query_gro", goods[] = "w_stock_sales_query";
constexpr char hide_unsold[] = "是否过滤销售数量为零的商品？";
// Both sets answer the same question. `all` says no and keeps goods without sales in the list,
// `sold` says yes and drops them.
const decltype(figures_case::answers) all{{hide_unsold, no}}, sold{{hide_unsold, yes}};

arguments view(const char *name) { return {{"view", name}}; }
// The query has to come first, as the button sorts the rows that are there. Used as `then` in
// cases that check the other order, such as by margin: 面粉 0.217, 麸皮 0.2, 小麦 0.1667.
void query_and_sort(report_window &shown) { shown.query(), shown.sort_button->click(); }

// clang-format off
const figures_case cases[] = {
    {.name = "by_amount_in_october", .window = analysis, .days = story::october, .answers = all,
     .columns = "spmc xssl xsje xscb gro_pro gro_rate",
     .rows = {"小麦 5000 7500 6250 1250 0.1667", "面粉 3000 7280 5700 1580 0.217", "麸皮 1000 1000 800 200 0.2"}},
    {.name = "by_amount_in_november", .window = analysis, .days = story::november, .answers = all,
     .columns = "spmc xssl xsje xscb gro_pro gro_rate",
     .rows = {"小麦 8000 12800 10400 2400 0.1875", "面粉 1500 3750 3000 750 0.2", "麸皮 300 300 240 60 0.2"}},
    {.name = "by_quantity", .window = analysis, .days = {{2026, 10, 5}, {2026, 10, 8}},
     .choices = view("按销售数量查询"), .answers = all, .columns = "spmc xssl xsje",
     .rows = {"小麦 5000 7500", "面粉 1000 2280", "麸皮 1000 1000"}},
    {.name = "sorted_by_margin", .window = analysis, .days = story::october, .answers = all, .then = query_and_sort,
     .columns = "spmc", .rows = {"面粉", "麸皮", "小麦"}},
    {.name = "a_return_alone_has_a_negative_margin", .window = analysis, .days = {{2026, 11, 3}, {2026, 11, 3}},
     .answers = sold, .columns = "xsje gro_pro gro_rate", .rows = {"-200 -40 -0.2"}},
    {.name = "by_handler", .window = analysis, .days = story::november, .choices = view("按业务员查询"), .answers = all,
     .columns = "ywy xssl xsje xscb gro_pro gro_rate",
     .rows = {"小李 8300 13100 10640 2460 0.1878", "小王 1500 3750 3000 750 0.2"}},
    {.name = "by_customer", .window = analysis, .days = story::november, .choices = view("按客户查询"), .answers = all,
     .columns = "khmc xssl xsje xscb gro_pro gro_rate",
     .rows = {"合作社 8000 12800 10400 2400 0.1875", "面馆 1500 3750 3000 750 0.2", "养殖场 300 300 240 60 0.2"}},
    {.name = "by_warehouse", .window = analysis, .days = story::november, .choices = view("按仓库查询"), .answers = all,
     .columns = "mdmc xssl xsje xscb gro_pro gro_rate",
     .rows = {"二号库 500 500 400 100 0.2", "一号库 9300 16350 13240 3110 0.1902"}},
    {.name = "by_category", .window = analysis, .days = story::october, .choices = view("按分类查询"), .answers = all,
     .columns = "splb xssl xsje xscb gro_pro gro_rate",
     .rows = {"成品 3000 7280 5700 1580 0.217", "副产品 1000 1000 800 200 0.2", "原粮 5000 7500 6250 1250 0.1667"}},
    {.name = "by_the_supplier_of_that_time", .window = analysis, .days = {{2026, 10, 1}, {2026, 10, 8}},
     .choices = view("按供货商查询"), .answers = all, .columns = "khmc spmc xsje",
     .rows = {"- 面粉 2280", "- 麸皮 1000", "合作社 小麦 7500"}},
    {.name = "once_under_the_last_supplier", .window = analysis, .days = story::november,
     .choices = view("按供货商查询"), .answers = all, .columns = "khmc spmc xsje gro_rate",
     .rows = {"粮站 编织袋 0 0", "粮站 面粉 3750 0.2", "粮站 麸皮 300 0.2", "粮站 小麦 12800 0.1875"}},
    {.name = "classes", .window = analysis, .days = story::october, .choices = view("按ABCZ法分析"), .answers = all,
     .columns = "spmc spbh", .rows = {"小麦 A 类", "面粉 B 类", "麸皮 Z 类", "大米 Z 类", "稻谷 Z 类", "编织袋 Z 类"}},
    {.name = "classes_of_what_was_sold", .window = analysis, .days = story::october, .choices = view("按ABCZ法分析"),
     .answers = sold, .columns = "spmc spbh", .rows = {"小麦 A 类", "面粉 B 类", "麸皮 Z 类"}},
    {.name = "slow_goods", .window = analysis, .days = story::october, .choices = view("按周转率分析滞销商品"),
     .then = query_and_sort, .columns = "spmc spbh xssl gro_rate",
     .rows = {"小麦 滞销 16100 0.2", "稻谷 滞销 2800 0", "麸皮 滞销 1760 0.25", "大米 滞销 1000 0", "编织袋 滞销 500 0"}},
    {.name = "short_goods", .window = analysis, .days = story::october, .choices = view("按周转率分析短缺商品"),
     .columns = "spmc spbh xssl gro_rate", .rows = {"面粉 缺货 1000 0.2772"}},

    {.name = "goods_in_october", .window = goods, .days = story::october, .columns = "spmc jhsl jhje xssl xsje",
     .rows = {"小麦 10000 13000 5000 7500", "面粉 3000 6000 3000 7280", "麸皮 1000 800 1000 1000"}},
    {.name = "goods_in_november", .window = goods, .days = story::november, .then = query_and_sort,
     .columns = "spmc jhsl jhje xssl xsje",
     .rows = {"编织袋 1000 450 0 0", "面粉 0 0 1500 3750", "麸皮 -500 -400 300 300", "稻谷 1000 1400 0 0",
              "小麦 5000 7000 8000 12800"}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(sales_analysis, story_figures, testing::ValuesIn(cases), case_name);

// Adds made-up sales on one day in December to the story's books, so that a test can choose the
// amounts that its classes, shortages and limits are worked out from.
class sales_analysis : public story_test {
protected:
    // The first day of each period that of_december() asks for, so the lines of sell() fall into
    // all of them.
    static constexpr char day[] = "2026-12-01";

    /// The sales of `day` become one line for each amount, each of a product of its own that is not in stock.
    static void sell(const std::vector<double> &amounts)
    {
        unit_of_work unit;
        // A second call replaces the sales of the first instead of adding to them, which lets a
        // test go through several sets of amounts.
        SQLCA.execute("DELETE FROM bill_line WHERE cac_name = :cac_name AND rq = ?", day);
        int product = 0;
        // The running number serves as the name, so two equal amounts still give two products.
        // Each line has a quantity of 1 and a cost of 0.
        for (const double amount : amounts)
            SQLCA.execute("INSERT INTO bill_line (cac_name, bh, types, rq, spmc, sl, zkje, xscb) "
                          "VALUES (:cac_name, ?, '销售', ?, ?, 1, ?, 0)",
                          story::bill(32), day, QString::number(++product), amount);
        unit.commit();
    }

    // Queries from the first of December to the day given as `days`, which is therefore also the
    // length of the period. The view is set before the query. Where a view asks about unsold
    // goods, the caller must have the answer ready beforehand.
    static report_window &of_december(const char *view, int days)
    {
        report_window &shown = open(analysis);
        shown.set_period({2026, 12, 1}, {2026, 12, days});
        shown.view.set_text(view);
        shown.query();
        return shown;
    }
};

TEST_F(sales_analysis, a_share_on_a_bound_belongs_to_the_better_class)
{
    const std::pair<std::vector<double>, const char *> shares[] = {{{0.75, 0.2, 0.04, 0.01}, "A 类,B 类,C 类,Z 类"},
                                                                   {{50, 30, -10}, "A 类,Z 类,Z 类"},
                                                                   {{10, -30}, "A 类,Z 类"},
                                                                   {{10, -10}, "-,-"}};
    for (const auto &[amounts, classes] : shares) {
        sell(amounts);
        // Yes leaves out the story's own goods, which have no sales on that day; otherwise they
        // would add rows of their own. The question comes with each query, so the answer is queued
        // anew each time.
        hands.expect(hide_unsold, yes);
        EXPECT_EQ(rows_of(of_december("按ABCZ法分析", 1).rows, "spbh").join(','), classes);
    }
}

// Days beyond a full week do not count: 14 and 20 days both make 2 weeks, 21 make 3. With 13 days
// there is only one whole week, and a notice appears instead.
TEST_F(sales_analysis, turnover_counts_whole_weeks_and_needs_two)
{
    of_december("按周转率分析滞销商品", 13);
    EXPECT_EQ(hands.take_notices(), QStringList("查询日期范围不能小于14天！"));
    for (const auto &[days, weeks] : {std::pair{14, 2}, {20, 2}, {21, 3}})
        EXPECT_EQ(of_december("按周转率分析滞销商品", days).asked()["weeks"].integer(), weeks);
    // The notice about 13 days has been taken above, so one left here would come from a period
    // that is long enough.
    EXPECT_EQ(hands.take_notices(), QStringList());
}

// The limit looks at the number of all products, with the story's 6 among them. 794 new ones make
// 800, and all 794 are listed as short, being sold but not in stock. One more makes 801, and the
// list is cut to 300.
TEST_F(sales_analysis, of_more_than_800_products_only_the_best_300_run_short)
{
    constexpr int in_the_story = 6;
    sell(std::vector<double>(800 - in_the_story, 10));
    EXPECT_EQ(of_december("按周转率分析短缺商品", 14).rows.row_count(), 800 - in_the_story);
    sell(std::vector<double>(801 - in_the_story, 10));
    EXPECT_EQ(of_december("按周转率分析短缺商品", 14).rows.row_count(), 300);
}

TEST_F(sales_analysis, hidden_costs_leave_no_column_and_no_order_that_tells_of_them)
{
    hide_costs();
    // Set for the whole test because only some of the views ask a question, and the loop runs
    // through all of them.
    dialog_answerer = [](QDialog &) { return int(no); };
    // Takes the views from the window's own record, so a view added there is checked as well.
    for (const report_page &page : open(analysis).record.pages) {
        const report_window &shown = of_december(page.name, 31);
        QStringList numbers;
        for (const band &each : page.rows->bands)
            for (const object &cell : each.objects)
                if (cell.kind != object_kind::text && cell.takes_numbers() && shown.rows.is_visible(cell))
                    numbers.append(cell.name);
        // Neither xscb nor gro_pro nor gro_rate may be among them, since with xsje in sight each
        // of these gives the cost away. Pages that have a `before` are expected to show no xssl
        // either.
        EXPECT_EQ(numbers.join(' '), page.before ? "xsje xsje_total" : "xssl xsje xssl_total xsje_total") << page.name;
        // Even without the figures, an order by margin would tell which goods earn more.
        EXPECT_FALSE(shown.sort_button->isVisible()) << page.name;
    }
}

TEST_F(sales_analysis, a_product_leads_to_its_sales_which_narrow_to_one_customer)
{
    report_window &shown = open(goods, story::october);
    // Row 1 is the second one, 面粉, as the list for October begins with 小麦.
    shown.rows.go_to(1);
    QTest::keyClick(&shown.rows, Qt::Key_Return);
    auto &sales = opened<report_window>("w_stock_sales_spmc_mdmc");
    // The two sales add up to the row they were opened from: 1000 + 2000 = 3000 and 2280 + 5000 =
    // 7280. The last column is quantity times cost, as in 1000 * 1.8 = 1800.
    const QStringList both{"10-05 面馆 1000 2280 1.8 1800", "10-22 合作社 2000 5000 1.95 3900"};
    const char columns[] = "rq khmc xssl xsje spjj jhje";
    EXPECT_EQ(rows_of(sales.rows, columns), both);
    sales.choose("khmc", "面馆");
    EXPECT_EQ(rows_of(sales.rows, columns), both.first(1));
    // The product and the period come from the list that was left, the customer from the choice
    // just made.
    EXPECT_EQ(sales.coverage(), "商品名称：面粉　客户名称：面馆　日期：2026-10-01 至 2026-10-31");
    // The first button takes the customer off again, and both sales are back.
    sales.record.buttons.front().action(sales);
    EXPECT_EQ(rows_of(sales.rows, columns), both);
}

}
