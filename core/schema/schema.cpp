#include "core/schema/schema.h"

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

// Each step brings a file one version up; a new file begins with the first.
static const std::vector<const char *> upgrades{":/schema/tables.sql"};

static int version() { return SQLCA.get("PRAGMA user_version").integer(); }

static void upgrade()
{
    if (version() > int(upgrades.size()))
        throw database_error("数据库文件来自更新版本的程序，请先升级本程序。");
    for (int next = version(); next < int(upgrades.size()); ++next)
        SQLCA.run_script(text_of(upgrades[size_t(next)]));
    SQLCA.run_script(QString("PRAGMA user_version = %1").arg(upgrades.size()));
}

// Triggers and views hold no data, so they are made anew whenever their text changed.
static void make_figures(const QString &wanted)
{
    for (const record &old :
         SQLCA.all("SELECT type || ' ' || name FROM sqlite_master WHERE type IN ('view', 'trigger')"))
        SQLCA.run_script("DROP " + old[0].text());
    SQLCA.run_script(wanted);
    SQLCA.execute("UPDATE figures_text SET text = ?", wanted);
}

void open_database()
{
    const QString path = settings::database_path();
    if (settings::database_is_default())
        QDir().mkpath(QFileInfo(path).path());
    SQLCA.connect(path, settings::database_is_default());
    begin_session();
    define_lot_value();
    try {
        // A start that has nothing to write needs no turn among other programs.
        const QString figures = text_of(":/schema/figures.sql");
        if (version() == int(upgrades.size()) && SQLCA.get("SELECT text FROM figures_text").text() == figures)
            return;
        unit_of_work unit;
        upgrade();
        make_figures(figures);
        if (!SQLCA.get("SELECT count(*) FROM account_sets").integer())
            make_first_set();
        unit.commit();
    } catch (...) {
        SQLCA.disconnect();
        throw;
    }
}

static void seed_opening_bills(const QString &cac_name)
{
    for (const char *kind : {"期初库存", "期初应收款", "期初应付款"})
        SQLCA.execute("INSERT INTO bill (cac_name, bh, types) VALUES (?, ?, ?)", cac_name, kind, kind);
    SQLCA.execute("INSERT INTO bill (cac_name, bh, types) VALUES (?, '期初现金', '建账金额')", cac_name);
}

static void seed_names(const QString &cac_name)
{
    SQLCA.execute("INSERT INTO unit (cac_name, ggdw) VALUES (?, '斤')", cac_name);
    SQLCA.execute("INSERT INTO warehouse (cac_name, mdmc) VALUES (?, '仓库')", cac_name);
    SQLCA.execute("INSERT INTO category (cac_name, splb) VALUES (?, '--')", cac_name);
    SQLCA.execute("INSERT INTO colour (cac_name, spys) VALUES (?, '--')", cac_name);
    SQLCA.execute("INSERT INTO money_account (cac_name, itemmc) VALUES (?, '现金')", cac_name);
}

void seed_account_set(const QString &cac_name)
{
    seed_opening_bills(cac_name);
    seed_names(cac_name);
}

static void empty_and_seed(const QStringList &tables, void (*seed)(const QString &))
{
    unit_of_work unit;
    for (const QString &table : tables)
        SQLCA.execute("DELETE FROM " + table + " WHERE cac_name = :cac_name");
    seed(gs_cac_name);
    unit.commit();
}

void clear_books() { empty_and_seed({"repair", "bill", "account_transfer", "memo"}, seed_opening_bills); }

void clear_basic_data()
{
    empty_and_seed(
        {"party", "product", "barcode", "recipe_line", "unit", "warehouse", "category", "colour", "money_account"},
        seed_names);
}

void add_operator(const QString &cac_name, const QString &empid, const QString &empname, bool all_rights)
{
    SQLCA.execute("INSERT INTO operators (cac_name, empid, empname, idbh, emppass) "
                  "VALUES (?, ?, ?, 100, ifnull((SELECT max(emppass) FROM operators WHERE empname = ?), ''))",
                  cac_name, empid, empname, empname);
    if (all_rights)
        store_rights(empname, cac_name, administrator_rights());
}
