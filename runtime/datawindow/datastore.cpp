/*
 * Loads a query's rows, tracks what is edited in them and answers questions about groups,
 * drop-down lists and nested reports. `all` owns the rows and `view` points to those in sight, so
 * row numbers are positions in `view`. A change of cells or rows moves a status along, drops
 * cached reports through forget_results() and then calls data_changed(). The statuses and the
 * `deleted` keys are what a later save works from.
 */
#include "runtime/datawindow/datastore.h"

#include <algorithm>

#include <sqlite3.h>

datastore::~datastore() = default;

void datastore::use(const definition &shown)
{
    // Only a pointer is kept, so the definition must outlive its use here.
    current = &shown;
    // Empty names make reset() read them again from the new query.
    names.clear();
    origins.clear();
    visibility.clear();
    captions.clear();
    lists.clear();
    sort_order.clear();
    filled_columns.clear();
    expressions.clear();
    // Without a query the columns are those that the bands show, a repeated name counting once.
    // Their origins stay empty but must match the names in number, because the saving code indexes
    // them by column.
    if (shown.sql.isEmpty()) {
        for (const band &each : shown.bands)
            for (const object &entry : each.objects)
                if (entry.kind == object_kind::column && !names.contains(entry.name))
                    names.append(entry.name);
        origins.resize(size_t(names.size()));
    }
    reset();
}

void datastore::reset()
{
    view.clear();
    all.clear();
    // Dropping the old token tells an undo step from an earlier save that its rows are gone, so it
    // doesn't follow pointers to them.
    rows_alive = std::make_shared<bool>();
    deleted.clear();
    filter_text.clear();
    // Names outlast a reset, so the query is prepared for them only once per layout. If there was
    // no connection then, a later reset catches up.
    if (names.isEmpty() && SQLCA.connected() && !current->sql.isEmpty())
        read_names();
    // Must follow read_names(), since the buffer is laid out for the number of columns.
    buffer = row_buffer(int(names.size()));
    forget_results();
    data_changed();
}

void datastore::read_names()
{
    // Preparing is enough to learn the columns; the query isn't run. For an expression SQLite
    // reports no table, so its origin stays empty.
    const cursor rows = SQLCA.prepared(current->sql);
    for (int column = 0; column < sqlite3_column_count(rows.raw()); ++column) {
        names.append(QString::fromUtf8(sqlite3_column_name(rows.raw(), column)));
        origins.push_back({QString::fromUtf8(sqlite3_column_table_name(rows.raw(), column)),
                           QString::fromUtf8(sqlite3_column_origin_name(rows.raw(), column))});
    }
    // Expressions are compiled against this datastore, so those made before the names were known
    // are dropped.
    expressions.clear();
}

int datastore::retrieve_with(const std::vector<value> &arguments)
{
    reset();
    if (current->sql.isEmpty())
        return 0;
    cursor rows = SQLCA.open(current->sql, arguments);
    sqlite3_stmt *statement = rows.raw();
    const int columns = int(names.size());
    while (rows.next()) {
        row &added = all.emplace_back(buffer.add(row_status::unchanged));
        for (int column = 0; column < columns; ++column) {
            switch (sqlite3_column_type(statement, column)) {
            case SQLITE_NULL:
                break;
            case SQLITE_INTEGER:
            case SQLITE_FLOAT:
                buffer.set(added.cells[column], sqlite3_column_double(statement, column));
                break;
            default:
                // The text must be fetched before its byte count, because fetching may convert the
                // value and change its length. Blobs come this way too.
                const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(statement, column));
                buffer.set(added.cells[column], text, sqlite3_column_bytes(statement, column));
            }
        }
    }
    view.reserve(all.size());
    for (row &each : all)
        view.push_back(&each);
    // `view` is in the order of arrival here, so a sort chosen earlier is applied again.
    if (!sort_order.isEmpty())
        sort(sort_order);
    forget_results();
    data_changed();
    return row_count();
}

void datastore::reselect(const value &id, bool keeps_unsaved)
{
    // The query becomes a subquery, so it must yield a column called id. Nothing happens if it no
    // longer returns the row, or if the row was deleted here.
    const auto stored = SQLCA.first("SELECT * FROM (" + current->sql + ") WHERE id = ?", id);
    if (!stored || is_deleted(id))
        return;
    const QString condition = filter_text;
    // Lifted so that a row hidden by the filter is found and not added a second time. The filter
    // returns at the end.
    filter("");
    const int listed = find_row("id = " + id.text()), number = listed < 0 ? add_row() : listed;
    row &taken = *view[size_t(number)];
    // One bit per column: if only column 2 was edited, `kept` has just its bit and the other
    // columns are overwritten.
    const quint64 kept = keeps_unsaved ? taken.touched : 0;
    for (int column = 0; column < column_count(); ++column)
        if (!(kept & bit_of(column)))
            set(number, names[column], (*stored)[column]);
    // set() has just marked the refreshed cells as edits, so status and bits are put back
    // afterwards.
    taken.status = kept ? row_status::changed : row_status::unchanged;
    taken.touched = kept;
    filter(condition);
}

