#pragma once
// Who works in which account set, and what he may do there.
#include "core/session/rights.h"
#include <QString>
#include <array>

struct str_login {
    QString operator_id, operator_name;
};

/// The 55 flags of an operator in an account set. Only exactly "Y" grants.
struct str_user {
    std::array<QString, right_count> flags;

    bool may(right function) const { return flags[size_t(function)] == "Y"; }
};

extern str_login gstr_login;
extern QString gs_cac_name; // "" until an account set is chosen
extern str_user gstr_user;

/// Makes :cac_name stand for the chosen set in every statement, and hides costs where the right says so.
void begin_session();

str_user load_rights(const QString &empname, const QString &cac_name); // none for an unknown operator
void store_rights(const QString &empname, const QString &cac_name, const str_user &rights);

/// All granted, the three options off.
str_user administrator_rights();
