// Receipts and payments as operators enter, change and print them.
#include "core/bills/cash_bills.h"
#include "forms/record_form.h"
#include "print/bill.h"
#include "print/papers.h"
#include "runtime/window/date_picker.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/typed_field.h"
#include "support/clock.h"
#include "support/list_window.h"
#include "support/paper.h"

namespace {

class cash_bills : public list_window_test {
protected:
    record_form &bill() { return static_cast<record_form &>(*shown); }

    void expect_save(QMessageBox::StandardButton next = no, QMessageBox::StandardButton print = no)
    {
        hands.expect("是否确认保存单据?", yes);
        hands.expect(name == "w_finance_income" ? "是否打印收款单?" : "是否打印付款单?", print);
        if (print == yes)
            hands.expect("w_printchoose", accept_dialog);
        hands.expect("是否继续录入新单据?", next);
    }

    /// From the party field on, by keyboard.
    void type_bill(const QString &party, const QString &kind, const QString &due, const QString &paid)
    {
        enter({party});
        for (int step = 0; step < 5 && static_cast<QComboBox &>(bill().field("types")).currentText() != kind; ++step)
            press(Qt::Key_Down);
        enter({"", due, paid});
    }

    static QString posted(const QString &table) { return stored(table, "ready_money").join(','); }
    static QString money()
    {
        return SQLCA.get("SELECT sum(ready_money) FROM money_move WHERE cac_name = :cac_name").text();
    }
};

TEST_F(cash_bills, their_kind_may_be_typed)
{
    open("w_finance_income");
    auto &kind = static_cast<drop_down &>(bill().field("types"));
    const auto *list = kind.findChild<suggestions *>();
    kind.setFocus(Qt::TabFocusReason);
    for (const auto &[key, chosen] : {std::pair{Qt::Key_End, "其他收入"}, {Qt::Key_Home, "营业收入"}}) {
        press(key);
        EXPECT_EQ(kind.text(), chosen);
    }
    for (const auto &[typed, chosen] : {std::pair{"收回欠款", "收回欠款"}, {"其他", "其他收入"}, {" ", "其他收入"}}) {
        fill(kind, typed);
        EXPECT_EQ(kind.text(), chosen);
    }
    kind.setFocus(Qt::TabFocusReason);
    type("收回欠款");
    press(Qt::Key_Down);
    EXPECT_EQ(kind.text(), "收回欠款") << "as typed";
    press(Qt::Key_Tab);
    for (const char *no_kind : {"shouhui", "收入"}) {
        kind.setFocus(Qt::TabFocusReason);
        type(no_kind);
        press(Qt::Key_Return);
        EXPECT_TRUE(kind.hasFocus()) << "none has the first one, and two have the second";
        EXPECT_FALSE(bill().take_typed());
        press(Qt::Key_Escape);
        EXPECT_TRUE(bill().take_typed());
        EXPECT_EQ(kind.text(), "收回欠款");
    }
    press(Qt::Key_Backspace);
    press(Qt::Key_Down);
    EXPECT_EQ(kind.text(), "预收货款");
    press(Qt::Key_Space);
    EXPECT_TRUE(list->isVisible());
    press(Qt::Key_Tab);
    QTest::mouseClick(kind.lineEdit(), Qt::LeftButton);
    EXPECT_TRUE(list->isVisible());
    press(Qt::Key_Tab);
}

TEST_F(cash_bills, each_kind_posts_and_tells_where_the_amount_went)
{
    const struct {
        bool receipt;
        const char *kind, *due, *paid, *money, *receivable, *payable, *party_kind, *notice;
    } cases[] = {
        {true, "营业收入", "100", "", "100", "", "", "收支科目", ""},
        {true, "营业收入", "100", "60", "60", "40", "", "收支科目", "结余金额已计入应收帐款!"},
        {true, "其他收入", "60", "100", "100", "-40", "", "收支科目", "结余金额已冲减应收帐款!"},
        {true, "其他收入", "-60", "", "-60", "", "", "收支科目", ""},
        {true, "营业收入", "-60", "-60", "-60", "", "", "收支科目", ""},
        {true, "其他收入", "-60", "0", "0", "-60", "", "收支科目", "结余金额已冲减应收帐款!"},
        {true, "其他收入", "100.004", "100.001", "100", "", "", "收支科目", ""},
        {true, "借入款项", "1000", "600", "600", "", "600", "供货商", "借款已计入应付帐款!"},
        {true, "收回欠款", "", "-70", "-70", "70", "", "客户", "收款已冲减应收帐款!"},
        {true, "预收货款", "80", "", "80", "-80", "", "客户", "收款已冲减应收帐款!"},
        {false, "营业费用", "", "80", "-80", "", "", "收支科目", ""},
        {false, "营业费用", "", "-80", "80", "", "", "收支科目", ""},
        {false, "营业费用", "80", "0", "0", "", "80", "收支科目", "结余金额已计入应付帐款!"},
        {false, "其他费用", "60", "100", "-100", "", "-40", "收支科目", "结余金额已冲减应付帐款!"},
        {false, "支付欠款", "500", "", "-500", "", "-500", "供货商", "已冲减应付帐款!"},
        {false, "支付欠款", "-1", "500", "-500", "", "-500", "供货商", "已冲减应付帐款!"},
        {false, "预付货款", "500", "300", "-300", "", "-300", "供货商", "已冲减应付帐款!"},
        {false, "借出款项", "1000", "600", "-600", "600", "", "客户", "借款已计入应收帐款!"},
    };
    for (const auto &each : cases) {
        SCOPED_TRACE(std::string(each.kind) + " " + each.due + "/" + each.paid);
        clear_books();
        clear_basic_data();
        open(each.receipt ? "w_finance_income" : "w_finance_outlay");
        type_bill("新单位", each.kind, each.due, each.paid);
        expect_save();
        alt('S');
        EXPECT_FALSE(is_open());
        EXPECT_EQ(hands.take_notices().join(','), each.notice);
        EXPECT_EQ(money(), each.money);
        EXPECT_EQ(posted("receivable"), each.receivable);
        EXPECT_EQ(posted("payable"), each.payable);
        EXPECT_EQ(stored("party", "flag"), QStringList(each.party_kind));
    }

    clear_books();
    open("w_finance_income");
    type_bill("新单位", "营业收入", "", "");
    hands.expect("是否确认保存单据?", yes);
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("请填写金额!")) << "neither due nor paid";
    bill().field("khmc").setFocus(Qt::TabFocusReason);
    type_bill("新单位", "收回欠款", "", "");
    fill(bill().field("account_rec"), "300"); // Tab copies nothing
    hands.expect("是否确认保存单据?", yes);
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("请填写金额!"));
    EXPECT_EQ(posted("receivable"), "");
    enter({"300"});
    expect_save();
    alt('S');
    EXPECT_EQ(posted("receivable"), "-300");
}

