#pragma once
// Receipts and payments into the books. Both saves work as save_bill does, and return the bill as stored.
#include "core/bills/save_bill.h"

/// Stores whole cents, as lists and papers show them. Each amount keeps its sign: a negative one reverses a receipt
/// or a payment. The settled amount is the one that is written in words.
bill_header save_cash_bill(bill_header bill);

/// Saves a 营业收入 receipt with a repair ticket's quote as due, and ties the ticket to it. Refuses a ticket that
/// is settled already or gone.
bill_header settle_repair(const value &ticket_id, const QString &bh, const number &paid, const QString &account);
