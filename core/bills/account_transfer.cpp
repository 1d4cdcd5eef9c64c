#include "core/bills/account_transfer.h"

#include "core/directories/names.h"

// clang-format off
const definition account_transfer_row = form("w_account_inout.dw_1", R"(
        SELECT id, bh, rq, account_out, account_in, money_je, types, empname FROM account_transfer
        WHERE bh = :bh AND cac_name = :cac_name)")
    .updates("account_transfer");
// clang-format on

void save_account_transfer(datastore &transfer)
{
    unit_of_work unit;
    transfer.save();
    list_name(directory::money_account, transfer.text(0, "account_in"));
    unit.commit();
}
