#pragma once
#include "core/bills/bill_kind.h"
#include "runtime/datawindow/datastore.h"
#include <QDateTime>

struct bill_header {
    QString bh;
    QDateTime rq;
    QString khmc;
    number total;         // negative on returns
    number settled;       // received or paid, with the total's sign
    QString itemmc;       // money account
    QString empname, ywy; // operator, handler
    QString demo;
    QString money_char;
    QString khattr;
};

/// The amount without its sign counts as money of the same direction as the total.
number settled_as(const bill_kind &kind, const number &total, const number &typed);

/// Writes header, lines, catalogue, postings and option lists as one; a failure is a database_error and
/// leaves all as it was.
void save_bill(const bill_kind &kind, const bill_header &bill, datastore &lines, bool is_new);

/// Takes a bill away with its lines and all that it posted.
void delete_bill(const QString &bh);

/// Whether the number is taken.
bool bill_exists(const QString &bh);

/// What a party owes in the receivables ledger.
number receivable_of(const QString &khmc);

/// Puts what a customer owed before the bill, or owes with it, into a memo. It takes the place of the same
/// note; what was owed before a bill makes both void, for the customer may be another one.
enum class debt_note { before_bill, with_bill };
QString with_debt_note(QString memo, debt_note which, const number &debt);
