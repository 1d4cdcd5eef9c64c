/*
 * Wraps an SQLite connection: statements are prepared once, cached by their text, bound, stepped
 * through by a cursor and freed for reuse when the cursor dies. Queries and writes with arguments
 * go through open(), while scripts go straight to SQLite. Failures are thrown as database_error,
 * with advice for the common ones. Units of work nest as savepoints inside one transaction, and a
 * backup is copied and verified before it is put in place.
 */
#include "runtime/database/transaction.h"

#include "runtime/database/functions.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QScopeGuard>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <sqlite3.h>

transaction SQLCA;

/// What the operator can do about the common failures; null for the others.
static const char *advice_on(int code)
{
    switch (code) {
    case SQLITE_BUSY:
    case SQLITE_LOCKED:
        return "数据库正被其他程序占用，请稍后再试。";
    case SQLITE_FULL:
        return "磁盘空间已满，请清理磁盘后再试。";
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB:
        return "数据库文件已损坏，请从备份恢复。";
    case SQLITE_READONLY:
        return "数据库文件是只读的，请检查文件和文件夹的写入权限。";
    case SQLITE_CONSTRAINT_FOREIGNKEY:
        return "帐套或单据已被其他程序删除，请退出后重新登录。";
    default:
        return nullptr;
    }
}

static database_error failure(int code, sqlite3 *database, const QString &words)
{
    // A constraint failure can come as the general code; the extended one tells a foreign key from
    // the other constraints.
    const char *advice = advice_on(code == SQLITE_CONSTRAINT ? sqlite3_extended_errcode(database) : code);
    if (!advice)
        return database_error(words);
    const QString path = QDir::toNativeSeparators(QString::fromUtf8(sqlite3_db_filename(database, "main")));
    return database_error(advice + ('\n' + path + '\n' + words));
}

static void check(int code, sqlite3 *database)
{
    // Row and done are successes of a step. Without a connection there is only the code's general
    // text.
    if (code != SQLITE_OK && code != SQLITE_DONE && code != SQLITE_ROW)
        throw failure(code, database, QString::fromUtf8(database ? sqlite3_errmsg(database) : sqlite3_errstr(code)));
}

const value &record::operator[](const char *column) const
{
    const auto at = names->indexOf(QLatin1String(column));
    if (at < 0)
        throw std::out_of_range(std::string("no such column: ") + column);
    return values[size_t(at)];
}

cursor::~cursor()
{
    // The statement lives on in the cache. Without the reset it would stay busy and could keep its
    // read open. A cursor that was moved from holds null and leaves the statement to its new
    // owner.
    if (statement) {
        sqlite3_reset(statement);
        sqlite3_clear_bindings(statement);
    }
}

bool cursor::next()
{
    const int code = sqlite3_step(statement);
    check(code, database);
    return code == SQLITE_ROW;
}

value cursor::get(int column) const
{
    switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
        return {};
    case SQLITE_INTEGER:
    case SQLITE_FLOAT:
        return sqlite3_column_double(statement, column);
    default:
        return QString::fromUtf8(reinterpret_cast<const char *>(sqlite3_column_text(statement, column)),
                                 sqlite3_column_bytes(statement, column));
    }
}

void transaction::connect(const QString &path, bool create, int application_id)
{
    // By default SQLite sets 20 pages aside for every temporary table, and triggers make such tables for every row:
    // a statement over many rows then spends most of its time growing and shrinking the heap.
    [[maybe_unused]] static const int configured = sqlite3_config(SQLITE_CONFIG_PAGECACHE, nullptr, 0, 0);
    // An open connection is closed first, and its SQL functions go with it, so what define() added
    // has to be defined again. Sources given to fill() stay.
    disconnect();
    const int flags = SQLITE_OPEN_READWRITE | (create ? SQLITE_OPEN_CREATE : 0);
    try {
        if (const int code = sqlite3_open_v2(path.toUtf8(), &database, flags, nullptr))
            throw database_error("不能打开数据库文件。\n" + QDir::toNativeSeparators(path) + '\n'
                                 + sqlite3_errstr(code));
        sqlite3_busy_timeout(database, 5000);
        register_functions(database);
        run_script("PRAGMA foreign_keys = ON");
        // The first read tells whether the file is a database at all; WAL needs to write.
        if (sqlite3_db_readonly(database, "main") == 1)
            throw failure(SQLITE_READONLY, database, sqlite3_errstr(SQLITE_READONLY));
        get("SELECT count(*) FROM sqlite_master");
        // Checked before WAL is switched on, which would write to the file. An id of 0 skips the
        // check.
        if (application_id && get("PRAGMA application_id").integer() != application_id)
            throw database_error("该文件是空的，或者不是本程序的数据库。\n" + QDir::toNativeSeparators(path));
        get("PRAGMA journal_mode = WAL");
        // 64 MB. With the usual 2, large reports and renames read and write the same pages again and again.
        run_script("PRAGMA cache_size = -65536");
    } catch (...) {
        disconnect();
        throw;
    }
}

