// A new cost for what is in stock. Each line takes the stock of one place out and puts it back as the newest lot.
// The old cost stands in xscb, the new one in spjj. The catalogue takes the new one too, or transfers and issues
// would move the goods at the old one.
#include "core/bills/grids.h"
#include "core/bills/upkeep.h"
#include "core/figures/lots.h"
#include "core/figures/stock.h"
#include "core/session/session.h"
#include "forms/bill_window.h"

static constexpr const char *place_columns[] = {"spmc", "mdmc", "splb", "spbh", "spys", "ggxh"};

static bool has_line_for(const datastore &grid, const record &place)
{
    for (int row = 0; row < grid.row_count(); ++row) {
        const auto same = [&](const char *column) { return grid.text(row, column) == place[column].text(); };
        if (!grid.num(row, "jhsl").is_null() && std::ranges::all_of(place_columns, same))
            return true;
    }
    return false;
}

static void take_place(const bill_line &line, const record &place, const value &end)
{
    for (const char *column : place_columns)
        line.set(column, place[column]);
    const number held = place["sl"].num();
    const stock_key key{place["spmc"], place["mdmc"], place["splb"], place["spbh"], place["spys"], place["ggxh"]};
    line.set("mdmc2", place["mdmc"]);
    line.set("jhsl", held);
    line.set("xscb", stored(lot_value(held, key, end) / held));
    line.set("spjj", {});
}

// A line for each place where the product is in stock, beginning with the line that names it. Without any stock,
// that line's quantity stays null and the save refuses it.
static void take_places(const bill_line &line, const record &product)
{
    // The stock as the bill found it: neither what came later nor what the bill itself did when it was first saved.
    const value end = line.earlier_than.isValid() ? value(line.earlier_than) : value(end_of_time);
    for (const record &place : places_with_stock(product["spmc"].text(), end)) {
        if (has_line_for(line.grid, place))
            continue;
        const int row = line.num("jhsl").is_null() ? line.row : add_line(line.kind, line.grid);
        for (const char *column : {"ggdw", "sptm"})
            line.grid.set(row, column, line.grid.get(line.row, column));
        take_place({line.kind, line.grid, row, line.party}, place, end);
    }
}

static void compute_difference(const bill_line &line)
{
    const number difference = stored(line.num("jhsl") * (line.num("spjj") - line.num("xscb")));
    line.set("ysje", difference);
    line.set("zkje", difference);
}

static void price_all_places(const bill_line &line, const QString &column)
{
    if (column != "spjj")
        return;
    for (int row = 0; row < line.grid.row_count(); ++row) {
        const bill_line other{line.kind, line.grid, row, line.party};
        if (other.text("spmc") == line.text("spmc")) {
            other.set("spjj", abs(line.num("spjj")));
            compute_difference(other);
        }
    }
}

static QString tip(const bill_line &line)
{
    return stock_tip(line) + (line.num("jhsl").is_null() ? "\n没有库存可调价，或已列在本单中" : "");
}

static QString refusal_without_costs()
{
    return gstr_user.may(right::hide_cost_prices) ? "您没有查询成本价的权限，不能进行库存调价!" : "";
}

// clang-format off
static const definition adjustment_lines = with_columns(line_grid("price_adjustment_lines", "jhsl", "ysje"), {"spmc"})
        .width(260).locked("not isnull(jhsl)")
    .column("mdmc", "仓库").width(90)
    .column("jhsl", "库存数量", quantity_format).total()
    .column("xscb", "原成本价", price_format).cost()
    .column("spjj", "新成本价", price_format).editable().cost()
    .column("ysje", "调价金额", amount_format).width(100).cost().total()
    .column("ggdw", "单位").width(56)
    .column("spbh", "货号").width(76)
    .column("ggxh", "规格").width(60)
    .column("splb", "分类").width(70)
    .column("spys", "颜色").width(56);

static const named_texts hints{
    {"", "提示：选择供货商时，调价金额计入对该供货商的应付款；不选则只调整库存成本。"},
    {"spmc", "提示：选择商品后自动列出它在单据日期时各仓库的库存。输入商品名称关键字可快速查询。"},
    {"spjj", "提示：新成本价对该商品的所有行生效，调价金额 = 库存数量 ×（新成本价 − 原成本价）。"},
    {"mdmc", ""}, {"xscb", ""}, {"ggdw", ""}, {"spbh", ""}, {"ggxh", ""}, {"splb", ""}, {"spys", ""}};

static const bill_kind price_adjustment{
    .types = "库存调价", .title = "库存调价单",
    .new_window = "w_price_adjustment_bill", .edit_window = "w_price_adjustment_bill",
    .lines = {{.grid = "price_adjustment_lines", .quantity = "jhsl", .price = "spjj", .amount = "ysje",
               .first = {{"jhsl", {}}, {"spjj", {}}, {"mdmc", {}}, {"ggdw", {}}},
               .product_found = take_places, .entered = price_all_places, .compute_amounts = compute_difference,
               .tip = tip, .hints = hints}},
    .party = party_kind{"供货商", "供货商(&K)"},
    .total = {.label = "调价合计"}, .editor = editor_role::as_operator,
    .print_question = "是否打印库存调价单?", .reprint_question = "是否重新打印库存调价单?",
    .paper = {.headings = {{"price", "新成本价"}, {"zkje", "调价金额"}, {"mdmc2", ""}}, .signer = "审核人"},
    .refusal = refusal_without_costs, .written = take_prices_from};
// clang-format on

static const register_bill registered(price_adjustment);
