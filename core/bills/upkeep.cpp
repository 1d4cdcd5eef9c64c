#include "core/bills/upkeep.h"

#include "core/directories/catalogue.h"

// Runs a change that reads, as `l`, the last line of each product among those in which the column was typed and that
// meet the condition. "+spmc" keeps SQLite from walking all lines by product.
static void learn(const typed_lines &lines, const QString &column, const QString &change,
                  const QString &condition = "1")
{
    const QString last_lines =
        "(SELECT *, max(idbh) FROM bill_line WHERE bh = ? AND cac_name = :cac_name AND spmc <> '' "
        "AND idbh IN (SELECT value FROM json_each(?)) AND %1 GROUP BY +spmc) l";
    if (const QStringList numbers = lines.in_column[column]; !numbers.isEmpty())
        SQLCA.execute(change.arg(last_lines.arg(condition)), lines.bh, '[' + numbers.join(',') + ']');
}

static void update_products(const typed_lines &lines, const QString &column, const QString &setting,
                            const QString &condition = "1")
{
    const QString update =
        "UPDATE product SET " + setting + " FROM %1 WHERE product.cac_name = l.cac_name AND product.spmc = l.spmc";
    learn(lines, column, update, condition);
}

static void update_attributes(const typed_lines &lines, const QString &condition)
{
    for (const QString &attribute : stock_attributes)
        update_products(lines, attribute, QString("%1 = l.%1").arg(attribute), condition);
    for (const char *column : {"ggdw", "spmc"})
        update_products(lines, column, "spdw = iif(ifnull(spdw, '') = '', l.ggdw, spdw)", condition);
}

// A new product on several lines has what was typed in any of them. Returns the condition that tells their lines.
static QString add_new_products(const typed_lines &lines)
{
    const int known = SQLCA.get("SELECT max(id) FROM product").integer();
    const QString is_new = QString("spmc IN (SELECT spmc FROM product WHERE id > %1)").arg(known);
    learn(lines, "spmc", R"(
        INSERT INTO product (cac_name, idbh, spmc, spbh, sptm, splb, ggxh, spys, spdw, spjj, spsj1)
        SELECT cac_name, (SELECT ifnull(max(idbh), 0) + 1 FROM product WHERE cac_name = :cac_name),
               spmc, spbh, sptm, splb, ggxh, spys, ggdw, spjj, spsj
        FROM %1 WHERE NOT EXISTS (SELECT 1 FROM product p WHERE p.cac_name = l.cac_name AND p.spmc = l.spmc))");
    for (const auto &[column, setting] :
         {std::pair{"ggdw", "spdw = l.ggdw"}, {"spjj", "spjj = l.spjj"}, {"spsj", "spsj1 = l.spsj"}})
        update_products(lines, column, setting, is_new);
    return is_new;
}

static constexpr char has_barcode[] = "sptm NOT IN ('', '--')";

static void add_new_barcodes(const typed_lines &lines)
{
    for (const char *column : {"sptm", "spmc"})
        learn(lines, column, R"(
            INSERT INTO barcode (cac_name, sptm, spmc, spbh, splb, ggxh, spys, spdw, spjj)
            SELECT cac_name, sptm, spmc, spbh, splb, ggxh, spys, ggdw, spjj
            FROM %1 WHERE NOT EXISTS (SELECT 1 FROM barcode b WHERE b.cac_name = l.cac_name AND b.spmc = l.spmc))",
              has_barcode);
}

void keep_catalogue(upkeep wanted, const typed_lines &lines)
{
    const QString is_new = add_new_products(lines);
    update_attributes(lines, wanted == upkeep::adds ? is_new : "1");
    if (wanted == upkeep::price)
        take_prices_from(lines);
    if (wanted == upkeep::price_even_zero)
        update_products(lines, "spjj", "spjj = l.spjj");
    add_new_barcodes(lines);
}

void take_prices_from(const typed_lines &lines) { update_products(lines, "spjj", "spjj = l.spjj", "spjj <> 0"); }

void take_barcodes_from(const typed_lines &lines) { update_products(lines, "sptm", "sptm = l.sptm", has_barcode); }

// One name may be both a customer and a supplier, but a receipt or a payment never lists a known name again.
static void add_new_party(const QString &bh)
{
    const QString insert = R"(
        INSERT INTO party (cac_name, khmc, flag)
        SELECT cac_name, khmc, k.flag FROM bill b JOIN bill_kinds k ON k.types = b.types
        WHERE bh = ? AND cac_name = :cac_name AND khmc <> '' AND NOT EXISTS (
            SELECT 1 FROM party p
            WHERE p.cac_name = b.cac_name AND p.khmc = b.khmc AND (p.flag = k.flag OR k.class IN ('是', '否'))))";
    SQLCA.execute(insert, bh);
}

void keep_option_lists(const QString &bh)
{
    // clang-format off
    const struct { const char *list, *column, *source_table, *source_column; } lists[] = {
        {"unit",          "ggdw",   "bill_line", "ggdw"},
        {"warehouse",     "mdmc",   "bill_line", "mdmc"},
        {"warehouse",     "mdmc",   "bill_line", "mdmc2"},
        {"category",      "splb",   "bill_line", "splb"},
        {"colour",        "spys",   "bill_line", "spys"},
        {"money_account", "itemmc", "bill",      "itemmc"}};
    // clang-format on
    const QString insert = R"(
        INSERT INTO %1 (cac_name, %2) SELECT DISTINCT cac_name, %4 FROM %3 s
        WHERE bh = ? AND cac_name = :cac_name AND %4 <> ''
            AND NOT EXISTS (SELECT 1 FROM %1 o WHERE o.cac_name = s.cac_name AND o.%2 = s.%4))";
    for (const auto &[list, column, source_table, source_column] : lists)
        SQLCA.execute(insert.arg(list, column, source_table, source_column), bh);
    add_new_party(bh);
}
