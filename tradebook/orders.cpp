// Purchase orders and quotations: goods and prices for a party, without discount. They move no stock and no money.
#include "core/bills/grids.h"
#include "forms/bill_window.h"
#include "forms/pick.h"

static definition_builder order_grid(const char *name, const char *quantity, const char *price, const char *amount)
{
    return with_columns(with_columns(line_grid(name, quantity, amount), {"spmc"}).width(260), {quantity, price, amount})
        .total();
}

static void take_sale_price(const bill_line &line, const record &product)
{
    line.set("spsj", product["spsj1"].num().or_zero());
}

// The save asks for the party only once the lines have passed its check.
static party_kind checked_last(party_kind party)
{
    party.refusal_at_save = nullptr;
    return party;
}

// clang-format off
static const std::initializer_list<line_column> details{"ggdw", "spbh", "ggxh", "splb", "spys", "spdemo"};
static const definition order_lines = with_columns(order_grid("purchase_order_lines", "jhsl", "spjj", "ysje"), details);
static const definition quoted_lines = with_columns(order_grid("quotation_lines", "xssl", "spsj", "xsje"), details);

static const bill_kind purchase_order{
    .types = "采购订单", .title = "采购订单", .new_window = "w_purchase_order_edit", .edit_window = "w_purchase_order_edit",
    .lines = {{.grid = "purchase_order_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje",
               .look_ups = {{"spjj", pick_purchase_price}}}},
    .party = checked_last(a_supplier), .editor = editor_role::as_operator,
    .print_question = "是否打印采购订单?", .reprint_question = "是否重新打印采购订单?",
    .paper = {.headings = {{"mdmc", ""}}}};

static const bill_kind quotation{
    .types = "报价单", .title = "报价单", .new_window = "w_quotation_edit", .edit_window = "w_quotation_edit",
    .lines = {{.grid = "quotation_lines", .quantity = "xssl", .price = "spsj", .amount = "xsje",
               .product_found = take_sale_price, .look_ups = {{"spsj", pick_sale_price}}}},
    .party = checked_last(a_customer), .editor = editor_role::as_operator,
    .print_question = "是否打印报价单?", .reprint_question = "是否重新打印报价单?",
    .paper = {.headings = {{"mdmc", ""}}}};
// clang-format on

static const register_bill registered[] = {{purchase_order}, {quotation}};
