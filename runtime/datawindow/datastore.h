#pragma once
// Rows that a query answered, changed by windows and written back. Has no widget: a datawindow is a
// datastore that shows itself.
#include "runtime/database/transaction.h"
#include "runtime/datawindow/definition.h"
#include "runtime/datawindow/expression.h"
#include "runtime/datawindow/rows.h"
#include <deque>
#include <map>

/// Rows count from 0; -1 is no row. Columns are named as the query names them.
class datastore {
public:
    explicit datastore(const definition &shown) { use(shown); }
    explicit datastore(const QString &name) : datastore(definition::named(name)) {}
    virtual ~datastore();
    datastore(const datastore &) = delete;

    void use(const definition &shown); // another layout; drops the rows
    const definition &shown() const { return *current; }

    /// Replaces the rows, lifts the filter, keeps the sort. Arguments as in transaction.
    int retrieve(const auto &...arguments) { return retrieve_with({value(arguments)...}); }
    int retrieve_with(const std::vector<value> &arguments);
    /// Takes in one row that was stored elsewhere, in place of the one with its id or at the end; what is
    /// unsaved in the others stays, and in this one if asked for. For queries without arguments.
    void reselect(const value &id, bool keeps_unsaved = false);
    void reset(); // no rows, nothing to save

    int row_count() const { return int(view.size()); }
    int column_count() const { return int(names.size()); }
    int column(const QString &name) const { return int(names.indexOf(name)); } // -1 when there is none

    const cell &at(int row, int column) const { return view[size_t(row)]->cells[column]; }
    /// Null where there is no such row.
    value get(int row, int column) const { return row >= 0 && row < row_count() ? at(row, column).get() : value(); }
    value get(int row, const QString &name) const { return get(row, index_of(name)); }
    QString text(int row, const QString &name) const { return get(row, name).text(); }
    number num(int row, const QString &name) const { return get(row, name).num(); }
    void set(int row, const QString &name, const value &v); // does nothing where there is no such row

    int add_row(); // at the end; returns its number
    void delete_row(int row);
    void renew_row(int row); // the next save stores it as an added one, in place of what it was
    row_status status(int row) const { return view.at(size_t(row))->status; }
    bool is_unsaved(int row, const QString &name) const; // set since it was read or saved
    bool is_deleted(const value &id) const;              // here, but not yet in its table
    int changes() const;                                 // rows with something to save: set cells, deleted stored rows

    /// Writes deleted, then changed and added rows to the definition's table, all or none. Added rows have their
    /// ids at once. If a unit of work around it is rolled back, the rows are unsaved again.
    void save();
    void mark_saved(); // takes all rows as saved

    void filter(const QString &expression); // "" shows all rows
    const QString &current_filter() const { return filter_text; }
    void sort(const QString &order); // "rq A, spmc D"
    int find_row(const QString &expression, int from = 0) const;
    value evaluate(const QString &expression, int row, int page = 1, int pages = 1) const;

    /// Changes whenever rows or cells do, so that results over many rows can be cached.
    quint64 version() const { return current_version; }

    bool group_begins(int row, int level) const { return row == 0 || !same_group(row - 1, row, level); }
    int group_start(int row, int level) const; // of the group that the row belongs to
    int group_end(int row, int level) const;   // the first row after that group

    /// The rows of a column's drop-down list, shared by all its cells; retrieved when first asked for.
    datastore &list(const QString &column);
    QStringList offered(const QString &column); // the texts of that list, or the column's fixed choices
    void refresh_lists();

    /// The rows of a nested report, retrieved with the values that its definition asks of this row.
    const datastore &nested(const object &report, int row) const;

    // A window may override what the definition says about an object.
    void set_visible(const QString &object, bool visible);
    void set_caption(const QString &object, const QString &caption); // of a text; the file of a picture
    bool is_visible(const object &shown, int row = -1) const;
    const QString &caption(const object &shown) const;
    /// The text as it stands on screen and paper.
    QString display(const object &shown, int row, int page = 1, int pages = 1) const;
    appearance look(const object &shown, int row) const;
    QColor background(const band &shown, int row) const; // transparent where it has none
    /// The row that an object shows when its band is drawn for `row`: a later one where rows stand side by side.
    /// Null if the group has no such row.
    std::optional<int> row_shown(const object &shown, int row) const;
    /// Whether a sparse cell stays empty: it and the sparse cells left of it equal those of the row above, within
    /// one group.
    bool repeats(const object &shown, int row) const;

    /// Widths of the grid's columns in pixels, as on the screen where the rows are shown.
    virtual std::vector<int> widths() const;

    /// Decides for the whole application which objects stay hidden, such as costs.
    inline static std::function<bool(const object &)> conceals;

protected:
    virtual void data_changed() {} // rows, cells or what is visible

private:
    int index_of(const QString &name) const; // throws for a name that the rows don't have
    void read_names();
    bool same_group(int row, int other, int level) const;
    void delete_stored(const row &gone); // at the next save
    void write_changed(const row &changed, int key);
    void write_added(row &added, int key);
    std::function<void()> undo_of_save(int key);
    void forget_results();
    const expression &compiled(const QString &text) const;

    const definition *current = nullptr;
    struct origin {
        QString table, column;
    };
    QStringList names;
    std::vector<origin> origins; // where the query's columns come from
    QStringList filled_columns;  // of the update table, which the application fills
    row_buffer buffer;
    std::deque<row> all;        // in the order of arrival; a deque, because `view` points into it
    std::vector<row *> view;    // what filter and sort leave
    std::vector<value> deleted; // keys of stored rows
    QString filter_text, sort_order;
    QHash<QString, bool> visibility;
    QHash<QString, QString> captions;
    std::map<QString, std::unique_ptr<datastore>> lists;
    mutable std::map<std::pair<QString, int>, std::unique_ptr<datastore>> reports;
    mutable QHash<QString, expression> expressions;
    quint64 current_version = 0;
    std::shared_ptr<bool> rows_alive; // expires with the rows in `all`
};
