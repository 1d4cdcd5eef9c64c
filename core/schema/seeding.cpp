// What a new account set starts with, and how a set is emptied back to that.
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "runtime/database/transaction.h"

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
