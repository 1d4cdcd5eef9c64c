// Sales, and what customers bring back.
#include "core/bills/grids.h"
#include "core/bills/proposals.h"
#include "core/figures/debts.h"
#include "core/figures/stock.h"
#include "forms/bill_window.h"
#include "forms/pick.h"
#include "tradebook/debt_note.h"
#include "tradebook/kinds.h"

// clang-format off
static const definition sale_lines = with_columns(line_grid("sale_lines", "xssl", "xsje"),
    {"spmc", "xssl", "spsj", "xsje", "zk", "zkje", "ggdw", "mdmc", "spdemo", "spbh", "ggxh", "splb", "spys", "sptm",
     "sl_js", "xscb"});
// clang-format on

// What this customer paid last, else the catalogue's price.
static void price_sale(const bill_line &line, const record &product)
{
    const QString spmc = line.text("spmc");
    const auto sale = last_sale(spmc, line.party);
    line.set("spsj", (sale ? (*sale)["spsj"] : product["spsj1"]).num().or_zero());
    line.set("xscb", stored(f_cbj_info(spmc)));
    line.set("mdmc", fullest_warehouse(spmc));
}

// Goods come back at the price and the cost at which they went.
static void price_return(const bill_line &line, const record &product)
{
    const auto sale = last_sale(line.text("spmc"), line.party);
    line.set("spsj", (sale ? (*sale)["spsj"] : product["spsj1"]).num().or_zero());
    line.set("xscb", line.with_sign((sale ? (*sale)["xscb"] : product["spjj"]).num().or_zero()));
}

static void discount_from_amount(const bill_line &line)
{
    const number typed = line.num("zkje"), factor = abs(typed / (line.num("spsj") * line.num("xssl")));
    if (factor > 1) // more than the full price: then the price was meant
        line.set("spsj", abs(typed / line.num("xssl")));
    line.set("zk", factor <= 1 ? factor : number(1));
}

static void value_entered(const bill_line &line, const QString &column)
{
    if (column == "zkje")
        discount_from_amount(line);
    else if (column == "xscb")
        line.set("xscb", line.with_sign(line.num("xscb")));
}

template<debt_note which>
static QString note_debt(const QString &memo, const QString &customer)
{
    return with_debt_note(memo, which, receivable_of(customer));
}

static void set_up(bill_window &bill)
{
    bill.failure_icon = message_icon::exclamation;
    bill.add_action("客户往来(&H)", [&bill] {
        if (bill.party_given("先选择客户名称!"))
            show_client_history(bill.party.text());
    });
}

// clang-format off
static const std::vector<cell_look_up> look_ups{
    {"sptm", pick_barcode}, {"spsj", pick_sale_price}, {"xscb", pick_purchase_price}};

const bill_kind kinds::sales{
    .types = "销售", .title = "销售单", .new_window = "w_ware_sales", .edit_window = "w_ware_sales_modify",
    .lines = {{.grid = "sale_lines", .quantity = "xssl", .price = "spsj", .amount = "xsje",
               .copies_last = true, .counts_pieces = true, .first = {{"xscb", 0}},
               .product_found = price_sale, .entered = value_entered, .look_ups = look_ups}},
    .party = a_customer,
    .money = money_kind{"实收金额", "提示：填写实际收款金额，当实收金额小于应收金额时，差额部分计入应收款。",
                        "销售款未收取，已计入应收帐款!", "收款有结余，结余金额冲减应收帐款!"},
    .catalogue = upkeep::attributes, .editor = editor_role::as_handler,
    .print_question = "是否打印销售单?", .reprint_question = "是否重新打印销售单", .paper = {.form = "dw_print_sales"},
    .party_entered = note_debt<debt_note::before_bill>, .debt_posted = note_debt<debt_note::with_bill>};

const bill_kind kinds::customer_return{
    .types = "销售退货", .title = "顾客退货单",
    .new_window = "w_ware_sales_reback", .edit_window = "w_ware_sales_reback_modify",
    .lines = {{.grid = "sale_lines", .quantity = "xssl", .price = "spsj", .amount = "xsje",
               .sign = -1, .counts_pieces = true, .first = {{"xscb", 0}},
               .product_found = price_return, .entered = value_entered, .look_ups = look_ups}},
    .party = party_kind{"客户", "客户名称(&K)", "请先选择客户名称!", "先选择客户名称!"},
    .money = money_kind{"实付金额", "提示：填写实际付款金额，当实付金额小于应付金额时，差额部分冲减应收款。",
                        "退货款未支付，已冲减应收帐款!", "退货款有结余，结余金额计入应收帐款!"},
    .catalogue = upkeep::attributes, .editor = editor_role::as_handler,
    .print_question = "是否打印退货单?", .reprint_question = "是否打印退货单?"};
// clang-format on

static const register_bill registered[] = {{kinds::sales, set_up}, {kinds::customer_return, set_up}};
