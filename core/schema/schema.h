#pragma once
#include <QStringList>

/// The application id that tells our files from other programs'.
inline constexpr int database_mark = 0x4752414e;

/// Each script brings a file one version up; a new file begins with the first.
QStringList schema_upgrades();

/// Makes a marked file without tables, which only its owner may read. There must be none at that path.
void create_database(const QString &path);

/// Connects SQLCA and brings the file up to this program: tables, upgrades, views. The default file is
/// made at the first start. A configured one that is missing is a database_error, as is any file without our mark.
void open_database(const QStringList &upgrades = schema_upgrades());

/// Adds what every account set needs: the opening bills, the names that a new bill line starts with, and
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
