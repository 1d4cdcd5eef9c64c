#include "core/directories/catalogue.h"

void list_catalogue_names()
{
    const char *lists[][3] = {{"category", "splb", "splb"}, {"unit", "ggdw", "spdw"}, {"colour", "spys", "spys"}};
    for (const auto &[list, column, attribute] : lists)
        SQLCA.execute(QString("INSERT INTO %1 (cac_name, %2) SELECT cac_name, %3 FROM product "
                              "WHERE cac_name = :cac_name AND %3 NOT IN ('', '--', '/') "
                              "EXCEPT SELECT cac_name, %2 FROM %1 WHERE cac_name = :cac_name")
                          .arg(list, column, attribute));
}

value as_on_a_line(const value &attribute) { return attribute.is_blank() ? "--" : attribute; }

static QString bearing(const QString &column)
{
    return QString("spmc = ? AND ifnull(nullif(%1, ''), '--') = ?").arg(column);
}

bool is_on_bills(const value &spmc, const QString &column, const value &attribute)
{
    const QString query = "SELECT 1 FROM bill_line WHERE " + bearing(column) + " AND cac_name = :cac_name";
    return SQLCA.first(query, spmc, attribute).has_value();
}

void say_none(datastore &rows, int row, const QString &typed_column)
{
    const QString typed = rows.text(row, typed_column);
    if (stock_attributes.contains(typed_column) && is_none(typed)
        && !(typed == "/" && is_on_bills(rows.get(row, "spmc"), typed_column, typed)))
        rows.set(row, typed_column, "--");
}

namespace {

struct attribute_change {
    QString column, caption;
    value listed_name, name; // differ until a rename of the product is stored
    value from, to;
};

// The old values are read now, for bills change them too. Of two products of one name, bills get the older one's.
std::vector<attribute_change> attribute_changes(const datastore &products)
{
    const char *query = "SELECT * FROM product p WHERE id = ? AND NOT EXISTS "
                        "(SELECT 1 FROM product WHERE cac_name = p.cac_name AND spmc = p.spmc AND id < p.id)";
    std::vector<attribute_change> changes;
    for (const QString &column : stock_attributes) {
        const QString caption = attribute_captions[stock_attributes.indexOf(column)];
        for (int row = 0; row < products.row_count(); ++row) {
            const auto old =
                products.is_unsaved(row, column) ? SQLCA.first(query, products.get(row, "id")) : std::nullopt;
            if (!old)
                continue;
            const value name = products.is_unsaved(row, "spmc") ? products.get(row, "spmc") : (*old)["spmc"];
            const value from = as_on_a_line((*old)[qPrintable(column)]), to = as_on_a_line(products.get(row, column));
            if (from != to)
                changes.push_back({column, caption, (*old)["spmc"], name, from, to});
        }
    }
    return changes;
}

}

QStringList changed_attributes_on_bills(const datastore &products)
{
    QStringList captions;
    for (const attribute_change &change : attribute_changes(products))
        for (const value &name : {change.listed_name, change.name})
            if (!captions.contains(change.caption) && is_on_bills(name, change.column, change.from))
                captions.append(change.caption);
    return captions;
}

void pass_on_attributes(const datastore &products, rename_reach reach)
{
    for (const attribute_change &change : attribute_changes(products)) {
        QStringList tables{"barcode", "recipe_line"};
        if (reach == rename_reach::everywhere) {
            mark_bills_changed("bill_line", bearing(change.column), {change.name, change.from});
            tables.append("bill_line"); // its triggers move the stock
        }
        for (const QString &table : tables)
            SQLCA.execute(QString("UPDATE %1 SET %2 = ? WHERE %3 AND cac_name = :cac_name")
                              .arg(table, change.column, bearing(change.column)),
                          change.to, change.name, change.from);
    }
}

bool has_recipe(const QString &spmcfl)
{
    return SQLCA.first("SELECT 1 FROM recipe_line WHERE spmcfl = ? AND cac_name = :cac_name", spmcfl).has_value();
}

int next_catalogue_position()
{
    return SQLCA.get("SELECT max(idbh) FROM product WHERE cac_name = :cac_name").integer() + 1;
}

static void set_all(const QString &table, const QStringList &columns, const QString &formula,
                    const QString &condition = "1")
{
    QStringList settings;
    for (const QString &column : columns)
        settings.append(column + " = " + formula.arg(column));
    SQLCA.execute("UPDATE " + table + " SET " + settings.join(", ") + " WHERE cac_name = :cac_name AND " + condition);
}

static void renumber(const QString &table, const QString &order)
{
    SQLCA.execute(QString("UPDATE %1 SET idbh = position FROM (SELECT id, row_number() OVER (ORDER BY %2) AS position "
                          "FROM %1 WHERE cac_name = :cac_name) n WHERE n.id = %1.id")
                      .arg(table, order));
}

