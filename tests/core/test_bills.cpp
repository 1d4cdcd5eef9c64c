// The rules of bills, below their windows.
#include "core/bills/bill_lines.h"
#include "core/bills/cash_bills.h"
#include "core/bills/numbers.h"
#include "core/bills/save_bill.h"
#include "core/directories/names.h"
#include "core/figures/debts.h"
#include "core/figures/stock.h"
#include "support/account_set.h"
#include "support/random_books.h"
#include "tradebook/debt_note.h"
#include "tradebook/kinds.h"
#include <csignal>
#include <set>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

class bills : public account_set_test {
protected:
    using cells = std::vector<std::pair<const char *, value>>;

    /// Enters a line as the grid does, column by column.
    static void enter(const bill_kind &kind, datastore &lines, const cells &typed, const QString &party = "张三")
    {
        const int row = add_line(kind.lines[0], lines);
        for (const auto &[column, v] : typed)
            enter_value({kind.lines[0], lines, row, party}, column, v);
    }

    static bill_header header(const bill_kind &kind, const QString &bh, datastore &lines, const number &settled,
                              const QString &party = "张三")
    {
        const number total = total_of(kind, {&lines});
        return {.bh = bh,
                .rq = QDateTime::currentDateTime(),
                .khmc = party,
                .total = total,
                .settled = settled_as(kind, total, settled),
                .itemmc = "现金",
                .empname = "王敏",
                .ywy = "李强",
                .revision = load_bill(bh).value_or(bill_header()).revision};
    }

    static void save(const bill_kind &kind, const QString &bh, const cells &line, const number &settled,
                     const QString &party = "张三")
    {
        datastore lines(kind.lines[0].grid);
        enter(kind, lines, line, party);
        save_bill(kind, header(kind, bh, lines, settled, party), {&lines});
    }

    static number money()
    {
        return SQLCA.get("SELECT sum(ready_money) FROM money_move WHERE cac_name = :cac_name").num().or_zero();
    }
};

TEST_F(bills, lines_follow_what_is_typed)
{
    const struct {
        const bill_kind &kind;
        cells typed;
        const char *expression, *shown;
    } cases[] = {
        {kinds::sales, {{"xssl", 100}, {"spsj", 1.2}}, "zkje", "120"},
        {kinds::sales,
         {{"xssl", 100}, {"spsj", 1.2}, {"zk", 95}},
         "string(zk, '0.##') + '/' + string(xsje, '0') + '/' + string(zkje, '0')",
         "0.95/120/114"},
        {kinds::sales, {{"zk", 95}, {"xssl", 10}, {"spsj", 1}, {"xssl", 20}}, "zkje", "19"},
        {kinds::sales, {{"xssl", 3}, {"spsj", 100}, {"zkje", 100}}, "zkje", "100"},
        {kinds::sales,
         {{"xssl", 10}, {"spsj", 10}, {"zkje", 110}},
         "string(spsj, '0') + '/' + string(zk, '0.##') + '/' + string(zkje, '0')",
         "11/1/110"},
        {kinds::sales, {{"zk", -0.5}, {"spsj", 10}}, "zkje", "5"},
        {kinds::sales, {{"zk", -95}, {"spsj", 100}}, "zkje", "95"},
        {kinds::sales, {{"ggxh", "50"}, {"xssl", 200}}, "sl_js", "4"},
        {kinds::sales, {{"ggxh", "--"}, {"xssl", 200}}, "sl_js", "1"},
        {kinds::sales, {{"ggxh", "50"}, {"xssl", 200}, {"sl_js", 7}}, "sl_js", "4"},
        {kinds::sales, {{"sl_js", 7}, {"xssl", -200}}, "sl_js", "-7"},
        {kinds::customer_return, {{"xssl", 200}, {"sl_js", 4}}, "sl_js", "-4"},
        {kinds::supplier_return, {{"ggxh", "50"}, {"jhsl", 200}, {"sl_js", 7}}, "sl_js", "-7"},
        {kinds::purchase, {{"jhsl", 10}, {"spjj", 1.5}, {"zkje", 3}}, "zkje", "15"},
        {kinds::customer_return, {{"xssl", 5}, {"spsj", 2}}, "string(xssl, '0') + '/' + string(zkje, '0')", "-5/-10"},
        {kinds::customer_return,
         {{"xssl", 10}, {"spsj", 5}, {"zkje", 45}},
         "string(zk, '0.##') + '/' + string(zkje, '0')",
         "0.9/-45"},
        {kinds::supplier_return, {{"jhsl", 4}, {"spjj", -3}}, "string(spjj, '0') + '/' + string(zkje, '0')", "3/-12"},
    };
    for (const auto &[kind, typed, expression, shown] : cases) {
        datastore lines(kind.lines[0].grid);
        enter(kind, lines, typed);
        EXPECT_EQ(lines.evaluate(expression, 0).text(), shown) << expression << " of " << kind.types;
    }
    datastore lines("sale_lines");
    enter(kinds::sales, lines, {{"ggxh", "50"}, {"xssl", 200}});
    add_line(kinds::sales.lines[0], lines);
    EXPECT_EQ(lines.text(1, "sl_js"), "0.02") << "of the copied specification";
}

