#pragma once
// The books that benchmarks work on.
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "runtime/database/transaction.h"
#include <QFile>
#include <QSettings>

inline void open_books(const QString &file)
{
    QSettings().setValue("database/path", file);
    open_database();
    gs_cac_name = SQLCA.get("SELECT cac_name FROM account_sets").text();
    gstr_user = administrator_rights();
}

inline void open_empty_books(const QString &file)
{
    create_database(file);
    open_books(file);
}

/// A million lines into empty books: see books.sql. Indexes and stock are made in one go at the end, which is
/// many times quicker than keeping them line by line.
inline void fill_books()
{
    QFile script(":/bench/books.sql");
    if (!script.open(QIODevice::ReadOnly))
        qFatal("no books.sql");
    SQLCA.run_script("PRAGMA foreign_keys = OFF; PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF; "
                     "PRAGMA cache_size = -600000; PRAGMA temp_store = MEMORY");
    unit_of_work unit;
    const std::vector<record> put_off =
        SQLCA.all("SELECT type || ' ' || name, sql FROM sqlite_master WHERE sql NOTNULL "
                  "AND type IN ('index', 'trigger') AND name <> 'bill_line_changed'");
    for (const record &each : put_off)
        SQLCA.run_script("DROP " + each[0].text());
    SQLCA.run_script(QString::fromUtf8(script.readAll()));
    for (const record &each : put_off)
        SQLCA.run_script(each[1].text());
    SQLCA.execute("UPDATE figures_text SET text = ''"); // the next opening counts the stock
    unit.commit();
    open_database();
}
