#pragma once
// What a sales line proposes from earlier bills.
#include "runtime/database/transaction.h"

/// Price (spsj) and cost (xscb) of the product's last sale to a customer.
std::optional<record> last_sale(const QString &spmc, const QString &khmc);

/// The warehouse that holds most of a product; the usual one where none ever held any.
QString fullest_warehouse(const QString &spmc);
