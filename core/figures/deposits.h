#pragma once
// Grain that clients keep in store. It is theirs, and no part of the own stock.
#include "runtime/value/number.h"

/// Negative where the client has taken more than he brought.
number deposit_of(const QString &spmc, const QString &khmc);
