#include "core/figures/debts.h"

#include "runtime/database/transaction.h"

number receivable_of(const QString &khmc)
{
    return SQLCA.get("SELECT sum(ready_money) FROM receivable WHERE khmc = ? AND cac_name = :cac_name", khmc)
        .num()
        .or_zero();
}