TEST_F(bills, a_save_counts_and_signs_the_pieces_of_every_line)
{
    datastore lines("sale_lines");
    for (const char *size : {"50", "散装"}) {
        enter(kinds::customer_return, lines, {{"spmc", "小麦"}, {"ggxh", size}, {"xssl", 100}});
        lines.set(lines.row_count() - 1, "sl_js", 4);
    }
    save_bill(kinds::customer_return, header(kinds::customer_return, "R1", lines, 0), {&lines});
    lines.retrieve("R1");
    EXPECT_EQ(lines.text(0, "sl_js") + ' ' + lines.text(1, "sl_js"), "-2 -4");
}

TEST_F(bills, only_depot_bills_repeat_the_discount)
{
    for (const auto &[types, repeated] :
         {std::pair{"代储入库", "0.9"}, {"代储收购", "0.9"}, {"兑换粮食", "0.9"}, {"销售", "1"}, {"进货", "1"}}) {
        any_bill bill(*find_kind(types), types);
        bill.add_lines({{"price", 100}, {"zk", 90}});
        bill.add_lines({});
        EXPECT_EQ(bill.grids[0]->text(1, "zk"), repeated) << types;
        EXPECT_EQ(abs(bill.grids[0]->num(1, "zkje")), 100 * number::parse(repeated)) << types;
    }
}

TEST_F(bills, no_goods_lie_in_a_warehouse_without_a_name)
{
    for (const bill_kind *kind : registered_kinds()) {
        any_bill bill(*kind, kind->title);
        bill.add_lines({{"spmc", kind->title}, {"quantity", 10}, {"price", 2}, {"mdmc", ""}, {"mdmc2", "仓库"}});
        bill.save(0);
    }
    EXPECT_EQ(
        SQLCA.get("SELECT group_concat(DISTINCT quote(mdmc)) FROM stock_on_hand WHERE cac_name = :cac_name").text(),
        "'仓库'");
}

TEST_F(bills, products_are_filled_in_from_what_is_known)
{
    save(kinds::purchase, "P1",
         {{"spmc", "小麦"}, {"spbh", "A-1"}, {"splb", "原粮"}, {"mdmc", "一号仓"}, {"jhsl", 100}, {"spjj", 1}}, 0,
         "王家粮站");
    SQLCA.execute("UPDATE product SET spsj1 = 1.5 WHERE cac_name = :cac_name");
    save(kinds::sales, "S1", {{"spmc", "小麦"}, {"spsj", 1.4}, {"xssl", 10}}, 0, "张三");
    datastore lines("sale_lines");
    enter(kinds::sales, lines, {{"spmc", "小麦"}}, "李四");
    EXPECT_EQ(lines.evaluate("spbh + mdmc + string(spsj, '0.0') + string(xscb, '0.0')", 0).text(), "A-1一号仓1.51.0");
    enter(kinds::sales, lines, {{"spmc", ""}, {"spbh", "A-1"}}, "张三");
    EXPECT_EQ(lines.evaluate("spmc + string(spsj, '0.0')", 1).text(), "小麦1.4") << "what this customer paid last";

    // An unknown name keeps nothing of the product before, but what was typed in its line.
    lines.set(1, "splb", "杂粮");
    line_changed({kinds::sales.lines[0], lines, 1, "张三"}, "splb");
    lines.set(1, "spmc", "小米");
    EXPECT_FALSE(line_changed({kinds::sales.lines[0], lines, 1, "张三"}, "spmc"));
    EXPECT_EQ(lines.evaluate("spbh + sptm + splb", 1).text(), "----杂粮");
    enter(kinds::sales, lines, {{"spmc", "高粱"}, {"spys", "红"}, {"spmc", "小米"}});
    EXPECT_EQ(lines.evaluate("splb + spys", 2).text(), "杂粮红") << "as another line has it, but for what was typed";
}