TEST_F(cash_bills, a_corrected_amount_is_booked_and_a_typed_payment_stays)
{
    const struct {
        const char *kind, *first_paid;
        const char *by_tab, *by_enter; // booked, once the amount due is emptied and corrected from 2130 to 2310
    } cases[] = {{"收回欠款", "", "2310", "2310"},
                 {"收回欠款", "1000", "1000", "1000"},
                 {"收回欠款", "2130", "2130", "2310"},
                 {"营业收入", "", "2130", "2310"}};
    for (const auto &[kind, first_paid, by_tab, by_enter] : cases) {
        for (const Qt::Key left_by : {Qt::Key_Tab, Qt::Key_Return}) {
            SCOPED_TRACE(std::string(kind) + first_paid + (left_by == Qt::Key_Tab ? " Tab" : " Enter"));
            clear_books();
            open("w_finance_income");
            type_bill("张三", kind, "2130", first_paid);
            fill(bill().field("account_rec"), "");
            bill().field("account_rec").setFocus(Qt::TabFocusReason);
            type("2310");
            press(left_by);
            expect_save();
            alt('S');
            EXPECT_EQ(money(), left_by == Qt::Key_Tab ? by_tab : by_enter);
            hands.take_notices();
        }
    }

    for (const auto &[due, paid, booked] : {std::tuple(1000, 1000, "2500"), {1000, 400, "400"}, {1000, 400, "0"}}) {
        save_cash_bill({.bh = "1",
                        .types = "收回欠款",
                        .rq = QDateTime::currentDateTime(),
                        .khmc = "张三",
                        .total = due,
                        .settled = paid,
                        .itemmc = "现金",
                        .revision = SQLCA.get("SELECT revision FROM bill WHERE bh = '1'").integer()});
        open("w_finance_income", "1");
        bill().field("account_rec").setFocus(Qt::TabFocusReason);
        enter({*booked == '0' ? "0" : "2500"});
        expect_save();
        alt('S');
        EXPECT_EQ(stored("money_journal", "ready_money").last(), booked) << "a payment in part was typed once";
        EXPECT_EQ(hands.take_notices().size(), *booked != '0') << "a voided one posts nothing";
    }

    SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) VALUES (:cac_name, '张四', '客户')");
    open("w_finance_income", "1");
    for (const Qt::Key arrow : {Qt::Key_Down, Qt::Key_Up}) {
        press(arrow);
        EXPECT_EQ(static_cast<QComboBox &>(bill().field("khmc")).currentText(), "张三") << "meant for the list before";
    }
    bill().field("account_rec").setFocus(Qt::TabFocusReason);
    enter({"50"});
    press(Qt::Key_Escape);
    enter({"60"});
    EXPECT_EQ(bill().get("account_rec").text() + '/' + bill().get("ready_money").text(), "60/60")
        << "Escape leads back behind Enter";
}

