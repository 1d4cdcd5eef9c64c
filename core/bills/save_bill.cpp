#include "core/bills/save_bill.h"

#include "core/bills/postings.h"
#include "core/bills/upkeep.h"
#include "runtime/value/typed_number.h"

number settled_as(const bill_kind &kind, const number &total, const number &typed)
{
    const bool negative = total == 0 ? kind.sign() < 0 : total < 0;
    return round(negative ? -abs(typed) : abs(typed), 2);
}

static void refuse_opening_bill(const QString &bh, const QStringList &opening_bills)
{
    if (opening_bills.contains(bh))
        throw database_error(bh + "只能在期初建账中修改。");
}

// All opening balances belong to these three bills. Posting one of them again would delete its balances.
static const QStringList opening_ledgers{"期初应收款", "期初应付款", "期初现金"};

database_error changed_since_opened(const QString &bh)
{
    return database_error("单据 " + bh + " 在打开后已被修改或删除，请关闭后重新打开。");
}

static void write_header(const bill_header &bill)
{
    refuse_opening_bill(bill.bh, opening_ledgers);
    const QString khattr =
        SQLCA.get("SELECT address FROM party WHERE khmc = ? AND cac_name = :cac_name", bill.khmc).text();
    // A changed header is updated in place: deleting it would delete its lines and postings too.
    const char *write =
        bill.revision == 0
            ? "INSERT INTO bill (types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy, demo, money_char, "
              "khattr, bh, revision, cac_name) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ? + 1, :cac_name)"
            : "UPDATE bill SET types = ?, rq = ?, khmc = ?, account_rec = ?, ready_money = ?, itemmc = ?, empname = ?, "
              "ywy = ?, demo = ?, money_char = ?, khattr = ?, revision = revision + 1 "
              "WHERE bh = ? AND revision = ? AND cac_name = :cac_name";
    if (!SQLCA.execute(write, bill.types, bill.rq, bill.khmc, bill.total, bill.settled, bill.itemmc, bill.empname,
                       bill.ywy, bill.demo, bill.money_char, khattr, bill.bh, bill.revision))
        throw changed_since_opened(bill.bh);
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

static void for_all_lines(const bill_kind &kind, const line_grids &grids,
                          const std::function<void(const bill_line &)> &rule)
{
    for (size_t grid = 0; grid < grids.size(); ++grid)
        for (int row = 0; row < grids[grid]->row_count(); ++row)
            rule({kind.lines[grid], *grids[grid], row});
}

static typed_lines write_lines(const bill_header &bill, const line_grids &grids)
{
    typed_lines typed{bill.bh, {}};
    int number = 0;
    for (datastore *lines : grids) {
        for (int row = 0; row < lines->row_count(); ++row) {
            lines->set(row, "bh", bill.bh);
            lines->set(row, "idbh", ++number);
            lines->set(row, "types", bill.types);
            lines->set(row, "rq", bill.rq);
            QStringList columns = lines->text(row, "news").split(' ', Qt::SkipEmptyParts);
            if (lines->is_unsaved(row, "spmc"))
                columns.append("spmc");
            for (const QString &column : columns)
                typed.in_column[column].append(QString::number(number));
        }
        lines->save();
    }
    return typed;
}

void post_bill(const QString &bh)
{
    refuse_opening_bill(bh, opening_ledgers);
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
    QStringList followed;
    for_all_lines(kind, grids, [&followed](const bill_line &line) { followed += follow_catalogue(line); });
    for_all_lines(kind, grids, count_pieces);
    if (kind.check)
        kind.check(bill, grids);
    // Only now, so that one refusal shows all that has changed and the next save goes through.
    followed.removeDuplicates();
    if (!followed.isEmpty())
        throw database_error(followed.join('\n') + "\n本单已按商品目录更新，请核对后再保存。");
    const typed_lines typed = write_lines(bill, grids);
    keep_catalogue(kind.catalogue, typed);
    if (kind.written)
        kind.written(typed);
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
    refuse_opening_bill(bh, opening_ledgers + QStringList("期初库存"));
    unit_of_work unit;
    for (const QString table : {"bill", "account_transfer"})
        SQLCA.execute("DELETE FROM " + table + " WHERE bh = ? AND cac_name = :cac_name", bh);
    unit.commit();
}
