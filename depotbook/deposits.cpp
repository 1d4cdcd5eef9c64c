// Grain that farmers bring into store, and later sell to us or take home.
#include "core/bills/grids.h"
#include "core/session/session.h"
#include "depotbook/depot_bills.h"

static const QByteArray withdrawal_note =
    "\n单价为 0 的行是取粮：只减少客户的代储数量，不计收购款，不入本单位库存。按“取粮/收购”可切换当前行。";
static const QByteArray buy_back_hint = depot_hint + withdrawal_note;
static const QByteArray price_hint =
    "提示：此栏填写商品进货价格，可以通过用户操作权限设置是否允许查询成本价。" + withdrawal_note;

// clang-format off
static definition_builder with_line_columns(definition_builder grid)
{
    grid = with_columns(grid, {"spmc", "jhsl", {"spjj", "单价"}, "ysje"}).total();
    return with_columns(grid,
        {"zk", "zkje", "ggdw", "mdmc", "spdemo", "spbh", "ggxh", "splb", "spys", "sptm", "sl_js"});
}

static const definition deposit_lines = with_line_columns(line_grid("deposit_lines", "jhsl", "ysje"));
static const definition buy_back_lines = with_line_columns(line_grid("buy_back_lines", "jhsl", "ysje")
    .computed("business", "业务", withdrawal_or_purchase).width(48));

static const bill_kind deposit{
    .types = "代储入库", .title = "代储入库单",
    .new_window = "w_ware_stock_storage_temp", .edit_window = "w_ware_stock_storage_temp",
    .lines = {{.grid = "deposit_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje", .copies_last = true,
               .first = {{"zk", 1}}, .tip = deposit_tip, .hints = {{"", depot_hint}}}},
    .party = a_customer, .money = money_kind{"实收金额"},
    .total = {"abs(sum(ysje for all))"}, .catalogue = upkeep::price, .editor = editor_role::as_operator,
    .print_question = "是否打印代储入库单?", .reprint_question = "是否打印代储入库单?",
    .paper = depot_paper("dw_storage_print")};

static const bill_kind buy_back{
    .types = "代储收购", .title = "代储收购单",
    .new_window = "w_ware_stock_storagereback_temp", .edit_window = "w_ware_stock_storagereback_temp",
    .lines = {{.grid = "buy_back_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje", .sign = -1,
               .copies_last = true, .first = {{"zk", 1}}, .tip = deposit_tip,
               .hints = {{"", buy_back_hint}, {"spjj", price_hint}}}},
    .party = a_customer,
    .money = money_kind{.label = "实付金额", .open_notice = "收购款未支付，已计入应付帐款!",
                        .surplus_notice = "收购款有结余，结余金额冲减应付帐款!"},
    .total = {"sum(ysje for all)", 0}, .catalogue = upkeep::price, .editor = editor_role::as_operator,
    .print_question = "是否打印取粮出库单?", .reprint_question = "是否打印取粮出库单?",
    .paper = depot_paper("dw_storagereback_print")};
// clang-format on

// An operator from whom prices are hidden can't type the 0. A purchase takes the catalogue's price again.
static void switch_withdrawal(bill_window &bill)
{
    datawindow &lines = bill.lines();
    if (!bill.take_typed() || lines.current_row() < 0)
        return;
    const bill_line line = bill.line(0, lines.current_row());
    const bool withdraws = line.num("spjj") != 0;
    const auto product = withdraws ? std::nullopt : product_of(line);
    line.set("spjj", product ? (*product)["spjj"].num().or_zero() : 0); // not typed: it goes with the product
    line.kind.compute_amounts(line);
    bill.lines_changed();
    // The weight is typed next, wherever he was. Once it stands there, a purchase goes on with the price.
    const bool weighed = line.num("jhsl") != line.kind.sign;
    const bool wants_price = !withdraws && weighed && !gstr_user.may(right::hide_cost_prices);
    if (!line.text("spmc").isEmpty())
        lines.go_to(line.row, wants_price ? "spjj" : "jhsl");
    lines.setFocus(Qt::TabFocusReason);
}

static void set_up_buy_back(bill_window &bill)
{
    begin_in_cash(bill);
    bill.add_action("取粮/收购(&Q)", [&bill] { switch_withdrawal(bill); });
}

static const register_bill registered[] = {{deposit, begin_in_cash}, {buy_back, set_up_buy_back}};
