#pragma once
// The rules of a bill's lines, the same for whoever enters them.
#include "core/bills/bill_kind.h"
#include "runtime/datawindow/datastore.h"

/// Adds a line as the kind begins one; its number.
int add_line(const bill_kind &kind, datastore &lines);

/// Runs the rule of a column once its value was entered. False: the catalogue has no such product.
bool line_changed(const bill_kind &kind, datastore &lines, int row, const QString &column, const QString &party);

/// The sum after discount, rounded as this kind's totals are; negative on returns.
number total_of(const bill_kind &kind, const datastore &lines);

/// A factor above 1 was typed as a percentage: 95 means 0.95.
inline number discount_factor(const number &typed) { return typed > 1 ? typed / 100 : abs(typed); }