TEST_F(bills, a_copied_line_keeps_nothing_of_another_product)
{
    SQLCA.execute("INSERT INTO product (cac_name, spmc, ggxh, spjj, spsj1) "
                  "VALUES (:cac_name, '面粉', '25', 70, 86), (:cac_name, '玉米', '散装', 1, 2)");
    const auto below_flour = [](const bill_kind &kind, const char *spmc, const char *column) {
        datastore lines(kind.lines[0].grid);
        enter(kind, lines, {{"spmc", "面粉"}});
        enter(kind, lines, {{"spmc", spmc}});
        return lines.text(1, column);
    };
    EXPECT_EQ(below_flour(kinds::sales, "新品", "xscb"), "0");
    EXPECT_EQ(below_flour(kinds::sales, "玉米", "sl_js"), "1");
    EXPECT_EQ(below_flour(kinds::purchase, "新品", "zkje"), "70") << "the operator sees the price";
    hide_costs();
    EXPECT_EQ(below_flour(kinds::purchase, "新品", "zkje"), "0");
}

TEST_F(bills, a_number_that_products_share_names_none)
{
    SQLCA.execute(
        "INSERT INTO product (cac_name, spmc, spbh) VALUES (:cac_name, '面粉', 'A'), (:cac_name, '玉米', 'A')");
    datastore lines("stock_lines");
    enter(kinds::purchase, lines, {{"spbh", "A"}});
    EXPECT_EQ(lines.text(0, "spmc"), "");

    SQLCA.execute("INSERT INTO product (cac_name, spmc, spbh) VALUES (:cac_name, '大豆', 'Ｂ2'), "
                  "(:cac_name, '绿豆', 'b3'), (:cac_name, '红豆', 'B3'), (:cac_name, '高粱', '/')");
    save(kinds::purchase, "P1", {{"spmc", "大豆"}}, 0);
    SQLCA.execute("UPDATE bill_line SET ggxh = '/' WHERE cac_name = :cac_name"); // as older books have it
    enter(kinds::purchase, lines, {{"spmc", "大豆"}, {"ggxh", "/"}, {"spys", "/"}});
    EXPECT_EQ(lines.text(1, "ggxh") + lines.text(1, "spys"), "/--") << "where its stock lies";

    const char *cases[][3] = {
        {"b2", "大豆", "Ｂ2"}, {"B3", "红豆", "B3"}, {"ｂ3", "大豆", "ｂ3"}, {"/", "大豆", "--"}, {"", "大豆", "--"}};
    for (const auto &[typed, spmc, spbh] : cases) {
        enter(kinds::purchase, lines, {{"spmc", "大豆"}, {"spbh", typed}});
        const int row = lines.row_count() - 1;
        EXPECT_EQ(lines.text(row, "spmc") + ' ' + lines.text(row, "spbh"), QString("%1 %2").arg(spmc, spbh)) << typed;
    }
}

TEST_F(bills, a_bill_that_changed_since_it_was_loaded_is_refused)
{
    save(kinds::sales, "S1", {{"spmc", "小麦"}, {"xssl", 10}, {"spsj", 2}}, 5);
    datastore mine("sale_lines"), theirs("sale_lines");
    const bill_header loaded = *load_bill(kinds::sales, "S1", {&mine});
    load_bill(kinds::sales, "S1", {&theirs});
    theirs.delete_row(0);
    enter(kinds::sales, theirs, {{"spmc", "玉米"}});
    save_bill(kinds::sales, loaded, {&theirs});
    EXPECT_NE(theirs.num(0, "id").text(), mine.num(0, "id").text()) << "a freed id is not used again";
    mine.delete_row(0);
    enter(kinds::sales, mine, {{"spmc", "大豆"}});
    EXPECT_THROW(save_bill(kinds::sales, loaded, {&mine}), database_error);
    EXPECT_EQ(stock_of("大豆"), 0);
}

