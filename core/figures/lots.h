#pragma once
// Every cost and stock value comes from lots: the quantities that came in, each at its price. The oldest goods leave
// first, so the stock on hand consists of the newest lots.
#include "runtime/database/transaction.h"

/// A product, or a part of its stock. A key that is null matches all.
struct stock_key {
    value spmc, mdmc = {}, splb = {}, spbh = {}, spys = {}, ggxh = {};
};

struct lot {
    number size, price;
};

inline constexpr char end_of_time[] = "9999";

/// What came in before the day `end`, newest first. A customer's return is a lot at its stored cost, and a transfer
/// counts only when the key names the warehouse that it goes to.
class lot_walk {
public:
    explicit lot_walk(const stock_key &key, const value &end = end_of_time);
    std::optional<lot> next(); // its size is always above 0

private:
    cursor rows;
};

/// What a quantity cost: the newest lots, as many as it takes. What no lot covers counts 0. A quantity below 0 has
/// the price of the newest lot.
number lot_value(const number &quantity, const stock_key &key, const value &end = end_of_time);

/// Gives the connection lot_value(quantity, end, spmc [, mdmc, splb, spbh, spys, ggxh]).
void define_lot_value();
