#pragma once
// Bills and lists refer to warehouses, parties and products by name, so a rename has to visit them all.
#include <QString>

enum class directory { warehouse, unit, category, money_account, party, product };

/// A product's barcodes and recipes count as its directory: they follow it in either case.
enum class rename_reach { directory_only, everywhere };

/// Within the account set, as one unit of work. If the directory lists the new name already, the two entries
/// become one.
void rename_entry(directory of, const QString &old_name, const QString &new_name, rename_reach reach);

/// Whether an entry other than the one with this id has the name.
bool is_listed(directory in, const QString &name, qint64 except_id = 0);
