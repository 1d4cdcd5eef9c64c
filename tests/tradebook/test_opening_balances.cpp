#include "core/directories/names.h"
#include "runtime/window/date_picker.h"
#include "support/clock.h"
#include "support/list_window.h"
#include "support/reports.h"

namespace {

class opening_balances : public list_window_test {
protected:
    static constexpr char confirmation[] = "是否确认保存单据?", unsaved_bill[] = "正在编辑的单据尚未保存，是否保存?";

    uo_comctl_datetime &date() { return *shown->findChild<uo_comctl_datetime *>(); }
    void save()
    {
        hands.expect(confirmation, yes);
        alt('S');
    }
};

TEST_F(opening_balances, cash_is_dated_spelled_out_and_brings_its_accounts)
{
    open("w_finance_income_setvalue");
    alt('A');
    enter({"现金"});
    type("1200.504");
    press(Qt::Key_Tab);
    save();
    EXPECT_EQ(hands.take_notices(), QStringList("第2行帐户名称不能空缺!"));
    type("信用社");
    date().of_setdatetime(QDateTime({2026, 1, 5}, {}));
    save();
    EXPECT_FALSE(is_open());
    EXPECT_EQ(stored("money_journal", "date(rq), bh, types, itemmc, ready_money, empname"),
              QStringList({"2026-01-05|期初现金|建账金额|现金|1200.5|系统管理员",
                           "2026-01-05|期初现金|建账金额|信用社|0|系统管理员"}));
    EXPECT_TRUE(stored("money_journal", "money_char").first().startsWith("壹仟贰佰元"));
    EXPECT_EQ(stored("money_account", "itemmc"), QStringList({"现金", "信用社"}));

    open("w_finance_income_setvalue");
    EXPECT_EQ(date().date(), QDate(2026, 1, 5));
    date().setFocus();
    enter({""});
    EXPECT_EQ(list().changes(), 0);
    rename_entry(directory::money_account, "信用社", "农商行", rename_reach::everywhere);
    date().setFocus();
    press(Qt::Key_Up);
    const QString changed = date().date().toString(Qt::ISODate);
    hands.expect(unsaved_bill, yes);
    hands.expect(confirmation, yes);
    alt('C');
    EXPECT_EQ(stored("money_journal", "date(rq)"), QStringList({changed, changed}));
    EXPECT_EQ(stored("money_journal", "itemmc"), QStringList({"现金", "农商行"}));
    EXPECT_EQ(stored("money_account", "itemmc"), QStringList({"现金", "农商行"}));
}

TEST_F(opening_balances, what_another_program_saved_meanwhile_stays)
{
    SQLCA.execute("INSERT INTO money_journal (cac_name, bh, types, rq, itemmc, account_rec, ready_money) "
                  "VALUES (:cac_name, '期初现金', '建账金额', '2026-01-05 08:00:00', '现金', 5000, 5000)");
    open("w_finance_income_setvalue");
    SQLCA.execute("UPDATE money_journal SET account_rec = 8000, ready_money = 8000, rq = '2026-01-01 08:00:00' "
                  "WHERE cac_name = :cac_name");
    alt('A');
    enter({"银行", "300"});
    save();
    EXPECT_EQ(stored("money_journal", "date(rq), account_rec, ready_money"),
              QStringList({"2026-01-01|8000|8000", "2026-01-01|300|300"}));
}

TEST_F(opening_balances, debts_find_known_parties_and_add_new_ones)
{
    SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) VALUES (:cac_name, '李家屯粮油店', '客户'), "
                  "(:cac_name, '粮油店', '客户')");
    const char *cases[][4] = {{"w_report_cred_temp", "receivable", "期初应收款", "张三"},
                              {"w_report_debt_temp", "payable", "期初应付款", "王家粮站"}};
    for (const auto &[window, ledger, kind, new_party] : cases) {
        open(window);
        ++days_ahead; // it stood open overnight
        alt('A');
        hands.expect("w_client_pick", accept_dialog);
        enter({"粮油店", "300.004"});
        for (const char *amount : {"20", "-5"}) {
            alt('A');
            enter({new_party, amount});
        }
        refuse_writes("INSERT ON party");
        save();
        EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
        EXPECT_EQ(stored(ledger, "id"), QStringList());

        accept_writes();
        save();
        EXPECT_FALSE(is_open());
        EXPECT_EQ(stored(ledger, "khmc, ready_money"),
                  QStringList({"粮油店|300", new_party + QString("|20"), new_party + QString("|-5")}));
        EXPECT_EQ(stored(ledger, "bh, types, date(rq)").last(),
                  QString("%1|%1|%2").arg(kind, QDate::currentDate().toString(Qt::ISODate)));

        open(window);
        QTest::keyClicks(QApplication::focusWidget(), "zhaoliu");
        EXPECT_TRUE(hint().contains("请先"));
        enter({"", "500"});
        EXPECT_EQ(list().changes(), 0) << "it would have taken the first one's place";
        press(Qt::Key_Down);
        EXPECT_EQ(list().current_column(), "khmc");
        EXPECT_FALSE(hint().contains("请先"));
        alt('D');
        EXPECT_EQ(list().current_column(), "") << "nor does the next row become the one that was deleted";
        hands.expect(unsaved_bill, no);
        alt('C');
    }
    EXPECT_EQ(stored("party", "khmc, flag"),
              QStringList({"李家屯粮油店|客户", "粮油店|客户", "张三|客户", "粮油店|供货商", "王家粮站|供货商"}));
}

TEST_F(opening_balances, tab_begins_a_row_wherever_no_name_or_amount_follows)
{
    for (const auto &[window, columns] :
         {std::pair{"w_finance_income_setvalue", "bank account_rec"}, {"w_report_cred_temp", "khmc ready_money"}}) {
        SCOPED_TRACE(window);
        open(window);
        press(Qt::Key_Tab); // nothing is there yet
        enter({"甲", "100"});
        press(Qt::Key_Tab); // on the save button
        enter({"乙", ""});
        for (const Qt::Key digit : {Qt::Key_Minus, Qt::Key_5, Qt::Key_0})
            press(digit);
        save();
        ASSERT_FALSE(is_open());
        open(window);
        button_in(*shown, "保存").setFocus();
        press(Qt::Key_5);
        EXPECT_EQ(hands.take_notices(), QStringList()) << "there is no amount that it could be meant for";
        press(Qt::Key_Tab);
        enter({"丙", "6"});
        press(Qt::Key_Escape);
        enter({"7"});
        press(Qt::Key_8);
        press(Qt::Key_Right);
        EXPECT_TRUE(list().accept_text());
        EXPECT_EQ(rows_of(list(), columns), QStringList({"甲 100", "乙 -50", "丙 7"}));
        hands.expect(unsaved_bill, no);
        alt('C');
    }
}

TEST_F(opening_balances, only_the_closing_question_itself_discards)
{
    open("w_report_cred_temp");
    alt('A');
    for (const auto reply : {QMessageBox::Cancel, no}) {
        hands.expect(unsaved_bill, yes);
        hands.expect(confirmation, reply);
        alt('C');
        ASSERT_TRUE(is_open()) << "after a Yes, the No in the same place is a slip";
    }
    hands.expect(unsaved_bill, no);
    alt('C');
    EXPECT_FALSE(is_open());
    EXPECT_EQ(stored("receivable", "id"), QStringList());
}

}