void transaction::disconnect()
{
    // Statements go before the connection; otherwise close_v2 would keep it open in the background
    // until the last one is finalized.
    for (sqlite3_stmt *statement : std::as_const(statements))
        sqlite3_finalize(statement);
    statements.clear();
    sqlite3_close_v2(std::exchange(database, nullptr));
}

QString transaction::path() const
{
    return database ? QString::fromUtf8(sqlite3_db_filename(database, "main")) : QString();
}

sqlite3_stmt *transaction::prepare(const QString &sql)
{
    if (!database)
        throw database_error("数据库没有连接");
    // A reference into the cache, so preparing below fills the entry in place. The recursive call
    // may move the entries, so the reference must not be used after it.
    sqlite3_stmt *&statement = statements[sql];
    // A query that runs again inside its own loop needs a second statement. The blank gives that its own cache entry.
    if (statement && sqlite3_stmt_busy(statement))
        return prepare(sql + ' ');
    if (!statement) {
        const QByteArray text = sql.toUtf8();
        const int code =
            sqlite3_prepare_v3(database, text, int(text.size()), SQLITE_PREPARE_PERSISTENT, &statement, nullptr);
        if (code != SQLITE_OK) {
            statements.remove(sql);
            check(code, database);
        }
    }
    return statement;
}

static void bind_value(sqlite3_stmt *statement, int at, const value &v)
{
    if (v.is_null()) {
        sqlite3_bind_null(statement, at);
    } else if (v.is_text()) {
        const QByteArray text = v.text().toUtf8();
        sqlite3_bind_text(statement, at, text, int(text.size()), SQLITE_TRANSIENT);
    } else if (const double real = v.real(); real == double(qint64(real))) {
        sqlite3_bind_int64(statement, at, qint64(real)); // a text column shall read "3", not "3.0"
    } else {
        sqlite3_bind_double(statement, at, real);
    }
}

void transaction::bind(sqlite3_stmt *statement, const std::vector<value> &arguments)
{
    // SQLite numbers a repeated name once, so it takes one argument. With cac_name filled, "a = :x
    // AND b = :x AND cac_name = :cac_name AND c = ?" takes two: the first for :x, the second for
    // the question mark. A plain question mark has no name; for the others, name + 1 skips the
    // colon.
    size_t next = 0;
    for (int at = 1; at <= sqlite3_bind_parameter_count(statement); ++at) {
        const char *name = sqlite3_bind_parameter_name(statement, at);
        const auto source = name ? filled.find(QString::fromUtf8(name + 1)) : filled.end();
        if (source != filled.end())
            bind_value(statement, at, (*source)());
        else if (next < arguments.size())
            bind_value(statement, at, arguments[next++]);
        else
            throw database_error(QStringLiteral("missing argument in: ") + sqlite3_sql(statement));
    }
    if (next != arguments.size())
        throw database_error(QStringLiteral("too many arguments in: ") + sqlite3_sql(statement));
}

cursor transaction::open(const QString &sql, const std::vector<value> &arguments)
{
    // The cursor exists before binding, so its destructor clears the cached statement even if an
    // argument is missing.
    cursor rows(prepare(sql), database);
    bind(rows.raw(), arguments);
    return rows;
}

int transaction::execute_with(const QString &sql, const std::vector<value> &arguments)
{
    cursor statement = open(sql, arguments);
    while (statement.next()) {
    }
    // Counts the rows of the latest INSERT, UPDATE or DELETE, without those changed by triggers.
    // After any other statement the number is left over from before.
    return sqlite3_changes(database);
}

std::vector<record> transaction::read_all(const QString &sql, const std::vector<value> &arguments, size_t most_rows)
{
    cursor rows = open(sql, arguments);
    const int columns = sqlite3_column_count(rows.raw());
    const auto names = std::make_shared<QStringList>();
    for (int column = 0; column < columns; ++column)
        names->append(QString::fromUtf8(sqlite3_column_name(rows.raw(), column)));
    std::vector<record> answer;
    // The limit is tested before stepping: with 1, a second row is never fetched. All rows share
    // one list of names.
    while (answer.size() < most_rows && rows.next()) {
        record &row = answer.emplace_back();
        row.names = names;
        for (int column = 0; column < columns; ++column)
            row.values.push_back(rows.get(column));
    }
    return answer;
}

std::optional<record> transaction::read_first(const QString &sql, const std::vector<value> &arguments)
{
    std::vector<record> rows = read_all(sql, arguments, 1);
    return rows.empty() ? std::nullopt : std::optional(std::move(rows.front()));
}

