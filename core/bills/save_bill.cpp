#include "core/bills/save_bill.h"

#include "runtime/value/typed_number.h"

number settled_as(const bill_kind &kind, const number &total, const number &typed)
{
    const bool negative = total == 0 ? kind.sign() < 0 : total < 0;
    return negative ? -abs(typed) : abs(typed);
}

static void refuse(const QString &bh, const QStringList &opening_bills)
{
    if (opening_bills.contains(bh))
        throw database_error(bh + "只能在期初建账中修改。");
}

// The rows of these ledgers hang on three bills, and posting one anew would take them all.
static const QStringList opening_ledgers{"期初应收款", "期初应付款", "期初现金"};

static void write_header(const bill_header &bill)
{
    refuse(bill.bh, opening_ledgers);
    const QString khattr =
        SQLCA.get("SELECT address FROM party WHERE khmc = ? AND cac_name = :cac_name", bill.khmc).text();
    // A changed header is updated in place: its lines and postings hang on it.
    const char *write =
        bill.revision == 0
            ? "INSERT INTO bill (types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy, demo, money_char, "
              "khattr, bh, revision, cac_name) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ? + 1, :cac_name)"
            : "UPDATE bill SET types = ?, rq = ?, khmc = ?, account_rec = ?, ready_money = ?, itemmc = ?, empname = ?, "
              "ywy = ?, demo = ?, money_char = ?, khattr = ?, revision = revision + 1 "
              "WHERE bh = ? AND revision = ? AND cac_name = :cac_name";
    if (!SQLCA.execute(write, bill.types, bill.rq, bill.khmc, bill.total, bill.settled, bill.itemmc, bill.empname,
                       bill.ywy, bill.demo, bill.money_char, khattr, bill.bh, bill.revision))
        throw database_error("单据 " + bill.bh + " 在打开后已被修改或删除，请关闭后重新打开。");
}

// Price and quantity may each be storable while their product is not.
static void refuse_huge_amounts(const bill_kind &kind, const bill_header &bill, const line_grids &grids)
{
    for (size_t grid = 0; grid < grids.size(); ++grid) {
        const line_kind &columns = kind.lines[grid];
        for (int row = 0; row < grids[grid]->row_count(); ++row)
            for (const char *column : {columns.quantity, columns.price, columns.amount, "zkje"})
                if (is_too_large(grids[grid]->num(row, column)))
                    throw database_error(QString("第%1行的数字太大，请检查数量和价格。").arg(row + 1));
    }
    if (is_too_large(bill.total))
        throw database_error("合计金额太大，请检查数量和价格。");
}

static void write_lines(const bill_header &bill, const line_grids &grids)
{
    int number = 0;
    for (datastore *lines : grids) {
        for (int row = 0; row < lines->row_count(); ++row) {
            lines->set(row, "bh", bill.bh);
            lines->set(row, "idbh", ++number);
            lines->set(row, "types", bill.types);
            lines->set(row, "rq", bill.rq);
        }
        lines->save();
    }
}

