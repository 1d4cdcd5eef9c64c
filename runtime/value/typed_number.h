#pragma once
#include "runtime/value/number.h"

/// Reads a number as operators type it, also with a Chinese input method: "1,000", "1。5", "１２".
/// Null for anything else, such as "", "95%" or "1,5".
number typed_number(const QString &typed);