bool datastore::is_unsaved(int row, const QString &name) const
{
    return view.at(size_t(row))->touched & bit_of(index_of(name));
}

bool datastore::is_deleted(const value &id) const { return std::ranges::count(deleted, id); }

int datastore::index_of(const QString &name) const
{
    const int index = column(name);
    if (index < 0)
        throw std::out_of_range((current->name + " has no column " + name).toStdString());
    return index;
}

void datastore::set(int row, const QString &name, const value &v)
{
    // Looked up before the row is checked, so an unknown column throws even where there is no such
    // row.
    const int index = index_of(name);
    if (row < 0 || row >= row_count())
        return;
    auto &changed = *view[size_t(row)];
    buffer.set(changed.cells[index], v);
    changed.touched |= bit_of(index);
    // A fresh row becomes filled with its first set() and is saved only from then on. Changed and
    // filled rows keep their status.
    if (changed.status == row_status::unchanged)
        changed.status = row_status::changed;
    else if (changed.status == row_status::fresh)
        changed.status = row_status::filled;
    forget_results();
    data_changed();
}

int datastore::add_row()
{
    // Goes to the end of the view whatever the filter and sort say, until one of them runs again.
    view.push_back(&all.emplace_back(buffer.add(row_status::fresh)));
    forget_results();
    data_changed();
    return row_count() - 1;
}

void datastore::delete_stored(const row &gone)
{
    const int key = column("id");
    // Fresh and filled rows aren't in the table, so they leave no key. Without an id column a null
    // is noted, which changes() still counts.
    if (gone.status == row_status::unchanged || gone.status == row_status::changed)
        deleted.push_back(key < 0 ? value() : gone.cells[key].get());
}

void datastore::renew_row(int row)
{
    auto &renewed = *view.at(size_t(row));
    // The old id must be noted before set() clears it. The status comes last, because set() would
    // turn an unchanged row into a changed one, which would be updated instead of inserted.
    delete_stored(renewed);
    set(row, "id", {});
    renewed.status = row_status::filled;
}

void datastore::delete_row(int row)
{
    if (row < 0 || row >= row_count())
        return;
    auto &gone = *view[size_t(row)];
    delete_stored(gone);
    // The row stays in `all`, so pointers to it remain valid, and the status keeps filter() from
    // showing it again.
    gone.status = row_status::removed;
    view.erase(view.begin() + row);
    forget_results();
    data_changed();
}

const expression &datastore::compiled(const QString &text) const
{
    const auto known = expressions.constFind(text);
    return known != expressions.constEnd() ? *known : *expressions.insert(text, expression(text, *this));
}

value datastore::evaluate(const QString &text, int row, int page, int pages) const
{
    return compiled(text).evaluate({*this, row, page, pages});
}

void datastore::forget_results()
{
    ++current_version;
    // Nested reports were retrieved with values of these rows, so they go stale with them.
    // References from nested() end here.
    reports.clear();
}

bool datastore::same_group(int row, int other, int level) const
{
    // Level 2 compares the columns of the first two groups; at level 0 all rows belong together.
    for (int outer = 0; outer < level; ++outer)
        for (const QString &name : current->groups[size_t(outer)].columns)
            if (!(at(row, index_of(name)) == at(other, index_of(name))))
                return false;
    return true;
}

int datastore::group_start(int row, int level) const
{
    // Only neighbours are compared, so equal rows must stand together. With A A B B B, row 3
    // starts at 2 and group_end() gives 5.
    while (row > 0 && same_group(row - 1, row, level))
        --row;
    return row;
}

int datastore::group_end(int row, int level) const
{
    while (row + 1 < row_count() && same_group(row, row + 1, level))
        ++row;
    return row + 1;
}

datastore &datastore::list(const QString &column)
{
    std::unique_ptr<datastore> &rows = lists[column];
    if (!rows) {
        // The column must have an object in the definition, as the result of find() is used
        // unchecked.
        const object &field = *current->find(column);
        rows = std::make_unique<datastore>(field.list);
        rows->retrieve_with(field.list_arguments);
    }
    return *rows;
}

QStringList datastore::offered(const QString &column)
{
    const object &field = *current->find(column);
    if (field.list.isEmpty())
        return field.choices;
    QStringList texts;
    const datastore &source = list(column);
    for (int row = 0; row < source.row_count(); ++row)
        texts.append(source.text(row, field.list_column));
    return texts;
}

// Ends the references that list() gave out; the next call retrieves the rows again.
void datastore::refresh_lists() { lists.clear(); }

const datastore &datastore::nested(const object &report, int row) const
{
    std::unique_ptr<datastore> &rows = reports[{report.name, row}];
    if (!rows) {
        rows = std::make_unique<datastore>(report.text);
        std::vector<value> arguments;
        for (const QString &column : report.arguments)
            arguments.push_back(row < 0 ? value() : get(row, column));
        // Kept under report name and row until forget_results(), so repeated drawing doesn't run
        // the query again.
        rows->retrieve_with(arguments);
    }
    return *rows;
}
