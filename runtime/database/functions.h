#pragma once
// Functions that SQL statements can call.
#include "runtime/value/value.h"
#include <functional>
#include <vector>

struct sqlite3;

/// Gives a connection sum(), which adds decimals exactly, and the collation "pinyin".
void register_functions(sqlite3 *database);

using sql_function = std::function<value(const std::vector<value> &)>;

/// An exception in the function fails the statement that called it. Returns SQLite's result code.
int register_function(sqlite3 *database, const char *name, sql_function function);
