#pragma once
// What the memo of a sales bill tells about the customer's debt.
#include "runtime/value/number.h"

/// What the customer owed before the bill, or owes with it.
enum class debt_note { before_bill, with_bill };

/// The memo with this note in place of an older one. A new before_bill note also removes the with_bill note, because
/// the customer may have changed. A debt of 0 is not noted.
QString with_debt_note(QString memo, debt_note which, const number &debt);
