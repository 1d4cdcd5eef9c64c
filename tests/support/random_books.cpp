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

void any_bill::add_lines(const named_values &typed)
{
    for (size_t at = 0; at < grids.size(); ++at) {
        const line_kind &rules = kind.lines[at];
        const bill_line line{rules, *grids[at], add_line(rules, *grids[at]), header.khmc};
        for (const auto &[role, v] : typed) {
            const QString name = role;
            const QString column = name == "quantity" ? rules.quantity : name == "price" ? rules.price : role;
            if (const object *cell = line.grid.shown().find(column); cell && cell->edit != edit_style::none)
                enter_value(line, column, v);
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

void random_books::change_a_bill()
{
    const std::vector<const bill_kind *> &all = registered_kinds();
    const int number = roll(4 * all.size());
    const bill_kind &kind = *all[size_t(number) % all.size()];
    const QString bh = kind.fixed_number ? kind.fixed_number : QString("B%1").arg(number);
    if (bills.erase(bh) && !kind.fixed_number && roll(4) == 0)
        return delete_bill(bh);
    any_bill &bill = bills.try_emplace(bh, kind, bh).first->second;
    choose_day_party_and_account(bill.header);
    if (!kind.party || (!kind.party->refusal_at_save && roll(2)))
        bill.header.khmc = "";
    change_lines(bill);
    bill.save(roll(3) ? total_of(kind, bill.grids) : roll(10000) / 100.0);
}

void random_books::change_lines(any_bill &bill)
{
    for (datastore *lines : bill.grids)
        if (lines->row_count() > 1)
            lines->delete_row(roll(size_t(lines->row_count())));
    for (int line = roll(3); line >= 0; --line) {
        const bool comes_in = roll(2);
        const char *processing = roll(2) ? "来粮加工" : "代储加工";
        bill.add_lines({{"flag", comes_in ? "兑入商品" : "兑出商品"},
                        {"flag2", comes_in ? processing : "成品"},
                        {"spmc", roll(2) ? "小麦" : "玉米"},
                        {"mdmc", roll(2) ? "东库" : "西库"},
                        {"mdmc2", roll(2) ? "东库" : "南库"},
                        {"quantity", roll(5000) / 100.0},
                        {"price", roll(5) ? roll(999) / 1000.0 : 0},
                        {"zk", roll(101)}});
    }
}
