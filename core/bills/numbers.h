#pragma once
// The counters of an account set. Windows ask through forms/numbers.h, which tells the operator of a refusal.
#include <QString>

/// yyyymmdd-nnnn, from one counter a day for all kinds; "" after 9999.
QString take_bill_number();

/// Ten digits; "" after the last one.
QString take_product_number();

/// The kind of the bill or account transfer that has the number; "" when none has.
QString types_of_bill(const QString &bh);
bool bill_exists(const QString &bh);

/// Adds one to a counter of digits, "0099" to "0100". A position that holds no digit becomes 0 and ends the carry.
QString next_in_digits(QString digits);
