// Deposits, buy-backs and exchanges as operators enter, change and print them.
#include "core/directories/names.h"
#include "core/figures/debts.h"
#include "core/figures/deposits.h"
#include "core/figures/stock.h"
#include "forms/bill_window.h"
#include "support/paper.h"
#include "support/reports.h"

namespace {

constexpr char deposit[] = "w_ware_stock_storage_temp", buy_back[] = "w_ware_stock_storagereback_temp",
               exchange[] = "w_ware_sales_storage_temp";

// In the story 王农户 has 900 of 稻谷 in store and is owed 400; the mill has 2000 of 稻谷 and 400 of 大米.
class depot_bills : public story_test {
protected:
    void SetUp() override
    {
        story_test::SetUp();
        SQLCA.execute("UPDATE product SET dhl1 = 0.7, ggxh = '50', spbh = spmc || '号' "
                      "WHERE spmc IN ('大米', '稻谷') AND cac_name = :cac_name");
    }

    /// Leaves the cursor in the name of the first line.
    static bill_window &begin(const char *name, const QString &client = "王农户")
    {
        bill_window &bill = open_as<bill_window>(name);
        type(client);
        for (int field = 0; field < 6; ++field)
            press(Qt::Key_Return);
        return bill;
    }

    void save(bill_window &bill, const char *print_question, std::optional<QMessageBox::StandardButton> next = no)
    {
        hands.expect("是否确认保存单据?", yes);
        hands.expect(print_question, no);
        if (next)
            hands.expect("是否继续录入新单据?", *next);
        bill.save_button.click();
    }

