// How a datastore writes its changed rows back, and what a rollback does to them.
#include "runtime/datawindow/datastore.h"
#include <algorithm>

static bool needs_saving(const row &each)
{
    // A fresh row has had no cell set and a removed one is covered by `deleted`, so neither
    // counts.
    return each.status == row_status::changed || each.status == row_status::filled;
}

int datastore::changes() const { return int(std::ranges::count_if(all, needs_saving)) + int(deleted.size()); }

void datastore::write_changed(const row &changed, int key)
{
    QStringList settings;
    std::vector<value> values;
    for (int column = 0; column < column_count(); ++column) {
        const bool written = changed.touched & bit_of(column);
        // In a query that joins tables, only cells from the update table can be written. The key
        // stays out because it identifies the row.
        if (!written || column == key || origins[size_t(column)].table != current->update_table)
            continue;
        settings.append(origins[size_t(column)].column + " = ?");
        values.push_back(changed.cells[column].get());
    }
    // Only cells of other tables were touched, so there is nothing to update.
    if (settings.isEmpty())
        return;
    // Must be the last value, for the question mark in the WHERE clause.
    values.push_back(changed.cells[key].get());
    if (!SQLCA.execute_with(QString("UPDATE %1 SET %2 WHERE id = ?").arg(current->update_table, settings.join(", ")),
                            values))
        throw database_error("要保存的记录已被删除，请重新打开后再修改。");
}

void datastore::write_added(row &added, int key)
{
    QStringList columns, places;
    std::vector<value> values;
    for (int column = 0; column < column_count(); ++column) {
        // Null cells are left out of the INSERT, so the table's own defaults apply to them.
        if (column == key || origins[size_t(column)].table != current->update_table || added.cells[column].is_null())
            continue;
        columns.append(origins[size_t(column)].column);
        places.append("?");
        values.push_back(added.cells[column].get());
    }
    // A new row also gets the columns that the connection supplies, such as the account set.
    for (const QString &filled : filled_columns) {
        // A value that the row brings itself wins, and no column is named twice.
        if (columns.contains(filled))
            continue;
        columns.append(filled);
        // A named parameter, unlike the question marks, so it has no entry in `values`.
        places.append(':' + filled);
    }
    SQLCA.execute_with(
        QString("INSERT INTO %1 (%2) VALUES (%3)").arg(current->update_table, columns.join(", "), places.join(", ")),
        values);
    // Written straight into the buffer, because set() would mark the new id as an edit.
    buffer.set(added.cells[key], double(SQLCA.last_id()));
}

/// Returns the step that marks the rows of the coming save as unsaved again. They may be edited or deleted before
/// it runs.
std::function<void()> datastore::undo_of_save(int key)
{
    std::vector<std::pair<row *, row>> unsaved;
    // Pairs the address of the live row with a copy of its state before the save. The addresses
    // hold because `all` is a deque that grows only at its end.
    for (row &each : all)
        if (needs_saving(each))
            unsaved.emplace_back(&each, each);
    return [this, key, unsaved, deleted_before = deleted, alive = std::weak_ptr(rows_alive)] {
        // The rows were replaced meanwhile, so the pointers lead nowhere.
        if (alive.expired())
            return;
        for (const auto &[now, before] : unsaved) {
            if (before.status == row_status::filled) {
                // The insert is undone, so the id it gave is void. If the row was deleted after
                // the save, that id waits in `deleted` and must go as well.
                std::erase(deleted, now->cells[key].get());
                buffer.set(now->cells[key], value());
            }
            // A row deleted since the save stays deleted.
            if (now->status != row_status::removed)
                now->status = before.status;
            // Joined, not replaced, so that edits made after the save stay marked too.
            now->touched |= before.touched;
        }
        deleted.insert(deleted.end(), deleted_before.begin(), deleted_before.end());
        forget_results();
    };
}

void datastore::save()
{
    const int key = index_of("id");
    unit_of_work unit;
    // Looked up at the first save and kept until use(): the columns of the update table whose
    // names the connection can fill.
    if (filled_columns.isEmpty())
        for (const record &column : SQLCA.all("SELECT name FROM pragma_table_info(?)", current->update_table))
            if (SQLCA.fills().contains(column[0].text()))
                filled_columns.append(column[0].text());
    // Registered before the first write and before `deleted` is emptied, as it copies the state to
    // go back to.
    unit.on_rollback(undo_of_save(key));
    for (const value &id : std::exchange(deleted, {}))
        SQLCA.execute(QString("DELETE FROM %1 WHERE id = ?").arg(current->update_table), id);
    // Deletions have run by now, so a renewed row's old record is gone before its replacement is
    // inserted.
    for (row &each : all) {
        if (each.status == row_status::changed)
            write_changed(each, key);
        else if (each.status == row_status::filled)
            write_added(each, key);
    }
    unit.commit();
    // Only after the commit, since it clears the marks that say what to write.
    mark_saved();
    forget_results();
}

void datastore::mark_saved()
{
    deleted.clear();
    for (row &each : all) {
        // Removed rows must stay out of view, and fresh ones aren't in the table, so both keep
        // their status.
        if (each.status != row_status::removed && each.status != row_status::fresh)
            each.status = row_status::unchanged;
        each.touched = 0;
    }
}
