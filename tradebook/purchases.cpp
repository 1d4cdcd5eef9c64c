// Purchases, and what goes back to the supplier.
#include "core/bills/grids.h"
#include "forms/bill_window.h"
#include "forms/pick.h"
#include "tradebook/kinds.h"

// clang-format off
static const definition stock_lines = with_columns(line_grid("stock_lines", "jhsl", "ysje"),
    {"spmc", "jhsl", "spjj", "ysje", "zk", "zkje", "ggdw", "mdmc", "spdemo", "spbh", "ggxh", "splb", "spys", "sptm",
     "sl_js"});

const bill_kind kinds::purchase{
    .types = "进货", .title = "采购进货单", .new_window = "w_ware_stock", .edit_window = "w_ware_stock_modify",
    .lines = {{.grid = "stock_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje", .copies_last = true,
               .look_ups = {{"sptm", pick_barcode}}}},
    .party = a_supplier,
    .money = money_kind{"实付金额", "提示：填写实际付款金额，当实付金额小于应付金额时，差额部分计入应付款。",
                        "进货款未支付，已计入应付帐款!", "支付款有结余，结余金额冲减应付帐款!"},
    .total = {.places = 0}, .catalogue = upkeep::price_even_zero, .editor = editor_role::as_operator,
    .print_question = "是否打印采购进货单?", .reprint_question = "是否重新打印采购进货单?"};

const bill_kind kinds::supplier_return{
    .types = "库存退货", .title = "库存退货单",
    .new_window = "w_ware_stock_reback", .edit_window = "w_ware_stock_reback_modify",
    .lines = {{.grid = "stock_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje", .sign = -1,
               .look_ups = {{"sptm", pick_barcode}, {"spjj", pick_purchase_price}},
               .hints = {{"spjj", "提示：双击单价栏选择进货价格，可以通过用户操作权限设置是否允许查询成本价。"}}}},
    .party = a_supplier,
    .money = money_kind{"实收金额", "提示：填写实际收款金额，当实收金额小于应收金额时，差额部分冲减应付款。",
                        "退货款未收取，已冲减应付帐款!", "退货款有结余，结余金额计入应付帐款!", "提示"},
    .catalogue = upkeep::price_even_zero,
    .print_question = "是否打印退货单?", .reprint_question = "是否打印进货退货单?"};
// clang-format on

static const register_bill registered[] = {{kinds::purchase}, {kinds::supplier_return}};
