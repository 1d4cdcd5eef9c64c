/*
 * Judges a database by what is stored in it and notes whether anything new was written.
 * disagreements runs a fixed list of queries over SQLCA and turns their answers into sentences.
 * watch_writes puts temporary triggers on the tables, which leave one row in a table named
 * written, and take_writes removes that row and tells whether it was there. watch_writes has to
 * come first, and on the same connection, since temporary tables and triggers belong to the
 * connection that made them.
 */
#include "monkey/books.h"

#include "runtime/database/transaction.h"

// Each query answers one thing that is wrong, or no row.
// clang-format off
static const std::pair<const char *, const char *> checks[] = {
    {"the file is damaged", "SELECT * FROM pragma_integrity_check WHERE integrity_check <> 'ok'"},
    {"a row has lost its bill or account set", "SELECT \"table\" FROM pragma_foreign_key_check"},
    // Some kinds round their total to whole yuan.
    {"a bill's total is not that of its lines", R"(
        SELECT bh FROM bill b WHERE types IN ('进货', '库存退货', '销售', '销售退货')
            AND abs(account_rec
            - (SELECT total(zkje) FROM bill_line l WHERE l.cac_name = b.cac_name AND l.bh = b.bh)) > 0.501)"},
    {"a line differs from its bill in kind or date", R"(
        SELECT bh FROM bill_line l JOIN bill b USING (cac_name, bh)
        WHERE bh NOT LIKE '期初%' AND (l.types <> b.types OR l.rq IS NOT b.rq))"},
    {"a debt does not follow from its bill", R"(
        SELECT bh FROM bill b JOIN bill_kinds k USING (types), (SELECT 'receivable' AS name UNION SELECT 'payable') book
        WHERE bh NOT LIKE '期初%' AND abs(
            (k.ledger IS book.name AND ifnull(khmc, '') <> '')
            * (due * ifnull(account_rec, 0) + settled * ifnull(ready_money, 0))
            - (SELECT total(ready_money)
               FROM (SELECT 'receivable' AS name, * FROM receivable UNION ALL SELECT 'payable', * FROM payable) d
               WHERE d.name = book.name AND d.cac_name = b.cac_name AND d.bh = b.bh AND d.khmc IS b.khmc)) > 0.001)"},
    {"the money journal does not follow from a bill", R"(
        SELECT bh FROM bill b JOIN bill_kinds USING (types)
        WHERE bh NOT LIKE '期初%' AND abs(abs(money) * ifnull(ready_money, 0)
            - (SELECT total(ready_money) FROM money_journal j
               WHERE j.cac_name = b.cac_name AND j.bh = b.bh AND j.itemmc IS b.itemmc)) > 0.001)"},
    {"the stock is not what the lines moved", R"(
        SELECT spmc FROM (SELECT cac_name, spmc, mdmc, sl FROM stock_place
                          UNION ALL SELECT cac_name, ifnull(spmc, ''), ifnull(mdmc, ''), -stock FROM stock_move)
        GROUP BY cac_name, spmc, mdmc HAVING abs(total(sl)) > 0.001)"},
};
// clang-format on

QStringList disagreements()
{
    // Reports one example for each check that fails, such as the bh of one bill, not every row
    // that is wrong. The first column of the first row decides, so a new query must put a value
    // there that isn't null.
    QStringList found;
    for (const auto &[what, query] : checks)
        if (const value wrong = SQLCA.get(query); !wrong.is_null())
            found.append(QString(what) + ": " + wrong.text());
    return found;
}

// The note is a row itself, so that it goes with a rollback.
void watch_writes()
{
    // The key lets the value 1 in once. The WHEN of the triggers skips the insert while the row is
    // there, which would otherwise break the key and fail the write that is being watched.
    SQLCA.run_script("CREATE TEMP TABLE written (once PRIMARY KEY)");
    const QString trigger = "CREATE TEMP TRIGGER %1_%2 AFTER %2 ON main.%1 WHEN NOT EXISTS (SELECT 1 FROM written) %3 "
                            "BEGIN INSERT INTO written VALUES (1); END";
    // An update of account_sets is noted just when these three counters stay as they were. Raising
    // bill_counter from 7 to 8 makes IS false, so taking a number leaves no note, while changing
    // dwmc leaves one. IS also treats two nulls as equal, where = would give null and lose the
    // note.
    const char *no_number = "AND (new.bill_day, new.bill_counter, new.product_counter) "
                            "IS (old.bill_day, old.bill_counter, old.product_counter)";
    // The sums of the stock change with a delete too.
    for (const record &table :
         SQLCA.all("SELECT name FROM sqlite_master "
                   "WHERE type = 'table' AND name <> 'stock_place' AND name NOT LIKE 'sqlite%'")) {
        // The list is read once, so a table made later isn't watched. The table written isn't in
        // it, because temporary tables are not in sqlite_master.
        const QString name = table[0].text();
        SQLCA.run_script(trigger.arg(name, "INSERT", ""));
        // For a table such as bill the last part is empty, and an update of whatever column is
        // noted.
        SQLCA.run_script(trigger.arg(name, "UPDATE", name == "account_sets" ? no_number : ""));
    }
}

// The triggers store 1, which the condition takes as true, so the deletion both answers the
// question and clears the note for the next call.
bool take_writes() { return SQLCA.execute("DELETE FROM written WHERE once") > 0; }
