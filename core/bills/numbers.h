#pragma once
#include <QString>

/// Next number of a bill, yyyymmdd-nnnn, one counter a day for all kinds; after 9999 a message and "full".
QString f_fph();
inline QString f_fph_rq() { return f_fph(); }

/// Next ten-digit number of a product; after the last one a message and "full".
QString f_income_bh();

/// Adds one to a counter of digits, "0099" to "0100". A position that holds no digit becomes 0 and ends the carry.
QString next_in_digits(QString digits);
