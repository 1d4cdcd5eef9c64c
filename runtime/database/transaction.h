#pragma once
// The database connection. Values are always bound; a failure is a database_error.
#include "runtime/value/value.h"
#include <QHash>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

class database_error : public std::runtime_error {
public:
    explicit database_error(const QString &text) : std::runtime_error(text.toStdString()) {}
    QString text() const { return QString::fromUtf8(what()); }
};

/// One row that a query answered.
class record {
public:
    const value &operator[](int column) const { return values.at(size_t(column)); }
    const value &operator[](const char *column) const;
    int size() const { return int(values.size()); }

private:
    friend class transaction;
    std::vector<value> values;
    std::shared_ptr<QStringList> names;
};

/// A prepared statement with its arguments bound, for as long as it is stepped through.
class cursor {
public:
    cursor(sqlite3_stmt *statement, sqlite3 *database) : statement(statement), database(database) {}
    cursor(cursor &&other) noexcept : statement(std::exchange(other.statement, nullptr)), database(other.database) {}
    ~cursor();
    bool next(); // false after the last row
    value get(int column) const;
    sqlite3_stmt *raw() const { return statement; }

private:
    sqlite3_stmt *statement;
    sqlite3 *database;
};

/// Arguments fill a statement's parameters ("?" or ":name") in the order in which they first appear.
/// Parameters that the application fills itself, such as :cac_name, take none.
class transaction {
public:
    ~transaction() { disconnect(); }

    /// With an application id, a file that doesn't carry it is refused and left as it is.
    void connect(const QString &path, bool create = false, int application_id = 0);
    void disconnect();
    bool connected() const { return database; }
    QString path() const;

    cursor open(const QString &sql, const std::vector<value> &arguments = {});
    cursor prepared(const QString &sql) { return {prepare(sql), database}; } // nothing bound yet

    int execute(const QString &sql, const auto &...arguments) { return execute_with(sql, {value(arguments)...}); }
    int execute_with(const QString &sql, const std::vector<value> &arguments);
    std::optional<record> first(const QString &sql, const auto &...arguments)
    {
        return read_first(sql, {value(arguments)...});
    }
    std::vector<record> all(const QString &sql, const auto &...arguments)
    {
        return read_all(sql, {value(arguments)...});
    }
    /// The first column of the first row; null if there is no row.
    value get(const QString &sql, const auto &...arguments)
    {
        const auto row = read_first(sql, {value(arguments)...});
        return row ? (*row)[0] : value();
    }
    void run_script(const QString &sql); // many statements, no arguments
    qint64 last_id() const;

    /// Supplies a named parameter to every statement. A datastore also writes it into that column of its new rows.
    void fill(const QString &parameter, std::function<value()> source) { filled[parameter] = std::move(source); }
    const QHash<QString, std::function<value()>> &fills() const { return filled; }

    /// Gives the open connection an SQL function with any number of arguments. It may run queries itself.
    void define(const char *name, std::function<value(const std::vector<value> &)> function);

    /// The copy is checked before it takes the place of an earlier backup, which stays beside it as *.previous.
    void back_up(const QString &path);
    bool in_unit_of_work() const { return unit; }
    sqlite3 *handle() const { return database; }

private:
    friend class unit_of_work;
    void copy_checked(const QString &path);
    sqlite3_stmt *prepare(const QString &sql);
    void bind(sqlite3_stmt *statement, const std::vector<value> &arguments);
    std::optional<record> read_first(const QString &sql, const std::vector<value> &arguments);
    std::vector<record> read_all(const QString &sql, const std::vector<value> &arguments, size_t most_rows = SIZE_MAX);

    sqlite3 *database = nullptr;
    QHash<QString, sqlite3_stmt *> statements;
    QHash<QString, std::function<value()>> filled;
    class unit_of_work *unit = nullptr;
};

/// The application's one connection.
extern transaction SQLCA;

/// All writes in its scope are kept or none is: without commit(), the end of the scope rolls them back.
/// Units may be nested. An inner commit is final only when the outermost unit commits.
class unit_of_work {
public:
    explicit unit_of_work(transaction &on = SQLCA);
    ~unit_of_work();
    unit_of_work(const unit_of_work &) = delete;
    void commit();

    /// Runs the step if this unit, or one around it, is rolled back. Later steps run first; none may throw.
    void on_rollback(std::function<void()> step) { undo.push_back(std::move(step)); }

private:
    transaction &on;
    unit_of_work *outer;
    bool open = true;
    std::vector<std::function<void()>> undo;
};
