#pragma once
// Own stock of a product and what it is worth.
#include "runtime/database/transaction.h"

number stock_of(const QString &spmc);       // in all warehouses
number least_stock_of(const QString &spmc); // the level for the low-stock warning; 0 where none is set

/// Where the product lay just before the moment `end`, by warehouse, with the columns of stock_on_hand.
std::vector<record> places_with_stock(const QString &spmc, const value &end);

/// Average cost of the stock; without stock the catalogue's purchase price.
number f_cbj_info(const QString &spmc);

/// The price of the oldest lot that is still in stock; the catalogue's while nothing has gone out, 0 without stock.
number f_cbj_jh(const QString &spmc);

/// The average cost once a further lot has come in.
number f_cbj_ydjqpj(const QString &spmc, const number &quantity, const number &price);