TEST_F(bills, an_open_bill_does_not_undo_a_rename)
{
    save(kinds::sales, "S1", {{"spmc", "小麦"}}, 0);
    save(kinds::sales, "S2", {{"spmc", "玉米"}}, 0, "李四");
    for (const auto &[of, name] : {std::pair{directory::party, "张三"}, {directory::product, "小麦"}}) {
        datastore lines("sale_lines");
        const bill_header loaded = *load_bill(kinds::sales, "S1", {&lines});
        rename_entry(of, name, "新名", rename_reach::everywhere);
        EXPECT_THROW(save_bill(kinds::sales, loaded, {&lines}), database_error) << name;
    }
    EXPECT_EQ(load_bill("S2")->revision, 1) << "other bills can still be saved";
}

TEST_F(bills, amounts_that_would_lose_their_cents_are_refused)
{
    EXPECT_THROW(save(kinds::sales, "S1", {{"spmc", "小麦"}, {"xssl", 69012345}, {"spsj", 69012345.01}}, 0),
                 database_error);
    EXPECT_FALSE(bill_exists("S1"));
}

TEST_F(bills, a_receipt_needs_no_lines)
{
    save(kinds::sales, "S1", {{"spmc", "小麦"}, {"xssl", 10}, {"spsj", 2}}, 5);
    save_bill({.bh = "R1", .types = "营业收入", .khmc = "张三", .total = 1000, .settled = 600, .itemmc = "现金"});
    save_bill({.bh = "R2", .types = "营业收入", .total = 50});
    EXPECT_EQ(receivable_of("张三"), 415);
    EXPECT_EQ(receivable_of(""), 0) << "a receipt without a party leaves no debt";
    EXPECT_EQ(money(), 605);
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM party WHERE khmc = '张三' AND cac_name = :cac_name").integer(), 1);
    const char *due = "SELECT account_rec FROM money_journal WHERE bh = ? AND cac_name = :cac_name";
    EXPECT_EQ(SQLCA.get(due, "R1").text() + '/' + SQLCA.get(due, "S1").text(), "1000/5");
}

TEST_F(bills, opening_bills_stay_and_account_transfers_go)
{
    for (const char *bh : {"期初库存", "期初应收款", "期初应付款", "期初现金"})
        EXPECT_THROW(delete_bill(bh), database_error) << bh;
    EXPECT_THROW(save_bill(*load_bill("期初应收款")), database_error);
    SQLCA.execute("INSERT INTO account_transfer (cac_name, bh) VALUES (:cac_name, 'T1')");
    delete_bill("T1");
    EXPECT_FALSE(bill_exists("T1"));
}

TEST_F(bills, a_kind_says_what_its_lines_do_to_the_catalogue)
{
    save(kinds::purchase, "P", {{"spmc", "绿豆"}, {"ggxh", "25"}, {"spjj", 3}}, 0);
    const std::tuple<upkeep, int, const char *> cases[] = {{upkeep::adds, 4, "25/3"},
                                                           {upkeep::attributes, 4, "50/3"},
                                                           {upkeep::price, 0, "50/3"},
                                                           {upkeep::price, 4, "50/4"},
                                                           {upkeep::price_even_zero, 0, "50/0"}};
    bill_kind kind = kinds::purchase;
    for (int number = 0; const auto &[wanted, price, stored] : cases) {
        kind.catalogue = wanted;
        save(kind, QString::number(++number), {{"spmc", "绿豆"}, {"ggxh", "50"}, {"spjj", price}, {"mdmc2", "东库"}},
             0);
        EXPECT_EQ(SQLCA.get("SELECT printf('%s/%g', ggxh, spjj) FROM product WHERE cac_name = :cac_name").text(),
                  stored);
    }
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM warehouse WHERE mdmc = '东库' AND cac_name = :cac_name").integer(), 1);
}

