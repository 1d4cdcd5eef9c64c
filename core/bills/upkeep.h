#pragma once
// What the catalogue and the option lists learn from a stored bill.
#include "core/bills/bill_kind.h"

/// Adds the products that the catalogue lacks, and updates known ones from their last line as far as wanted.
void keep_catalogue(upkeep wanted, const QString &bh);

/// Updates only the purchase price of known products, from their last line and unless it is 0 there.
void take_prices_from(const QString &bh);

/// Names typed on the bill are offered from now on.
void keep_option_lists(const QString &bh);
