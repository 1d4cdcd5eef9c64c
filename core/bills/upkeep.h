#pragma once
// What the catalogue and the option lists learn from a stored bill.
#include "core/bills/bill_kind.h"

/// Adds the products that the catalogue lacks, and updates known ones as far as wanted. Each column comes from the last
/// line in which it was typed.
void keep_catalogue(upkeep wanted, const typed_lines &lines);

/// Updates only the purchase price of known products, from the last typed price that isn't 0.
void take_prices_from(const typed_lines &lines);

/// Gives each product the barcode that was typed last.
void take_barcodes_from(const typed_lines &lines);

/// Names typed on the bill are offered from now on.
void keep_option_lists(const QString &bh);
