#pragma once
// Own stock of a product and what it is worth.
#include "runtime/value/number.h"

number stock_of(const QString &spmc);       // in all warehouses
number least_stock_of(const QString &spmc); // below it the product runs short; 0 where none is set

/// What a quantity of the product cost: the newest incoming lots, as many as it takes. What no lot covers counts 0.
number value_of_stock(const QString &spmc, const number &quantity);

/// Average cost of the stock; without stock the catalogue's purchase price.
number f_cbj_info(const QString &spmc);

/// The average cost once a further lot has come in.
number f_cbj_ydjqpj(const QString &spmc, const number &quantity, const number &price);
