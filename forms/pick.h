#pragma once
// Modal lists to choose from. Typing narrows them, Enter chooses, Escape leaves. The caller writes the
// choice into its field or line as if it had been typed; a null value means that nothing was chosen.
#include "runtime/value/value.h"

/// Offers the products with the typed text in name, number or barcode; returns a name. Without any, nothing opens.
value pick_product(const QString &typed);
/// Customers, suppliers and cash items in the same way.
value pick_client(const QString &typed);

value pick_barcode(const QString &spmc);

/// Shows a product's stock by warehouse; returns a warehouse.
value pick_warehouse(const QString &spmc);

/// What a product was sold or bought for, newest first. Whoever may not see costs gets no purchase prices.
value pick_sale_price(const QString &spmc);
value pick_purchase_price(const QString &spmc);

/// A party's bills and what is open between it and us.
void show_client_history(const QString &khmc);
