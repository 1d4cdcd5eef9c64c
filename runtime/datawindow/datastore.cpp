#include "runtime/datawindow/datastore.h"

#include "runtime/value/collation.h"
#include <algorithm>
#include <numeric>
#include <sqlite3.h>

datastore::~datastore() = default;

void datastore::use(const definition &shown)
{
    current = &shown;
    names.clear();
    origins.clear();
    visibility.clear();
    captions.clear();
    lists.clear();
    sort_order.clear();
    filled_columns.clear();
    expressions.clear();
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
    rows_alive = std::make_shared<bool>();
    deleted.clear();
    filter_text.clear();
    if (names.isEmpty() && SQLCA.connected() && !current->sql.isEmpty())
        read_names();
    buffer = row_buffer(int(names.size()));
    forget_results();
    data_changed();
}

void datastore::read_names()
{
    const cursor rows = SQLCA.prepared(current->sql);
    for (int column = 0; column < sqlite3_column_count(rows.raw()); ++column) {
        names.append(QString::fromUtf8(sqlite3_column_name(rows.raw(), column)));
        origins.push_back({QString::fromUtf8(sqlite3_column_table_name(rows.raw(), column)),
                           QString::fromUtf8(sqlite3_column_origin_name(rows.raw(), column))});
    }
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
                const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(statement, column));
                buffer.set(added.cells[column], text, sqlite3_column_bytes(statement, column));
            }
        }
    }
    view.reserve(all.size());
    for (row &each : all)
        view.push_back(&each);
    if (!sort_order.isEmpty())
        sort(sort_order);
    forget_results();
    data_changed();
    return row_count();
}

void datastore::reselect(const value &id)
{
    const auto stored = SQLCA.first("SELECT * FROM (" + current->sql + ") WHERE id = ?", id);
    if (!stored || std::ranges::count(deleted, id))
        return;
    const QString condition = filter_text;
    filter("");
    const int listed = find_row("id = " + id.text()), number = listed < 0 ? add_row() : listed;
    for (int column = 0; column < column_count(); ++column)
        set(number, names[column], (*stored)[column]);
    view[size_t(number)]->status = row_status::unchanged;
    view[size_t(number)]->touched = 0;
    filter(condition);
}

int datastore::known(const QString &name) const
{
    const int index = column(name);
    if (index < 0)
        throw std::out_of_range((current->name + " has no column " + name).toStdString());
    return index;
}

void datastore::set(int row, const QString &name, const value &v)
{
    const int index = known(name);
    if (row < 0 || row >= row_count())
        return;
    auto &changed = *view[size_t(row)];
    buffer.set(changed.cells[index], v);
    changed.touched |= 1ull << std::min(index, 63);
    if (changed.status == row_status::unchanged)
        changed.status = row_status::changed;
    else if (changed.status == row_status::fresh)
        changed.status = row_status::filled;
    forget_results();
    data_changed();
}

int datastore::add_row()
{
    view.push_back(&all.emplace_back(buffer.add(row_status::fresh)));
    forget_results();
    data_changed();
    return row_count() - 1;
}

void datastore::delete_row(int row)
{
    if (row < 0 || row >= row_count())
        return;
    auto &gone = *view[size_t(row)];
    if (gone.status == row_status::unchanged || gone.status == row_status::changed) {
        const int key = column("id");
        deleted.push_back(key < 0 ? value() : gone.cells[key].get());
    }
    gone.status = row_status::removed;
    view.erase(view.begin() + row);
    forget_results();
    data_changed();
}

int datastore::changes() const
{
    const auto pending = [](const row &each) {
        return each.status == row_status::changed || each.status == row_status::filled;
    };
    return int(std::count_if(all.begin(), all.end(), pending)) + int(deleted.size());
}

