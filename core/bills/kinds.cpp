#include "core/bills/bill_kind.h"

// clang-format off
const bill_kind kinds::sales{
    .types = "销售", .title = "销售单", .party = "客户",
    .new_window = "w_ware_sales", .edit_window = "w_ware_sales_modify", .grid = "sale_lines",
    .quantity = "xssl", .price = "spsj", .amount = "xsje", .cost = "xscb",
    .sign = 1, .total_places = 2, .counts_pieces = true, .amount_sets_discount = true, .copies_last_line = true,
    .prices = price_source::customer, .catalogue_takes_price = false, .notes_debt = true, .editor_is_operator = false,
    .party_missing = "先选择客户名称!",
    .settled = "实收金额",
    .settled_hint = "提示：填写实际收款金额，当实收金额小于应收金额时，差额部分计入应收款。",
    .open_notice = "销售款未收取，已计入应收帐款!", .surplus_notice = "收款有结余，结余金额冲减应收帐款!", .notice_title = "",
    .print_question = "是否打印销售单?", .reprint_question = "是否重新打印销售单"};

const bill_kind kinds::purchase{
    .types = "进货", .title = "采购进货单", .party = "供货商",
    .new_window = "w_ware_stock", .edit_window = "w_ware_stock_modify", .grid = "stock_lines",
    .quantity = "jhsl", .price = "spjj", .amount = "ysje", .cost = "",
    .sign = 1, .total_places = 0, .counts_pieces = false, .amount_sets_discount = false, .copies_last_line = true,
    .prices = price_source::catalogue, .catalogue_takes_price = true, .notes_debt = false, .editor_is_operator = true,
    .party_missing = "先选择供货商!",
    .settled = "实付金额",
    .settled_hint = "提示：填写实际付款金额，当实付金额小于应付金额时，差额部分计入应付款。",
    .open_notice = "进货款未支付，已计入应付帐款!", .surplus_notice = "支付款有结余，结余金额冲减应付帐款!", .notice_title = "",
    .print_question = "是否打印采购进货单?", .reprint_question = "是否重新打印采购进货单?"};

const bill_kind kinds::customer_return{
    .types = "销售退货", .title = "顾客退货单", .party = "客户",
    .new_window = "w_ware_sales_reback", .edit_window = "w_ware_sales_reback_modify", .grid = "sale_lines",
    .quantity = "xssl", .price = "spsj", .amount = "xsje", .cost = "xscb",
    .sign = -1, .total_places = 2, .counts_pieces = true, .amount_sets_discount = true, .copies_last_line = false,
    .prices = price_source::customer_return, .catalogue_takes_price = false, .notes_debt = false, .editor_is_operator = false,
    .party_missing = "请先选择客户名称!",
    .settled = "实付金额",
    .settled_hint = "提示：填写实际付款金额，当实付金额小于应付金额时，差额部分冲减应收款。",
    .open_notice = "退货款未支付，已冲减应收帐款!", .surplus_notice = "退货款有结余，结余金额计入应收帐款!", .notice_title = "",
    .print_question = "是否打印退货单?", .reprint_question = "是否打印退货单?"};

const bill_kind kinds::supplier_return{
    .types = "库存退货", .title = "库存退货单", .party = "供货商",
    .new_window = "w_ware_stock_reback", .edit_window = "w_ware_stock_reback_modify", .grid = "stock_lines",
    .quantity = "jhsl", .price = "spjj", .amount = "ysje", .cost = "",
    .sign = -1, .total_places = 2, .counts_pieces = false, .amount_sets_discount = false, .copies_last_line = false,
    .prices = price_source::catalogue, .catalogue_takes_price = true, .notes_debt = false, .editor_is_operator = false,
    .party_missing = "先选择供货商!",
    .settled = "实收金额",
    .settled_hint = "提示：填写实际收款金额，当实收金额小于应收金额时，差额部分冲减应付款。",
    .open_notice = "退货款未收取，已冲减应付帐款!", .surplus_notice = "退货款有结余，结余金额计入应付帐款!", .notice_title = "提示",
    .print_question = "是否打印退货单?", .reprint_question = "是否打印进货退货单?"};
// clang-format on
