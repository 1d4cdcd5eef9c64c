#pragma once
// Receipts and payments into the books. Both saves work as save_bill does, and return the bill as stored.
#include "core/bills/save_bill.h"

/// What is proposed as received or paid. Nothing where the amount due is negative, for a payment has no sign.
number payment_for(const number &due);

/// Stores whole cents, as lists and papers show them. The settled amount counts without its sign, because the kind
/// says which way the money goes, and is the amount that is written in words.
bill_header save_cash_bill(bill_header bill);

/// Saves a 营业收入 receipt with a repair ticket's quote as due, and ties the ticket to it. Refuses a ticket that
/// is settled already or gone.
bill_header settle_repair(const value &ticket_id, const QString &bh, const number &paid, const QString &account);
