#pragma once
// Every cost and stock value comes from lots: the quantities that came in, each at its price. The oldest goods leave
// first, so the stock on hand consists of the newest lots.
#include "runtime/database/transaction.h"
#include "runtime/value/days.h"

/// A product, or a part of its stock. A key that is null matches all.
struct stock_key {
    value spmc, mdmc = {}, splb = {}, spbh = {}, spys = {}, ggxh = {};
};

struct lot {
    number size, price;
};

/// The SQL for the price at which a line comes in: a customer's return does so at its stored cost.
QString lot_price();

/// A point among the lines, which stand in the order of their moments, and within a second in that of their ids.
struct cut_off {
    value rq = {};      // null: after all lines
    value id = {};      // null: before all lines of that moment
    value without = {}; // a bill that doesn't count, wherever it stands

    value moment() const { return rq.is_null() ? after_all_days : rq; }
};

/// What came in before `end`, newest first. A transfer counts only when the key names the warehouse that it goes to.
/// A price adjustment is a lot in place of as much of the lots before it.
class lot_walk {
public:
    explicit lot_walk(const stock_key &key, const cut_off &end = {});
    std::optional<lot> next(); // its size is always above 0

private:
    cursor rows;
    value adjustment;    // the number of the one whose lines were read last
    number replaced = 0; // by those lines
};

/// What a quantity cost: the newest lots, as many as it takes. What no lot covers counts 0. A quantity below 0 has
/// the price of the newest lot.
number lot_value(const number &quantity, const stock_key &key, const cut_off &end = {});

/// Gives the connection lot_value(quantity, end, spmc [, mdmc, splb, spbh, spys, ggxh]).
void define_lot_value();
