#pragma once
// The trade bills by name. Other libraries find a kind by its types.
#include "core/bills/bill_kind.h"

namespace kinds {
extern const bill_kind sales, customer_return, purchase, supplier_return;
}