TEST_F(bills, a_new_product_and_party_enter_their_lists_complete)
{
    save(kinds::purchase, "P1",
         {{"spmc", "绿豆"}, {"spbh", "B-7"}, {"ggdw", "袋"}, {"sptm", "690"}, {"jhsl", 2}, {"spjj", 30}}, 60, "新粮站");
    EXPECT_EQ(SQLCA.get("SELECT spbh || spdw || spjj FROM product WHERE spmc = '绿豆' AND cac_name = :cac_name").text(),
              "B-7袋30.0");
    EXPECT_EQ(SQLCA.get("SELECT sptm FROM barcode WHERE spmc = '绿豆'").text(), "690");
    EXPECT_EQ(SQLCA.get("SELECT flag FROM party WHERE khmc = '新粮站'").text(), "供货商");
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM unit WHERE ggdw = '袋' AND cac_name = :cac_name").integer(), 1);
}

TEST_F(bills, the_catalogue_follows_a_products_last_line)
{
    bill_kind kind = kinds::purchase;
    const auto buy = [&kind](const QString &bh, std::initializer_list<double> prices) {
        datastore lines("stock_lines");
        for (const double price : prices)
            enter(kind, lines, {{"spmc", "绿豆"}, {"jhsl", 10}, {"spjj", price}});
        save_bill(kind, header(kind, bh, lines, 0), {&lines});
        return SQLCA.get("SELECT spjj FROM product WHERE spmc = '绿豆' AND cac_name = :cac_name").text();
    };
    EXPECT_EQ(buy("P1", {2, 4, 3}), "3");
    EXPECT_EQ(buy("P2", {5, 7, 6}), "6");
    kind.catalogue = upkeep::price;
    EXPECT_EQ(buy("P3", {2, 1.5, 0}), "1.5") << "the last line with a price";
    SQLCA.execute("DELETE FROM product WHERE cac_name = :cac_name");
    EXPECT_EQ(buy("P4", {2, 0}), "2") << "of a new product too";

    for (const upkeep wanted : {upkeep::adds, upkeep::price}) {
        SQLCA.execute("DELETE FROM product WHERE cac_name = :cac_name");
        kind.catalogue = wanted;
        datastore lines("stock_lines");
        enter(kind, lines, {{"spmc", "绿豆"}, {"splb", "杂粮"}, {"ggdw", "袋"}, {"spjj", 3}});
        enter(kind, lines, {{"spmc", "玉米"}});
        enter(kind, lines, {{"spmc", "绿豆"}, {"spbh", "L-1"}});
        EXPECT_EQ(lines.text(2, "splb"), "杂粮") << "or its stock would lie in two places";
        save_bill(kind, header(kind, QString::number(int(wanted)), lines, 0), {&lines});
        EXPECT_EQ(
            SQLCA.get("SELECT splb || spdw || spjj || spbh FROM product WHERE spmc = '绿豆' AND cac_name = :cac_name")
                .text(),
            "杂粮袋3.0L-1")
            << "what was typed in either line";
    }
}

TEST_F(bills, a_saved_bill_teaches_the_catalogue_only_what_is_typed_in_it)
{
    const struct {
        int row; // the second is added
        const char *column;
        value typed;
        const char *known;
    } cases[] = {{0, "jhsl", 7, "B 50 3"},
                 {1, "jhsl", 5, "B 50 3"},
                 {0, "ggxh", "30", "B 30 3"},
                 {0, "spjj", 4, "B 30 4"},
                 {0, "spbh", "C", "C 30 4"}};
    for (const char *types : {"进货", "库存退货", "代储收购"}) {
        const bill_kind &kind = *find_kind(types);
        save(kind, types, {{"spmc", "绿豆"}, {"spbh", "A"}, {"ggxh", "25"}, {"jhsl", 10}, {"spjj", 2}}, 0);
        const auto correct = [&](int row, const char *column, const value &typed) {
            datastore lines(kind.lines[0].grid);
            const bill_header bill = *load_bill(kind, types, {&lines});
            if (row == lines.row_count())
                add_line(kind.lines[0], lines);
            enter_value({kind.lines[0], lines, row}, column, typed);
            save_bill(kind, bill, {&lines});
        };
        SQLCA.execute("UPDATE product SET spbh = 'B', ggxh = '50', spjj = 3 WHERE cac_name = :cac_name");
        for (const auto &[row, column, typed, known] : cases) {
            correct(row, column, typed);
            EXPECT_EQ(
                SQLCA.get("SELECT printf('%s %s %g', spbh, ggxh, spjj) FROM product WHERE cac_name = :cac_name").text(),
                known)
                << types;
        }
        SQLCA.execute("DELETE FROM product WHERE cac_name = :cac_name");
        correct(0, "jhsl", 8);
        EXPECT_FALSE(product_exists("绿豆")) << types;
    }
}

