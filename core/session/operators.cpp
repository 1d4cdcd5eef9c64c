#include "core/session/operators.h"

#include "core/schema/schema.h"
#include "core/session/session.h"
#include "runtime/datawindow/datastore.h"
#include <QMap>

namespace {

/// An entry of the set as it was before a save.
struct earlier_entry {
    QString empname, emppass;
    std::optional<str_user> rights;
};

using entries_by_id = QMap<int, earlier_entry>;

entries_by_id read_entries()
{
    entries_by_id entries;
    for (const record &row : SQLCA.all("SELECT o.id, empname, emppass, r.id FROM operators o "
                                       "LEFT JOIN operator_rights r USING (cac_name, empname) "
                                       "WHERE cac_name = :cac_name")) {
        earlier_entry &entry = entries[row[0].integer()] = {row[1].text(), row[2].text(), {}};
        if (!row[3].is_null())
            entry.rights = load_rights(entry.empname, gs_cac_name);
    }
    return entries;
}

void refuse_double_names()
{
    const value twice = SQLCA.get(
        "SELECT empname FROM operators WHERE cac_name = :cac_name AND empname <> '' GROUP BY 1 HAVING count(*) > 1");
    if (!twice.is_null())
        throw database_error("操作员姓名不能重复：" + twice.text());
}

/// The name's password in other sets; else the entry's own; else, for a new entry, what the name had here.
QString password_for(int id, const QString &empname, const entries_by_id &before)
{
    const value elsewhere =
        SQLCA.get("SELECT max(emppass) FROM operators WHERE empname = ? AND cac_name <> :cac_name", empname);
    if (!elsewhere.is_blank())
        return elsewhere.text();
    if (before.contains(id))
        return before[id].emppass;
    for (const earlier_entry &entry : before)
        if (entry.empname == empname)
            return entry.emppass;
    return "";
}

void carry_over_rights_and_passwords(const entries_by_id &before)
{
    SQLCA.execute("DELETE FROM operator_rights WHERE cac_name = :cac_name");
    for (const record &row : SQLCA.all("SELECT id, empname FROM operators WHERE cac_name = :cac_name")) {
        const int id = row[0].integer();
        const QString empname = row[1].text();
        const earlier_entry earlier = before.value(id);
        if (earlier.rights)
            store_rights(empname, gs_cac_name, *earlier.rights);
        if (earlier.empname != empname || earlier.emppass.isEmpty())
            SQLCA.execute("UPDATE operators SET emppass = ? WHERE id = ?", password_for(id, empname, before), id);
    }
}

QStringList names_in(const std::vector<record> &rows)
{
    QStringList names;
    for (const record &row : rows)
        names.append(row[0].text());
    return names;
}

}

void save_operators(datastore &entries)
{
    unit_of_work unit;
    const entries_by_id before = read_entries();
    entries.save();
    SQLCA.execute(
        "DELETE FROM operators WHERE ifnull(empid, '') = '' AND ifnull(empname, '') = '' AND cac_name = :cac_name");
    refuse_double_names();
    if (!SQLCA.first("SELECT 1 FROM operators WHERE empname = ? AND cac_name = :cac_name", administrator))
        add_operator(gs_cac_name, "0000", administrator, false);
    carry_over_rights_and_passwords(before);
    store_rights(administrator, gs_cac_name, administrator_rights());
    unit.commit();
}

QString number_of_operator(const QString &empname)
{
    return SQLCA
        .get("SELECT empid FROM operators WHERE empname = ? AND empid <> '' ORDER BY cac_name = :cac_name DESC, id",
             empname)
        .text();
}

QStringList all_operators(const QString &first)
{
    return names_in(SQLCA.all(
        "SELECT empname FROM operators WHERE empname <> '' GROUP BY empname ORDER BY empname = ? DESC, min(empid)",
        first));
}

QStringList colleagues_of(const QString &empname)
{
    return names_in(SQLCA.all("SELECT empname FROM operators WHERE (cac_name = :cac_name OR empname = :own) "
                              "AND empname <> '' GROUP BY empname ORDER BY empname = :own DESC, min(empid)",
                              empname));
}
