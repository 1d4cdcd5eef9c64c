#pragma once
// The names in the directories. Bills refer to warehouses, parties and products by name, so a rename has to visit
// them all.
#include "runtime/value/value.h"
#include <vector>

enum class directory { warehouse, unit, category, money_account, party, product };

/// The ids of the entries with this name, oldest first. A kind narrows parties to 客户, 供货商 or 收支科目.
std::vector<value> entries_named(directory in, const QString &name, const QString &kind = {});

/// What the entry is called by now; null once it is deleted.
value name_of(directory in, const value &id);

/// A name that a window has read, and that may be renamed while the window is open.
class followed_name {
public:
    followed_name() = default;
    followed_name(directory in, const QString &name);
    const QString &as_read() const { return read; }
    QString now() const; // as read, if it was not listed or is no longer

private:
    directory in = {};
    QString read;
    value id;
};

/// Whether bills, balances, barcodes or recipes bear this name, be it listed or not.
bool is_in_use(directory of, const QString &name);

/// Adds a name unless it is listed. One name may be both a customer and a supplier.
void list_name(directory in, const QString &name, const QString &kind = {});

/// What a new bill starts with: 仓库 or 现金. Once that name was renamed or deleted, the directory's oldest name
/// takes its place, so that a bill doesn't bring it back unnoticed.
QString usual_warehouse();
QString usual_account();

/// A product's barcodes and recipes count as its directory: they follow it in either case.
enum class rename_reach { directory_only, everywhere };

/// Within the account set, as one unit of work. If the directory lists the new name already, the two entries
/// become one.
void rename_entry(directory of, const QString &old_name, const QString &new_name, rename_reach reach);

/// The columns of bills and lists that may hold such a name.
QStringList columns_naming(directory of);

/// Call it before the lines or headers that meet the condition are changed behind their bills' backs: a window
/// that has such a bill open would write the old values back, but with a new revision its save is refused.
void mark_bills_changed(const QString &table, const QString &condition, const std::vector<value> &arguments);

/// Null for a party without one.
value telephone_of(const QString &khmc);

bool party_exists(const QString &khmc);
