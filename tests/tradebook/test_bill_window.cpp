// Bills as operators enter and change them.
#include "core/bills/save_bill.h"
#include "core/directories/names.h"
#include "core/figures/debts.h"
#include "core/figures/stock.h"
#include "forms/bill_window.h"
#include "support/account_set.h"
#include "support/clock.h"
#include "support/reports.h"
#include "tradebook/kinds.h"
#include <QCalendarWidget>
#include <QScrollBar>
#include <QWindow>

namespace {

class bill_entry : public samples_test {
protected:
    static bill_window &open(const char *name, const QString &bh = {}) { return open_as<bill_window>(name, bh); }

    static void cell(bill_window &bill, const QString &column, const QString &text, Qt::Key end = Qt::Key_Return)
    {
        bill.lines().go_to(bill.lines().current_row(), column);
        bill.lines().setFocus();
        type_over(text);
        press(end);
    }

    void save(bill_window &bill, const char *print_question, bool next = false)
    {
        hands.expect("是否确认保存单据?", yes);
        hands.expect(print_question, no);
        if (next || bill.lines().changes())
            hands.expect("是否继续录入新单据?", next ? yes : no);
        bill.save_button.click();
    }

    static QString first_bill(const char *types)
    {
        return SQLCA.get("SELECT min(bh) FROM bill WHERE types = ? AND cac_name = :cac_name", types).text();
    }

    /// A purchase of one line, ready to be saved.
    static bill_window &open_purchase(const QString &supplier = "王家粮站")
    {
        bill_window &bill = open("w_ware_stock");
        bill.party.set_text(supplier);
        bill.add_button.click();
        cell(bill, "spmc", "玉米");
        return bill;
    }

    /// As its date, by its digits.
    static void choose_today(bill_window &bill)
    {
        bill.date.setFocus();
        for (const QChar digit : QDate::currentDate().toString("yyyyMMdd"))
            press(Qt::Key(digit.unicode()));
        press(Qt::Key_Return);
    }

    static QDate last_date()
    {
        return SQLCA.get("SELECT rq FROM bill WHERE cac_name = :cac_name ORDER BY id DESC LIMIT 1").moment().date();
    }

