#pragma once
// What the memo of a sales bill tells about the customer's debt.
#include "runtime/value/number.h"

/// Puts what a customer owed before the bill, or owes with it, into a memo. It takes the place of the same
/// note; what was owed before a bill makes both void, for the customer may be another one.
enum class debt_note { before_bill, with_bill };
QString with_debt_note(QString memo, debt_note which, const number &debt);
