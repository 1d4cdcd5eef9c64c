#include "core/figures/deposits.h"

#include "runtime/database/transaction.h"

number deposit_of(const QString &spmc, const QString &khmc)
{
    return SQLCA
        .get("SELECT sum(l.deposit) FROM bill b INDEXED BY bill_party "
             "CROSS JOIN bill_line l INDEXED BY bill_line_deposit ON l.cac_name = b.cac_name AND l.bh = b.bh "
             "WHERE l.spmc = ? AND b.khmc = ? AND l.deposit <> 0 AND b.cac_name = :cac_name",
             spmc, khmc)
        .num()
        .or_zero();
}