    static number owed_to(const QString &khmc)
    {
        return SQLCA.get("SELECT sum(ready_money) FROM payable WHERE khmc = ? AND cac_name = :cac_name", khmc)
            .num()
            .or_zero();
    }
};

TEST_F(bill_entry, a_sales_bill_needs_no_mouse)
{
    bill_window &bill = open("w_ware_sales");
    ASSERT_TRUE(bill.party.hasFocus()) << "the cursor stands where a bill begins";
    type("张三 "); // pinyin's second space
    for (int field = 0; field < 6; ++field)
        press(Qt::Key_Return);
    ASSERT_EQ(bill.lines().row_count(), 1) << "coming into the empty grid begins a line";
    EXPECT_EQ(bill.lines().current_column(), "spmc");
    const auto type_line = [](const char *name, const char *quantity, const char *price, Qt::Key end) {
        for (const char *text : {name, quantity, price}) {
            type(text);
            press(text == price ? end : Qt::Key_Return);
            QApplication::processEvents();
        }
    };
    type_line("玉米　", "800", "1.1", Qt::Key_Tab);
    ASSERT_EQ(bill.lines().row_count(), 2) << "Tab in the last line adds one";
    enter({"玉米 ", "1 ", "1"}); // over the same name and number
    EXPECT_EQ(rows_of(bill.lines(), "spmc xssl spsj"), QStringList({"玉米 800 1.1", "玉米 1 1"}));
    bill.lines().go_to(1, "spmc");
    type_line("大豆", "10", "2.5", Qt::Key_Return);
    EXPECT_EQ(bill.lines().text(0, "spbh") + bill.lines().text(1, "spbh"), "A-201A-301");
    EXPECT_EQ(bill.total.text(), "905.00");
    for (int cell = 0; cell < 20 && bill.lines().isAncestorOf(QApplication::focusWidget()); ++cell)
        press(Qt::Key_Return);
    ASSERT_TRUE(bill.paid.hasFocus()) << "Enter behind the last cell leads to the money";
    type("905");
    save(bill, "是否打印销售单?");
    EXPECT_EQ(hands.take_notices(), QStringList());
    EXPECT_EQ(receivable_of("张三"), 0);
    EXPECT_EQ(stock_of("玉米"), -800);
    EXPECT_EQ(find_window("w_ware_sales"), nullptr);

    // The next bills propose his latest price: by the bills' dates, not by the order in which they were typed.
    const struct {
        int days_later;
        const char *proposed, *price;
    } sales[] = {{1, "1.1", "1.3"}, {-5, "1.3", "1.2"}, {2, "1.3", "1.4"}};
    for (const auto &[days_later, proposed, price] : sales) {
        bill_window &next = open("w_ware_sales");
        next.party.set_text("张三");
        next.date.of_setdatetime(QDateTime::currentDateTime().addDays(days_later));
        next.add_button.click();
        cell(next, "spmc", "玉米");
        EXPECT_EQ(next.lines().text(0, "spsj"), proposed);
        cell(next, "spsj", price);
        save(next, "是否打印销售单?");
    }
}

TEST_F(bill_entry, books_what_stays_open)
{
    const struct {
        const char *window, *party, *question, *notice;
        const char *quantity, *paid;
        int receivable, payable;
    } cases[] = {
        {"w_ware_sales", "甲店", "是否打印销售单?", "销售款未收取，已计入应收帐款!", "100", "5", 100, 0},
        {"w_ware_sales", "乙店", "是否打印销售单?", "收款有结余，结余金额冲减应收帐款!", "100", "-125", -20, 0},
        {"w_ware_sales", "己店", "是否打印销售单?", "收款有结余，结余金额冲减应收帐款!", "-100", "5", -100, 0},
        {"w_ware_sales_reback", "丙店", "是否打印退货单?", "退货款未支付，已冲减应收帐款!", "100", "0", -105, 0},
        {"w_ware_stock", "丁站", "是否打印采购进货单?", "进货款未支付，已计入应付帐款!", "100", "3.004", 0, 90},
        {"w_ware_stock_reback", "戊站", "是否打印退货单?", "退货款未收取，已冲减应付帐款!", "100", "3", 0, -90},
    };
    for (const auto &[name, party, question, notice, quantity, paid, receivable, payable] : cases) {
        bill_window &bill = open(name);
        bill.party.set_text(party);
        bill.add_button.click();
        cell(bill, "spmc", "玉米");
        cell(bill, bill.lines().column("xssl") >= 0 ? "xssl" : "jhsl", quantity);
        bill.paid.setFocus(Qt::TabFocusReason);
        type(paid);
        save(bill, question);
        EXPECT_EQ(hands.take_notices(), QStringList(notice)) << name;
        EXPECT_EQ(receivable_of(party).text(), number(receivable).text()) << party;
        EXPECT_EQ(owed_to(party).text(), number(payable).text()) << party;
    }
}

TEST_F(bill_entry, proposes_no_name_that_was_renamed)
{
    rename_entry(directory::warehouse, "仓库", "东库", rename_reach::everywhere);
    rename_entry(directory::money_account, "现金", "钱柜", rename_reach::everywhere);
    bill_window &bill = open_purchase();
    EXPECT_EQ(bill.lines().text(0, "mdmc"), "东库");
    bill.paid.set_value(bill.lines().get(0, "zkje").num());
    save(bill, "是否打印采购进货单?");
    hands.take_notices();
    EXPECT_EQ(SQLCA.get("SELECT itemmc FROM bill WHERE cac_name = :cac_name").text(), "钱柜");

    bill_window &transfer = open("w_ware_stock_remove");
    transfer.add_button.click();
    EXPECT_EQ(transfer.lines().text(0, "mdmc") + transfer.lines().text(0, "mdmc2"), "东库");
}

TEST_F(bill_entry, a_next_bill_begins_clean)
{
    bill_window &bill = open_purchase("新粮站");
    const QString first = bill.bill_number.text();
    bill.paid.setFocus(Qt::TabFocusReason);
    type("1");
    save(bill, "是否打印采购进货单?", true);
    EXPECT_NE(bill.bill_number.text(), first);
    EXPECT_EQ(bill.paid.text() + bill.party.text() + bill.total.text(), "00.00");
    EXPECT_EQ(bill.lines().row_count(), 0);
    EXPECT_GE(bill.party.findText("新粮站"), 0) << "the party that the bill before made";
    EXPECT_TRUE(bill.close()) << "nothing to ask for";
}

TEST_F(bill_entry, a_day_is_todays_at_the_first_entry_unless_it_was_chosen)
{
    const auto enter_and_save = [this](bill_window &bill) {
        bill.party.set_text("张三");
        if (!bill.lines().row_count())
            bill.add_button.click();
        cell(bill, "spmc", "玉米");
        save(bill, "是否打印销售单?", true);
        hands.take_notices();
    };
    const struct {
        const char *in_the_evening;
        std::function<void(bill_window &)> use;
        int first, next; // days of the bills, counted from that evening
    } cases[] = {
        {"nothing", [](bill_window &) {}, 1, 1},
        {"Enter passes over it", [](bill_window &bill) { bill.date.setFocus(), press(Qt::Key_Return); }, 1, 1},
        {"a line", [](bill_window &bill) { bill.add_button.click(); }, 0, 1},
        {"the day before", [](bill_window &bill) { bill.date.setFocus(), press(Qt::Key_Down); }, -1, -1},
        {"a bill", enter_and_save, 1, 1},
        {"the same day", choose_today, 0, 0},
        {"the same day, and a bill", [&](bill_window &bill) { choose_today(bill), enter_and_save(bill); }, 0, 0},
        {"the same day in the calendar",
         [](bill_window &bill) { emit bill.date.calendarWidget()->clicked(bill.date.date()); }, 0, 0},
    };
    for (const auto &[in_the_evening, use, first, next] : cases) {
        SCOPED_TRACE(in_the_evening);
        const QDate evening = QDate::currentDate();
        bill_window &bill = open("w_ware_sales");
        bill.party.set_text("张三");
        use(bill);
        ++days_ahead;
        enter_and_save(bill);
        EXPECT_EQ(evening.daysTo(last_date()), first);
        EXPECT_EQ(evening.daysTo(bill.date.date()), next);
        EXPECT_TRUE(bill.close());
    }

    const auto mark_in_list = [] {
        press(Qt::Key_Down, Qt::AltModifier);
        press(Qt::Key_Down);
        EXPECT_TRUE(take_typed(*QApplication::activeWindow()));
    };
    for (const auto name_party : {+[] { type_over("张三"); }, +[] { press(Qt::Key_Down); }, +mark_in_list}) {
        bill_window &bill = open("w_ware_sales");
        ++days_ahead;
        name_party();
        EXPECT_EQ(bill.date.date(), QDate::currentDate()) << "before he passes it";
        bill.close();
    }
}

TEST_F(bill_entry, parts_of_names_and_double_clicks_open_lists)
{
    bill_window &bill = open("w_ware_sales");
    const auto choose = [&bill](QDialog &dialog) {
        dialog.show();
        QApplication::processEvents();
        press(Qt::Key_Return);
        bill.activateWindow();
        QApplication::processEvents();
        return dialog.result();
    };
    type("粮油店");
    hands.expect("w_client_pick", choose);
    press(Qt::Key_Return);
    EXPECT_EQ(bill.party.text(), "李家屯粮油店");
    bill.add_button.click();
    hands.expect("w_product_pick", choose);
    cell(bill, "spmc", "二等");
    EXPECT_EQ(bill.lines().text(0, "spmc") + bill.lines().text(0, "spbh"), "小麦 二等A-102");
    EXPECT_TRUE(bill.tip.isVisible());
    EXPECT_EQ(bill.tip.text(), "库存合计：6000") << "of the product, not of the keyword";
    bill.lines().go_to(0, "spmc");
    press(Qt::Key_Delete);
    hands.expect("w_product_pick", [&](QDialog &dialog) {
        EXPECT_FALSE(bill.tip.isVisible()) << "it goes with the name";
        return choose(dialog);
    });
    press(Qt::Key_Return);

    cell(bill, "spmc", "小麦 二等");
    bill.lines().go_to(0, "spsj");
    type_over("9");
    hands.expect("w_sale_price_history", [&](QDialog &dialog) {
        EXPECT_TRUE(bill.tip.isVisible());
        const int result = choose(dialog);
        EXPECT_FALSE(bill.tip.isVisible()) << "it goes when a dialog opens";
        return result;
    });
    QTest::mouseDClick(QApplication::focusWidget(), Qt::LeftButton); // the first click has put the editor there
    press(Qt::Key_Return);
    EXPECT_EQ(bill.total.text(), "1.28");
    bill.lines().go_to(0, "spdemo");
    QTest::mouseDClick(QApplication::focusWidget(), Qt::LeftButton);
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    bill.close();
}

TEST_F(bill_entry, a_scanned_barcode_names_its_product)
{
    SQLCA.execute("INSERT INTO barcode (cac_name, spmc, sptm) VALUES (:cac_name, '玉米', '690001'), "
                  "(:cac_name, '玉米', '690002'), (:cac_name, '玉米', '690003'), (:cac_name, '大豆', '690003')");
    SQLCA.execute("UPDATE product SET sptm = '690004' WHERE spmc = '大豆' AND cac_name = :cac_name");
    bill_window &bill = open("w_ware_sales");
    fill(bill.party, "张三");
    bill.add_button.click();
    enter({"690001", "5"});
    bill.add_button.click();
    for (const char *scanned : {"690002", "６９０００４"}) {
        type(scanned);
        press(Qt::Key_Tab);
    }
    hands.expect("w_product_pick", [](QDialog &) { return int(QDialog::Rejected); });
    enter({"690003"});
    EXPECT_EQ(rows_of(bill.lines(), "spmc xssl"), QStringList({"玉米 5", "玉米 1", "大豆 1", "690003 1"}))
        << "two have the last";
    SQLCA.execute("DELETE FROM barcode WHERE spmc = '大豆' AND cac_name = :cac_name");
    cell(bill, "spbh", "A-201");
    EXPECT_EQ(bill.lines().text(3, "spmc"), "玉米") << "the digits are a name, whoever has them as a barcode by now";
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    bill.close();
}

TEST_F(bill_entry, closes_when_the_day_has_no_number_left)
{
    bill_window &bill = open_purchase();
    SQLCA.execute("UPDATE account_sets SET bill_counter = '9999' WHERE cac_name = :cac_name");
    for (const auto &[question, reply] : {std::pair{"正在编辑的单据尚未保存，是否保存?", yes},
                                          {"是否确认保存单据?", yes},
                                          {"是否打印采购进货单?", no},
                                          {"是否继续录入新单据?", yes}})
        hands.expect(question, reply);
    EXPECT_TRUE(bill.close());
    EXPECT_EQ(hands.take_notices().last(), "当日开票单号超出设定范围!");
    EXPECT_EQ(find_window("w_ware_stock"), nullptr);
}

TEST_F(bill_entry, closes_when_the_next_number_cannot_be_stored)
{
    bill_window &bill = open_purchase();
    refuse_writes("UPDATE ON account_sets");
    save(bill, "是否打印采购进货单?", true);
    EXPECT_EQ(hands.take_notices().last(), "不能取得新的单据编号!");
    EXPECT_EQ(find_window("w_ware_stock"), nullptr) << "or the saved bill would be typed again";
    EXPECT_EQ(stock_of("玉米"), 1);
}

TEST_F(bill_entry, takes_no_number_that_an_account_transfer_has)
{
    SQLCA.execute("INSERT INTO account_transfer (cac_name, bh) VALUES (:cac_name, ?)",
                  QDate::currentDate().toString("yyyyMMdd-0001"));
    EXPECT_EQ(open_window("w_ware_sales"), nullptr);
    EXPECT_TRUE(hands.take_notices().value(0).startsWith("检测到新增单据编号已经存在"));
}

TEST_F(bill_entry, an_edit_window_opens_only_a_saved_bill_of_its_kind)
{
    for (const QString &bh : {first_bill("销售"), QString(), QString("没有")}) {
        EXPECT_EQ(open_window("w_ware_stock_modify", bh), nullptr) << bh.toStdString();
        EXPECT_EQ(hands.take_notices().size(), 1);
    }
}

TEST_F(bill_entry, another_bill_keeps_nothing_of_the_one_before)
{
    // The window of a kind that has one class for new and saved bills.
    static bill_kind both = kinds::purchase;
    both.new_window = both.edit_window = "";
    bill_window bill(both);
    bill.load(first_bill("进货"));
    bill.date.of_setdatetime(QDateTime({2020, 1, 1}, {8, 0}));
    bill.lines().list("spmc").filter("splb = '成品'");
    bill.load("");
    EXPECT_EQ(bill.date.date(), QDate::currentDate());
    bill.lines().list("spmc").filter("splb = '成品'");
    bill.load(first_bill("进货"));
    EXPECT_EQ(bill.lines().list("spmc").row_count(), 5);

    bill_window &sale = open("w_ware_sales_modify", first_bill("销售"));
    sale.lines().go_to(1, "zkje");
    sale.delete_button.click();
    sale.memo.setFocus();
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    open("w_ware_sales_modify", SQLCA.get("SELECT max(bh) FROM bill WHERE types = '销售'").text());
    sale.lines().setFocus(Qt::TabFocusReason);
    EXPECT_EQ(sale.lines().current_column(), "spmc") << "not where a line of the other was deleted";
}

TEST_F(bill_entry, enter_in_the_date_of_a_saved_bill_changes_nothing)
{
    bill_window &bill = open("w_ware_sales_modify", first_bill("销售"));
    bill.date.setFocus(Qt::TabFocusReason);
    press(Qt::Key_Return);
    QApplication::processEvents();
    EXPECT_TRUE(bill.close());
}

TEST_F(bill_entry, loses_nothing_that_was_typed_or_paid)
{
    const QString bh = first_bill("销售");
    bill_window &bill = open("w_ware_sales_modify", bh);
    bill.paid.setFocus(Qt::TabFocusReason);
    press(Qt::Key_Return);
    bill.party.setFocus(Qt::TabFocusReason);
    type("新客户");
    hands.expect("正在编辑的单据尚未保存，是否保存?", [&bill](QDialog &) {
        QCloseEvent again;
        QApplication::sendEvent(bill.windowHandle(), &again);
        EXPECT_FALSE(again.isAccepted()) << "the title bar's button, behind the question";
        return int(QMessageBox::Cancel);
    });
    EXPECT_FALSE(bill.close()) << "a party that was typed but not left is a change, and Escape leads back";
    ASSERT_TRUE(bill.isVisible());
    hands.expect("正在编辑的单据尚未保存，是否保存?", yes);
    hands.expect("是否确认保存单据?", QMessageBox::Cancel);
    ASSERT_FALSE(bill.close()) << "also from the second question";
    save(bill, "是否重新打印销售单");
    EXPECT_EQ(load_bill(bh)->khmc + load_bill(bh)->settled.text(), "新客户2140");
}

TEST_F(bill_entry, asks_about_its_changes_in_front_of_the_window_that_wants_it_gone)
{
    bill_window &bill = open("w_ware_sales_modify", first_bill("销售"));
    bill.delete_button.click();
    const std::function<void(window &)> demands[] = {[](window &other) { close_other_windows(other); },
                                                     [](window &) { open_window("w_ware_sales_modify", "another"); }};
    for (const auto &demand : demands) {
        window &other = open_as<window>("w_about");
        hands.expect("正在编辑的单据尚未保存，是否保存?", [&bill](QDialog &box) {
            EXPECT_EQ(box.parentWidget(), &bill);
            EXPECT_EQ(box.windowTitle(), bill.windowTitle());
            return int(QMessageBox::Cancel);
        });
        demand(other);
        QApplication::processEvents();
        EXPECT_EQ(QApplication::activeWindow(), &bill);
    }
}

TEST_F(bill_entry, refuses_what_is_missing_and_keeps_the_bill)
{
    bill_window &bill = open("w_ware_sales");
    bill.add_button.click();
    bill.save_button.click();
    button_in(bill, "客户往来").click();
    EXPECT_EQ(hands.take_notices(), QStringList(3, "先选择客户名称!"));
    bill.party.set_text("张三");
    hands.expect("是否确认保存单据?", yes);
    bill.save_button.click();
    EXPECT_EQ(hands.take_notices(), QStringList("请添加商品信息!"));
    bill.add_button.click();
    hands.expect("正在编辑的单据尚未保存，是否保存?", yes);
    hands.expect("是否确认保存单据?", yes);
    EXPECT_FALSE(bill.close()) << "a refused save keeps the window";
    EXPECT_EQ(hands.take_notices().size(), 1);

    cell(bill, "spmc", "玉米");
    refuse_writes("INSERT ON money_journal");
    hands.expect("是否确认保存单据?", yes);
    bill.save_button.click();
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    accept_writes();
    EXPECT_EQ(bill.lines().row_count(), 1);
    bill.paid.setFocus(Qt::TabFocusReason);
    type("1.05");
    save(bill, "是否打印销售单?");
    EXPECT_EQ(receivable_of("张三"), 0);
}

TEST_F(bill_entry, a_saved_bill_is_changed_and_posted_anew)
{
    const QString bh = first_bill("销售");
    const QString party = SQLCA.get("SELECT khmc FROM bill WHERE bh = ?", bh).text();
    const number before = receivable_of(party), paid = SQLCA.get("SELECT ready_money FROM bill WHERE bh = ?", bh).num();
    bill_window &bill = open("w_ware_sales_modify", bh);
    ASSERT_EQ(bill.lines().row_count(), 2);
    EXPECT_EQ(bill.party.text(), party);
    EXPECT_EQ(bill.paid.text(), paid.text());
    EXPECT_TRUE(bill.may_close()) << "nothing changed yet";

    cell(bill, "xssl", "2000");
    EXPECT_EQ(bill.total.text(), "3420.00");
    bill.delete_button.click();
    hands.expect("是否确认保存单据?", yes);
    hands.expect("是否重新打印销售单", no);
    bill.save_button.click();
    hands.take_notices();
    EXPECT_EQ(receivable_of(party).text(), (before - 2140 + 860).text());
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM bill_line WHERE bh = ? AND cac_name = :cac_name", bh).integer(), 1);

    bill_window &again = open("w_ware_sales_modify", bh);
    QTest::mouseClick(again.party.lineEdit(), Qt::LeftButton, {}, {again.party.lineEdit()->width() - 4, 8});
    type("王家");
    EXPECT_EQ(again.party.text(), "王家") << "in place of the name that stood there";
    fill(again.memo, "改");
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    EXPECT_TRUE(again.close()) << "a changed header is a change";
}

TEST_F(bill_entry, what_is_typed_after_a_deletion_goes_into_no_other_line)
{
    bill_window &bill = open_purchase();
    press(Qt::Key_Tab);
    cell(bill, "jhsl", "5", Qt::Key_Tab); // a line too many
    bill.delete_button.click();
    QTest::keyClicks(QApplication::focusWidget(), "dadou");
    enter({""});
    EXPECT_EQ(rows_of(bill.lines(), "spmc jhsl"), QStringList({"玉米 1", "玉米 5"}));
    press(Qt::Key_Up);
    EXPECT_EQ(bill.lines().current_row(), 1) << "first into the line that is shown as the current one";
    EXPECT_EQ(bill.lines().current_column(), "spmc");
    bill.delete_button.click();
    bill.memo.setFocus();
    QTest::mouseClick(bill.lines().viewport(), Qt::LeftButton, {}, bill.lines().viewport()->rect().bottomLeft());
    press(Qt::Key_7);
    EXPECT_EQ(bill.lines().current_column(), "") << "nor after a click below the lines";
    bill.memo.setFocus();
    for (int field = 0; field < 40 && !bill.paid.hasFocus(); ++field)
        press(Qt::Key_Return);
    EXPECT_TRUE(bill.paid.hasFocus()) << "Enter still leads through the bill";
    bill.lines().setFocus(Qt::TabFocusReason);
    press(Qt::Key_Tab);
    enter({"大豆"});
    EXPECT_EQ(rows_of(bill.lines(), "spmc jhsl"), QStringList({"玉米 1", "大豆 1"})) << "Tab on the last line adds one";
    press(Qt::Key_Tab);
    bill.lines().go_to(0);
    bill.delete_button.click();
    press(Qt::Key_Tab);
    EXPECT_EQ(bill.lines().row_count(), 3) << "so does Tab where no cell is current";
    while (bill.lines().row_count())
        bill.delete_button.click();
    QTest::keyClicks(QApplication::focusWidget(), "ym");
    enter({"", ""});
    EXPECT_TRUE(bill.lines().hasFocus()) << "nor into the money";
    press(Qt::Key_Tab);
    EXPECT_EQ(bill.lines().row_count(), 1);
    bill.delete_button.click();
    bill.memo.setFocus();
    bill.lines().setFocus(Qt::TabFocusReason);
    EXPECT_EQ(bill.lines().row_count(), 1) << "coming into the emptied grid begins a line";
}

TEST_F(bill_entry, of_two_lines_too_many_the_one_that_is_left_is_typed_in)
{
    const struct {
        const char *entered; // in the line that is left
        const char *lines;
    } cases[] = {
        {"", "玉米 1,新货 1"}, {"玉米", "玉米 1,玉米 1"}, {"大豆", "玉米 1,大豆 1"}, {"新品", "玉米 1,新品 1"}};
    for (const auto &[entered, lines] : cases) {
        SCOPED_TRACE(entered);
        bill_window &bill = open("w_ware_sales");
        bill.party.set_text("张三");
        bill.add_button.click();
        enter({"玉米"});
        press(Qt::Key_Tab);
        if (*entered)
            enter({entered});
        press(Qt::Key_Tab);
        bill.delete_button.click();
        if (bill.lines().current_column() == "spmc")
            enter({"新货"});
        EXPECT_EQ(rows_of(bill.lines(), "spmc xssl").join(','), lines);
        hands.expect("正在编辑的单据尚未保存，是否保存?", no);
        bill.close();
        QApplication::processEvents();
    }
}

TEST_F(bill_entry, escape_closes_only_what_has_nothing_unsaved)
{
    bill_window &bill = open_purchase();
    press(Qt::Key_Escape);
    EXPECT_TRUE(bill.isVisible()) << "a question would be answered by whoever types on";
    bill.party.setFocus();
    type_over("丙店");
    press(Qt::Key_Escape);
    type("乙店");
    EXPECT_EQ(bill.party.text(), "乙店") << "he has taken the other back";
    bill.delete_button.click();
    bill.close_button.setFocus();
    press(Qt::Key_Escape);
    EXPECT_TRUE(bill.isVisible());
    for (const auto &[name, bh] : {std::pair{"w_ware_sales", QString()}, {"w_ware_sales_modify", first_bill("销售")}}) {
        open(name, bh);
        press(Qt::Key_Escape);
        EXPECT_EQ(find_window(name), nullptr);
    }
    bill_window &given_up = open("w_ware_sales");
    const QDate chosen = QDate::currentDate().addDays(-3);
    given_up.date.setDate(chosen);
    enter({"丁店", ""});
    press(Qt::Key_Escape);
    open("w_ware_sales");
    enter({"乙店"});
    EXPECT_EQ(given_up.party.text(), "乙店") << "from the panel he means a new bill";
    given_up.add_button.click();
    press(Qt::Key_Escape);
    open("w_ware_sales");
    type("丙店");
    EXPECT_EQ(given_up.party.text(), "丙店") << "a line in which nothing was entered is none";
    given_up.add_button.click();
    press(Qt::Key_Escape);
    type("小麦 二等");
    open("w_ware_sales");
    EXPECT_EQ(given_up.lines().text(0, "spmc"), "小麦 二等") << "he has gone on";
    EXPECT_EQ(given_up.date.date(), chosen) << "of the same day, as after a save";
}

TEST_F(bill_entry, a_longer_total_pushes_no_button_away_from_its_click)
{
    bill_window &bill = open("w_ware_sales");
    enter({"张三"});
    bill.add_button.click();
    enter({"小麦 二等"});
    type("1234567");
    QApplication::processEvents();
    const QPoint save(bill.save_button.mapTo(&bill, bill.save_button.rect().bottomRight()) - QPoint(4, 4));
    QTest::mousePress(bill.windowHandle(), Qt::LeftButton, {}, save);
    QApplication::processEvents();
    hands.expect("是否确认保存单据?", no);
    QTest::mouseRelease(bill.windowHandle(), Qt::LeftButton, {}, save);
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    bill.close();
}

TEST_F(bill_entry, escape_leads_back_to_what_was_just_entered)
{
    bill_window &bill = open("w_ware_sales");
    bill.account.set_items({"现金", "农行"});
    const struct {
        const char *entered;
        QWidget &in;
        std::function<void()> typing;
        QWidget &leads_to;
    } cases[] = {
        {"a name", bill.party, [] { enter({"丁店"}); }, bill.party},
        {"the same name again", bill.party, [] { enter({"丁店"}); }, bill.party},
        {"a name, and it stays", bill.party, [] { enter({"丁店"}), press(Qt::Key_Escape), enter({""}); }, bill.party},
        {"a name, then a look at another window", bill.party,
         [&] {
             enter({"丁店"}), open_as<window>("w_about").close(), bill.activateWindow(), QApplication::processEvents();
         },
         bill.party},
        {"a name, then Shift", bill.party, [] { enter({"丁店"}), press(Qt::Key_Shift); }, bill.party},
        {"a name from the list", bill.account, [] { press(Qt::Key_Down), enter({""}); }, bill.account},
        {"a day", bill.date, [] { press(Qt::Key_2), press(Qt::Key_Return); }, bill.date},
        {"the same day again", bill.date, [] { press(Qt::Key_2), press(Qt::Key_Return); }, bill.date},
        {"nothing", bill.account, [] { enter({""}); }, bill.memo},
        {"then a key", bill.party, [] { enter({"丁店"}), press(Qt::Key_Up); }, bill.date},
        {"then a word", bill.account, [] { enter({"农行"}), type("备"), press(Qt::Key_Escape); }, bill.memo},
        {"then another field", bill.party, [&] { enter({"丁店"}), bill.memo.setFocus(), bill.date.setFocus(); },
         bill.date},
        {"nothing the second time", bill.party,
         [&] { enter({"丁店"}), bill.memo.setFocus(), bill.party.setFocus(), enter({""}); }, bill.date}};
    for (const auto &[entered, in, typing, leads_to] : cases) {
        in.setFocus(Qt::TabFocusReason);
        typing();
        press(Qt::Key_Escape);
        ASSERT_TRUE(bill.isVisible());
        EXPECT_EQ(QApplication::focusWidget(), &leads_to) << entered;
    }
    EXPECT_TRUE(bill.close()) << "without a question";
}

TEST_F(bill_entry, a_field_that_is_entered_again_is_typed_over)
{
    bill_window &bill = open("w_ware_sales");
    enter({"甲店"});
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_TRUE(bill.party.hasFocus()) << "and not the month";
    type("乙");
    press(Qt::Key_K, Qt::AltModifier);
    type("丙店");
    EXPECT_EQ(bill.party.text(), "丙店");
    press(Qt::Key_R, Qt::AltModifier);
    press(Qt::Key_1);
    press(Qt::Key_R, Qt::AltModifier);
    press(Qt::Key_3);
    press(Qt::Key_P, Qt::AltModifier);
    EXPECT_EQ(bill.date.date().day(), 3);
    type("3");
    press(Qt::Key_P, Qt::AltModifier);
    type("26");
    EXPECT_EQ(bill.paid.text(), "26");
    bill.add_button.click();
    enter({"玉米"});
    bill.lines().go_to(0, "spdemo");
    type("12");
    QTest::mouseClick(bill.lines().viewport(), Qt::LeftButton, {}, bill.lines().viewport()->rect().bottomLeft());
    type("3");
    EXPECT_TRUE(bill.take_typed());
    EXPECT_EQ(bill.lines().text(0, "spdemo"), "3");

    bill_window &transfer = open("w_ware_stock_remove");
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_TRUE(transfer.date.hasFocus()) << "before its first field is the button that deletes";
}

TEST_F(bill_entry, whoever_looks_through_the_lines_types_on_where_he_was)
{
    bill_window &bill = open_as<bill_window>("w_ware_sales");
    fill(bill.party, "张三");
    bill.add_button.click();
    bill.lines().go_to(0, "xssl");
    QWidget *cell = QApplication::focusWidget();
    QWidget &heading = *bill.lines().findChild<QHeaderView *>()->viewport();
    const auto click = [&](QWidget &on) {
        QTest::mouseClick(bill.windowHandle(), Qt::LeftButton, {}, on.mapTo(&bill, on.rect().center()));
    };
    for (QWidget *beside : {static_cast<QWidget *>(bill.lines().horizontalScrollBar()), &heading})
        for (QWidget *from :
             std::initializer_list<QWidget *>{&bill.paid, &bill.memo, cell, &bill.date, &bill.account}) {
            from->setFocus(Qt::TabFocusReason);
            click(*beside);
            const bool would_choose = from == &bill.date || from == &bill.account; // by the arrow keys
            EXPECT_EQ(QApplication::focusWidget(), would_choose ? cell : from);
        }
    for (QWidget *amount : std::initializer_list<QWidget *>{&bill.paid, cell}) {
        click(*amount);
        for (const char *typed : {"480", "490"}) {
            QTest::keyClicks(amount, typed);
            EXPECT_EQ(amount->property("text"), typed);
            click(heading);
        }
        EXPECT_EQ(bill.lines().text(0, "xssl"), amount == cell ? "490" : "1") << "the total that he sees counts it";
        press(Qt::Key_Return);
        press(Qt::Key_Escape);
        EXPECT_TRUE(amount->hasFocus() && bill.lines().current_column() == "xssl") << "he takes it back";
        click(*amount);
        QTest::keyClicks(amount, "490");
        EXPECT_EQ(amount->property("text"), "490") << "he has come back to correct it";
        EXPECT_TRUE(bill.take_typed());
        click(heading);
        press(Qt::Key_A, Qt::ControlModifier);
        QTest::keyClicks(amount, "490");
        click(*amount);
        QTest::keyClicks(amount, "0");
        EXPECT_EQ(amount->property("text").toString().size(), 4) << "this one he hasn't looked away from";
    }
    bill.paid.setFocus(Qt::TabFocusReason);
    click(*bill.lines().viewport());
    EXPECT_EQ(QApplication::focusWidget(), cell);
    bill.lines().go_to(0, "spmc");
    QWidget *name = QApplication::focusWidget();
    for (const auto &[typed, shown] : {std::pair{"小", "小"}, {"麦", "小麦"}}) {
        type(typed);
        click(heading);
        EXPECT_EQ(line_of(name)->text(), shown) << "a name may be half typed";
    }
    click(*name);
    type("玉米");
    EXPECT_EQ(line_of(name)->text(), "玉米");

    bill_window &two_grids = open_as<bill_window>("w_production_bill");
    two_grids.memo.setFocus(Qt::TabFocusReason);
    QWidget &second = *two_grids.lines(1).findChild<QHeaderView *>()->viewport();
    QTest::mouseClick(two_grids.windowHandle(), Qt::LeftButton, {}, second.mapTo(&two_grids, second.rect().center()));
    two_grids.add_button.click();
    EXPECT_EQ(two_grids.lines(1).row_count(), 1);
}

TEST_F(bill_entry, the_second_half_of_a_double_click_does_nothing)
{
    bill_window &bill = open("w_ware_sales");
    fill(bill.party, "张三");
    const QPoint add = bill.add_button.geometry().center();
    QTest::mouseDClick(bill.windowHandle(), Qt::LeftButton, {}, add);
    EXPECT_EQ(bill.lines().row_count(), 1);
    type("玉米");
    EXPECT_TRUE(bill.take_typed());
    EXPECT_EQ(bill.lines().text(0, "spmc"), "玉米");
    QTest::mouseClick(bill.windowHandle(), Qt::LeftButton, {}, add);
    EXPECT_EQ(bill.lines().row_count(), 2);

    bill.lines().go_to(0, "mdmc"); // a double click there opens the stock by warehouse, but not one on its arrow
    QWidget *cell = QApplication::focusWidget();
    QTest::mouseDClick(bill.windowHandle(), Qt::LeftButton, {},
                       cell->mapTo(&bill, QPoint(cell->width() - 8, cell->height() / 2)));
    EXPECT_TRUE(cell->findChild<suggestions *>()->isVisible());

    for (auto &[field, list] :
         {std::pair<QWidget &, QAbstractItemView *>{bill.party, bill.party.findChild<suggestions *>()},
          {bill.date, bill.date.calendarWidget()->findChild<QAbstractItemView *>()}}) {
        field.setFocus(Qt::TabFocusReason);
        press(Qt::Key_Down, Qt::AltModifier);
        const QModelIndex line = list->model()->index(2, list->model()->columnCount() / 2);
        const QPoint place = list->viewport()->mapToGlobal(list->visualRect(line).center());
        quick_click(*list->window(), place);
        EXPECT_FALSE(list->isVisible());
        quick_click(bill, place + QPoint(4, 4));
        EXPECT_TRUE(field.hasFocus()) << "what lies behind it isn't meant";
        quick_click(bill, place + QPoint(4, 14));
        EXPECT_FALSE(field.hasFocus()) << "this click is one of its own";
    }

    QCalendarWidget &calendar = *bill.date.calendarWidget();
    const QPoint arrow = bill.mapToGlobal(bill.date.geometry().center() + QPoint(bill.date.width() / 2 - 8, 0));
    quick_click(bill, arrow);
    quick_click(*calendar.window(), arrow); // open by now, it gets the second half, as on the screen
    const int month = calendar.monthShown();
    auto *next_month = calendar.findChild<QWidget *>("qt_calendar_nextmonth");
    for (int twice = 0; twice < 2; ++twice)
        quick_click(*calendar.window(), next_month->mapToGlobal(next_month->rect().center()));
    EXPECT_EQ(calendar.monthShown(), (month + 1) % 12 + 1) << "it is still open";
    calendar.window()->setAttribute(Qt::WA_NoMouseReplay); // as on X11
    quick_click(*calendar.window(), bill.mapToGlobal(add));
    QApplication::processEvents();
    EXPECT_EQ(bill.lines().row_count(), 3) << "a click beside it is for what lies there";
}

TEST_F(bill_entry, its_own_number_tells_a_line_nothing_new)
{
    for (const bool saved : {false, true}) {
        bill_window &bill = saved ? open("w_ware_stock_modify", first_bill("进货")) : open_purchase();
        const QString spbh = bill.lines().text(0, "spbh");
        cell(bill, "spjj", "1.57");
        for (const QString &number : {QString("别的"), spbh.toLower()})
            cell(bill, "spbh", number);
        EXPECT_EQ(bill.lines().text(0, "spbh") + bill.lines().text(0, "spjj"), spbh + "1.57");
    }
    SQLCA.execute("UPDATE product SET spmc = spmc || '二等' WHERE cac_name = :cac_name");
    bill_window &sale = open("w_ware_sales_modify", first_bill("销售"));
    cell(sale, "spmc", sale.lines().text(0, "spmc")); // a list to choose from would lead away from the saved product
}

TEST_F(bill_entry, a_line_added_to_a_saved_sale_gets_the_present_cost)
{
    const QString bh = first_bill("销售");
    SQLCA.execute("UPDATE bill_line SET xscb = 1, mdmc = '借用仓' WHERE bh = ? AND cac_name = :cac_name", bh);
    bill_window &bill = open("w_ware_sales_modify", bh);
    bill.add_button.click();
    enter({"", "3", "90"});
    bill.lines().go_to(1, "xssl");
    enter({"20"});
    for (int row = 0; row < 3; ++row) {
        bill.lines().go_to(row, "spmc");
        press(Qt::Key_Return);
    }
    EXPECT_EQ(rows_of(bill.lines(), "xssl spsj xscb"), QStringList({"1000 1.28 1", "20 86 1", "3 90 71.5"}))
        << "saved lines keep their cost, and a second Enter keeps the typed price";
    EXPECT_EQ(bill.lines().text(2, "mdmc"), "借用仓") << "nor is anything else looked up anew";

    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    bill.close();
    SQLCA.execute("UPDATE bill_line SET spmc = '代销商品' WHERE bh = ? AND cac_name = :cac_name", bh);
    bill_window &unbought = open("w_ware_sales_modify", bh);
    unbought.add_button.click();
    EXPECT_EQ(unbought.lines().text(2, "xscb"), "1") << "goods that were never bought have no other cost";
}

TEST_F(bill_entry, an_unsaved_bill_goes_where_the_catalogue_took_the_saved_ones)
{
    bill_window &bill = open_purchase();
    const QString colour = bill.lines().text(0, "spys");
    bill.add_button.click();
    cell(bill, "spmc", "玉米");
    cell(bill, "spbh", "新品");
    cell(bill, "splb", "原粮"); // as it stood there
    bill.add_button.click();    // repeats the line above
    SQLCA.execute("INSERT INTO bill_line (cac_name, bh, types, spmc, spys) "
                  "VALUES (:cac_name, '期初库存', '期初库存', '玉米', ?)",
                  colour);
    SQLCA.execute(
        "UPDATE product SET spbh = 'Y-1', splb = '杂粮', spys = '白' WHERE spmc = '玉米' AND cac_name = :cac_name");
    SQLCA.execute("UPDATE bill_line SET spbh = 'Y-1', splb = '杂粮' WHERE spmc = '玉米' AND cac_name = :cac_name");
    rename_entry(directory::product, "玉米", "苞米", rename_reach::everywhere);
    bill.add_button.click();
    cell(bill, "spmc", "玉米", Qt::Key_Up); // a new product of the former name
    const QString bh = bill.line(0, 0).bh, columns = "spmc spbh splb spys", typed = "苞米 新品 原粮 " + colour;
    hands.expect("是否确认保存单据?", yes);
    bill.save_button.click();
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_FALSE(load_bill(bh));
    const QStringList shown = rows_of(bill.lines(), columns);
    EXPECT_EQ(shown, QStringList({"苞米 Y-1 杂粮 " + colour, typed, typed, "玉米 -- -- " + colour}))
        << "the colour stays, for the saved bills have kept it";

    rename_entry(directory::product, "苞米", "陈玉米", rename_reach::everywhere);
    hands.expect("是否确认保存单据?", yes);
    bill.save_button.click();
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!")) << "a line follows more than once";
    save(bill, "是否打印采购进货单?");
    EXPECT_EQ(rows_of(open(kinds::purchase.edit_window, bh).lines(), columns),
              QStringList(shown).replaceInStrings("苞米", "陈玉米"));
    EXPECT_FALSE(product_exists("苞米"));
}

TEST_F(bill_entry, who_changes_a_bill_signs_it_as_its_kind_wants)
{
    SQLCA.execute("UPDATE bill SET empname = '王敏', ywy = '赵国强' WHERE cac_name = :cac_name");
    const std::pair<const bill_kind *, QString> persons[] = {{&kinds::sales, "王敏/系统管理员"},
                                                             {&kinds::customer_return, "王敏/系统管理员"},
                                                             {&kinds::purchase, "系统管理员/赵国强"},
                                                             {&kinds::supplier_return, "王敏/赵国强"}};
    for (const auto &[kind, shown] : persons) {
        const bill_window &bill = open(kind->edit_window, first_bill(kind->types));
        EXPECT_EQ(bill.operator_name.text() + "/" + bill.handler.text(), shown) << kind->types;
    }
}

TEST_F(bill_entry, costs_stay_hidden_without_the_right)
{
    hide_costs();
    const datawindow &stock = open("w_ware_stock").lines(), &sales = open("w_ware_sales").lines();
    for (const char *column : {"spjj", "ysje", "ysje_t"})
        EXPECT_FALSE(stock.is_visible(*stock.shown().find(column))) << column;
    EXPECT_FALSE(sales.is_visible(*sales.shown().find("xscb")));
    EXPECT_TRUE(sales.is_visible(*sales.shown().find("spsj")));
}

}
