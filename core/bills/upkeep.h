#pragma once
// What the catalogue and the option lists learn from a stored bill.
#include "core/bills/bill_kind.h"

/// Adds the products that the catalogue lacks, and updates known ones from their last line as far as wanted.
void keep_catalogue(upkeep wanted, const QString &bh);

/// Updates only the purchase price of known products, from their last line that has a price.
void take_prices_from(const QString &bh);

/// Gives each product of a stored bill the barcode of its last line, if that has one.
void take_barcodes_from(const QString &bh);

/// Names typed on the bill are offered from now on.
void keep_option_lists(const QString &bh);
