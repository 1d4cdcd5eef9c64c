#include "core/directories/names.h"

#include "runtime/database/triggers_paused.h"

namespace {

struct name_places {
    QString table;       // of the directory
    QStringList columns; // that hold such a name, in whatever table; the first is the directory's
    QStringList attached_tables;
};

name_places places_of(directory names)
{
    // clang-format off
    switch (names) {
    case directory::warehouse:     return {"warehouse", {"mdmc", "mdmc2"}};
    case directory::unit:          return {"unit", {"ggdw", "spdw"}};
    case directory::category:      return {"category", {"splb"}};
    case directory::money_account: return {"money_account", {"itemmc", "account_out", "account_in"}};
    case directory::party:         return {"party", {"khmc"}};
    case directory::product:       return {"product", {"spmc", "spmcfl"}, {"barcode", "recipe_line"}};
    }
    // clang-format on
    Q_UNREACHABLE();
}

// Asking the schema means that a table added later is renamed too. The stock by place follows its lines.
std::vector<record> tables_with(const QString &column)
{
    return SQLCA.all("SELECT t.name FROM sqlite_master t, pragma_table_info(t.name) c "
                     "WHERE t.type = 'table' AND t.name <> 'stock_place' AND c.name = ?",
                     column);
}

void move_stock(const QString &column, const QString &old_name, const QString &new_name)
{
    QStringList keys{"spmc", "mdmc", "splb"};
    if (!keys.contains(column))
        return;
    SQLCA.execute(QString("INSERT INTO stock_place SELECT cac_name, %1, spbh, spys, ggxh, sl, lines FROM stock_place "
                          "WHERE %2 = ? AND cac_name = :cac_name "
                          "ON CONFLICT DO UPDATE SET sl = round(sl + excluded.sl, 6), lines = lines + excluded.lines")
                      .arg(keys.replaceInStrings(column, "?").join(", "), column),
                  new_name, old_name);
    SQLCA.execute(QString("DELETE FROM stock_place WHERE %1 = ? AND cac_name = :cac_name").arg(column), old_name);
}

}

void mark_bills_changed(const QString &table, const QString &condition, const std::vector<value> &arguments)
{
    SQLCA.execute_with(QString("UPDATE bill SET revision = revision + 1 WHERE cac_name = :cac_name "
                               "AND bh IN (SELECT bh FROM %1 WHERE %2 AND cac_name = :cac_name)")
                           .arg(table, condition),
                       arguments);
}

std::vector<value> entries_named(directory in, const QString &name, const QString &kind)
{
    const name_places places = places_of(in);
    const QString query = "SELECT * FROM %1 WHERE %2 = ? AND cac_name = :cac_name ORDER BY id";
    std::vector<value> ids;
    for (const record &entry : SQLCA.all(query.arg(places.table, places.columns[0]), name))
        if (kind.isEmpty() || entry["flag"] == value(kind))
            ids.push_back(entry["id"]);
    return ids;
}

value name_of(directory in, const value &id)
{
    const name_places places = places_of(in);
    return SQLCA.get(QString("SELECT %2 FROM %1 WHERE id = ?").arg(places.table, places.columns[0]), id);
}

followed_name::followed_name(directory in, const QString &name) : in(in), read(name)
{
    if (const std::vector<value> ids = entries_named(in, name); !ids.empty())
        id = ids.front();
}

QString followed_name::now() const
{
    const value listed = name_of(in, id);
    return listed.is_null() ? read : listed.text();
}

bool is_in_use(directory of, const QString &name)
{
    const name_places places = places_of(of);
    const QString query = "SELECT 1 FROM %1 WHERE %2 = ? AND cac_name = :cac_name";
    for (const QString &column : places.columns)
        for (const record &table : tables_with(column))
            if (table[0].text() != places.table && SQLCA.first(query.arg(table[0].text(), column), name))
                return true;
    return false;
}

void list_name(directory in, const QString &name, const QString &kind)
{
    if (!entries_named(in, name, kind).empty())
        return;
    const name_places places = places_of(in);
    if (in == directory::party)
        SQLCA.execute("INSERT INTO party (khmc, flag, cac_name) VALUES (?, ?, :cac_name)", name, kind);
    else
        SQLCA.execute(
            QString("INSERT INTO %1 (%2, cac_name) VALUES (?, :cac_name)").arg(places.table, places.columns[0]), name);
}

static QString usual_name(directory in, const QString &preferred)
{
    const name_places places = places_of(in);
    const QString query = "SELECT %2 FROM %1 WHERE cac_name = :cac_name AND %2 <> '' ORDER BY %2 <> ?, id LIMIT 1";
    const value found = SQLCA.get(query.arg(places.table, places.columns[0]), preferred);
    return found.is_blank() ? preferred : found.text();
}

QString usual_warehouse() { return usual_name(directory::warehouse, "仓库"); }
QString usual_account() { return usual_name(directory::money_account, "现金"); }

void rename_entry(directory of, const QString &old_name, const QString &new_name, rename_reach reach)
{
    if (old_name == new_name)
        return;
    const name_places places = places_of(of);
    unit_of_work unit;
    if (!entries_named(of, new_name).empty())
        SQLCA.execute(
            QString("DELETE FROM %1 WHERE %2 = ? AND cac_name = :cac_name").arg(places.table, places.columns[0]),
            old_name);
    // Moving whole places takes a fraction of the time that the triggers need line by line. But the place without a
    // name also holds the lines where it is null, and those stay.
    std::optional<triggers_paused> paused;
    if (reach == rename_reach::everywhere && !old_name.isEmpty()) {
        paused.emplace();
        move_stock(places.columns[0], old_name, new_name);
    }
    for (const QString &column : places.columns) {
        for (const record &found : tables_with(column)) {
            const QString table = found[0].text();
            if (reach == rename_reach::everywhere && (table == "bill" || table == "bill_line"))
                mark_bills_changed(table, column + " = ?", {old_name});
            if (reach == rename_reach::everywhere || table == places.table || places.attached_tables.contains(table))
                SQLCA.execute(QString("UPDATE %1 SET %2 = ? WHERE %2 = ? AND cac_name = :cac_name").arg(table, column),
                              new_name, old_name);
        }
    }
    unit.commit();
}

QStringList columns_naming(directory of) { return places_of(of).columns; }

value telephone_of(const QString &khmc)
{
    return SQLCA.get("SELECT max(tel) FROM party WHERE khmc = ? AND cac_name = :cac_name", khmc);
}

bool party_exists(const QString &khmc)
{
    return SQLCA.first("SELECT 1 FROM party WHERE khmc = ? AND cac_name = :cac_name", khmc).has_value();
}
