// Raw materials that are issued and the finished goods that come of them, and finished goods alone. Both are stored
// as 生产加工; a line's flag says which way it goes.
#include "core/bills/grids.h"
#include "forms/bill_hints.h"
#include "forms/bill_window.h"

static definition_builder production_grid(const char *name, const char *flag)
{
    definition_builder grid = with_columns(line_grid(name, "jhsl", "ysje", flag), {"spmc"}).width(240);
    grid = with_columns(grid, {"jhsl", {"spjj", "单价"}, "mdmc", "ysje"}).total();
    return with_columns(grid, {"ggdw", "spdemo", "spbh", "ggxh", "splb", "spys", "sptm"});
}

static const definition issue_lines = production_grid("production_issue_lines", "领料出库");
static const definition finished_lines = production_grid("production_finished_lines", "成品入库");

static line_kind flagged(const char *grid, const char *flag, const char *title)
{
    return {.grid = grid,
            .quantity = "jhsl",
            .price = "spjj",
            .amount = "ysje",
            .title = title,
            .first = {{"flag", flag}},
            .hints = {{"", goods_hint}}};
}

static bool has_only_finished_goods(const QString &bh) { return all_lines_flagged(bh, "成品入库"); }

static void offer_recipes(bill_window &bill)
{
    bill.add_action("配料表(&T)", [&bill] {
        if (bill.take_typed())
            open_dialog("w_query_struct");
    });
}

// clang-format off
static const bill_kind production{
    .types = "生产加工", .title = "生产加工单", .new_window = "w_production_bill", .edit_window = "w_production_bill",
    .lines = {flagged("production_issue_lines", "领料出库", "领料出库(&L)"),
              flagged("production_finished_lines", "成品入库", "成品入库(&F)")},
    .total = {.label = "成品合计"}, .editor = editor_role::as_operator,
    .print_question = "是否打印生产加工单?", .reprint_question = "是否重新打印生产加工单?",
    .paper = {.signer = "领料人"}};

static const bill_kind finished_goods{
    .types = "生产加工", .title = "成品入库单", .new_window = "w_production_receipt", .edit_window = "w_production_receipt",
    .lines = {flagged("production_finished_lines", "成品入库", "")},
    .editor = editor_role::as_operator,
    .print_question = "是否打印成品入库单?", .reprint_question = "是否重新打印成品入库单?",
    .paper = {.headings = {{"flag", ""}}}, .claims = has_only_finished_goods};
// clang-format on

static const register_bill registered[] = {{production, offer_recipes}, {finished_goods}};
