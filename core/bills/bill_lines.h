#pragma once
// The rules of a bill's lines, and the record in which a kind adds its own.
#include "runtime/datawindow/datastore.h"

using named_values = std::vector<std::pair<const char *, value>>;
using named_texts = std::vector<std::pair<const char *, const char *>>;

struct line_kind;

/// One line of a bill, as the rules get it.
struct bill_line {
    const line_kind &kind;
    datastore &grid;
    int row;
    QString party;
    QString bh;   // of the bill
    QDateTime rq; // if invalid, the bill stands after all others

    QString text(const QString &column) const { return grid.text(row, column); }
    number num(const QString &column) const { return grid.num(row, column); }
    void set(const QString &column, const value &v) const { grid.set(row, column, v); }
    /// Negative where the kind stores its quantities so.
    number with_sign(const number &n) const;
};

// What a kind gets unless it says otherwise.
void take_purchase_price(const bill_line &line, const record &product);
void multiply_amounts(const bill_line &line);
inline void remove_alone(const bill_line &line) { line.grid.delete_row(line.row); }
/// What all warehouses hold, and a warning unless that is above the least stock.
QString stock_tip(const bill_line &line);

/// A list that a double click on a cell opens for the line's product.
struct cell_look_up {
    const char *column;
    value (*pick)(const QString &spmc);
    const char *into = nullptr; // where the choice goes, if not into the cell itself
};

struct line_kind {
    const char *grid;                      // its definition, see grids.h
    const char *quantity, *price, *amount; // columns that are named after the kind
    const char *title = "";                // above the grid, where a bill has several
    int sign = 1;                          // -1: quantities and amounts are stored negative
    bool copies_last = false;              // a new line repeats product, price and the columns of `first`
    bool counts_pieces = false;            // pieces (sl_js) are the quantity divided by the size (ggxh)
    named_values first;                    // initial values of a new line; they override the common ones

    /// Sets the prices once the product's attributes are in the line. `product` is a row of products_by().
    void (*product_found)(const bill_line &line, const record &product) = take_purchase_price;
    /// Runs when a value was entered in any column but name and number, before pieces and amounts follow it.
    void (*entered)(const bill_line &line, const QString &column) = nullptr;
    void (*compute_amounts)(const bill_line &line) = multiply_amounts;
    void (*remove)(const bill_line &line) = remove_alone;

    QString (*tip)(const bill_line &line) = stock_tip; // null: no tip
    std::vector<cell_look_up> look_ups;
    named_texts hints; // by column, in place of the common ones; "" names the hint of the party and a new line
};

/// Adds a line with the kind's initial values and returns its row.
int add_line(const line_kind &kind, datastore &grid);

/// Whether it was added and nothing entered in it yet.
bool is_untouched(const bill_line &line);

/// Runs the rule of a column once its value was entered. False: the catalogue has no such product.
bool line_changed(const bill_line &line, const QString &column);

/// For a cell that was typed over with the text that it had. An attribute then follows the catalogue no more, which
/// learns it instead, and the former name of a renamed product means another one.
void line_retyped(const bill_line &line, const QString &column);

/// Sets a cell as if the operator had typed the value.
bool enter_value(const bill_line &line, const QString &column, const value &v);

/// Counts the pieces where the kind does so and the size is a number. Counted or typed, they take the quantity's sign.
void count_pieces(const bill_line &line);

/// A name or an attribute that the catalogue has changed since the line looked it up is taken anew, unless saved
/// bills still bear the old one or the operator has typed it. Answers a sentence for each change.
QStringList follow_catalogue(const bill_line &line);

/// Where lines have a cost (xscb), takes that of today.
void renew_cost(const bill_line &line);

bool product_exists(const QString &spmc);

/// What the catalogue says of a line's product now, which may have been renamed since the line looked it up. Null if it
/// lists none.
std::optional<record> product_of(const bill_line &line);

/// A factor above 1 was typed as a percentage: 95 means 0.95. It is never negative.
inline number discount_factor(const number &typed) { return abs(typed) > 1 ? abs(typed) / 100 : abs(typed); }
