#pragma once
// A second account set that gets a copy of every row that is inserted into the test's own, under the same numbers
// and names. A statement that forgets its set then reads too much, or changes the twin and fails the test.
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "runtime/database/transaction.h"
#include <QSet>
#include <gtest/gtest.h>

class twin_set {
public:
    static constexpr char name[] = "龙江分公司"; // sorts behind the first set

    /// Copies and watches until the connection is closed.
    void make()
    {
        unit_of_work unit;
        SQLCA.execute("INSERT INTO account_sets (cac_name, idbh) VALUES (?, 2)", name);
        seed_account_set(name);
        SQLCA.define("twin_copying", [this](const std::vector<value> &on) {
            copying = on[0].integer();
            return value();
        });
        SQLCA.define("twin_written", [this](const std::vector<value> &how) {
            if (!copying)
                writes.insert(how[0].text());
            return value();
        });
        // Operators are known by name in all sets, and only triggers write the stock.
        for (const record &table :
             SQLCA.all("SELECT t.name FROM sqlite_master t, pragma_table_info(t.name) c WHERE t.type = 'table' "
                       "AND c.name = 'cac_name' AND t.name NOT IN ('operators', 'stock_place')")) {
            watch(table[0].text());
            if (table[0].text() != "account_sets")
                copy_inserts(table[0].text());
        }
        unit.commit();
    }

    void remove()
    {
        for (const record &trigger : SQLCA.all("SELECT name FROM sqlite_temp_master WHERE name GLOB 'twin_*'"))
            SQLCA.run_script("DROP TRIGGER " + trigger[0].text());
        SQLCA.execute("DELETE FROM account_sets WHERE cac_name = ?", name);
    }

    void expect_untouched() const
    {
        for (const QString &write : writes)
            ADD_FAILURE() << write.toStdString() << " reached another account set: is cac_name = :cac_name missing?";
    }

private:
    static void watch(const QString &table)
    {
        for (const QString event : {"INSERT", "UPDATE", "DELETE"})
            SQLCA.run_script(QString("CREATE TEMP TRIGGER twin_%1_%2 AFTER %1 ON %2 WHEN %3.cac_name = '%4' "
                                     "BEGIN SELECT twin_written('%1 on %2'); END")
                                 .arg(event, table, event == "INSERT" ? "new" : "old", name));
    }

    static void copy_inserts(const QString &table)
    {
        QStringList columns;
        for (const record &column :
             SQLCA.all("SELECT name FROM pragma_table_info(?) WHERE name NOT IN ('id', 'cac_name')", table))
            columns.append(column[0].text());
        SQLCA.run_script(QString("CREATE TEMP TRIGGER twin_copy_%1 AFTER INSERT ON %1 WHEN new.cac_name = '%2' BEGIN "
                                 "SELECT twin_copying(1); "
                                 "INSERT OR IGNORE INTO %1 (cac_name, %3) VALUES ('%4', new.%5); "
                                 "SELECT twin_copying(0); END")
                             .arg(table, gs_cac_name, columns.join(", "), name, columns.join(", new.")));
    }

    bool copying = false;
    QSet<QString> writes;
};