TEST_F(cash_bills, escape_closes_a_form_that_nobody_has_touched)
{
    open("w_finance_income");
    press(Qt::Key_Escape);
    EXPECT_FALSE(is_open());
    open("w_finance_income");
    type("张三");
    press(Qt::Key_Escape);
    EXPECT_TRUE(is_open());
}

TEST_F(cash_bills, one_that_was_given_up_is_begun_again)
{
    SQLCA.execute("INSERT INTO money_account (cac_name, itemmc) VALUES (:cac_name, '农业银行')");
    SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) VALUES (:cac_name, '张三', '客户')");
    const auto open_again = [&](const QString &bh = {}) {
        open("w_finance_outlay");
        open("w_finance_income", bh);
    };
    open("w_finance_income");
    enter({"张三", "", "100", ""});
    type_over("农业银行");
    press(Qt::Key_Escape);
    open_again();
    enter({"李四", "", "200", "", ""});
    press(Qt::Key_Escape);
    press(Qt::Key_Down); // another day: he goes on with it
    open_again();
    enter({"", "房租"});
    expect_save();
    alt('S');
    EXPECT_EQ(stored("money_journal", "khmc, ready_money, itemmc, demo"), QStringList("李四|200|现金|房租"));

    const QString saved = stored("money_journal", "bh").front();
    open("w_finance_income", saved);
    enter({"", "", "300"});
    press(Qt::Key_Escape);
    open_again(saved);
    EXPECT_FALSE(bill().field("khmc").hasFocus()) << "a saved one is gone on with";
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    bill().close();
}

TEST_F(cash_bills, one_that_was_given_up_stays_until_another_name_is_entered)
{
    SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) VALUES (:cac_name, '张三', '客户')");
    save_cash_bill({.bh = "1", .types = "其他收入", .rq = QDateTime::currentDateTime(), .khmc = "赵六", .settled = 7});
    const auto save_and_think_better_of_it = [this] {
        hands.expect("是否确认保存单据?", no);
        alt('S');
    };
    const struct {
        const char *then;
        std::function<void()> use;
        const char *left;
    } cases[] = {
        {"nothing", [] { press(Qt::Key_Tab); }, "张三100"},
        {"a part of the name", [this] { hands.expect("w_client_pick", accept_dialog), enter({"张"}); }, "张三100"},
        {"no name", [] { press(Qt::Key_Delete), press(Qt::Key_Tab); }, "100"},
        {"the memo first", [this] { fill(bill().field("demo"), "房租"), fill(bill().field("khmc"), "李四"); },
         "李四100"},
        {"a save first", [&] { save_and_think_better_of_it(), enter({"李四"}); }, "李四100"},
        {"a rename", [] { rename_in_windows(directory::party, "张三", "张山"), press(Qt::Key_Tab); }, "张山100"},
        {"another name", [] { enter({"李四"}); }, "李四0"},
        {"and Escape", [this] { type("李四"), press(Qt::Key_Escape), open(name), press(Qt::Key_Tab); }, "李四0"},
        {"and a save", [&] { type("李四"), save_and_think_better_of_it(), enter({"王五"}); }, "王五0"},
        {"a saved bill",
         [this] {
             hands.expect("正在编辑的单据尚未保存，是否保存?", no);
             open(name, "1");
             enter({"李四"});
         },
         "李四7"},
        {"no number left",
         [this] {
             SQLCA.execute("UPDATE account_sets SET bill_counter = '9999' WHERE cac_name = :cac_name");
             const value number = bill().get("bh");
             enter({"李四"});
             EXPECT_EQ(bill().get("bh"), number);
         },
         "李四0"}};
    for (const auto &[then, use, left] : cases) {
        SCOPED_TRACE(then);
        open("w_finance_income");
        enter({"张三", "", "100"});
        press(Qt::Key_Escape);
        open("w_finance_income");
        use();
        EXPECT_EQ(line_of(&bill().field("khmc"))->text() + line_of(&bill().field("ready_money"))->text(), left);
        hands.expect("正在编辑的单据尚未保存，是否保存?", no);
        bill().close();
    }
    EXPECT_EQ(hands.take_notices(), QStringList("当日开票单号超出设定范围!"));
}

