// A new cost for what is in stock. Each line takes the stock of one place out and puts it back as the newest lot.
// The old cost stands in xscb, the new one in spjj. The catalogue takes the new one too, or transfers and issues
// would move the goods at the old one.
#include "core/bills/grids.h"
#include "core/bills/upkeep.h"
#include "core/figures/stock.h"
#include "core/session/session.h"
#include "forms/bill_window.h"

// On an earlier day the clock's time would leave out what came later that day.
static QDateTime end_of_earlier_day(const QDate &day)
{
    const QDateTime now = QDateTime::currentDateTime();
    return {day, day < now.date() ? QTime(23, 59, 59) : now.time()};
}

/// The lines that list the stock of this line's product. One that only names a product has no quantity.
static std::vector<bill_line> listing_of(bill_line line)
{
    const QString spmc = line.text("spmc");
    std::vector<bill_line> listing;
    for (line.row = 0; line.row < line.grid.row_count(); ++line.row)
        if (line.text("spmc") == spmc && !line.num("jhsl").is_null())
            listing.push_back(line);
    return listing;
}

/// The lines that are priced and deleted together. One that only names a product has none of its stock.
static std::vector<bill_line> lines_with(const bill_line &line)
{
    return line.num("jhsl").is_null() ? std::vector{line} : listing_of(line);
}

/// The stock as the bill finds it: neither what came later nor what the bill itself did when it was saved before.
/// Each element is what one line has to say.
static std::vector<named_values> stock_found_by(const bill_line &first)
{
    constexpr double above_all_ids = 1e15;
    const value id = first.grid.get(first.row, "id");
    const cut_off end{first.rq, id.is_null() ? above_all_ids : id, first.bh};
    const std::vector<stocked_place> places = places_with_stock(first.text("spmc"), end);
    number stock = 0;
    for (const stocked_place &place : places)
        stock += place.sl;
    // Every place has the product's average, for a transfer's price is nobody's cost. It is not rounded: on tonnes
    // of grain its sixth place is money.
    const number old_cost = lot_value(stock, {first.text("spmc")}, end) / stock;
    std::vector<named_values> found;
    for (const auto &[key, sl] : places)
        found.push_back({{"mdmc", key.mdmc},
                         {"mdmc2", key.mdmc},
                         {"splb", key.splb},
                         {"spbh", key.spbh},
                         {"spys", key.spys},
                         {"ggxh", key.ggxh},
                         {"jhsl", sl},
                         {"xscb", old_cost}});
    return found;
}

static bool says(const bill_line &line, const named_values &place)
{
    return std::ranges::all_of(place, [&](const auto &cell) {
        const auto &[column, v] = cell;
        return v.is_number() ? abs(line.num(column) - v.num()) < 0.000001 : line.text(column) == v.text();
    });
}

static void compute_difference(const bill_line &line)
{
    const number difference = stored(line.num("jhsl") * (line.num("spjj") - line.num("xscb")));
    line.set("ysje", difference);
    line.set("zkje", difference);
}

static void remove_lines(const std::vector<bill_line> &lines, size_t kept = 0)
{
    for (size_t at = lines.size(); at > kept; --at)
        remove_alone(lines[at - 1]);
}

static bill_line further_line_like(const bill_line &line)
{
    bill_line further = line;
    further.row = add_line(line.kind, line.grid);
    for (const char *column : {"spmc", "ggdw", "sptm", "spjj", "news"})
        further.set(column, line.grid.get(line.row, column));
    further.set("untouched", "");
    return further;
}

/// Makes a product's lines, of which there is at least one, as many as the places and fills them in.
static void list_places(std::vector<bill_line> lines, const std::vector<named_values> &places)
{
    while (lines.size() < places.size())
        lines.push_back(further_line_like(lines.front()));
    for (size_t at = 0; at < places.size(); ++at) {
        for (const auto &[column, v] : places[at])
            lines[at].set(column, v);
        compute_difference(lines[at]);
    }
    remove_lines(lines, places.size());
}

// Without stock, or with the product on the bill already, the line's quantity stays null and the save refuses it.
static void take_places(const bill_line &line, const record &)
{
    if (!listing_of(line).empty())
        return;
    line.set("spjj", {});
    if (const std::vector<named_values> places = stock_found_by(line); !places.empty())
        list_places({line}, places);
}

