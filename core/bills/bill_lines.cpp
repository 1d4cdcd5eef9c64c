#include "core/bills/bill_lines.h"

#include "core/directories/catalogue.h"
#include "core/directories/names.h"
#include "core/figures/stock.h"

static constexpr char none[] = "--";

number bill_line::with_sign(const number &n) const { return kind.sign < 0 ? -abs(n) : n; }

void take_purchase_price(const bill_line &line, const record &product)
{
    line.set(line.kind.price, product["spjj"].num().or_zero());
}

void multiply_amounts(const bill_line &line)
{
    const line_kind &kind = line.kind;
    line.set(kind.quantity, line.with_sign(line.num(kind.quantity)));
    if (kind.sign < 0)
        line.set(kind.price, abs(line.num(kind.price)));
    const number full = line.num(kind.price) * line.num(kind.quantity);
    line.set(kind.amount, stored(full));
    line.set("zkje", stored(full * line.num("zk")));
}

QString stock_tip(const bill_line &line)
{
    const QString spmc = line.text("spmc");
    const number stock = stock_of(spmc);
    return round(stock, 2).text() + (stock <= least_stock_of(spmc) ? "\n库存不足" : "");
}

static number first_pieces(const line_kind &kind) { return kind.counts_pieces ? kind.sign : 0; }

void count_pieces(const bill_line &line)
{
    const number size = number::parse(line.text("ggxh")), quantity = line.num(line.kind.quantity);
    const number pieces = abs(line.kind.counts_pieces && size != 0 ? quantity / size : line.num("sl_js"));
    line.set("sl_js", quantity < 0 ? -pieces : line.with_sign(pieces));
}

static bool can_be_typed(const bill_line &line, const char *column)
{
    const object *cell = line.grid.shown().find(column);
    return cell && cell->edit != edit_style::none;
}

// No goods lie in a warehouse without a name. To which one a transfer goes (mdmc2), only the operator knows.
static void name_warehouse(const bill_line &line)
{
    if (can_be_typed(line, "mdmc") && line.text("mdmc").trimmed().isEmpty())
        line.set("mdmc", usual_warehouse());
}

int add_line(const line_kind &kind, datastore &grid)
{
    const int last = grid.row_count() - 1;
    const bill_line line{kind, grid, grid.add_row()};
    line.set(kind.quantity, kind.sign);
    line.set("zk", 1);
    line.set("sl_js", first_pieces(kind));

    named_values repeated{{"spmc", {}},   {"spbh", none},  {"sptm", none}, {"ggxh", none},
                          {"spys", none}, {"splb", none},  {"ggdw", "斤"}, {"mdmc", {}},
                          {"spdemo", {}}, {kind.price, 0}, {"news", ""}};
    repeated.insert(repeated.end(), kind.first.begin(), kind.first.end());
    const bool copies = kind.copies_last && last >= 0;
    for (const auto &[column, first] : repeated)
        line.set(column, copies ? grid.get(last, column) : first);
    line.set("typed", "");
    line.set("untouched", "Y");
    line.set("looked_up", copies ? grid.text(last, "looked_up") : "");
    if (last >= 0 && can_be_typed(line, "mdmc2")) // from where to where, the operator says once
        for (const char *column : {"mdmc", "mdmc2"})
            line.set(column, grid.get(last, column));
    name_warehouse(line);
    count_pieces(line);
    kind.compute_amounts(line);
    return line.row;
}

// The hidden column "typed" names the cells that the operator has filled since the line's product was looked up. "news"
// names those from which the catalogue learns: also what was typed over with the same value, or in the line above that
// this one repeats.
static bool was_typed(const bill_line &line, const QString &column, const char *noted_in = "typed")
{
    return line.text(noted_in).split(' ').contains(column);
}

static void note_typed(const bill_line &line, const QString &column, const char *in)
{
    if (!was_typed(line, column, in))
        line.set(in, line.text(in) + ' ' + column);
}

bool is_untouched(const bill_line &line) { return line.text("untouched") == "Y"; }

static void touch(const bill_line &line)
{
    if (is_untouched(line)) // or a saved line would count as changed
        line.set("untouched", "");
}

void renew_cost(const bill_line &line)
{
    if (line.num("xscb").is_null())
        return;
    if (const number cost = stored(f_cbj_info(line.text("spmc"))); cost != 0) // or the goods were never bought
        line.set("xscb", cost);
}

// The hidden column "looked_up" keeps these as the catalogue gave them, and after them the product's id. One that
// the operator has typed since is empty there, also in the lines that repeat this one.
static const QStringList stock_keys = QStringList("spmc") + stock_attributes;
static const QStringList key_captions = QStringList("名称") + attribute_captions;
static constexpr QChar separator = u'\x1f';

static void keep_looked_up(const bill_line &line, const QString &column, const QString &text)
{
    QStringList looked_up = line.text("looked_up").split(separator);
    if (looked_up.size() == 1 || !stock_keys.contains(column))
        return;
    looked_up[stock_keys.indexOf(column)] = text;
    line.set("looked_up", looked_up.join(separator));
}

QStringList follow_catalogue(const bill_line &line)
{
    const QStringList looked_up = line.text("looked_up").split(separator);
    const auto product = SQLCA.first("SELECT * FROM product WHERE id = ?", looked_up.last());
    if (!product)
        return {};
    QStringList changes;
    for (qsizetype at = 0; at < stock_keys.size(); ++at) {
        const QString column = stock_keys[at], before = looked_up[at], spmc = line.text("spmc");
        const QString now = as_on_a_line((*product)[qPrintable(column)]).text();
        if (before.isEmpty() || now == before || line.text(column) != before || is_on_bills(spmc, column, before))
            continue;
        line.set(column, now);
        keep_looked_up(line, column, now);
        changes.append(QString("“%1”的%2已改为“%3”。").arg(spmc, key_captions[at], now));
    }
    return changes;
}

