#pragma once
struct sqlite3;

/// Gives a connection sum(), which adds decimals exactly, and the collation "pinyin".
void register_functions(sqlite3 *database);