void datastore::write_changed(const row &changed, int key)
{
    QStringList settings;
    std::vector<value> values;
    for (int column = 0; column < column_count(); ++column) {
        const bool written = changed.touched >> std::min(column, 63) & 1;
        if (!written || column == key || origins[size_t(column)].table != current->update_table)
            continue;
        settings.append(origins[size_t(column)].column + " = ?");
        values.push_back(changed.cells[column].get());
    }
    if (settings.isEmpty())
        return;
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
        if (column == key || origins[size_t(column)].table != current->update_table || added.cells[column].is_null())
            continue;
        columns.append(origins[size_t(column)].column);
        places.append("?");
        values.push_back(added.cells[column].get());
    }
    // What the application fills, such as the account set, a new row has without being told.
    for (const QString &filled : filled_columns) {
        if (columns.contains(filled))
            continue;
        columns.append(filled);
        places.append(':' + filled);
    }
    SQLCA.execute_with(
        QString("INSERT INTO %1 (%2) VALUES (%3)").arg(current->update_table, columns.join(", "), places.join(", ")),
        values);
    buffer.set(added.cells[key], double(SQLCA.last_id()));
}

/// What makes the rows that are about to be saved unsaved again. They may be edited or deleted in between.
std::function<void()> datastore::undo_of_save(int key)
{
    std::vector<std::pair<row *, row>> unsaved;
    for (row &each : all)
        if (each.status == row_status::changed || each.status == row_status::filled)
            unsaved.emplace_back(&each, each);
    return [this, key, unsaved, deleted_before = deleted, alive = std::weak_ptr(rows_alive)] {
        if (alive.expired())
            return;
        for (const auto &[now, before] : unsaved) {
            if (before.status == row_status::filled) {
                std::erase(deleted, now->cells[key].get());
                buffer.set(now->cells[key], value());
            }
            if (now->status != row_status::removed)
                now->status = before.status;
            now->touched |= before.touched;
        }
        deleted.insert(deleted.end(), deleted_before.begin(), deleted_before.end());
        forget_results();
    };
}

void datastore::save()
{
    const int key = known("id");
    unit_of_work unit;
    if (filled_columns.isEmpty())
        for (const record &column : SQLCA.all("SELECT name FROM pragma_table_info(?)", current->update_table))
            if (SQLCA.fills().contains(column[0].text()))
                filled_columns.append(column[0].text());
    unit.on_rollback(undo_of_save(key));
    for (const value &id : std::exchange(deleted, {}))
        SQLCA.execute(QString("DELETE FROM %1 WHERE id = ?").arg(current->update_table), id);
    for (row &each : all) {
        if (each.status == row_status::changed)
            write_changed(each, key);
        else if (each.status == row_status::filled)
            write_added(each, key);
    }
    unit.commit();
    mark_saved();
    forget_results();
}

void datastore::mark_saved()
{
    deleted.clear();
    for (row &each : all) {
        if (each.status != row_status::removed && each.status != row_status::fresh)
            each.status = row_status::unchanged;
        each.touched = 0;
    }
}

void datastore::filter(const QString &text)
{
    filter_text = text;
    view.clear();
    for (row &each : all)
        if (each.status != row_status::removed)
            view.push_back(&each);
    if (!text.isEmpty()) {
        const expression condition(text, *this);
        std::vector<row *> kept;
        for (int at = 0; at < row_count(); ++at)
            if (condition.holds({*this, at}))
                kept.push_back(view[size_t(at)]);
        view = std::move(kept);
    }
    if (!sort_order.isEmpty())
        sort(sort_order);
    forget_results();
    data_changed();
}