TEST_F(bills, average_cost_takes_the_newest_lots)
{
    const char *lot = "INSERT INTO bill_line (cac_name, bh, types, rq, spmc, sl, spjj) "
                      "VALUES (:cac_name, '期初库存', ?, ?, '小麦', ?, ?)";
    SQLCA.execute(lot, "期初库存", "2026-01-01", 8, 3);
    SQLCA.execute(lot, "期初库存", "2026-02-01", 6, 2);
    SQLCA.execute(lot, "销售", "2026-02-02", 4, 0);
    EXPECT_EQ(stock_of("小麦"), 10);
    EXPECT_EQ(f_cbj_info("小麦").text(), "2.4");
    EXPECT_EQ(f_cbj_ydjqpj("小麦", 10, 4).text(), "3.2");
    EXPECT_EQ(f_cbj_info("没有"), 0);
}

TEST_F(bills, memo_keeps_what_was_typed_beside_the_debt)
{
    const struct {
        const char *memo;
        debt_note which;
        const char *debt, *noted;
    } cases[] = {
        {"老客户,急", debt_note::before_bill, "12.5", "老客户,急 , 前期应收款金额：12.5"},
        {"老客户 , 前期应收款金额：12.5", debt_note::before_bill, "7", "老客户 , 前期应收款金额：7"},
        {"前期应收款金额：12.5", debt_note::before_bill, "7", "前期应收款金额：7"},
        {"老客户前期应收款金额：12.5 , 累计应收款金额：-3", debt_note::before_bill, "0", "老客户"},
        {"老客户前期应收款金额：12.5", debt_note::with_bill, "20.004",
         "老客户前期应收款金额：12.5 , 累计应收款金额：20"},
        {"老客户 , 累计应收款金额：20", debt_note::with_bill, "-3", "老客户 , 累计应收款金额：-3"},
        {"老客户 , 累计应收款金额：20", debt_note::with_bill, "0", "老客户"},
        {"累计应收款金额：20", debt_note::with_bill, "7", "累计应收款金额：7"},
    };
    for (const auto &[memo, which, debt, noted] : cases)
        EXPECT_EQ(with_debt_note(memo, which, number::parse(debt)), noted) << memo;
    save(kinds::sales, "S1", {{"spmc", "小麦"}, {"xssl", 10}, {"spsj", 2}}, 5);
    for (const char *table : {"bill", "money_journal"})
        EXPECT_EQ(SQLCA.get(QString("SELECT demo FROM %1 WHERE bh = 'S1' AND cac_name = :cac_name").arg(table)).text(),
                  "累计应收款金额：15")
            << table;
}

/// Figures by name, kept apart from the program's tables.
struct tally : std::map<QString, number> {
    void add(const QString &name, const number &n) { (*this)[name] = (*this)[name].or_zero() + n.or_zero(); }
    QStringList listed() const
    {
        QStringList all;
        for (const auto &[name, n] : *this)
            if (n != 0)
                all.append(name + ' ' + n.text());
        return all;
    }
};

/// What a receipt or payment does to money and debts, as factors of the amounts due and paid.
struct cash_effect {
    const char *types;
    int money;
    bool owes_us;
    int due, paid;
};
constexpr cash_effect cash_effects[] = {{"营业收入", 1, true, 1, -1},   {"其他收入", 1, true, 1, -1},
                                        {"借入款项", 1, false, 0, 1},   {"收回欠款", 1, true, 0, -1},
                                        {"预收货款", 1, true, 0, -1},   {"营业费用", -1, false, 1, -1},
                                        {"其他费用", -1, false, 1, -1}, {"借出款项", -1, true, 0, 1},
                                        {"支付欠款", -1, false, 0, -1}, {"预付货款", -1, false, 0, -1}};

void add_cash_bills(tally &figures, const std::map<QString, bill_header> &saved)
{
    std::set<QString> seen;
    for (const auto &[bh, bill] : saved) {
        const cash_effect &effect = *std::ranges::find_if(
            cash_effects, [types = bill.types](const cash_effect &each) { return types == each.types; });
        figures.add((effect.owes_us ? "应收" : "应付") + bill.khmc,
                    effect.due * bill.total + effect.paid * bill.settled);
        figures.add(bill.itemmc, effect.money * bill.settled);
        seen.insert(bill.types);
    }
    EXPECT_EQ(seen.size(), std::size(cash_effects)) << "the dice left a kind out";
}