    static QString owed_to_farmer()
    {
        return SQLCA.get("SELECT sum(ready_money) FROM payable WHERE khmc = '王农户' AND cac_name = :cac_name").text();
    }
};

TEST_F(depot_bills, a_deposit_is_the_clients_and_leaves_no_debt)
{
    bill_window &bill = begin(deposit, "赵农户");
    enter({"稻谷"});
    EXPECT_EQ(bill.tip.text(), "库存合计：0") << "what other clients hold is not his";
    fill(bill.party, "赵农");
    EXPECT_FALSE(bill.tip.isVisible()) << "nor is it the next one's";
    fill(bill.party, "赵农户");
    bill.lines().go_to(0, "jhsl");
    bill.lines().setFocus();
    enter({"100", "2", "", "90"});
    EXPECT_EQ(bill.total.text(), "200.00") << "before discount";
    fill(bill.account, "银行");
    fill(bill.paid, "-5");
    save(bill, "是否打印代储入库单?", yes);
    EXPECT_EQ(hands.take_notices(), QStringList());
    EXPECT_EQ(deposit_of("稻谷", "赵农户"), 100);
    EXPECT_EQ(stock_of("稻谷"), 2000);
    EXPECT_EQ(receivable_of("赵农户"), 0);
    EXPECT_EQ(
        SQLCA.get("SELECT itemmc || ready_money FROM money_move WHERE khmc = '赵农户' AND cac_name = :cac_name").text(),
        "银行5.0");
    EXPECT_EQ(bill.account.text(), "现金") << "on the next bill";
}

TEST_F(depot_bills, propose_no_account_that_was_renamed)
{
    rename_entry(directory::money_account, "现金", "钱柜", rename_reach::everywhere);
    EXPECT_EQ(open_as<bill_window>(deposit).account.text(), "钱柜");
}

TEST_F(depot_bills, a_buy_back_owes_whole_units_and_at_price_zero_is_a_withdrawal)
{
    bill_window &bill = begin(buy_back);
    EXPECT_TRUE(bill.hint.text().contains("取粮"));
    enter({"稻谷"});
    EXPECT_EQ(bill.tip.text(), "库存合计：900");
    enter({"301", "1.4"});
    press(Qt::Key_Tab);
    enter({"", "700", "0"});
    EXPECT_EQ(rows_of(bill.lines(), "spmc jhsl ysje"), QStringList({"稻谷 -301 -421.4", "稻谷 -700 0"}));
    EXPECT_EQ(bill.total.text(), "421.00");
    fill(bill.account, " ");
    fill(bill.paid, "21");
    save(bill, "是否打印取粮出库单?");
    EXPECT_EQ(SQLCA
                  .get("SELECT itemmc FROM money_move WHERE khmc = '王农户' AND cac_name = :cac_name "
                       "ORDER BY rq DESC LIMIT 1")
                  .text(),
              "现金");
    EXPECT_EQ(hands.take_notices(), QStringList("收购款未支付，已计入应付帐款!"));
    EXPECT_EQ(owed_to_farmer(), "800");
    EXPECT_EQ(deposit_of("稻谷", "王农户"), -101) << "overdrawn, and not refused";
    EXPECT_EQ(stock_of("稻谷"), 2301);
    EXPECT_EQ(SQLCA.get("SELECT spjj FROM product WHERE spmc = '稻谷' AND cac_name = :cac_name").num(), 1.4);
}

TEST_F(depot_bills, a_withdrawal_needs_no_sight_of_the_price)
{
    hide_costs();
    bill_window &bill = begin(buy_back);
    enter({"稻谷"});
    type("300");
    for (const char *shown : {"取粮 -300 0", "收购 -300 -420", "取粮 -300 0"}) {
        press(Qt::Key_Q, Qt::AltModifier);
        EXPECT_EQ(rows_of(bill.lines(), "business jhsl zkje"), QStringList(shown));
        EXPECT_EQ(bill.lines().current_column(), "jhsl") << "the price isn't his to type";
    }
    press(Qt::Key_Q, Qt::AltModifier);
    enter_value(bill.line(0, 0), "spmc", "新粮");
    EXPECT_EQ(rows_of(bill.lines(), "business zkje"), QStringList("取粮 0")) << "the price was another product's";
    enter_value(bill.line(0, 0), "spmc", "稻谷");
    press(Qt::Key_Q, Qt::AltModifier);
    rename_entry(directory::product, "稻谷", "早稻", rename_reach::everywhere);
    for (const char *shown : {"收购 稻谷 原粮 -420", "取粮 稻谷 原粮 0"}) {
        press(Qt::Key_Q, Qt::AltModifier); // needs the price alone: the line follows the catalogue as before
        EXPECT_EQ(rows_of(bill.lines(), "business spmc splb zkje"), QStringList(shown));
    }
    hands.expect("是否确认保存单据?", yes);
    bill.save_button.click();
    ASSERT_EQ(hands.take_notices(), QStringList("保存失败!"));
    save(bill, "是否打印取粮出库单?");
    EXPECT_EQ(deposit_of("早稻", "王农户"), 600);
    EXPECT_EQ(stock_of("早稻"), 2000);
    EXPECT_EQ(owed_to_farmer(), "400");
}

TEST_F(depot_bills, the_weight_of_a_withdrawal_is_typed_right_after_the_switch)
{
    bill_window &bill = begin(buy_back);
    enter({"稻谷"});
    for (int twice = 0; twice < 2; ++twice)
        press(Qt::Key_Q, Qt::AltModifier);
    EXPECT_EQ(bill.lines().current_column(), "jhsl");
    for (const auto &[from, weight] : {std::pair{"jhsl", "50"}, {"spmc", "60"}, {"spjj", "70"}, {"spdemo", "80"}}) {
        bill.lines().go_to(0, from);
        press(Qt::Key_Q, Qt::AltModifier);
        type(weight);
        EXPECT_TRUE(bill.take_typed());
        EXPECT_EQ(rows_of(bill.lines(), "business spmc jhsl"), QStringList(QString("取粮 稻谷 -") + weight));
        press(Qt::Key_Q, Qt::AltModifier);
    }
    type("1.3");
    EXPECT_TRUE(bill.take_typed());
    EXPECT_EQ(rows_of(bill.lines(), "business jhsl spjj"), QStringList("收购 -80 1.3")) << "the weight stands there";
    const QPoint button = bill.mapToGlobal(button_in(bill, "取粮").geometry().center());
    quick_click(bill, button);
    for (const int slip : {0, 0, 8}) {
        quick_click(bill, button + QPoint(slip, 0));
        EXPECT_EQ(rows_of(bill.lines(), "business jhsl spjj"), QStringList("取粮 -80 0")) << "quick clicks are one";
    }
}

TEST_F(depot_bills, a_saved_bill_keeps_its_handler_and_what_was_paid)
{
    SQLCA.execute("UPDATE bill SET ywy = '小李', empname = '小王' WHERE cac_name = :cac_name");
    bill_window &bill = open_as<bill_window>(buy_back, story::bill(24));
    bill.paid.setFocus(Qt::TabFocusReason);
    bill.lines().go_to(0, "jhsl");
    bill.lines().setFocus();
    enter({"500"});
    save(bill, "是否打印取粮出库单?", std::nullopt);
    EXPECT_EQ(hands.take_notices(), QStringList("收购款有结余，结余金额冲减应付帐款!"));
    const bill_header saved = load_bill(story::bill(24)).value();
    EXPECT_EQ(saved.ywy + saved.empname + saved.settled.text(), "小李系统管理员-1000");
    EXPECT_EQ(owed_to_farmer(), "-300");
}

TEST_F(depot_bills, an_exchange_needs_no_mouse)
{
    bill_window &bill = begin(exchange);
    enter({"稻谷", "500", "", "", "代储"});
    EXPECT_EQ(bill.tip.text(), "库存合计：900") << "the deposit, once the line uses it";
    press(Qt::Key_Tab);
    press(Qt::Key_Backtab);
    enter({"出"});
    ASSERT_EQ(bill.lines().current_column(), "spmc");
    EXPECT_EQ(bill.tip.text(), "库存合计：2000") << "what is handed out is the mill's own";
    enter({"大米"});
    EXPECT_EQ(bill.tip.text(), "库存合计：400");
    EXPECT_EQ(rows_of(bill.lines(), "flag flag2 tzsl sl_js tzje"),
              QStringList({"兑入商品 代储加工 500 10 700", "兑出商品 成品 350 7 875"}));
    EXPECT_EQ(bill.total.text(), "875.00");
    save(bill, "是否打印兑换单据?");
    EXPECT_EQ(hands.take_notices(), QStringList());
    EXPECT_EQ(deposit_of("稻谷", "王农户"), 400);
    EXPECT_EQ(stock_of("稻谷"), 2500);
    EXPECT_EQ(stock_of("大米"), 50);
    EXPECT_EQ(receivable_of("王农户"), 0);
}

TEST_F(depot_bills, what_will_be_handed_out_follows_a_corrected_weight_unless_it_was_typed)
{
    bill_window *bill = &begin(exchange);
    enter({"稻谷", "500"});
    press(Qt::Key_Tab);
    press(Qt::Key_Backtab);
    enter({"出", "大米"});
    press(Qt::Key_Tab); // a line too many
    const auto type_into = [&](int row, const char *column, const char *typed) {
        bill->lines().setFocus();
        bill->lines().go_to(row, column);
        enter({typed});
        return rows_of(bill->lines(), "tzsl").join(' ') + " / " + bill->total.text();
    };
    EXPECT_EQ(type_into(0, "tzsl", "400"), "400 280 1 / 702.50");
    type_into(1, "tzsl", "300");
    type_into(1, "tzsl", "280");
    EXPECT_EQ(type_into(0, "tzsl", "500"), "500 280 1 / 702.50") << "typed, though it was the yield";
    const QString bh = bill->bill_number.text().section(' ', -1);
    save(*bill, "是否打印兑换单据?");
    bill = &open_as<bill_window>(exchange, bh);
    type_into(1, "spjj", "3");
    EXPECT_EQ(type_into(0, "tzsl", "300"), "300 280 1 / 842.50") << "it has been handed out";
}

TEST_F(depot_bills, what_will_be_handed_out_follows_the_first_grain_whichever_line_that_is)
{
    const line_kind &rules = find_kind("兑换粮食")->lines.front();
    datastore lines(rules.grid);
    const auto enter_into = [&](int row, const char *column, const value &typed) {
        enter_value({rules, lines, row}, column, typed);
        return rows_of(lines, "tzsl").join(' ');
    };
    for (int row = 0; row < 3; ++row) {
        add_line(rules, lines);
        enter_into(row, "flag", "兑出商品");
        enter_into(row, "spmc", row < 2 ? "大米" : "稻谷");
    }
    enter_into(2, "tzsl", 400);
    EXPECT_EQ(enter_into(2, "flag", "兑入商品"), "280 280 400") << "its weight was there before its direction";
    EXPECT_EQ(enter_into(0, "flag", "兑入商品"), "280 196 400") << "a slip";
    EXPECT_EQ(enter_into(0, "flag", "兑出商品"), "280 280 400");
}

TEST_F(depot_bills, an_empty_line_too_many_weighs_nothing)
{
    const line_kind &rules = find_kind("兑换粮食")->lines.front();
    datastore lines(rules.grid);
    for (int row = 0; row < 3; ++row)
        add_line(rules, lines);
    enter_value({rules, lines, 1}, "spmc", "稻谷");
    enter_value({rules, lines, 1}, "tzsl", 400);
    enter_value({rules, lines, 2}, "flag", "兑出商品");
    enter_value({rules, lines, 2}, "spmc", "大米");
    EXPECT_EQ(rows_of(lines, "tzsl"), QStringList({"1", "400", "280"}));
    lines.delete_row(1);
    enter_value({rules, lines, 1}, "spmc", "大米");
    EXPECT_EQ(rows_of(lines, "tzsl"), QStringList({"1", "0.7"})) << "it may still be named, and weigh 1";
}

TEST_F(depot_bills, the_yield_applies_once_to_what_is_handed_out)
{
    using cells = std::vector<std::pair<const char *, value>>;
    const cells grain{{"tzsl", 100}, {"spmc", "稻谷"}}, rice{{"flag", "兑出商品"}, {"spmc", "大米"}};
    const struct {
        std::vector<cells> lines;
        QStringList quantities;
    } cases[] = {
        {{grain, rice}, {"100 1", "70 1"}},
        {{grain, {{"tzsl", 40}}, rice}, {"100 1", "40 1", "70 1"}},
        {{rice}, {"0 1"}},
        {{grain, {{"spmc", "大米"}, {"zk", 90}, {"flag", "兑出商品"}}}, {"100 1", "70 0.9"}},
        {{grain, {{"spmc", "大米"}, {"tzsl", 65}, {"flag", "兑出商品"}}}, {"100 1", "65 1"}},
        {{grain, {{"tzsl", 65}, {"flag", "兑出商品"}, {"spbh", "大米号"}}}, {"100 1", "65 1"}},
    };
    const line_kind &rules = find_kind("兑换粮食")->lines.front();
    for (const auto &[typed, quantities] : cases) {
        datastore lines(rules.grid);
        for (const cells &each : typed) {
            const bill_line line{rules, lines, add_line(rules, lines)};
            for (const auto &[column, v] : each)
                enter_value(line, column, v);
        }
        EXPECT_EQ(rows_of(lines, "tzsl zk"), quantities);
    }
}

TEST_F(depot_bills, each_has_its_paper)
{
    const struct {
        int entry;
        QStringList shown, not_shown;
    } cases[] = {
        {12, {"代储入库单", "王农户", "肆仟贰佰元整", "实收金额：30.00"}, {"加工方式"}},
        {24, {"代储收购单", "壹仟肆佰元整", "实付金额：1000.00"}, {"-1000", "-1400", "取粮"}},
        {25, {"取粮"}, {}},
        {26, {"兑换单据", "兑入商品", "代储加工", "壹仟伍佰元整"}, {"840.00", "2900"}},
    };
    paper_tray tray;
    for (const auto &[entry, shown, not_shown] : cases) {
        print_bill(story::bill(entry));
        ASSERT_FALSE(tray.jobs.empty());
        const QString paper = tray.jobs.back().pages().join("").remove(' ');
        for (const QString &text : shown + not_shown)
            EXPECT_EQ(paper.contains(text), shown.contains(text)) << text.toStdString() << paper.toStdString();
    }
}

}
