#pragma once
// What the catalogue and the option lists learn from a stored bill.
#include "core/bills/bill_kind.h"

/// Products that the catalogue lacks enter it complete, known ones follow their last line as far as wanted.
void keep_catalogue(upkeep wanted, const QString &bh);

/// Known products take the purchase price of their last line unless it is 0, and nothing else.
void take_prices_from(const QString &bh);

/// Names typed on the bill are offered from now on.
void keep_option_lists(const QString &bh);