void datastore::sort(const QString &order)
{
    sort_order = order;
    // Keys are made once a row; comparing them is then cheap.
    struct key {
        bool null;
        double number;
        std::optional<QCollatorSortKey> text;
    };
    std::vector<std::vector<key>> columns;
    std::vector<int> directions;
    for (const QString &part : order.split(',', Qt::SkipEmptyParts)) {
        const QStringList words = part.simplified().split(' ');
        const expression by(words[0], *this);
        directions.push_back(words.value(1).startsWith('d', Qt::CaseInsensitive) ? -1 : 1);
        std::vector<key> &keys = columns.emplace_back();
        keys.reserve(view.size());
        for (int at = 0; at < row_count(); ++at) {
            const value v = by.evaluate({*this, at});
            keys.push_back({v.is_null(), v.is_number() ? v.real() : 0, {}});
            if (v.is_text())
                keys.back().text = pinyin().sortKey(v.text());
        }
    }
    const auto compare = [](const key &a, const key &b) {
        if (a.null || b.null)
            return int(b.null) - int(a.null);
        if (a.text && b.text)
            return a.text->compare(*b.text);
        return a.number < b.number ? -1 : a.number > b.number ? 1 : 0;
    };
    std::vector<size_t> positions(view.size());
    std::iota(positions.begin(), positions.end(), size_t(0));
    std::stable_sort(positions.begin(), positions.end(), [&](size_t a, size_t b) {
        for (size_t column = 0; column < columns.size(); ++column)
            if (const int difference = compare(columns[column][a], columns[column][b]))
                return difference * directions[column] < 0;
        return false;
    });
    std::vector<row *> sorted;
    sorted.reserve(view.size());
    for (const size_t position : positions)
        sorted.push_back(view[position]);
    view = std::move(sorted);
    forget_results();
    data_changed();
}

int datastore::find_row(const QString &text, int from) const
{
    const expression condition(text, *this);
    for (int at = from; at < row_count(); ++at)
        if (condition.holds({*this, at}))
            return at;
    return -1;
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
    reports.clear();
}

bool datastore::same_group(int row, int other, int level) const
{
    for (int outer = 0; outer < level; ++outer)
        for (const QString &name : current->groups[size_t(outer)].columns)
            if (!(at(row, known(name)) == at(other, known(name))))
                return false;
    return true;
}

int datastore::group_start(int row, int level) const
{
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

void datastore::refresh_lists() { lists.clear(); }

const datastore &datastore::nested(const object &report, int row) const
{
    std::unique_ptr<datastore> &rows = reports[{report.name, row}];
    if (!rows) {
        rows = std::make_unique<datastore>(report.text);
        std::vector<value> arguments;
        for (const QString &column : report.arguments)
            arguments.push_back(row < 0 ? value() : get(row, column));
        rows->retrieve_with(arguments);
    }
    return *rows;
}

void datastore::set_visible(const QString &name, bool visible)
{
    visibility[name] = visible;
    data_changed();
}

void datastore::set_caption(const QString &name, const QString &text)
{
    captions[name] = text;
    data_changed();
}

bool datastore::is_visible(const object &entry, int row) const
{
    if (conceals && conceals(entry))
        return false;
    // A heading and a total go with their column.
    for (const char *ending : {"", "_t", "_total", "_subtotal"})
        if (entry.name.endsWith(QLatin1String(ending))
            && !visibility.value(entry.name.chopped(qsizetype(strlen(ending))), true))
            return false;
    return entry.visible.by_row.isEmpty() || row < 0 ? entry.visible.constant
                                                     : expression::is_true(evaluate(entry.visible.by_row, row));
}

const QString &datastore::caption(const object &entry) const
{
    const auto changed = captions.constFind(entry.name);
    return changed != captions.constEnd() ? *changed : entry.text;
}

QString datastore::display(const object &entry, int row, int page, int pages) const
{
    const QString format = entry.traits_by_row.empty() ? entry.format : look(entry, row).format;
    if (entry.kind == object_kind::computed)
        return formatted(evaluate(entry.text, row, page, pages), format);
    if (entry.kind != object_kind::column)
        return caption(entry);
    if (row < 0 || row >= row_count())
        return {};
    if (entry.edit == edit_style::check)
        return text(row, entry.name) == "Y" ? "√" : "";
    return formatted(get(row, entry.name), format);
}

bool datastore::repeats(const object &entry, int row) const
{
    const int levels = int(current->groups.size());
    if (!entry.sparse || row <= 0 || (levels > 0 && group_begins(row, levels)))
        return false;
    const std::vector<object> &cells = current->find_band(band_kind::detail)->objects;
    return std::all_of(cells.begin(), cells.end(), [&](const object &each) {
        const bool counts = each.sparse && each.place.x() <= entry.place.x() && is_visible(each);
        return !counts || display(each, row) == display(each, row - 1);
    });
}
