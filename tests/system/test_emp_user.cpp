#include "core/session/password.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/number_field.h"
#include "runtime/window/window.h"
#include "support/account_set.h"
#include <QCloseEvent>
#include <QTabWidget>

class emp_user : public account_set_test {
protected:
    void SetUp() override
    {
        account_set_test::SetUp();
        SQLCA.execute("INSERT INTO account_sets (cac_name) VALUES ('二分公司')");
        SQLCA.execute("INSERT INTO operators (cac_name, empid, empname, emppass, idbh) "
                      "VALUES (:cac_name, '0001', '王敏', '', 100), "
                      "('二分公司', '0007', '赵国强', '', 100)");
        set_password("王敏", "123");
        set_password("赵国强", "456");
        open();
    }

    void open()
    {
        shown = open_window("w_emp_user");
        QApplication::processEvents();
    }
    datawindow &list() { return *shown->findChild<datawindow *>(); }
    QTabWidget &pages() { return *shown->findChild<QTabWidget *>(); }
    void click(const QString &caption) { button_in(*shown, caption).click(); }
    /// Adds an operator as typed, Enter between the fields.
    void add(const QString &number, const QString &name)
    {
        click("增加");
        type(number);
        press(Qt::Key_Return);
        type(name);
        press(Qt::Key_Return);
    }
    void save()
    {
        click("保存");
        EXPECT_EQ(hands.take_notices(), QStringList("接下来请设置操作员权限。"));
        EXPECT_EQ(pages().currentIndex(), 1);
        pages().setCurrentIndex(0);
        list().setFocus();
        EXPECT_EQ(list().current_column(), "") << "or the next one would get the first one's account";
    }

    QPointer<window> shown;
};

TEST_F(emp_user, takes_in_new_and_known_operators)
{
    add("0002", "刘晓燕");
    add("", "赵国强");
    EXPECT_EQ(list().text(3, "empid"), "0007") << "known from the other set";
    {
        number_field refusing; // in place of unchosen pinyin, which needs an input method
        refusing.setParent(shown);
        refusing.show();
        refusing.setText("wang");
        click("保存");
        EXPECT_EQ(list().changes(), 2);
    }
    save();
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM operators WHERE cac_name = :cac_name AND idbh = 100").integer(), 4);
    EXPECT_TRUE(check_password("刘晓燕", ""));
    SQLCA.execute("DELETE FROM account_sets WHERE cac_name = '二分公司'"); // his password came along
    EXPECT_TRUE(check_password("赵国强", "456"));
    EXPECT_TRUE(check_password("王敏", "123"));
}

TEST_F(emp_user, a_person_keeps_rights_and_password_under_another_name)
{
    str_user cashier;
    cashier.flags[size_t(right::cash_income)] = "Y";
    store_rights("王敏", gs_cac_name, cashier);
    list().go_to(1, "empname");
    type("王小敏");
    save();
    EXPECT_TRUE(check_password("王小敏", "123"));
    EXPECT_TRUE(load_rights("王小敏", gs_cac_name).may(right::cash_income));
    list().go_to(1, "empname");
    type("赵国强");
    save();
    EXPECT_FALSE(check_password("赵国强", "123")) << "a name that somebody has is no way into his account";
    EXPECT_TRUE(check_password("赵国强", "456"));

    // Who comes after him starts with nothing.
    list().go_to(1);
    button_in(*shown, "删除").setFocus(Qt::MouseFocusReason);
    click("删除");
    press(Qt::Key_Return);
    EXPECT_EQ(hands.take_notices(), QStringList()) << "Enter deletes nobody else";
    add("0007", "孙梅");
    save();
    EXPECT_TRUE(check_password("孙梅", ""));
    EXPECT_FALSE(load_rights("孙梅", gs_cac_name).may(right::cash_income));
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM operator_rights WHERE cac_name = :cac_name").integer(), 1)
        << "the administrator's";
}

TEST_F(emp_user, rights_follow_the_entry_and_no_password_is_emptied)
{
    store_rights("王敏", gs_cac_name, administrator_rights());
    list().go_to(1);
    click("删除");
    add("0001", "王敏");
    add("0002", "出纳");
    save();
    EXPECT_TRUE(check_password("王敏", "123"));
    EXPECT_FALSE(load_rights("王敏", gs_cac_name).may(right::purchase));

    str_user cashier;
    cashier.flags[size_t(right::cash_income)] = "Y";
    store_rights("出纳", gs_cac_name, cashier);
    store_rights("王敏", gs_cac_name, administrator_rights());
    set_password("出纳", "789");
    list().go_to(1);
    click("删除");
    list().go_to(1, "empname");
    type("王敏");
    save();
    EXPECT_EQ(load_rights("王敏", gs_cac_name).flags, cashier.flags);

    set_password("赵国强", "");
    list().go_to(1, "empname");
    type("赵国强");
    save();
    EXPECT_TRUE(check_password("赵国强", "789"));
}