// Products of the bill that the catalogue lacks enter it complete, known ones follow their last line. ("+spmc"
// keeps SQLite from walking all lines by product.)
static void keep_catalogue(upkeep wanted, const QString &bh)
{
    const QString price = wanted == upkeep::price_even_zero ? "spjj = l.spjj, "
                          : wanted == upkeep::price         ? "spjj = iif(l.spjj <> 0, l.spjj, product.spjj), "
                                                            : "";
    const QString last_lines =
        "(SELECT *, max(idbh) FROM bill_line WHERE bh = ? AND cac_name = :cac_name AND spmc <> '' GROUP BY +spmc) l ";
    if (wanted != upkeep::adds)
        SQLCA.execute("UPDATE product SET " + price
                          + "spbh = l.spbh, spys = l.spys, ggxh = l.ggxh, splb = l.splb, "
                            "spdw = iif(ifnull(spdw, '') = '', l.ggdw, spdw) "
                            "FROM "
                          + last_lines + "WHERE product.cac_name = l.cac_name AND product.spmc = l.spmc",
                      bh);
    SQLCA.execute("INSERT INTO product (cac_name, idbh, spmc, spbh, sptm, splb, ggxh, spys, spdw, spjj, spsj1) "
                  "SELECT cac_name, (SELECT ifnull(max(idbh), 0) + 1 FROM product WHERE cac_name = :cac_name), "
                  "spmc, spbh, sptm, splb, ggxh, spys, ggdw, spjj, spsj FROM "
                      + last_lines
                      + "WHERE NOT EXISTS (SELECT 1 FROM product p WHERE p.cac_name = l.cac_name AND p.spmc = l.spmc)",
                  bh);
    SQLCA.execute(
        "INSERT INTO barcode (cac_name, sptm, spmc, spbh, splb, ggxh, spys, spdw, spjj) "
        "SELECT cac_name, sptm, spmc, spbh, splb, ggxh, spys, ggdw, spjj FROM bill_line l "
        "WHERE bh = ? AND cac_name = :cac_name AND ifnull(sptm, '') NOT IN ('', '--') "
        "AND NOT EXISTS (SELECT 1 FROM barcode b WHERE b.cac_name = l.cac_name AND b.spmc = l.spmc) GROUP BY +spmc",
        bh);
}

// Names typed on the bill are offered from now on.
static void keep_option_lists(const QString &bh)
{
    const struct {
        const char *list, *column, *from, *source;
    } lists[] = {{"unit", "ggdw", "bill_line", "ggdw"},       {"warehouse", "mdmc", "bill_line", "mdmc"},
                 {"warehouse", "mdmc", "bill_line", "mdmc2"}, {"category", "splb", "bill_line", "splb"},
                 {"colour", "spys", "bill_line", "spys"},     {"money_account", "itemmc", "bill", "itemmc"}};
    for (const auto &[list, column, from, source] : lists)
        SQLCA.execute(
            QString(
                "INSERT INTO %1 (cac_name, %2) SELECT DISTINCT cac_name, %4 FROM %3 s WHERE bh = ? AND cac_name = :cac_name "
                "AND %4 <> '' AND NOT EXISTS (SELECT 1 FROM %1 o WHERE o.cac_name = s.cac_name AND o.%2 = s.%4)")
                .arg(list, column, from, source),
            bh);
    // One name may be both a customer and a supplier, but a receipt or a payment makes no second party of it.
    SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) SELECT cac_name, khmc, k.flag "
                  "FROM bill b JOIN bill_kinds k ON k.types = b.types "
                  "WHERE bh = ? AND cac_name = :cac_name AND khmc <> '' AND NOT EXISTS (SELECT 1 FROM party p "
                  "WHERE p.cac_name = b.cac_name AND p.khmc = b.khmc AND (p.flag = k.flag OR k.class IN ('是', '否')))",
                  bh);
}

// The ledgers follow from the header and from what its kind does to them.
static void post_debt(const QString &bh)
{
    for (const QString ledger : {"receivable", "payable"}) {
        SQLCA.execute("DELETE FROM " + ledger + " WHERE bh = ? AND cac_name = :cac_name", bh);
        SQLCA.execute(
            QString(
                "INSERT INTO %1 (cac_name, bh, types, rq, khmc, ready_money, empname, ywy, demo) "
                "SELECT cac_name, bh, b.types, rq, khmc, round(due * account_rec + settled * ready_money, 6) AS difference, empname, ywy, demo "
                "FROM bill b JOIN bill_kinds k ON k.types = b.types "
                "WHERE bh = ? AND cac_name = :cac_name AND ledger = '%1' AND khmc <> '' AND difference <> 0")
                .arg(ledger),
            bh);
    }
}

