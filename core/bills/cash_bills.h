#pragma once
// Receipts and payments into the books. Both functions work as save_bill does, and return the bill as stored.
#include "core/bills/save_bill.h"

/// The settled amount takes the total's sign, and is the amount that is written in words.
bill_header save_cash_bill(bill_header bill);

/// Saves a 营业收入 receipt with a repair ticket's quote as due, and ties the ticket to it. Refuses a ticket that
/// is settled already or gone.
bill_header settle_repair(const value &ticket_id, const QString &bh, const number &paid, const QString &account);
