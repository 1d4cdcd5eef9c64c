#pragma once
#include "runtime/value/number.h"

/// Reads a number as operators type it, also with a Chinese input method: "1,000", "1。5", "１２".
/// Null for anything else, such as "", "95%" or "1,5", and for a number with too many digits.
number typed_number(const QString &typed);

/// Numbers are stored with 15 digits. Eleven before the point leave room for cents and sums; a barcode has more.
bool is_too_large(const number &n);

/// True for a number that is too large, or that could not be stored as it was typed.
bool has_too_many_digits(const QString &typed);
