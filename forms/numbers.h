#pragma once
// Numbers for new bills and products. These may show a message: call them outside any unit of work.
#include <QString>

/// The number for a new bill of any kind or an account transfer. "" once the operator has read why there is none:
/// the window then closes.
QString next_free_number();

/// The day's next bill number, even if a bill has it already; after 9999 a message and "full".
QString f_fph();
inline QString f_fph_rq() { return f_fph(); }

/// The next product number; after the last one a message and "full".
QString f_income_bh();
