#include "core/bills/postings.h"

#include "runtime/database/transaction.h"

void post_debt(const QString &bh)
{
    const QString post = R"(
        INSERT INTO %1 (cac_name, bh, types, rq, khmc, ready_money, empname, ywy, demo)
        SELECT cac_name, bh, b.types, rq, khmc, round(due * account_rec + settled * ready_money, 6) AS difference,
               empname, ywy, demo
        FROM bill b JOIN bill_kinds k ON k.types = b.types
        WHERE bh = ? AND cac_name = :cac_name AND ledger = '%1' AND khmc <> '' AND difference <> 0)";
    for (const QString ledger : {"receivable", "payable"}) {
        SQLCA.execute("DELETE FROM " + ledger + " WHERE bh = ? AND cac_name = :cac_name", bh);
        SQLCA.execute(post.arg(ledger), bh);
    }
}

// Only receipts and payments post their total as the amount due. A bill of goods posts its settled amount there too.
void post_money(const QString &bh)
{
    const QString post = R"(
        INSERT INTO money_journal (cac_name, bh, types, rq, khmc, account_rec, ready_money,
                                   itemmc, money_char, empname, ywy, demo)
        SELECT cac_name, bh, b.types, rq, khmc, iif(class IN ('是', '否'), account_rec, ready_money), ready_money,
               itemmc, money_char, empname, ywy, demo
        FROM bill b JOIN bill_kinds k ON k.types = b.types
        WHERE bh = ? AND cac_name = :cac_name AND money <> 0)";
    SQLCA.execute("DELETE FROM money_journal WHERE bh = ? AND cac_name = :cac_name", bh);
    SQLCA.execute(post, bh);
}
