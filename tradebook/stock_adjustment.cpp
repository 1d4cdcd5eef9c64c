// What a stocktaking found or missed, valued at cost.
#include "core/bills/grids.h"
#include "core/bills/proposals.h"
#include "core/figures/stock.h"
#include "forms/bill_hints.h"
#include "forms/bill_window.h"
#include "forms/pick.h"

static void take_cost(const bill_line &line, const record &)
{
    const QString spmc = line.text("spmc");
    line.set("spjj", stored(f_cbj_info(spmc)));
    line.set("mdmc", fullest_warehouse(spmc));
}

// clang-format off
static const definition adjustment_lines = with_columns(
    with_columns(line_grid("stock_adjustment_lines", "jhsl", "ysje"), {"spmc", {"jhsl", "损益数量"}, "mdmc"})
        .column("spjj", "成本价", price_format).cost()
        .column("ysje", "损益金额", amount_format).width(100).cost().total(),
    {"spdemo", "ggdw", "spbh", "ggxh", "splb", "spys", "sptm"});

static const bill_kind stock_adjustment{
    .types = "库存损益", .title = "库存损益单",
    .new_window = "w_stock_adjustment_bill", .edit_window = "w_stock_adjustment_bill",
    .lines = {{.grid = "stock_adjustment_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje",
               .first = {{"jhsl", 0}}, .product_found = take_cost, .look_ups = {{"mdmc", pick_warehouse}},
               .hints = {{"", goods_hint},
                         {"jhsl", "提示：盘盈（实物多于帐面）填正数，盘亏、损耗填负数。"},
                         {"mdmc", "提示：此栏填写盘点的仓库，双击可以查看各仓库的库存数量。"},
                         {"spjj", "提示：成本价是该商品现有库存的平均成本。"}}}},
    .total = {.label = "损益合计"}, .editor = editor_role::as_operator,
    .print_question = "是否打印库存损益单?", .reprint_question = "是否重新打印库存损益单?",
    .paper = {.headings = {{"sl", "损益数量"}, {"price", "成本价"}, {"zkje", "损益金额"}}, .signer = "审核人"}};
// clang-format on

static const register_bill registered(stock_adjustment);
