#pragma once
#include <QString>

/// Connects SQLCA and brings the file up to this program: tables, upgrades, views. The default file is
/// made at the first start; a configured one that is missing is an error of the database.
void open_database();

/// What every account set stands on: the opening bills, the names that a new bill line starts with, and
/// one money account. Creating a set and the first start call it.
void seed_account_set(const QString &cac_name);

/// The two stages of initialising the chosen set, each a unit of work that leaves what a new set starts with.
/// Operators, rights, company details and counters stay.
void clear_books();      // bills with all that they posted, account transfers, memos, repairs
void clear_basic_data(); // parties, products, barcodes, recipes, name lists

/// Enters an operator into a set, with his password from another set if he has one there.
/// `all_rights` grants all but the three options.
void add_operator(const QString &cac_name, const QString &empid, const QString &empname, bool all_rights);

inline constexpr char administrator[] = "系统管理员";