TEST_F(emp_user, refuses_a_name_that_stands_twice)
{
    for (const char *name : {"王敏", administrator}) {
        add("9", name);
        click("保存");
        EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
        list().go_to(2);
        click("删除");
        EXPECT_EQ(list().changes(), 0);
    }
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM operators WHERE cac_name = :cac_name").integer(), 2);
}

TEST_F(emp_user, offers_all_names_and_looks_one_up_at_enter)
{
    EXPECT_EQ(list().list("empname").row_count(), 3);
    list().go_to(1, "empid");
    type("5");
    press(Qt::Key_Return);
    press(Qt::Key_Return);
    EXPECT_EQ(list().text(1, "empid"), "0001");
}

TEST_F(emp_user, the_administrator_stays)
{
    list().go_to(0, "empname");
    EXPECT_EQ(list().current_column(), "empname");
    type("x");
    click("删除");
    EXPECT_EQ(hands.take_notices(), QStringList("系统管理员不能被删除!"));
    EXPECT_EQ(list().changes(), 0);
}

TEST_F(emp_user, asks_before_it_closes_and_stays_when_the_save_is_refused)
{
    add("0002", "");
    const QString question = "是否保存正在编辑的操作员信息?";
    hands.expect(question, QMessageBox::Cancel);
    EXPECT_FALSE(shown->close()) << "Escape leads back into the window";
    hands.expect(question, yes);
    EXPECT_FALSE(shown->close());
    EXPECT_EQ(hands.take_notices(), QStringList("操作员编号、操作员姓名不能空缺!"));

    refuse_writes("DELETE ON operators");
    click("删除");
    click("删除");
    hands.expect(question, yes);
    EXPECT_FALSE(shown->close());
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));

    hands.expect(question, no);
    EXPECT_TRUE(shown->close());
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM operators WHERE cac_name = :cac_name").integer(), 2);
}

TEST_F(emp_user, grants_rights_from_the_keyboard)
{
    pages().setCurrentIndex(1);
    for (const char *refused : {"全部选中", "全部清除", "保存权限"})
        click(refused);
    EXPECT_EQ(hands.take_notices(), QStringList(3, "请先选择操作员!"));

    auto *operators = pages().currentWidget()->findChild<QComboBox *>();
    operators->setFocus();
    press(Qt::Key_Down);
    click("保存权限");
    EXPECT_EQ(hands.take_notices(), QStringList("请先选择操作员!")) << "the administrator has all rights";
    press(Qt::Key_Down);
    EXPECT_EQ(operators->currentText(), "王敏");
    for (int field = 0; field < 3; ++field)
        press(Qt::Key_Tab);
    press(Qt::Key_Space);
    press(Qt::Key_Right);
    press(Qt::Key_Down);
    press(Qt::Key_Space);
    press(Qt::Key_Return);
    str_user expected;
    expected.flags.fill("N");
    expected.flags[size_t(right::hide_cost_prices)] = "Y";
    store_rights("王敏", gs_cac_name, expected); // by another program
    click("保存权限");
    EXPECT_EQ(hands.take_notices(), QStringList("操作员权限设置成功！本次权限设置再次登录软件时生效!"));
    expected.flags[size_t(right::purchase)] = expected.flags[size_t(right::cash_outlay)] = "Y";
    EXPECT_EQ(load_rights("王敏", gs_cac_name).flags, expected.flags);

    click("全部选中");
    click("保存权限");
    hands.take_notices();
    expected.flags.fill("Y");
    EXPECT_EQ(load_rights("王敏", gs_cac_name).flags, expected.flags) << "every flag has its mark";

    const QString question = "“王敏”的权限已修改，是否保存?";
    click("全部清除");
    operators->setFocus();
    hands.expect(question, QMessageBox::Cancel);
    press(Qt::Key_Up);
    EXPECT_EQ(operators->currentText(), "王敏");
    hands.expect(question, yes);
    press(Qt::Key_Up);
    EXPECT_EQ(operators->currentText(), administrator);
    hands.take_notices();
    EXPECT_FALSE(load_rights("王敏", gs_cac_name).may(right::purchase));
    press(Qt::Key_Down);
    click("全部选中");
    hands.expect(question, QMessageBox::Cancel);
    EXPECT_FALSE(shown->close());
    pages().setCurrentIndex(0);
    hands.expect(question, QMessageBox::Cancel);
    click("保存"); // the list, after which nobody's rights are shown
    pages().setCurrentIndex(1);

    refuse_writes("UPDATE ON operator_rights");
    click("保存权限");
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
}