TEST_F(cash_bills, a_refund_of_older_books_keeps_its_direction_when_its_memo_is_changed)
{
    save_bill({.bh = "1",
               .types = "其他收入",
               .rq = QDateTime::currentDateTime(),
               .khmc = "张三",
               .total = -60,
               .settled = -60,
               .itemmc = "现金"});
    open("w_finance_income", "1");
    bill().field("account_rec").setFocus(Qt::TabFocusReason);
    enter({"", ""});
    fill(bill().field("demo"), "退款");
    expect_save();
    alt('S');
    EXPECT_EQ(stored("money_journal", "demo, ready_money"), QStringList("退款|-60"));
    EXPECT_EQ(posted("receivable"), "");
}

TEST_F(cash_bills, a_next_bill_starts_afresh_and_offers_the_new_names)
{
    SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) VALUES (:cac_name, '张三', '客户')");
    open("w_finance_income");
    hands.expect("w_client_pick", accept_dialog);
    type_bill("张", "其他收入", "", "");
    fill(bill().field("ready_money"), "500");
    fill(bill().field("itemmc"), "农行");
    const value first = bill().get("bh");
    expect_save(yes);
    alt('S');
    EXPECT_EQ(stored("money_journal", "khmc, account_rec, ready_money, itemmc, money_char"),
              QStringList("张三|500|500|农行|伍佰元整"));
    EXPECT_EQ(stored("party", "khmc, flag"), QStringList("张三|客户"));
    EXPECT_NE(bill().get("bh"), first);
    EXPECT_EQ(bill().get("types").text() + bill().get("itemmc").text() + bill().get("ready_money").text(),
              "营业收入现金0");
    EXPECT_TRUE(bill().field("khmc").hasFocus());
    EXPECT_EQ(static_cast<QComboBox &>(bill().field("itemmc")).count(), 2);

    ++days_ahead;
    const QDate first_entry = QDate::currentDate();
    for (const char *amount : {"5", "6"}) {
        fill(bill().field("ready_money"), amount);
        EXPECT_EQ(dynamic_cast<uo_comctl_datetime &>(bill().field("rq")).date(), first_entry);
        ++days_ahead;
    }

    for (const auto reply : {QMessageBox::Cancel, yes}) {
        hands.expect("正在编辑的单据尚未保存，是否保存?", yes);
        hands.expect("是否确认保存单据?", reply);
        ASSERT_FALSE(bill().close());
    }
    EXPECT_EQ(hands.take_notices(), QStringList("收支项目、客户名称、经办人、帐户不能空缺!"));
}

TEST_F(cash_bills, a_changed_kind_moves_the_postings_and_the_paper_says_what_was_paid)
{
    SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) VALUES (:cac_name, '张三', '供货商')");
    const QDateTime when({2024, 3, 1}, {8, 15});
    save_cash_bill({.bh = "1",
                    .types = "借入款项",
                    .rq = when,
                    .khmc = "张三",
                    .total = 1000,
                    .settled = 1000,
                    .itemmc = "现金",
                    .empname = "王敏",
                    .ywy = "李强"});
    open("w_finance_outlay", "1");
    alt('S'); // it is no payment: there is nothing to save
    alt('C');

    open("w_finance_income", "1");
    bill_header changed_elsewhere = load_bill("1").value();
    changed_elsewhere.settled = 900;
    save_cash_bill(changed_elsewhere);
    hands.take_notices();
    hands.expect("是否确认保存单据?", yes);
    alt('S');
    ASSERT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_EQ(money(), "900") << "the other program's change stands";
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    alt('C');

    open("w_finance_income", "1");
    static_cast<QComboBox &>(bill().field("types")).setCurrentText("收回欠款");
    fill(bill().field("ready_money"), "600");
    paper_tray tray;
    str_printparm{bill_papers().first(1), 1, false}.remember();
    expect_save(no, yes);
    alt('S');
    EXPECT_EQ(stored("money_journal", "bh, rq, ready_money, empname, ywy"),
              QStringList("1|2024-03-01 08:15:00|600|王敏|系统管理员"));
    EXPECT_EQ(posted("receivable") + "/" + posted("payable"), "-600/");
    ASSERT_EQ(tray.jobs.size(), 1u);
    const QString paper = tray.jobs[0].pages().join("");
    for (const char *text : {"收款单", "供货商：张三", "收回欠款", "应收金额", "陆佰元整", "600.00"})
        EXPECT_TRUE(paper.contains(text)) << text;
    EXPECT_FALSE(paper.contains("壹仟"));
}

}