static void price_all_places(const bill_line &line, const QString &column)
{
    if (column != "spjj")
        return;
    for (const bill_line &each : lines_with(line)) {
        each.set("spjj", abs(line.num("spjj")));
        each.set("news", line.text("news"));
        compute_difference(each);
    }
}

// A part of the stock at the new price would take the place of the newest lots, whichever place it lies in.
static void remove_product(const bill_line &line) { remove_lines(lines_with(line)); }

// Another name is about to replace a product, and all that was listed for it goes. This line becomes a new one: a
// stored line keeps its place among the lots, where the other product's further lines can't join it.
static void leave_product(const bill_line &line)
{
    const bool was_listed = !line.num("jhsl").is_null();
    line.grid.renew_row(line.row);
    for (const auto &[column, first] : line.kind.first)
        line.set(column, first);
    compute_difference(line);
    if (was_listed)
        remove_lines(listing_of(line));
}

/// Lists a product anew unless its lines still tell its stock; answers what the operator has to know of that.
static QString renew(const std::vector<bill_line> &lines)
{
    const std::vector<named_values> places = stock_found_by(lines.front());
    const auto is_listed = [&](const named_values &place) {
        return std::ranges::any_of(lines, [&](const bill_line &line) { return says(line, place); });
    };
    if (lines.size() == places.size() && std::ranges::all_of(places, is_listed))
        return {};
    const QString spmc = lines.front().text("spmc");
    // Stored lines keep their place among the lots. New ones can't join them there, so then all are made anew.
    if (places.size() <= lines.size()) {
        list_places(lines, places);
    } else {
        const bill_line anew = further_line_like(lines.front());
        list_places({anew}, stock_found_by(anew));
        remove_lines(lines);
    }
    return QString(places.empty() ? "“%1”在单据日期没有库存，已从本单删除。\n"
                                  : "“%1”在单据日期的库存或成本与所列不符，已重新列出。\n")
        .arg(spmc);
}

// Since the lines were listed, the date may have been changed and other bills saved.
static void refuse_stale_lines(const bill_header &bill, const line_grids &grids)
{
    bill_line line{find_kind(bill.types)->lines.front(), *grids.front(), 0, bill.khmc, bill.bh, bill.rq};
    QString changes;
    for (line.row = line.grid.row_count() - 1; line.row >= 0; --line.row)
        if (const std::vector<bill_line> lines = listing_of(line); !lines.empty() && lines.front().row == line.row)
            changes.prepend(renew(lines));
    if (!changes.isEmpty())
        throw database_error(changes + "请核对后再保存。");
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
        .width(260)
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
               .first = {{"jhsl", {}}, {"xscb", {}}, {"spjj", {}}, {"mdmc", {}}, {"ggdw", {}}},
               .product_found = take_places, .entered = price_all_places, .compute_amounts = compute_difference,
               .remove = remove_product, .tip = tip, .hints = hints}},
    .party = party_kind{"供货商", "供货商(&K)"},
    .total = {.label = "调价合计"}, .editor = editor_role::as_operator,
    .print_question = "是否打印库存调价单?", .reprint_question = "是否重新打印库存调价单?",
    .paper = {.headings = {{"price", "新成本价"}, {"zkje", "调价金额"}, {"mdmc2", ""}}, .signer = "审核人"},
    .refusal = refusal_without_costs, .moment_on = end_of_earlier_day, .check = refuse_stale_lines,
    .written = take_prices_from};
// clang-format on

static void set_up(bill_window &bill)
{
    bill.lines().ends_at(bill.save_button);
    // One price is for all places of a product, and the next price may be typed right after it.
    bill.lines().passes_over = [&bill](int row, const QString &column) {
        const bill_line line = bill.line(0, row);
        return !line.num("jhsl").is_null() && (column == "spmc" || listing_of(line).front().row < row);
    };
    QObject::connect(&bill.lines(), &datawindow::item_changing, &bill, [&bill](int row, const QString &column) {
        if (column == "spmc")
            leave_product(bill.line(0, row));
    });
}

static const register_bill registered(price_adjustment, set_up);
