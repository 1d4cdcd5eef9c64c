// What the stock reports show of the story's books.
#include "support/reports.h"

namespace {

constexpr char hide_zero[] = "是否隐藏库存数量为零的商品？";

// clang-format off
const figures_case cases[] = {
    {.name = "first_warehouse", .window = "w_stock_sales_query_mdmc", .choices = {{"mdmc", "一号库"}},
     .answers = {{hide_zero, QMessageBox::Yes}}, .columns = "spmc sl je flag1",
     .rows = {"面粉 500 1000 正常", "麸皮 1700 1360 滞销", "小麦 7000 9100 正常"}},
    {.name = "second_warehouse", .window = "w_stock_sales_query_mdmc", .choices = {{"mdmc", "二号库"}},
     .answers = {{hide_zero, QMessageBox::No}}, .columns = "spmc sl je flag1",
     .rows = {"编织袋 1000 500 正常", "大米 400 1000 正常", "麸皮 500 400 正常", "稻谷 2000 2800 正常",
              "小麦 5000 7000 正常"}},
    {.name = "one_category_of_all_warehouses_by_quantity", .window = "w_stock_sales_query_mdmc",
     .answers = {{hide_zero, QMessageBox::No}},
     .then = [](report_window &shown) { shown.query(), shown.choose("splb", "原粮"), shown.sort_button->click(); },
     .columns = "spmc mdmc sl", .rows = {"稻谷 二号库 2000", "小麦 二号库 5000", "小麦 一号库 7000"}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(stock, story_figures, testing::ValuesIn(cases), case_name);

}
