#pragma once
// Making and deleting account sets, and what a set says about its company.
#include <QString>

bool account_set_exists(const QString &cac_name);
bool may_use_set(const QString &empname, const QString &cac_name);

/// The operator at work and the administrator get all rights in it.
void create_account_set(const QString &cac_name, const QString &dwmc);

/// With all that belongs to it. False for the last set, which stays: without one nobody could log in.
bool delete_account_set(const QString &cac_name);

/// As they stand on printed bills.
struct company_details {
    QString dwmc, print_line1, print_line2, logopath;

    bool operator==(const company_details &) const = default;
};

company_details load_company_details(); // of the chosen set
/// Writes those that differ from what was read: another program may have changed the others.
void store_company_details(const company_details &company, const company_details &read);
