#include "core/bills/upkeep.h"

// The last line of each product on a bill, among those that meet the condition. "+spmc" keeps SQLite from walking all
// lines by product.
static QString last_lines(const QString &condition = "1")
{
    return "(SELECT *, max(idbh) FROM bill_line WHERE bh = ? AND cac_name = :cac_name AND spmc <> '' AND " + condition
           + " GROUP BY +spmc)";
}

static void update_products(const QString &settings, const QString &lines, const QString &bh)
{
    const QString update =
        "UPDATE product SET %1 FROM %2 l WHERE product.cac_name = l.cac_name AND product.spmc = l.spmc";
    SQLCA.execute(update.arg(settings, lines), bh);
}

static void update_known_products(upkeep wanted, const QString &bh)
{
    const QString price = wanted == upkeep::price_even_zero ? "spjj = l.spjj, " : "";
    update_products(price
                        + "spbh = l.spbh, spys = l.spys, ggxh = l.ggxh, splb = l.splb, "
                          "spdw = iif(ifnull(spdw, '') = '', l.ggdw, spdw)",
                    last_lines(), bh);
}

static void add_new_products(const QString &bh)
{
    const QString insert = R"(
        INSERT INTO product (cac_name, idbh, spmc, spbh, sptm, splb, ggxh, spys, spdw, spjj, spsj1)
        SELECT cac_name, (SELECT ifnull(max(idbh), 0) + 1 FROM product WHERE cac_name = :cac_name),
               spmc, spbh, sptm, splb, ggxh, spys, ggdw, spjj, spsj
        FROM %1 l WHERE NOT EXISTS (SELECT 1 FROM product p WHERE p.cac_name = l.cac_name AND p.spmc = l.spmc))";
    SQLCA.execute(insert.arg(last_lines()), bh);
}

static void add_new_barcodes(const QString &bh)
{
    const QString insert = R"(
        INSERT INTO barcode (cac_name, sptm, spmc, spbh, splb, ggxh, spys, spdw, spjj)
        SELECT cac_name, sptm, spmc, spbh, splb, ggxh, spys, ggdw, spjj FROM bill_line l
        WHERE bh = ? AND cac_name = :cac_name AND ifnull(sptm, '') NOT IN ('', '--')
            AND NOT EXISTS (SELECT 1 FROM barcode b WHERE b.cac_name = l.cac_name AND b.spmc = l.spmc)
        GROUP BY +spmc)";
    SQLCA.execute(insert, bh);
}

void keep_catalogue(upkeep wanted, const QString &bh)
{
    if (wanted != upkeep::adds)
        update_known_products(wanted, bh);
    add_new_products(bh);
    if (wanted == upkeep::price)
        take_prices_from(bh);
    add_new_barcodes(bh);
}

void take_prices_from(const QString &bh) { update_products("spjj = l.spjj", last_lines("spjj <> 0"), bh); }

void take_barcodes_from(const QString &bh)
{
    update_products("sptm = iif(l.sptm NOT IN ('', '--'), l.sptm, product.sptm)", last_lines(), bh);
}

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
