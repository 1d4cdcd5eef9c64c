#include "core/bills/proposals.h"

#include "core/directories/names.h"

// "+rq" keeps SQLite from walking all lines by date.
std::optional<record> last_sale(const QString &spmc, const QString &khmc)
{
    return SQLCA.first(
        "SELECT l.spsj, l.xscb FROM bill_line l JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh "
        "WHERE l.cac_name = :cac_name AND l.spmc = ? AND l.types = '销售' AND b.khmc = ? ORDER BY +l.rq DESC LIMIT 1",
        spmc, khmc);
}

QString fullest_warehouse(const QString &spmc)
{
    const value found =
        SQLCA.get("SELECT mdmc FROM stock_on_hand WHERE spmc = ? AND cac_name = :cac_name AND mdmc <> '' "
                  "GROUP BY mdmc ORDER BY sum(sl) DESC LIMIT 1",
                  spmc);
    return found.is_blank() ? usual_warehouse() : found.text();
}
