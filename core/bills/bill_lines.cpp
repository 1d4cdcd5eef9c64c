#include "core/bills/bill_lines.h"

#include "core/figures/stock.h"

static constexpr char none[] = "--";

static number signed_as(const bill_kind &kind, const number &n) { return kind.sign < 0 ? -abs(n) : n; }

static void count_pieces(const bill_kind &kind, datastore &lines, int row)
{
    const number size = number::parse(lines.text(row, "ggxh"));
    if (kind.counts_pieces && size != 0)
        lines.set(row, "sl_js", signed_as(kind, lines.num(row, kind.quantity) / size));
}

int add_line(const bill_kind &kind, datastore &lines)
{
    const int last = lines.row_count() - 1, row = lines.add_row();
    const bool copies = kind.copies_last_line && last >= 0;
    for (const char *column : {"spbh", "sptm", "ggxh", "spys", "splb"})
        lines.set(row, column, copies ? lines.get(last, column) : value(none));
    lines.set(row, "ggdw", copies ? lines.get(last, "ggdw") : value("斤"));
    lines.set(row, "mdmc", copies ? lines.get(last, "mdmc") : value("仓库"));
    if (copies)
        for (const char *column : {"spmc", "spdemo"})
            lines.set(row, column, lines.get(last, column));
    const value price = copies ? lines.get(last, kind.price) : value(0);
    lines.set(row, kind.price, price);
    lines.set(row, kind.quantity, kind.sign);
    lines.set(row, "zk", 1);
    lines.set(row, kind.amount, price);
    lines.set(row, "zkje", price);
    lines.set(row, "sl_js", kind.counts_pieces ? kind.sign : 0);
    count_pieces(kind, lines, row);
    if (*kind.cost)
        lines.set(row, kind.cost, copies ? lines.get(last, kind.cost) : value(0));
    return row;
}

static number full_amount(const bill_kind &kind, const datastore &lines, int row)
{
    return lines.num(row, kind.price) * lines.num(row, kind.quantity);
}

static void compute_amounts(const bill_kind &kind, datastore &lines, int row)
{
    lines.set(row, kind.quantity, signed_as(kind, lines.num(row, kind.quantity)));
    if (kind.sign < 0)
        lines.set(row, kind.price, abs(lines.num(row, kind.price)));
    const number full = full_amount(kind, lines, row);
    lines.set(row, kind.amount, stored(full));
    lines.set(row, "zkje", stored(full * lines.num(row, "zk")));
}

static void discount_from_amount(const bill_kind &kind, datastore &lines, int row)
{
    const number full = full_amount(kind, lines, row), typed = signed_as(kind, lines.num(row, "zkje"));
    const number factor = abs(typed / full);
    if (factor > 1) { // more than the full price: then the price was meant
        lines.set(row, kind.price, abs(typed / lines.num(row, kind.quantity)));
        lines.set(row, "zk", 1);
    } else {
        lines.set(row, "zk", factor.is_null() ? number(1) : factor);
    }
    compute_amounts(kind, lines, row);
}

// Last sale of a product to a customer: price and cost. ("+rq" keeps SQLite from walking all lines by date.)
static std::optional<record> last_sale(const QString &spmc, const QString &party)
{
    return SQLCA.first(
        "SELECT l.spsj, l.xscb FROM bill_line l JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh "
        "WHERE l.cac_name = :cac_name AND l.spmc = ? AND l.types = '销售' AND b.khmc = ? ORDER BY +l.rq DESC LIMIT 1",
        spmc, party);
}

static void fill_prices(const bill_kind &kind, datastore &lines, int row, const record &product, const QString &party)
{
    if (kind.prices == price_source::catalogue) {
        lines.set(row, kind.price, product["spjj"]);
        return;
    }
    const QString spmc = product["spmc"].text();
    const auto sale = last_sale(spmc, party);
    lines.set(row, kind.price, (sale ? (*sale)["spsj"] : product["spsj1"]).num().or_zero());
    if (kind.prices == price_source::customer_return)
        lines.set(row, kind.cost, signed_as(kind, (sale ? (*sale)["xscb"] : product["spjj"]).num().or_zero()));
    else
        lines.set(row, kind.cost, stored(f_cbj_info(spmc)));
}

static QString fullest_warehouse(const QString &spmc)
{
    const value found =
        SQLCA.get("SELECT mdmc FROM stock_on_hand WHERE spmc = ? AND cac_name = :cac_name AND mdmc <> '' "
                  "GROUP BY mdmc ORDER BY sum(sl) DESC LIMIT 1",
                  spmc);
    return found.is_blank() ? "仓库" : found.text();
}

static bool fill_in_product(const bill_kind &kind, datastore &lines, int row, const QString &by, const QString &party)
{
    const auto product = SQLCA.first(
        "SELECT spmc, spbh, splb, ggxh, spys, spdw, spjj, spsj1, "
        "coalesce((SELECT sptm FROM barcode b WHERE b.spmc = p.spmc AND b.cac_name = p.cac_name LIMIT 1), sptm) AS sptm "
        "FROM product p WHERE "
            + by + " = ? AND cac_name = :cac_name ORDER BY id LIMIT 1",
        lines.text(row, by));
    if (!product)
        return false;
    lines.set(row, "spmc", (*product)["spmc"]);
    for (const char *column : {"spbh", "splb", "ggxh", "spys", "sptm"})
        lines.set(row, column, (*product)[column].is_blank() ? value(none) : (*product)[column]);
    if (!(*product)["spdw"].is_blank())
        lines.set(row, "ggdw", (*product)["spdw"]);
    if (kind.prices == price_source::customer)
        lines.set(row, "mdmc", fullest_warehouse((*product)["spmc"].text()));
    lines.set(row, "typed", "");
    lines.set(row, "zk", 1);
    fill_prices(kind, lines, row, *product, party);
    count_pieces(kind, lines, row);
    compute_amounts(kind, lines, row);
    return true;
}

// What came with the product before does not belong to an unknown one; what was typed in this line does.
static void forget_product(datastore &lines, int row)
{
    for (const char *column : {"spbh", "sptm", "splb"})
        if (!lines.text(row, "typed").contains(column))
            lines.set(row, column, none);
}

bool line_changed(const bill_kind &kind, datastore &lines, int row, const QString &column, const QString &party)
{
    if (column == "spmc") {
        if (lines.text(row, column).isEmpty() || fill_in_product(kind, lines, row, column, party))
            return true;
        forget_product(lines, row);
        return false;
    }
    lines.set(row, "typed", lines.text(row, "typed") + ' ' + column);
    if (column == "spbh")
        return lines.text(row, column).isEmpty() || lines.text(row, column) == none
               || fill_in_product(kind, lines, row, column, party);
    if (column == "zk")
        lines.set(row, "zk", discount_factor(lines.num(row, "zk")));
    if (column == kind.quantity || column == "ggxh")
        count_pieces(kind, lines, row);
    if (column == "zkje" && kind.amount_sets_discount)
        discount_from_amount(kind, lines, row);
    else if (column == kind.cost)
        lines.set(row, kind.cost, signed_as(kind, lines.num(row, kind.cost)));
    else if (column == kind.quantity || column == kind.price || column == kind.amount || column == "zk"
             || column == "zkje")
        compute_amounts(kind, lines, row);
    return true;
}

number total_of(const bill_kind &kind, const datastore &lines)
{
    return round(lines.row_count() ? lines.evaluate("sum(zkje for all)", 0).num().or_zero() : number(0),
                 kind.total_places);
}
