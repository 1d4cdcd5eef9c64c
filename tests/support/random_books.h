#pragma once
// Bills of every kind, entered, changed and deleted as the dice fall. The dice fall alike in every run.
#include "core/bills/save_bill.h"
#include <random>

/// A bill of any kind as its window would hold it: the saved one of this number, or a new one.
struct any_bill {
    any_bill(const bill_kind &kind, const QString &number);

    bill_line line(size_t grid, int row) const;
    /// Types a line into each grid, as far as it lets the operator fill these columns.
    void add_lines(const named_values &typed);
    void save(const number &paid);
    int sum_of(int (datastore::*count)() const) const;

    const bill_kind &kind;
    std::deque<datastore> stores;
    line_grids grids;
    bill_header header;
};

/// Enters the bills into the chosen account set, dated October and November 2026.
class random_books {
public:
    random_books(); // of every kind, and cash bills
    /// Only these kinds. After each step `watch` gets the bill that was saved, or null if one was deleted.
    random_books(unsigned seed, std::vector<const bill_kind *> kinds,
                 const std::function<void(const any_bill *)> &watch);

    // What is left of them, by number, as it was saved last.
    std::map<QString, any_bill> bills;
    std::map<QString, bill_header> cash_bills;

private:
    int roll(size_t sides) { return int(dice() % sides); }
    void choose_day_party_and_account(bill_header &bill);
    void change_a_cash_bill();
    const any_bill *change_a_bill();
    void change_lines(any_bill &bill);
    void save(any_bill &bill);

    std::vector<const bill_kind *> kinds = registered_kinds();
    std::mt19937 dice{7};
};
