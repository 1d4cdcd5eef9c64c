#pragma once
// What parties owe.
#include "runtime/value/number.h"

number receivable_of(const QString &khmc);