// Only receipts and payments tell the journal what was due; a bill of goods names the settled amount twice.
static void post_money(const QString &bh)
{
    SQLCA.execute("DELETE FROM money_journal WHERE bh = ? AND cac_name = :cac_name", bh);
    SQLCA.execute(
        "INSERT INTO money_journal (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, money_char, empname, ywy, demo) "
        "SELECT cac_name, bh, b.types, rq, khmc, iif(class IN ('是', '否'), account_rec, ready_money), ready_money, "
        "itemmc, money_char, empname, ywy, demo "
        "FROM bill b JOIN bill_kinds k ON k.types = b.types WHERE bh = ? AND cac_name = :cac_name AND money <> 0",
        bh);
}

void post_bill(const QString &bh)
{
    refuse(bh, opening_ledgers);
    unit_of_work unit;
    post_debt(bh);
    post_money(bh);
    unit.commit();
}

void save_bill(const bill_header &bill)
{
    unit_of_work unit;
    write_header(bill);
    post_bill(bill.bh);
    keep_option_lists(bill.bh);
    unit.commit();
}

void save_bill(const bill_kind &kind, bill_header bill, const line_grids &grids)
{
    refuse_huge_amounts(kind, bill, grids);
    bill.types = kind.types;
    unit_of_work unit;
    write_header(bill);
    write_lines(bill, grids);
    keep_catalogue(kind.catalogue, bill.bh);
    if (kind.written)
        kind.written(bill.bh);
    post_debt(bill.bh);
    if (kind.debt_posted)
        SQLCA.execute("UPDATE bill SET demo = ? WHERE bh = ? AND cac_name = :cac_name",
                      kind.debt_posted(bill.demo, bill.khmc), bill.bh);
    post_money(bill.bh);
    keep_option_lists(bill.bh);
    unit.commit();
}

std::optional<bill_header> load_bill(const QString &bh)
{
    const auto found = SQLCA.first("SELECT * FROM bill WHERE bh = ? AND cac_name = :cac_name", bh);
    if (!found)
        return {};
    const record &bill = *found;
    return bill_header{.bh = bh,
                       .types = bill["types"].text(),
                       .rq = bill["rq"].moment(),
                       .khmc = bill["khmc"].text(),
                       .total = bill["account_rec"].num().or_zero(),
                       .settled = bill["ready_money"].num().or_zero(),
                       .itemmc = bill["itemmc"].text(),
                       .empname = bill["empname"].text(),
                       .ywy = bill["ywy"].text(),
                       .demo = bill["demo"].text(),
                       .money_char = bill["money_char"].text(),
                       .revision = bill["revision"].integer()};
}

// The header is read first: if another program saves in between, the revision is the older one and guards the lines.
std::optional<bill_header> load_bill(const bill_kind &kind, const QString &bh, const line_grids &grids)
{
    const std::optional<bill_header> bill = load_bill(bh);
    if (!bill || bill->types != kind.types || (kind.claims && !kind.claims(bh)))
        return {};
    for (datastore *lines : grids)
        lines->retrieve(bh);
    return bill;
}

bool all_lines_flagged(const QString &bh, const QString &flag)
{
    return SQLCA.get("SELECT min(flag IS ?) FROM bill_line WHERE bh = ? AND cac_name = :cac_name", flag, bh).integer();
}

void delete_bill(const QString &bh)
{
    refuse(bh, opening_ledgers + QStringList("期初库存"));
    unit_of_work unit;
    for (const QString table : {"bill", "account_transfer"})
        SQLCA.execute("DELETE FROM " + table + " WHERE bh = ? AND cac_name = :cac_name", bh);
    unit.commit();
}

bool party_exists(const QString &khmc)
{
    return SQLCA.first("SELECT 1 FROM party WHERE khmc = ? AND cac_name = :cac_name", khmc).has_value();
}

number receivable_of(const QString &khmc)
{
    return SQLCA.get("SELECT sum(ready_money) FROM receivable WHERE khmc = ? AND cac_name = :cac_name", khmc)
        .num()
        .or_zero();
}