void transaction::run_script(const QString &sql)
{
    check(sqlite3_exec(database, sql.toUtf8(), nullptr, nullptr, nullptr), database);
}

void transaction::define(const char *name, sql_function function)
{
    check(register_function(database, name, std::move(function)), database);
}

qint64 transaction::last_id() const { return sqlite3_last_insert_rowid(database); }

void transaction::copy_checked(const QString &path)
{
    QFile::remove(path);
    // Creates the file with the permission bits of the live database; SQLite then takes the empty
    // file as a new database. NewOnly fails if an old file could not be removed.
    if (QFile file(path); !file.open(QIODevice::NewOnly, QFile::permissions(this->path())))
        throw database_error(file.errorString());
    transaction copy;
    check(sqlite3_open_v2(path.toUtf8(), &copy.database, SQLITE_OPEN_READWRITE, nullptr), copy.database);
    sqlite3_backup *backup = sqlite3_backup_init(copy.database, "main", database, "main");
    if (!backup)
        check(sqlite3_errcode(copy.database), copy.database);
    const int code = sqlite3_backup_step(backup, -1);
    sqlite3_backup_finish(backup);
    // A full disk concerns the copy, so its path is named; other failures name the live database.
    if (code != SQLITE_DONE)
        throw failure(code, code == SQLITE_FULL ? copy.database : database, sqlite3_errstr(code));

    // An empty database would pass the integrity check, so its schema entries are counted first. A
    // copy too damaged to be read throws, and SQLite's message becomes the verdict.
    QString verdict;
    try {
        verdict = copy.get("SELECT count(*) FROM sqlite_master").integer()
                      ? copy.get("PRAGMA integrity_check(1)").text()
                      : "the database is empty";
    } catch (const database_error &) {
        verdict = sqlite3_errmsg(copy.database);
    }
    if (verdict != "ok")
        throw failure(SQLITE_CORRUPT, database, verdict);
}

static void rename_over(const QString &from, const QString &to)
{
    std::error_code failed;
    std::filesystem::rename(from.toStdU16String(), to.toStdU16String(), failed);
    if (failed)
        throw database_error(to + ": " + QString::fromLocal8Bit(failed.message()));
}

// In one step; false on a file system that can't.
static bool swap_files(const QString &one, const QString &other)
{
    return renameat2(AT_FDCWD, QFile::encodeName(one), AT_FDCWD, QFile::encodeName(other), RENAME_EXCHANGE) == 0;
}

void transaction::back_up(const QString &path)
{
    const QString unfinished = path + ".part", previous = path + ".previous";
    // All three names are compared, since each of these files may be removed or replaced below.
    for (const QString &written : {path, unfinished, previous})
        if (QFileInfo(written) == QFileInfo(this->path()))
            throw database_error(written + ": 备份不能替换正在使用的数据库。");
    // Removes a copy that failed. After success the file has been renamed and there is nothing
    // left to remove.
    const auto tidy_up = qScopeGuard([&] { QFile::remove(unfinished); });
    copy_checked(unfinished);
    if (QFileInfo(path).isFile()) {
        if (swap_files(unfinished, path)) // a backup stands at the path even if the program is killed here
            return rename_over(unfinished, previous);
        // Without the exchange, no backup stands at the path between this rename and the last one;
        // the old one is then at *.previous.
        rename_over(path, previous);
    }
    rename_over(unfinished, path);
}

unit_of_work::unit_of_work(transaction &on) : on(on), outer(on.unit)
{
    // IMMEDIATE takes the write lock now, so a busy database fails here and not halfway. If this
    // throws, on.unit is unchanged. Nested savepoints share one name, of which SQLite takes the
    // newest.
    on.run_script(outer ? "SAVEPOINT unit" : "BEGIN IMMEDIATE");
    on.unit = this;
}

unit_of_work::~unit_of_work()
{
    if (!open)
        return;
    // Rolling back to a savepoint leaves it on the stack, hence the RELEASE after it. The result
    // is not checked, as a destructor must not throw.
    on.unit = outer;
    // SQLite itself rolls back after some errors; then there is nothing left to undo.
    if (!sqlite3_get_autocommit(on.database))
        sqlite3_exec(on.database, outer ? "ROLLBACK TO unit; RELEASE unit" : "ROLLBACK", nullptr, nullptr, nullptr);
    for (auto step = undo.rbegin(); step != undo.rend(); ++step)
        (*step)();
}

void unit_of_work::commit()
{
    // If this throws, open stays true and the destructor rolls back.
    on.run_script(outer ? "RELEASE unit" : "COMMIT");
    open = false;
    on.unit = outer;
    // The outer unit may still be rolled back, so it takes over the steps. With A from the outer
    // unit, B from the inner one and then C from the outer, a rollback runs C, B, A.
    if (outer)
        outer->undo.insert(outer->undo.end(), undo.begin(), undo.end());
}
