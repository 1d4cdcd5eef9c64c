// Grain that a farmer brings, or has in store, is exchanged for what the mill makes of it.
#include "core/bills/grids.h"
#include "core/figures/stock.h"
#include "depotbook/depot_bills.h"
#include "forms/pick.h"
#include <QTimer>

static constexpr char taken_in[] = "兑入商品", handed_out[] = "兑出商品";
static constexpr char brought[] = "来粮加工", from_deposit[] = "代储加工", finished[] = "成品";
static const QByteArray value_handed_out = QByteArray("abs(") + sum_handed_out + ')';

// Quantities and amounts of both directions don't add up, so the usual totals are left out.
// clang-format off
static definition_builder exchange_columns()
{
    definition_builder grid = line_grid("exchange_lines", "tzsl", "tzje");
    grid.column("flag", "兑换标志").width(92).choices({taken_in, handed_out});
    grid = with_columns(grid, {"spmc"}).column("tzsl", "数量", quantity_format).width(72).editable();
    grid = with_columns(grid, {{"spjj", "单价"}, "tzje"}).total(value_handed_out);
    grid.column("flag2", "加工方式").width(92).choices({brought, from_deposit}).locked("flag = '兑出商品'");
    grid = with_columns(grid, {"ggdw", "mdmc", "ggxh", "sl_js", "spdemo", "zk"});
    grid.column("zkje", "折后金额", amount_format).width(80).editable();
    return with_columns(grid, {"spbh", "splb", "spys"});
}
// clang-format on

static const definition exchange_lines = exchange_columns();

// An empty line too many weighs nothing, as long as there is another.
static int first_taken_in(const datastore &lines)
{
    const QString grain = "flag = " + quoted(taken_in);
    const int entered = lines.find_row(grain + " and untouched <> 'Y'");
    return entered < 0 ? lines.find_row(grain) : entered;
}

// The hidden column "worked_out" tells it from what was typed. It is empty on a saved line, whose goods have left the
// mill.
static void take_yield(const bill_line &line, const record &product)
{
    const number weight = line.grid.num(first_taken_in(line.grid), "tzsl").or_zero();
    line.set("tzsl", stored(product["dhl1"].num().or_zero() * weight));
    line.set("worked_out", "Y");
}

static void product_found(const bill_line &line, const record &product)
{
    take_purchase_price(line, product);
    line.set("xscb", stored(f_cbj_info(line.text("spmc"))));
    if (line.text("flag") == handed_out && product["found_by"].text() == "spmc")
        take_yield(line, product);
}

static void work_out_quantity(const bill_line &line)
{
    const auto product = product_of(line);
    if (!product)
        return;
    take_yield(line, *product);
    count_pieces(line);
    line.kind.compute_amounts(line);
}

static void weight_entered(bill_line line)
{
    for (line.row = 0; line.row < line.grid.row_count(); ++line.row)
        if (line.text("flag") == handed_out && line.text("worked_out") == "Y")
            work_out_quantity(line);
}

static void value_entered(const bill_line &line, const QString &column)
{
    const int weighed = first_taken_in(line.grid);
    if (column == "tzsl")
        line.set("worked_out", "");
    // A line that changes its direction becomes the first one, or makes way for another.
    if (column == "tzsl" ? line.row == weighed : column == "flag" && line.row <= weighed)
        weight_entered(line);
    if (column != "flag" || line.text("flag").isEmpty())
        return;
    const bool out = line.text("flag") == handed_out;
    line.set("flag2", out ? finished : brought);
    // A product that was named before the direction gets its yield now, unless it has a quantity already.
    if (out && line.num("tzsl") == 1)
        work_out_quantity(line);
}

static QString exchange_tip(const bill_line &line)
{
    return line.text("flag2") == from_deposit ? deposit_tip(line) : stock_tip(line);
}

static void set_up(bill_window &bill)
{
    begin_in_cash(bill);
    datawindow *lines = &bill.lines();
    QObject::connect(lines, &datawindow::item_changed, &bill, [&bill, lines](int row, const QString &column) {
        if (column == "flag" || column == "flag2")
            bill.show_tip(0, row);
        // Enter moves on to the name by itself; a direction picked from the list does so afterwards.
        if (column == "flag")
            QTimer::singleShot(0, lines, [lines, row] {
                if (lines->current_row() == row && lines->current_column() == "flag")
                    lines->go_to(row, "spmc");
            });
    });
}

// clang-format off
static const bill_kind exchange{
    .types = "兑换粮食", .title = "兑换单据",
    .new_window = "w_ware_sales_storage_temp", .edit_window = "w_ware_sales_storage_temp",
    .lines = {{.grid = "exchange_lines", .quantity = "tzsl", .price = "spjj", .amount = "tzje",
               .copies_last = true, .counts_pieces = true, .first = {{"flag", taken_in}, {"flag2", brought}, {"zk", 1}},
               .product_found = product_found, .entered = value_entered, .tip = exchange_tip,
               .look_ups = {{"tzsl", pick_warehouse, "mdmc"}},
               .hints = {{"", depot_hint},
                         {"flag", "提示：按 Alt+↓ 选择，或输入“入”、“出”后回车。兑出商品的数量按第一行兑入数量和兑换率算出。"},
                         {"flag2", "提示：客户带粮来兑换选“来粮加工”；用代储的粮食兑换选“代储加工”，保存后扣减代储数量。"}}}},
    .party = a_customer, .money = money_kind{"实收金额"},
    .total = {value_handed_out}, .catalogue = upkeep::price, .editor = editor_role::as_operator,
    .print_question = "是否打印兑换单据?", .reprint_question = "是否打印兑换单据?",
    .paper = depot_paper("dw_sales_storage_print")};
// clang-format on

static const register_bill registered(exchange, set_up);
