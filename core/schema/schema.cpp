#include "core/schema/schema.h"

#include "core/bills/sales.h"
#include "core/figures/lots.h"
#include "core/session/session.h"
#include "core/session/settings.h"
#include "runtime/database/transaction.h"
#include <QDir>
#include <QFile>
#include <QFileInfo>

static QString text_of(const char *resource)
{
    QFile file(resource);
    if (!file.open(QIODevice::ReadOnly))
        qFatal("missing resource %s", resource);
    return QString::fromUtf8(file.readAll());
}

static void make_first_set()
{
    const QString name = "默认帐套";
    SQLCA.execute("INSERT INTO account_sets (cac_name, idbh) VALUES (?, 1)", name);
    seed_account_set(name);
    add_operator(name, "0000", administrator, true);
}

QStringList schema_upgrades() { return {text_of(":/schema/tables.sql"), text_of(":/schema/wider_place_lots.sql")}; }

static int version() { return SQLCA.get("PRAGMA user_version").integer(); }

static void run_upgrades(const QStringList &upgrades)
{
    const int from = version();
    if (from > upgrades.size())
        throw database_error("数据库文件来自更新版本的程序，请先升级本程序。");
    if (from == upgrades.size())
        return;
    for (const QString &step : upgrades.mid(from))
        SQLCA.run_script(step);
    if (const auto orphan = SQLCA.first("PRAGMA foreign_key_check"))
        throw database_error("数据库升级失败，数据保持原样: " + (*orphan)[0].text());
    SQLCA.run_script(QString("PRAGMA user_version = %1").arg(upgrades.size()));
}

// Triggers and views hold no data, so they are made anew whenever their text or a table changed.
static void drop_figures()
{
    for (const record &old :
         SQLCA.all("SELECT type || ' IF EXISTS ' || name FROM sqlite_master WHERE type IN ('view', 'trigger')"))
        SQLCA.run_script("DROP " + old[0].text());
}

static void bring_up_to_date(const QStringList &upgrades)
{
    // If all is up to date, no write lock is taken, so the start never waits for another program.
    const QString figures = text_of(":/schema/figures.sql").replace("$is_sale", is_sale);
    if (version() == upgrades.size() && SQLCA.get("SELECT text FROM figures_text").text() == figures)
        return;
    // With foreign keys on, an upgrade that rebuilds a table would delete all that hangs on it. They can be
    // switched only outside a unit of work.
    SQLCA.run_script("PRAGMA foreign_keys = OFF");
    unit_of_work unit;
    drop_figures();
    run_upgrades(upgrades);
    SQLCA.run_script(figures);
    SQLCA.execute("UPDATE figures_text SET text = ?", figures);
    if (!SQLCA.get("SELECT count(*) FROM account_sets").integer())
        make_first_set();
    unit.commit();
    SQLCA.run_script("PRAGMA foreign_keys = ON");
}

void create_database(const QString &path)
{
    QDir().mkpath(QFileInfo(path).path());
    if (QFile file(path); !file.open(QIODevice::NewOnly, QFile::ReadOwner | QFile::WriteOwner))
        throw database_error("不能建立数据库文件。\n" + QDir::toNativeSeparators(path) + '\n' + file.errorString());
    try {
        transaction marking;
        marking.connect(path);
        marking.run_script(QString("PRAGMA application_id = %1").arg(database_mark));
    } catch (...) {
        QFile::remove(path); // the next start would refuse a file without the mark
        throw;
    }
}

void open_database(const QStringList &upgrades)
{
    const QString path = settings::database_path();
    if (settings::database_is_default() && !QFile::exists(path))
        create_database(path);
    SQLCA.connect(path, false, database_mark);
    begin_session();
    try {
        define_lot_value();
        bring_up_to_date(upgrades);
    } catch (...) {
        SQLCA.disconnect();
        throw;
    }
}
