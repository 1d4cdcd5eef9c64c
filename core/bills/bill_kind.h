#pragma once
// What differs between the kinds of bills. Everything else is written once for all of them.
#include <QString>

enum class price_source {
    catalogue,       // its purchase price
    customer,        // what the customer paid last, else the catalogue's sale price
    customer_return, // the same, and the cost as it stood on that sale
};

struct bill_kind {
    const char *types; // as stored
    const char *title;
    const char *party; // 客户 or 供货商: the list that names come from, and new ones go to
    const char *new_window, *edit_window;
    const char *grid; // definition of its lines

    // Columns of the grid that are named after the kind. Cost "" has no column of its own.
    const char *quantity, *price, *amount, *cost;
    int sign; // -1: quantities and amounts are stored negative
    int total_places;
    bool counts_pieces;        // quantity by specification
    bool amount_sets_discount; // a typed amount after discount changes the factor, not itself
    bool copies_last_line;
    price_source prices;
    bool catalogue_takes_price;
    bool notes_debt;         // the memo tells what the customer owes
    bool editor_is_operator; // who changes a saved bill becomes its operator

    const char *party_missing; // when a line is added
    const char *settled;       // label of the amount received or paid
    const char *settled_hint;
    const char *open_notice, *surplus_notice;
    const char *notice_title;
    const char *print_question, *reprint_question;

    QString missing_party_at_save() const { return QString("先选择%1!").arg(is_customer() ? "客户名称" : "供货商"); }
    bool is_customer() const { return QString(party) == "客户"; }
};

namespace kinds {
extern const bill_kind sales, purchase, customer_return, supplier_return;
constexpr const bill_kind *all[] = {&sales, &purchase, &customer_return, &supplier_return};
}
