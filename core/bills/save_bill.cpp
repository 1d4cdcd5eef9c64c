#include "core/bills/save_bill.h"

#include <QRegularExpression>

number settled_as(const bill_kind &kind, const number &total, const number &typed)
{
    const bool negative = total == 0 ? kind.sign < 0 : total < 0;
    return negative ? -abs(typed) : abs(typed);
}

static void write_header(const bill_kind &kind, const bill_header &bill, bool is_new)
{
    // A changed header is updated in place: its lines and postings hang on it.
    const char *write =
        is_new
            ? "INSERT INTO bill (types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy, demo, money_char, khattr, bh, cac_name) "
              "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, :cac_name)"
            : "UPDATE bill SET types = ?, rq = ?, khmc = ?, account_rec = ?, ready_money = ?, itemmc = ?, empname = ?, ywy = ?, "
              "demo = ?, money_char = ?, khattr = ? WHERE bh = ? AND cac_name = :cac_name";
    const int written = SQLCA.execute(write, kind.types, bill.rq, bill.khmc, bill.total, bill.settled, bill.itemmc,
                                      bill.empname, bill.ywy, bill.demo, bill.money_char, bill.khattr, bill.bh);
    if (!written)
        throw database_error("单据已不存在: " + bill.bh);
}

static void write_lines(const bill_kind &kind, const bill_header &bill, datastore &lines)
{
    for (int row = 0; row < lines.row_count(); ++row) {
        lines.set(row, "bh", bill.bh);
        lines.set(row, "idbh", row + 1);
        lines.set(row, "types", kind.types);
        lines.set(row, "rq", bill.rq);
    }
    lines.save();
}

// Products of the bill that the catalogue lacks enter it complete, known ones follow their last line. ("+spmc"
// keeps SQLite from walking all lines by product.)
static void keep_catalogue(const bill_kind &kind, const QString &bh)
{
    const QString price = kind.catalogue_takes_price ? "spjj = l.spjj, " : "";
    const QString last_lines =
        "(SELECT *, max(idbh) FROM bill_line WHERE bh = ? AND cac_name = :cac_name AND spmc <> '' GROUP BY +spmc) l ";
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
static void keep_option_lists(const bill_kind &kind, const QString &bh)
{
    const struct {
        const char *list, *column, *from;
    } lists[] = {{"unit", "ggdw", "bill_line"},
                 {"warehouse", "mdmc", "bill_line"},
                 {"category", "splb", "bill_line"},
                 {"colour", "spys", "bill_line"},
                 {"money_account", "itemmc", "bill"}};
    for (const auto &[list, column, from] : lists)
        SQLCA.execute(
            QString(
                "INSERT INTO %1 (cac_name, %2) SELECT DISTINCT cac_name, %2 FROM %3 s WHERE bh = ? AND cac_name = :cac_name "
                "AND %2 <> '' AND NOT EXISTS (SELECT 1 FROM %1 o WHERE o.cac_name = s.cac_name AND o.%2 = s.%2)")
                .arg(list, column, from),
            bh);
    SQLCA.execute(
        "INSERT INTO party (cac_name, khmc, flag) SELECT cac_name, khmc, ? FROM bill b WHERE bh = ? AND cac_name = :cac_name "
        "AND khmc <> '' AND NOT EXISTS (SELECT 1 FROM party p WHERE p.cac_name = b.cac_name AND p.khmc = b.khmc AND p.flag = ?)",
        kind.party, bh, kind.party);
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
                "WHERE bh = ? AND cac_name = :cac_name AND ledger = '%1' AND difference <> 0")
                .arg(ledger),
            bh);
    }
}

static void post_money(const QString &bh)
{
    SQLCA.execute("DELETE FROM money_journal WHERE bh = ? AND cac_name = :cac_name", bh);
    SQLCA.execute(
        "INSERT INTO money_journal (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, money_char, empname, ywy, demo) "
        "SELECT cac_name, bh, b.types, rq, khmc, account_rec, ready_money, itemmc, money_char, empname, ywy, demo "
        "FROM bill b JOIN bill_kinds k ON k.types = b.types WHERE bh = ? AND cac_name = :cac_name AND money <> 0",
        bh);
}

static void note_debt(const bill_header &bill)
{
    SQLCA.execute("UPDATE bill SET demo = ? WHERE bh = ? AND cac_name = :cac_name",
                  with_debt_note(bill.demo, debt_note::with_bill, receivable_of(bill.khmc)), bill.bh);
}

void save_bill(const bill_kind &kind, const bill_header &bill, datastore &lines, bool is_new)
{
    unit_of_work unit;
    write_header(kind, bill, is_new);
    write_lines(kind, bill, lines);
    keep_catalogue(kind, bill.bh);
    post_debt(bill.bh);
    if (kind.notes_debt)
        note_debt(bill);
    post_money(bill.bh);
    keep_option_lists(kind, bill.bh);
    unit.commit();
}

void delete_bill(const QString &bh)
{
    unit_of_work unit;
    SQLCA.execute("DELETE FROM bill WHERE bh = ? AND cac_name = :cac_name", bh);
    unit.commit();
}

bool bill_exists(const QString &bh)
{
    return SQLCA.get("SELECT count(*) FROM bill WHERE bh = ? AND cac_name = :cac_name", bh).integer() > 0;
}

number receivable_of(const QString &khmc)
{
    return SQLCA.get("SELECT sum(ready_money) FROM receivable WHERE khmc = ? AND cac_name = :cac_name", khmc)
        .num()
        .or_zero();
}

QString with_debt_note(QString memo, debt_note which, const number &debt)
{
    const QString before = "前期应收款金额：", with = " , 累计应收款金额：", amount = "-?[0-9.]+";
    memo.remove(QRegularExpression(with + amount));
    if (which == debt_note::before_bill)
        memo.remove(QRegularExpression(before + amount));
    const number owed = round(debt, 2);
    return owed == 0 ? memo : memo + (which == debt_note::before_bill ? before : with) + owed.text();
}
