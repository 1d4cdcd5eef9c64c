#pragma once
// What the catalogue and the option lists learn from a stored bill.
#include "core/bills/bill_kind.h"

/// Adds the products that the catalogue lacks, and updates known ones from their last line as far as wanted.
void keep_catalogue(upkeep wanted, const typed_lines &lines);

/// Updates only the purchase price of known products, from their last line that has a price.
void take_prices_from(const typed_lines &lines);

/// Gives each product the barcode of its last line, if that has one.
void take_barcodes_from(const typed_lines &lines);

/// Names typed on the bill are offered from now on.
void keep_option_lists(const QString &bh);
