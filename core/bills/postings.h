#pragma once
// The ledgers follow from a stored header and from what its kind does to them. Posting again replaces what the bill
// had posted.
#include <QString>

void post_debt(const QString &bh);  // receivables and payables
void post_money(const QString &bh); // the money journal
