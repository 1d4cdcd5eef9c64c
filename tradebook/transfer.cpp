// Goods that move from one warehouse to another.
#include "core/bills/grids.h"
#include "forms/bill_window.h"
#include "forms/pick.h"

// clang-format off
static const definition transfer_lines = with_columns(
    with_columns(line_grid("transfer_lines", "dbsl", "dbje"),
                 {"spmc", "dbsl", {"mdmc", "出货仓库"}, {"mdmc2", "收货仓库"}, "spjj", "dbje", "zk", "zkje"}).cost(),
    {"ggdw", "spbh", "ggxh", "splb", "spys", "sptm", "sl_js"});

static const named_texts hints{
    {"", "提示：新商品名称、新分类名称、新颜色名称、新仓库名称等信息在栏目中直接填写，保存后可以自动更新至选项列表。"
         "输入关键字可快速查询。"},
    {"mdmc", "提示：此栏填写出货仓库，新仓库名称直接填写，保存后更新下拉选项表。"},
    {"mdmc2", "提示：此栏填写收货仓库，新仓库名称直接填写，保存后更新下拉选项表。"},
    {"spjj", "提示：此栏填写商品进货价格（双击单价栏可以选择进货价格），可以通过用户操作权限设置是否允许查询成本价。"}};

static const bill_kind transfer{
    .types = "库存调拨", .title = "仓库调拨单", .new_window = "w_ware_stock_remove", .edit_window = "w_ware_stock_remove",
    .lines = {{.grid = "transfer_lines", .quantity = "dbsl", .price = "spjj", .amount = "dbje",
               .first = {{"dbsl", 0}}, .look_ups = {{"spjj", pick_purchase_price}}, .hints = hints}},
    .catalogue = upkeep::price, .editor = editor_role::as_operator,
    .print_question = "是否打印仓库调拨单", .reprint_question = "是否重新打印仓库调拨单", .next_question = nullptr,
    .paper = {.headings = {{"mdmc", "出货仓库"}, {"mdmc2", "收货仓库"}}},
    .dated_only = true};
// clang-format on

static const register_bill registered(transfer);
