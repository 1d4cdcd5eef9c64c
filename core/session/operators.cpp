#include "core/session/operators.h"

#include "core/schema/schema.h"
#include "core/session/session.h"

static void follow_names(const std::vector<record> &before)
{
    for (const record &entry : before) {
        const value old_name = entry["empname"],
                    name = SQLCA.get("SELECT empname FROM operators WHERE id = ?", entry["id"]);
        if (name == old_name) // the name's password holds for entries that took the name just now
            SQLCA.execute("UPDATE operators SET emppass = ? WHERE empname = ?", entry["emppass"], name);
        else if (!name.is_blank())
            SQLCA.execute("UPDATE OR IGNORE operator_rights SET empname = ? WHERE empname = ? AND cac_name = :cac_name",
                          name, old_name);
    }
}

void save_operators(datastore &entries)
{
    unit_of_work unit;
    // Where one name has several passwords, the greatest is the valid one: it comes last.
    const std::vector<record> before = SQLCA.all("SELECT id, empname, emppass FROM operators ORDER BY emppass");
    entries.save();
    SQLCA.execute(
        "DELETE FROM operators WHERE ifnull(empid, '') = '' AND ifnull(empname, '') = '' AND cac_name = :cac_name");
    follow_names(before);
    SQLCA.execute("UPDATE operators SET emppass = '' WHERE emppass IS NULL");
    SQLCA.execute(
        "DELETE FROM operator_rights WHERE cac_name = :cac_name "
        "AND NOT EXISTS (SELECT 1 FROM operators o WHERE o.cac_name = operator_rights.cac_name AND o.empname = operator_rights.empname)");
    if (!SQLCA.get("SELECT count(*) FROM operators WHERE empname = ? AND cac_name = :cac_name", administrator)
             .integer())
        add_operator(gs_cac_name, "0000", administrator, true);
    unit.commit();
}

QString number_of_operator(const QString &empname)
{
    return SQLCA
        .get("SELECT empid FROM operators WHERE empname = ? AND empid <> '' ORDER BY cac_name = :cac_name DESC",
             empname)
        .text();
}
