// What lies in the warehouses when the books are opened: one bill, which every account set has from the start.
#include "core/bills/grids.h"
#include "core/bills/upkeep.h"
#include "forms/bill_hints.h"
#include "forms/bill_window.h"

// clang-format off
static const definition opening_lines = with_columns(
    with_columns(line_grid("opening_stock_lines", "jhsl", "ysje"),
                 {"spmc", "jhsl", "spjj", "mdmc", "ysje", "zk", "zkje"}).cost(),
    {"ggdw", "spbh", "ggxh", "splb", "spys", "sptm", "sl_js"});

// This is where a company types in its goods, so known products take their barcodes from it too.
static const bill_kind opening_stock{
    .types = "期初库存", .title = "期初库存",
    .new_window = "w_ware_stock_setvalue", .edit_window = "w_ware_stock_setvalue",
    .lines = {{.grid = "opening_stock_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje",
               .first = {{"jhsl", 0}}, .tip = nullptr, .hints = {{"", goods_hint}, {"spjj", ""}}}},
    .catalogue = upkeep::price, .editor = editor_role::as_operator, .fixed_number = "期初库存",
    .dated_only = true, .written = take_barcodes_from};
// clang-format on

static const register_bill registered(opening_stock, [](bill_window &bill) { bill.unsaved_title = "提示"; });
