#pragma once
// Pieces of SQL that the reports on trade and money by party, by day and by month share.
#include "runtime/datawindow/definition.h"

/// A condition on the bill b: a price adjustment without a supplier is owed to nobody.
inline constexpr char is_owed[] = "(b.types <> '库存调价' OR khmc <> '')";

/// For a FROM clause: the bills and opening debts of the period as b, joined to their kind_role.
QString dated_records();

/// Two columns of a query that groups bills and their kind_role: by how much the two ledgers change.
QString ledger_changes(const char *receivable, const char *payable);

/// An expression: the opening funds that are dated before this day.
QString opening_funds(const QString &before);

/// A list of bills of all kinds, and opening debts. Those that touch neither money nor a ledger show no amount, for
/// a transfer's or a loss's total is a cost.
definition_builder bills_and_opening_debts(const char *name, const char *index, const QString &condition,
                                           const QString &of_kind = "1");
