#include "core/session/session.h"

#include "runtime/datawindow/datastore.h"

str_login gstr_login;
QString gs_cac_name;
str_user gstr_user;

void begin_session()
{
    SQLCA.fill("cac_name", [] { return value(gs_cac_name); });
    datastore::conceals = [](const object &shown) { return shown.cost && gstr_user.may(right::hide_cost_prices); };
}

static QStringList read_flag_columns()
{
    QStringList columns;
    for (const record &column : SQLCA.all("SELECT name FROM pragma_table_info('operator_rights') ORDER BY cid"))
        columns.append(column[0].text());
    return columns.mid(4); // id, cac_name, empid, empname
}

str_user load_rights(const QString &empname, const QString &cac_name)
{
    str_user rights;
    const auto row = SQLCA.first("SELECT " + read_flag_columns().join(", ")
                                     + " FROM operator_rights WHERE empname = ? AND cac_name = ?",
                                 empname, cac_name);
    for (int each = 0; row && each < right_count; ++each)
        rights.flags[size_t(each)] = (*row)[each].text();
    return rights;
}

void store_rights(const QString &empname, const QString &cac_name, const str_user &rights)
{
    const QStringList columns = read_flag_columns();
    QStringList settings;
    for (const QString &column : columns)
        settings.append(column + " = excluded." + column);
    std::vector<value> values{cac_name, empname, empname, cac_name};
    for (const QString &flag : rights.flags)
        values.push_back(flag);
    SQLCA.execute_with(
        QString("INSERT INTO operator_rights (cac_name, empname, empid, %1) "
                "VALUES (?, ?, (SELECT empid FROM operators WHERE empname = ? ORDER BY cac_name = ? DESC), %2) "
                "ON CONFLICT (cac_name, empname) DO UPDATE SET %3")
            .arg(columns.join(", "), QStringList(right_count, "?").join(", "), settings.join(", ")),
        values);
}

str_user administrator_rights()
{
    str_user rights;
    for (int each = 0; each < right_count; ++each)
        rights.flags[size_t(each)] = is_option(right(each)) ? "N" : "Y";
    return rights;
}
