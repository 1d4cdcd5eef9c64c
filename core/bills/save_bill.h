#pragma once
// Bills into the books and out of them. Each change is one unit of work: a failure or a refusal is a
// database_error and leaves all as it was.
#include "core/bills/bill_kind.h"
#include <QDateTime>

struct bill_header {
    QString bh;
    QString types;
    QDateTime rq;
    QString khmc;
    number total = 0;     // negative on returns
    number settled = 0;   // received or paid; with the total's sign on a bill with lines
    QString itemmc;       // money account
    QString empname, ywy; // operator, handler
    QString demo;
    QString money_char;
    int revision = 0; // as loaded; 0 is a new bill. The save refuses a bill that was saved again since.
};

/// Gives a typed amount the sign of the total, or the kind's sign where the total is 0.
number settled_as(const bill_kind &kind, const number &total, const number &typed);

/// Writes header, lines, catalogue, postings and option lists. The header's types are the kind's.
void save_bill(const bill_kind &kind, bill_header bill, const line_grids &grids);
/// The same for a bill without lines: a receipt or a payment.
void save_bill(const bill_header &bill);

/// The refusal to save a bill that somebody else has saved or deleted since it was loaded.
database_error changed_since_opened(const QString &bh);

/// Retrieves the lines into the grids. Null, with the grids untouched, if no bill of this kind has the number.
std::optional<bill_header> load_bill(const bill_kind &kind, const QString &bh, const line_grids &grids);
std::optional<bill_header> load_bill(const QString &bh);

/// Whether a stored bill has lines, and all of them carry the flag.
bool all_lines_flagged(const QString &bh, const QString &flag);

/// Posts a stored header to the ledgers, in place of what it had posted before.
void post_bill(const QString &bh);

/// Takes a bill away with its lines and all that it posted, or an account transfer. Refuses the opening bills.
void delete_bill(const QString &bh);