/// What a bill does to the books, as factors on its stored quantities, on what stays open and on what is settled.
tally effect_of(const any_bill &bill)
{
    struct factors {
        int stock = 0, deposit = 0, receivable = 0, payable = 0, money = 0;
    };
    // clang-format off
    static const std::map<QString, factors> known{
        {"销售", {-1, 0, 1, 0, 1}}, {"销售退货", {-1, 0, 1, 0, 1}}, {"进货", {1, 0, 0, 1, -1}}, {"库存退货", {1, 0, 0, 1, -1}},
        {"代储入库", {0, 1, 0, 0, 1}}, {"代储收购", {-1, 1, 0, -1, 1}}, {"兑换粮食", {0, 0, 0, 0, 1}},
        {"期初库存", {1}}, {"库存损益", {1}}, {"库存调拨", {-1}}, {"库存调价", {0, 0, 0, 1}},
        {"生产加工", {}}, {"采购订单", {}}, {"报价单", {}}};
    static const QMap<QString, int> by_flag{{"领料出库", -1}, {"成品入库", 1}, {"兑入商品", 1}, {"兑出商品", -1}};
    // clang-format on
    const QString types = bill.kind.types, party = bill.header.khmc;
    const factors &by = known.at(types);
    tally effect;
    for (size_t at = 0; at < bill.grids.size(); ++at) {
        const datastore &lines = *bill.grids[at];
        for (int row = 0; row < lines.row_count(); ++row) {
            const number quantity = lines.num(row, bill.kind.lines[at].quantity);
            const QString spmc = lines.text(row, "spmc");
            if (types != "代储收购" || lines.num(row, "spjj") != 0)
                effect.add(spmc + lines.text(row, "mdmc"), quantity * by_flag.value(lines.text(row, "flag"), by.stock));
            if (types == "库存调拨")
                effect.add(spmc + lines.text(row, "mdmc2"), quantity);
            effect.add(party + spmc, quantity * (lines.text(row, "flag2") == "代储加工" ? -1 : by.deposit));
        }
    }
    const number open = party.isEmpty() ? 0 : bill.header.total - bill.header.settled;
    effect.add("应收" + party, open * by.receivable);
    effect.add("应付" + party, open * by.payable);
    effect.add(bill.header.itemmc, bill.header.settled * by.money);
    return effect;
}

// Whatever is entered, changed and taken away: stock, deposits, debts and money are what the stored bills say.
TEST_F(bills, books_agree_after_any_order_of_bills)
{
    const random_books entered;
    tally expected, found;
    add_cash_bills(expected, entered.cash_bills);
    for (const auto &[bh, bill] : entered.bills)
        for (const auto &[name, n] : effect_of(bill))
            expected.add(name, n);
    for (const char *figures : {"spmc || mdmc, sl FROM stock_on_hand", "khmc || spmc, deposit FROM bill_detail",
                                "'应收' || khmc, ready_money FROM receivable",
                                "'应付' || khmc, ready_money FROM payable", "itemmc, ready_money FROM money_move"})
        for (const record &row : SQLCA.all(QString("SELECT %1 WHERE cac_name = :cac_name").arg(figures)))
            found.add(row[0].text(), row[1].num());
    EXPECT_EQ(found.listed(), expected.listed());
    EXPECT_GE(expected.listed().size(), 11);
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM bill_line l WHERE NOT EXISTS (SELECT 1 FROM bill b WHERE b.bh = l.bh)")
                  .integer(),
              0);
}

/// Everything stored, as one text.
QString contents()
{
    QString all;
    for (const char *table : {"bill", "bill_line", "stock_place", "product", "party", "barcode", "unit", "warehouse",
                              "receivable", "payable", "money_journal", "money_account"})
        for (const record &row : SQLCA.all(QString("SELECT * FROM %1").arg(table)))
            for (int column = 0; column < row.size(); ++column)
                all += row[column].text() + '|';
    return all;
}