static void fill_in_product(const bill_line &line, const record &product)
{
    QString looked_up;
    for (const QString &column : stock_keys) {
        line.set(column, as_on_a_line(product[qPrintable(column)]));
        looked_up += line.text(column) + separator;
    }
    line.set("looked_up", looked_up + product["id"].text());
    line.set("sptm", as_on_a_line(product["sptm"]));
    if (!product["spdw"].is_blank())
        line.set("ggdw", product["spdw"]);
    if (line.kind.counts_pieces && !was_typed(line, "sl_js"))
        line.set("sl_js", first_pieces(line.kind));
    line.set("typed", "");
    line.set("news", "");
    line.set("zk", 1);
    line.kind.product_found(line, product);
    count_pieces(line);
    line.kind.compute_amounts(line);
}

static bool is_product_of(const bill_line &line, const record &product)
{
    if (const QString looked_up = line.text("looked_up"); !looked_up.isEmpty())
        return looked_up.endsWith(separator + product["id"].text());
    const std::optional<record> saved = product_of(line);
    return saved && (*saved)["id"] == product["id"];
}

// A name may stand twice in the catalogue and still means one product; a number that several share means none.
static bool look_up_product(const bill_line &line, const QString &by)
{
    const std::vector<record> products = products_typed(by, line.text(by));
    const auto is_another = [&](const record &product) { return product["spmc"] != products.front()["spmc"]; };
    if (products.empty() || std::ranges::any_of(products, is_another))
        return false;
    const record &found = products.front();
    if (by == "spbh" && is_product_of(line, found)) { // its own number tells a line nothing new
        line.set(by, found["spbh"]);
        keep_looked_up(line, by, line.text(by));
        line.set("typed", line.text("typed").remove(" spbh"));
    } else {
        fill_in_product(line, found);
    }
    return true;
}

// A new product that another line of the bill has named takes that line's attributes, or its stock would lie in two
// places.
static void take_attributes_of_other_lines(const bill_line &line)
{
    for (int row = 0; row < line.grid.row_count(); ++row)
        if (line.grid.text(row, "spmc") == line.text("spmc") && line.grid.text(row, "looked_up").isEmpty())
            for (const QString &attribute : stock_attributes)
                if (!was_typed(line, attribute))
                    line.set(attribute, line.grid.get(row, attribute));
    count_pieces(line);
}

// For an unknown product, clears what the previous product filled in and keeps what the operator typed.
// A price stays where the operator sees it and can correct it.
static void forget_product(const bill_line &line)
{
    named_values forgotten{{"spbh", none}, {"sptm", none}, {"splb", none}};
    if (!line.num("xscb").is_null())
        forgotten.push_back({"xscb", 0});
    const object *price = line.grid.shown().find(line.kind.price);
    if (!price || !line.grid.is_visible(*price) || price->edit == edit_style::none)
        forgotten.push_back({line.kind.price, 0});
    for (const auto &[column, blank] : forgotten)
        if (!was_typed(line, column))
            line.set(column, blank);
    take_attributes_of_other_lines(line);
    line.set("news", line.text("typed")); // what was typed for the line above is no news of this product
    line.kind.compute_amounts(line);
}

bool line_changed(const bill_line &line, const QString &column)
{
    const line_kind &kind = line.kind;
    const QString entered = line.text(column);
    touch(line);
    if (column == "spmc") {
        if (!line.text("looked_up").startsWith(entered + separator)) // Enter also looks up a name that nobody typed
            line.set("looked_up", "");
        if (entered.isEmpty() || look_up_product(line, column))
            return true;
        forget_product(line);
        return false;
    }
    if (column == "spbh" && !is_none(entered) && look_up_product(line, column))
        return true;
    note_typed(line, column, "typed");
    note_typed(line, column, "news");
    keep_looked_up(line, column, "");
    say_none(line.grid, line.row, column);
    if (column == "spbh")
        return is_none(entered);
    if (column == "zk")
        line.set("zk", discount_factor(line.num("zk")));
    if (column == "mdmc")
        name_warehouse(line);
    if (kind.entered)
        kind.entered(line, column);
    if (column == kind.quantity || column == "ggxh" || column == "sl_js")
        count_pieces(line);
    if (QStringList{kind.quantity, kind.price, kind.amount, "zk", "zkje"}.contains(column))
        kind.compute_amounts(line);
    return true;
}

// What the product that the line looked up is called by now; null if it looked up none.
static value listed_name(const bill_line &line)
{
    return name_of(directory::product, line.text("looked_up").section(separator, -1));
}

void line_retyped(const bill_line &line, const QString &column)
{
    touch(line);
    if (column != "spmc") {
        note_typed(line, column, "news");
        return keep_looked_up(line, column, "");
    }
    const value listed = listed_name(line);
    if (listed.is_null() || listed.text() == line.text("spmc"))
        return;
    line.set("looked_up", "");
    line_changed(line, column);
}

bool enter_value(const bill_line &line, const QString &column, const value &v)
{
    line.set(column, v);
    return line_changed(line, column);
}

bool product_exists(const QString &spmc)
{
    return SQLCA.first("SELECT 1 FROM product WHERE spmc = ? AND cac_name = :cac_name", spmc).has_value();
}

std::optional<record> product_of(const bill_line &line)
{
    const value listed = listed_name(line);
    const std::vector<record> found = products_by("spmc", listed.is_null() ? line.text("spmc") : listed.text());
    return found.empty() ? std::nullopt : std::optional(found.front());
}
