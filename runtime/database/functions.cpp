#include "runtime/database/functions.h"

#include "runtime/value/collation.h"
#include "runtime/value/exact_sum.h"
#include <sqlite3.h>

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