/// Interrupts each statement of a save in turn as it starts, until the save gets through; how often it failed.
int fail_each_statement(const std::function<void()> &save)
{
    const QString before = contents();
    static int left, never = 1 << 30;
    const auto count_down = [](unsigned, void *, void *, void *) { return --left, 0; };
    const auto interrupt = [](void *) { return left <= 0 ? (left = never) : 0; };
    sqlite3 *database = SQLCA.handle();
    sqlite3_trace_v2(database, SQLITE_TRACE_STMT, count_down, nullptr);
    sqlite3_progress_handler(database, 1, interrupt, nullptr);
    int failures = 0;
    for (int fail_at = 1; fail_at < 500; ++fail_at) {
        left = fail_at;
        try {
            save();
            break;
        } catch (const database_error &) {
            ++failures;
        }
        left = never;
        EXPECT_EQ(contents(), before) << "after statement " << fail_at;
    }
    sqlite3_trace_v2(database, 0, nullptr, nullptr);
    sqlite3_progress_handler(database, 0, nullptr, nullptr);
    return failures;
}

TEST_F(bills, a_cash_bill_that_fails_anywhere_leaves_all_as_it_was)
{
    // One bill goes through all kinds, each time with a new party and account.
    bill_header bill{.bh = "C1", .rq = QDateTime::currentDateTime(), .total = 100, .settled = 60};
    for (const cash_effect &effect : cash_effects) {
        bill.types = bill.khmc = bill.itemmc = effect.types;
        EXPECT_GT(fail_each_statement([&] { save_cash_bill(bill); }), 10) << effect.types;
        EXPECT_EQ(money(), effect.money * 60) << effect.types;
        ++bill.revision;
    }
}

TEST_F(bills, a_save_that_fails_anywhere_leaves_all_as_it_was)
{
    for (const bill_kind *kind : registered_kinds()) {
        const QString title = kind->title;
        SCOPED_TRACE(kind->title);
        any_bill first(*kind, title);
        first.add_lines({{"spmc", "小麦"}, {"quantity", 10}, {"price", 2}});
        first.save(5);

        any_bill bill(*kind, title);
        bill.header.khmc = kind->party ? title + "的往来" : "";
        bill.grids[0]->set(0, kind->lines[0].price, 3);
        bill.add_lines({{"spmc", title + "的新品"}, {"mdmc", title + "的仓库"}, {"quantity", 3}, {"price", 4}});
        const int unsaved = bill.sum_of(&datastore::changes);
        const auto save = [&] {
            EXPECT_GE(bill.sum_of(&datastore::changes), unsaved); // also after a failure
            bill.save(5);
        };
        EXPECT_GT(fail_each_statement(save), 20);
        EXPECT_EQ(
            SQLCA.get("SELECT count(*) FROM bill_line WHERE bh = ? AND cac_name = :cac_name", bill.header.bh).integer(),
            bill.sum_of(&datastore::row_count));
    }
}

TEST_F(bills, a_save_that_is_killed_stands_whole_or_not_at_all)
{
    SQLCA.disconnect();
    int started[2];
    ASSERT_EQ(pipe(started), 0);
    const pid_t program = fork();
    if (!program) {
        open_database();
        for (int number = 1;; ++number) {
            datastore lines("sale_lines");
            for (int line = 0; line < 20; ++line)
                enter(kinds::sales, lines, {{"spmc", QString("商品%1").arg(line)}, {"xssl", 1}, {"spsj", 1}});
            save_bill(kinds::sales, header(kinds::sales, QString("K%1").arg(number), lines, 5), {&lines});
            if (number == 3)
                (void)!write(started[1], "", 1);
        }
    }
    char byte;
    ASSERT_EQ(read(started[0], &byte, 1), 1);
    usleep(3000); // somewhere in a later bill
    kill(program, SIGKILL);
    waitpid(program, nullptr, 0);
    open_database();
    const int stored = SQLCA.get("SELECT count(*) FROM bill WHERE types = '销售' AND cac_name = :cac_name").integer();
    EXPECT_GE(stored, 3);
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM bill_line WHERE types = '销售' AND cac_name = :cac_name").integer(),
              stored * 20);
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM receivable WHERE ready_money = 15 AND cac_name = :cac_name").integer(),
              stored);
    EXPECT_EQ(SQLCA.get("PRAGMA integrity_check").text(), "ok");
}

}
