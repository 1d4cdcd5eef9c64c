/*
 * Teaches an SQLite connection to add decimals exactly, to sort text by pinyin and to call C++
 * functions. The aggregate keeps one exact_sum on the heap per running sum: rows are added, taken
 * back when a window moves on, and the end frees it. C++ functions share one entry point that
 * converts arguments and results and turns exceptions into SQL errors.
 */
#include "runtime/database/functions.h"

#include "runtime/value/collation.h"
#include "runtime/value/exact_sum.h"
#include <sqlite3.h>

// SQLite hands out zeroed memory, so a null pointer means that no sum exists yet. Without create,
// nothing is allocated and the answer is null if no value was ever added.
static exact_sum *state(sqlite3_context *context, bool create)
{
    auto **slot = static_cast<exact_sum **>(sqlite3_aggregate_context(context, create ? sizeof(exact_sum *) : 0));
    if (slot && !*slot && create)
        *slot = new exact_sum;
    return slot ? *slot : nullptr;
}

static void step(sqlite3_context *context, int, sqlite3_value **values)
{
    if (sqlite3_value_type(values[0]) != SQLITE_NULL)
        state(context, true)->add(sqlite3_value_double(values[0]));
}

static void take_back(sqlite3_context *context, int, sqlite3_value **values)
{
    if (sqlite3_value_type(values[0]) != SQLITE_NULL)
        state(context, true)->remove(sqlite3_value_double(values[0]));
}

static void current(sqlite3_context *context)
{
    // Nulls are not counted, so no rows, or only nulls, give null and not 0.
    const exact_sum *sum = state(context, false);
    if (sum && sum->count() > 0)
        sqlite3_result_double(context, sum->total());
    else
        sqlite3_result_null(context);
}

static void finish(sqlite3_context *context)
{
    current(context);
    delete state(context, false);
}

static int compare(void *, int size1, const void *text1, int size2, const void *text2)
{
    // SQLite gives sizes in bytes, and a UTF-16 unit takes two: 6 bytes are 3 units.
    const auto text = [](const void *data, int size) {
        return QStringView(static_cast<const QChar *>(data), size / 2);
    };
    return pinyin().compare(text(text1, size1), text(text2, size2));
}

void register_functions(sqlite3 *database)
{
    sqlite3_create_window_function(database, "sum", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, step, finish,
                                   current, take_back, nullptr);
    sqlite3_create_collation(database, "pinyin", SQLITE_UTF16_ALIGNED, nullptr, compare);
}

static value argument(sqlite3_value *given)
{
    switch (sqlite3_value_type(given)) {
    case SQLITE_NULL:
        return {};
    case SQLITE_INTEGER:
    case SQLITE_FLOAT:
        return sqlite3_value_double(given);
    default:
        return reinterpret_cast<const char *>(sqlite3_value_text(given));
    }
}

static void call(sqlite3_context *context, int count, sqlite3_value **given)
{
    // No exception may pass through SQLite's C code. A result that is neither number nor text sets
    // nothing, which SQLite takes as null.
    try {
        std::vector<value> arguments;
        std::transform(given, given + count, std::back_inserter(arguments), argument);
        const value result = (*static_cast<sql_function *>(sqlite3_user_data(context)))(arguments);
        if (result.is_number())
            sqlite3_result_double(context, result.real());
        else if (result.is_text())
            sqlite3_result_text(context, result.text().toUtf8(), -1, SQLITE_TRANSIENT);
    } catch (const std::exception &error) {
        sqlite3_result_error(context, error.what(), -1);
    }
}

int register_function(sqlite3 *database, const char *name, sql_function function)
{
    // SQLite runs the deleter when the function is replaced, when the connection closes and also
    // when registration fails, so the copy is freed in each case.
    return sqlite3_create_function_v2(database, name, -1, SQLITE_UTF8, new sql_function(std::move(function)), call,
                                      nullptr, nullptr, [](void *held) { delete static_cast<sql_function *>(held); });
}
