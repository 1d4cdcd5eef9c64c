#include "core/session/account_sets.h"

#include "core/schema/schema.h"
#include "core/session/session.h"
#include "runtime/database/transaction.h"

bool account_set_exists(const QString &cac_name)
{
    return SQLCA.first("SELECT 1 FROM account_sets WHERE cac_name = ?", cac_name).has_value();
}

bool may_use_set(const QString &empname, const QString &cac_name)
{
    return SQLCA.first("SELECT 1 FROM operators WHERE empname = ? AND cac_name = ? AND idbh = 100", empname, cac_name)
        .has_value();
}

void create_account_set(const QString &cac_name, const QString &dwmc)
{
    unit_of_work unit;
    SQLCA.execute("INSERT INTO account_sets (cac_name, dwmc, idbh) "
                  "VALUES (?, ?, (SELECT ifnull(max(idbh), 0) + 1 FROM account_sets))",
                  cac_name, dwmc);
    add_operator(cac_name, gstr_login.operator_id, gstr_login.operator_name, true);
    if (gstr_login.operator_name != administrator)
        add_operator(cac_name, "0000", administrator, true);
    seed_account_set(cac_name);
    unit.commit();
}

bool delete_account_set(const QString &cac_name)
{
    unit_of_work unit; // another program may be deleting the other set
    if (!SQLCA.first("SELECT 1 FROM account_sets WHERE cac_name <> ?", cac_name))
        return false;
    SQLCA.execute("DELETE FROM account_sets WHERE cac_name = ?", cac_name);
    unit.commit();
    return true;
}

company_details load_company_details()
{
    const auto row =
        SQLCA.first("SELECT dwmc, print_line1, print_line2, logopath FROM account_sets WHERE cac_name = :cac_name");
    if (!row)
        return {};
    return {(*row)[0].text(), (*row)[1].text(), (*row)[2].text(), (*row)[3].text()};
}

void store_company_details(const company_details &company, const company_details &read)
{
    const auto typed = [&](QString company_details::*field) {
        return company.*field == read.*field ? value() : value(company.*field);
    };
    if (!SQLCA.execute(
            "UPDATE account_sets SET dwmc = ifnull(?, dwmc), print_line1 = ifnull(?, print_line1), "
            "print_line2 = ifnull(?, print_line2), logopath = ifnull(?, logopath) WHERE cac_name = :cac_name",
            typed(&company_details::dwmc), typed(&company_details::print_line1), typed(&company_details::print_line2),
            typed(&company_details::logopath)))
        throw database_error("帐套已被删除。");
}
