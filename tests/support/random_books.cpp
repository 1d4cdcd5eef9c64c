#include "support/random_books.h"

#include "core/bills/cash_bills.h"

any_bill::any_bill(const bill_kind &kind, const QString &number) : kind(kind)
{
    for (const line_kind &each : kind.lines)
        grids.push_back(&stores.emplace_back(each.grid));
    const QString bh = kind.fixed_number ? kind.fixed_number : number;
    header = load_bill(kind, bh, grids).value_or(bill_header{.bh = bh, .itemmc = "现金"});
    header.rq = QDateTime::currentDateTime();
}

bill_line any_bill::line(size_t grid, int row) const
{
    return {kind.lines[grid], *grids[grid], row, header.khmc, header.bh, header.rq};
}

void any_bill::add_lines(const named_values &typed)
{
    for (size_t at = 0; at < grids.size(); ++at) {
        const line_kind &rules = kind.lines[at];
        const bill_line added = line(at, add_line(rules, *grids[at]));
        for (const auto &[role, v] : typed) {
            const QString name = role;
            const QString column = name == "quantity" ? rules.quantity : name == "price" ? rules.price : role;
            if (const object *cell = added.grid.shown().find(column); cell && cell->edit != edit_style::none)
                enter_value(added, column, v);
        }
    }
}

void any_bill::save(const number &paid)
{
    header.total = total_of(kind, grids);
    header.settled = kind.money ? settled_as(kind, header.total, paid) : 0;
    save_bill(kind, header, grids);
}

int any_bill::sum_of(int (datastore::*count)() const) const
{
    int sum = 0;
    for (const datastore *lines : grids)
        sum += (lines->*count)();
    return sum;
}

random_books::random_books()
{
    for (int step = 0; step < 240; ++step) {
        change_a_cash_bill();
        change_a_bill();
    }
}

random_books::random_books(unsigned seed, std::vector<const bill_kind *> kinds,
                           const std::function<void(const any_bill *)> &watch)
    : kinds(std::move(kinds)), dice(seed)
{
    for (int step = 0; step < 150; ++step)
        watch(change_a_bill());
}

// Midnight is the moment that a period most easily takes twice or not at all.
void random_books::choose_day_party_and_account(bill_header &bill)
{
    bill.rq = QDate(2026, 10, 1).addDays(roll(61)).startOfDay();
    bill.rq = bill.rq.addSecs(roll(2) ? 0 : 24 * 3600 - 1);
    bill.khmc = roll(2) ? "张三" : "李四";
    bill.itemmc = roll(2) ? "现金" : "银行";
}

// A saved one may turn into any other kind of receipt or payment.
void random_books::change_a_cash_bill()
{
    const QString bh = QString("C%1").arg(roll(100));
    if (cash_bills.erase(bh) && roll(4) == 0)
        return delete_bill(bh);
    const std::vector<record> kinds = SQLCA.all("SELECT types FROM bill_kinds WHERE class IN ('是', '否')");
    bill_header bill{.bh = bh,
                     .types = kinds[size_t(roll(kinds.size()))][0].text(),
                     .total = roll(10000) / 100.0,
                     .settled = roll(10000) / 100.0,
                     .revision = load_bill(bh).value_or(bill_header()).revision};
    choose_day_party_and_account(bill);
    save_cash_bill(bill);
    cash_bills[bh] = bill;
}

const any_bill *random_books::change_a_bill()
{
    const int number = roll(4 * kinds.size());
    const bill_kind &kind = *kinds[size_t(number) % kinds.size()];
    const QString bh = kind.fixed_number ? kind.fixed_number : QString("B%1").arg(number);
    if (bills.erase(bh) && !kind.fixed_number && roll(4) == 0) {
        delete_bill(bh);
        return nullptr;
    }
    any_bill &bill = bills.try_emplace(bh, kind, bh).first->second;
    choose_day_party_and_account(bill.header);
    if (!kind.party || (!kind.party->refusal_at_save && roll(2)))
        bill.header.khmc = "";
    change_lines(bill);
    save(bill);
    return &bill;
}

// A kind's check renews the lines that it refuses, so the second try has to get through.
void random_books::save(any_bill &bill)
{
    const number paid = roll(3) ? total_of(bill.kind, bill.grids) : roll(10000) / 100.0;
    try {
        bill.save(paid);
    } catch (const database_error &) {
        if (!bill.kind.check)
            throw;
        bill.save(paid);
    }
}

void random_books::change_lines(any_bill &bill)
{
    for (size_t grid = 0; grid < bill.grids.size(); ++grid)
        if (const int rows = bill.grids[grid]->row_count(); rows > 1)
            bill.kind.lines[grid].remove(bill.line(grid, roll(size_t(rows))));
    for (int line = roll(3); line >= 0; --line) {
        const bool comes_in = roll(2);
        const char *processing = roll(2) ? "来粮加工" : "代储加工";
        // The story keeps stock in 二号库, so that one is never empty, however few transfers there are.
        bill.add_lines({{"flag", comes_in ? "兑入商品" : "兑出商品"},
                        {"flag2", comes_in ? processing : "成品"},
                        {"spmc", roll(2) ? "小麦" : "玉米"},
                        {"mdmc", roll(2) ? "东库" : "西库"},
                        {"mdmc2", roll(2) ? "东库" : "二号库"},
                        {"quantity", roll(5000) / 100.0},
                        {"price", roll(5) ? roll(999) / 1000.0 : 0},
                        {"zk", roll(101)}});
        // No window saves a line without a quantity, such as an adjustment's of a product that isn't in stock.
        if (const bill_line last = bill.line(0, bill.grids[0]->row_count() - 1); last.num(last.kind.quantity).is_null())
            remove_alone(last);
    }
}
