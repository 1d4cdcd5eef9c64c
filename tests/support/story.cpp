#include "support/story.h"

#include "core/bills/account_transfer.h"
#include "core/bills/cash_bills.h"
#include "core/directories/names.h"
#include "core/figures/today.h"
#include "core/schema/schema.h"
#include "core/session/session.h"

namespace {

constexpr char one[] = "一号库", two[] = "二号库", cash[] = "现金", bank[] = "银行";

/// As it is typed: without the sign that returns are stored with.
struct line {
    const char *spmc;
    double quantity, price;
    const char *mdmc;
    double zk = 1;
    const char *mdmc2 = nullptr, *flag = nullptr, *flag2 = nullptr;
};

struct entry {
    int no;
    const char *day, *types, *party;
    std::vector<line> lines;
    double paid = 0;
    const char *account = cash;
    const char *handler = administrator;
    double due = 0; // of a cash bill; 0 is stored as what was paid
};

const QMap<QString, QString> categories{{"小麦", "原粮"}, {"稻谷", "原粮"},   {"面粉", "成品"},
                                        {"大米", "成品"}, {"麸皮", "副产品"}, {"编织袋", "包装"}};

// clang-format off
const entry entries[] = {
    { 1, "09-30", "期初库存", "", {{"小麦", 10000, 1.2, one}, {"面粉", 2000, 1.8, one}, {"麸皮", 3000, 0.8, one},
                                   {"大米", 1000, 2.5, two}}},
    { 2, "09-30", "期初现金", "", {}, 5000},
    { 2, "09-30", "期初现金", "", {}, 50000, bank},
    { 3, "09-30", "期初应收款", "面馆", {}, 1000},
    { 4, "09-30", "期初应付款", "粮站", {}, 2000},
    { 5, "10-02", "进货", "合作社", {{"小麦", 10000, 1.3, one}}, 10000, bank},
    { 6, "10-05", "销售", "面馆", {{"面粉", 1000, 2.4, one, 95}}, 2000, cash, "小王"},
    { 7, "10-08", "销售", "养殖场", {{"小麦", 5000, 1.5, one}, {"麸皮", 1000, 1, one}}, 9000, bank, "小李"},
    { 8, "10-10", "进货", "粮站", {{"面粉", 3000, 2, one}, {"麸皮", 1000, 0.8, one}}, 7000, bank},
    { 9, "10-12", "库存调拨", "", {{"麸皮", 1000, 0.8, one, 1, two}}},
    {10, "10-15", "收回欠款", "面馆", {}, 800},
    {11, "10-18", "营业费用", "供电所", {}, 400, cash, administrator, 600},
    {12, "10-20", "代储入库", "王农户", {{"稻谷", 3000, 1.4, two}}, 30},
    {13, "10-22", "销售", "合作社", {{"面粉", 2000, 2.5, one}}, 1000, cash, "小王"},
    {14, "10-25", "借入款项", "互助会", {}, 20000, bank, administrator, 20000},
    {15, "10-28", "存款取款", "", {}, 3000, bank}, // from the cash
    {16, "10-31", "营业收入", "养殖场", {}, 300, cash, administrator, 500},
    {17, "11-01", "进货", "粮站", {{"小麦", 5000, 1.4, two}, {"编织袋", 1000, 0.5, two, 0.9}}},
    {18, "11-03", "销售退货", "养殖场", {{"麸皮", 200, 1, one}}, 50, cash, "小李"},
    {19, "11-05", "库存退货", "粮站", {{"麸皮", 500, 0.8, one}}, 100},
    {20, "11-06", "支付欠款", "粮站", {}, 5000, bank},
    {21, "11-08", "预收货款", "面馆", {}, 1000, bank},
    {22, "11-10", "销售", "面馆", {{"面粉", 1000, 2.5, one}}, 0, cash, "小王"},
    {23, "11-12", "销售", "合作社", {{"小麦", 8000, 1.6, one}}, 12800, bank, "小李"},
    {24, "11-14", "代储收购", "王农户", {{"稻谷", 1000, 1.4, two}}, 1000},
    {25, "11-15", "代储收购", "王农户", {{"稻谷", 500, 0, two}}},
    {26, "11-18", "兑换粮食", "王农户", {{"稻谷", 600, 1.4, two, 1, nullptr, "兑入商品", "代储加工"},
                                         {"稻谷", 400, 1.4, two, 1, nullptr, "兑入商品", "来粮加工"},
                                         {"大米", 600, 2.5, two, 1, nullptr, "兑出商品", "成品"}}, 100},
    {27, "11-20", "预付货款", "合作社", {}, 1000, bank},
    {28, "11-21", "借出款项", "李师傅", {}, 500, cash, administrator, 500},
    {29, "11-22", "其他收入", "废品站", {}, 200},
    {30, "11-24", "其他费用", "供电所", {}, 300, cash, administrator, 100},
    {31, "11-27", "销售", "面馆", {{"大米", 100, 3, two}}, 100, cash, "小王"},
    {32, "11-30", "销售", "养殖场", {{"麸皮", 500, 1, two}}, 500, cash, "小李"},
    // 33 and 34 are corrections. The rest is entered only on demand.
    {35, "11-30", "库存调价", "粮站", {{"编织袋", 1000, 0.6, two}}},
    {36, "11-30", "库存调价", "", {{"大米", 400, 2.6, two}}},
    {37, "11-30", "库存损益", "", {{"面粉", -480, 2, one}}},
    {38, "11-30", "生产加工", "", {{"稻谷", 1000, 1.4, two, 1, nullptr, "领料出库"},
                                   {"大米", 700, 2, two, 1, nullptr, "成品入库"}}},
    {39, "11-30", "生产加工", "", {{"麸皮", 250, 0.8, one, 1, nullptr, "成品入库"}}},
    {40, "11-30", "采购订单", "合作社", {{"小麦", 20000, 1.3, one}}},
    {41, "11-30", "报价单", "面馆", {{"面粉", 5000, 2.4, one}}},
};
constexpr int last_worked_out = 34;
// clang-format on

const entry &numbered(int no)
{
    return *std::find_if(std::begin(entries), std::end(entries), [no](const entry &each) { return each.no == no; });
}

QDateTime moment_of(const entry &of)
{
    return {QDate::fromString(QString("2026-") + of.day, Qt::ISODate), QTime(10, of.no)};
}

bill_header header_of(const entry &of)
{
    return {.bh = story::bill(of.no),
            .types = of.types,
            .rq = moment_of(of),
            .khmc = of.party,
            .itemmc = of.account,
            .empname = administrator,
            .ywy = of.handler};
}

void save(const bill_kind &kind, bill_header header, const line_grids &grids, double paid)
{
    header.total = total_of(kind, grids);
    header.settled = settled_as(kind, header.total, paid);
    save_bill(kind, header, grids);
}

void type_line(const line_kind &rules, datastore &grid, const line &given, const char *party)
{
    const bill_line typed{rules, grid, add_line(rules, grid), party};
    if (given.flag2) {
        enter_value(typed, "flag", given.flag);
        enter_value(typed, "flag2", given.flag2);
    }
    enter_value(typed, "spmc", given.spmc);
    enter_value(typed, "splb", categories[given.spmc]);
    enter_value(typed, "mdmc", given.mdmc);
    if (given.mdmc2)
        enter_value(typed, "mdmc2", given.mdmc2);
    enter_value(typed, rules.quantity, given.quantity);
    enter_value(typed, rules.price, given.price);
    enter_value(typed, "zk", given.zk);
}

void type_bill(const bill_kind &kind, const entry &of)
{
    std::deque<datastore> stores;
    line_grids grids;
    for (const line_kind &rules : kind.lines)
        grids.push_back(&stores.emplace_back(rules.grid));
    for (const line &each : of.lines) {
        const size_t grid = QString(each.flag) == "成品入库" ? grids.size() - 1 : 0;
        type_line(kind.lines[grid], *grids[grid], each, of.party);
    }
    bill_header header = header_of(of);
    if (kind.fixed_number)
        header.revision = load_bill(header.bh).value().revision;
    save(kind, header, grids, of.paid);
}

void type_cash_bill(const entry &of)
{
    bill_header header = header_of(of);
    header.total = of.due == 0 ? of.paid : of.due;
    header.settled = of.paid;
    save_cash_bill(header);
}

void type_row(datastore &rows, const entry &of, const named_values &cells)
{
    const int row = rows.add_row();
    rows.set(row, "bh", story::bill(of.no));
    rows.set(row, "rq", moment_of(of));
    rows.set(row, "empname", administrator);
    for (const auto &[column, v] : cells)
        rows.set(row, column, v);
}

void type_account_transfer(const entry &of)
{
    datastore transfer(account_transfer_row);
    type_row(transfer, of, {{"account_out", cash}, {"account_in", of.account}, {"money_je", of.paid}});
    save_account_transfer(transfer);
}

// Opening funds and debts are no bills: their windows save a grid and list its names.
void type_opening_funds(const entry &of)
{
    datastore funds("w_finance_income_setvalue.dw_1");
    type_row(funds, of,
             {{"types", "建账金额"}, {"bank", of.account}, {"account_rec", of.paid}, {"ready_money", of.paid}});
    funds.save();
    list_name(directory::money_account, of.account);
}

void type_opening_debt(const entry &of, const char *grid, const char *kind_of_party)
{
    datastore debts(grid);
    type_row(debts, of, {{"types", of.types}, {"khmc", of.party}, {"ready_money", of.paid}});
    debts.save();
    list_name(directory::party, of.party, kind_of_party);
}

void enter_one(const entry &of)
{
    const QString types = of.types;
    if (!of.lines.empty())
        type_bill(*find_kind(types), of);
    else if (types == "存款取款")
        type_account_transfer(of);
    else if (types == "期初现金")
        type_opening_funds(of);
    else if (types == "期初应收款")
        type_opening_debt(of, "w_report_cred_temp.dw_1", "客户");
    else if (types == "期初应付款")
        type_opening_debt(of, "w_report_debt_temp.dw_1", "供货商");
    else
        type_cash_bill(of);
}

// Entries 33 and 34: a sale is raised and partly paid, another one is deleted.
void correct()
{
    const bill_kind &kind = *find_kind("销售");
    const line_kind &rules = kind.lines.front();
    datastore lines(rules.grid);
    const bill_header header = load_bill(kind, story::bill(22), {&lines}).value();
    enter_value({rules, lines, 0, header.khmc}, rules.quantity, 1500);
    save(kind, header, {&lines}, 750);
    delete_bill(story::bill(31));
}

}

QString story::bill(int no)
{
    const entry &of = numbered(no);
    return QString(of.types).startsWith("期初") ? of.types : moment_of(of).toString("yyyyMMdd-00mm");
}

void story::enter()
{
    add_operator(gs_cac_name, "0011", "小王", false);
    add_operator(gs_cac_name, "0012", "小李", false);
    for (const entry &each : entries)
        if (each.no <= last_worked_out)
            enter_one(each);
    correct();
    today_stand_in = november.last;
}

void story::enter_other_kinds()
{
    for (const entry &each : entries)
        if (each.no > last_worked_out)
            enter_one(each);
}