int clean_catalogue()
{
    unit_of_work unit;
    const int gone = SQLCA.execute("DELETE FROM product WHERE cac_name = :cac_name AND spmc IS NOT NULL AND id NOT IN "
                                   "(SELECT min(id) FROM product WHERE cac_name = :cac_name GROUP BY spmc)");
    set_all("product", {"spsj1", "spsj2", "spsj3", "je_sl", "je_cha", "je_je", "spjj", "kcslmin", "hsjj"},
            "ifnull(%1, 0)");
    set_all("product", {"dhl1", "dhl2"}, "ifnull(%1, 1)");
    set_all("product", {"splb"}, "ifnull(%1, '--')");
    set_all("product", {"spbh", "spys", "ggxh", "spdw"}, "ifnull(nullif(%1, '/'), '--')");
    const QString bears_slash = "'/' IN (spbh, spys, ggxh)";
    mark_bills_changed("bill_line", bears_slash, {});
    for (const char *table : {"bill_line", "barcode", "recipe_line"})
        set_all(table, {"spbh", "spys", "ggxh"}, "iif(%1 = '/', '--', %1)", bears_slash);
    SQLCA.execute("UPDATE product SET cbjflag = '加权平均' WHERE cac_name = :cac_name");
    renumber("product", "idbh, id");
    unit.commit();
    return gone;
}

static const QStringList attribute_texts{"spbh", "spdw", "spys", "ggxh", "splb"};

void clean_barcodes()
{
    unit_of_work unit;
    set_all("barcode", {"spjj"}, "ifnull(%1, 0)");
    set_all("barcode", attribute_texts, "ifnull(%1, '--')");
    renumber("barcode", "id");
    unit.commit();
}

value first_doubled_barcode()
{
    return SQLCA.get("SELECT sptm FROM barcode WHERE cac_name = :cac_name AND sptm <> '' "
                     "GROUP BY sptm HAVING count(*) > 1 ORDER BY min(id)");
}

bool copy_product_attributes(datastore &barcodes, int row)
{
    const auto product = SQLCA.first("SELECT * FROM product WHERE spmc = ? AND cac_name = :cac_name ORDER BY id",
                                     barcodes.get(row, "spmc"));
    if (!product)
        return false;
    for (const QString &column : attribute_texts + QStringList("spjj")) {
        const value &listed = (*product)[qPrintable(column)];
        if (barcodes.get(row, column) != listed)
            barcodes.set(row, column, listed);
    }
    return true;
}

void clear_product_attributes(datastore &barcodes, int row)
{
    for (const QString &column : attribute_texts)
        barcodes.set(row, column, "--");
    barcodes.set(row, "spjj", 0);
}

// Nobody types a number's capitals, and Chinese input methods widen its digits.
static QString plain(const QString &number) { return number.normalized(QString::NormalizationForm_KC).toCaseFolded(); }

// What was scanned in place of a name. Null if no product has the barcode, or several have.
static value product_with_barcode(const value &scanned)
{
    if (is_none(scanned.text()))
        return {};
    return SQLCA.get(R"(
        SELECT iif(count(DISTINCT spmc) = 1, min(spmc), NULL) FROM product
        WHERE cac_name = :cac_name AND (sptm = :scanned
            OR spmc IN (SELECT spmc FROM barcode WHERE sptm = :scanned AND cac_name = :cac_name)))",
                     scanned.text().normalized(QString::NormalizationForm_KC));
}

std::vector<record> products_by(const QString &column, const value &typed)
{
    const QString query = R"(
        SELECT id, spmc, spbh, splb, spdw, spys, ggxh, spjj, spsj1, dhl1, '%1' AS found_by, coalesce(
            (SELECT sptm FROM barcode b WHERE b.spmc = p.spmc AND b.cac_name = p.cac_name), sptm, '') AS sptm
        FROM product p WHERE %1 = ? AND cac_name = :cac_name ORDER BY id)";
    std::vector<record> found = SQLCA.all(query.arg(column), typed);
    if (!found.empty() || column != "spbh")
        return found;
    for (const record &listed : SQLCA.all("SELECT DISTINCT spbh FROM product WHERE cac_name = :cac_name"))
        if (plain(listed[0].text()) == plain(typed.text()))
            std::ranges::move(SQLCA.all(query.arg(column), listed[0]), std::back_inserter(found));
    return found;
}

std::vector<record> products_typed(const QString &column, const value &typed)
{
    std::vector<record> found = products_by(column, typed);
    return found.empty() && column == "spmc" ? products_by(column, product_with_barcode(typed)) : found;
}
