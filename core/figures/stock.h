#pragma once
// Own stock of a product and what it is worth.
#include "core/figures/lots.h"

number stock_of(const QString &spmc);       // in all warehouses
number least_stock_of(const QString &spmc); // the level for the low-stock warning; 0 where none is set

struct stocked_place {
    stock_key key;
    number sl;
};

/// Where the product lay before `end`, by warehouse. The quantities add up to its stock: what is overdrawn comes off
/// the places that hold some, in its own warehouse first.
std::vector<stocked_place> places_with_stock(const QString &spmc, const cut_off &end);

/// Average cost of the stock; without stock the catalogue's purchase price.
number f_cbj_info(const QString &spmc);

/// The price of the oldest lot that is still in stock; the catalogue's while nothing has gone out, 0 without stock.
number f_cbj_jh(const QString &spmc);

/// The average cost once a further lot has come in.
number f_cbj_ydjqpj(const QString &spmc, const number &quantity, const number &price);
