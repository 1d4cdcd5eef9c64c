// The name lists, and with them what every list_editor does.
#include "forms/bill_window.h"
#include "forms/record_form.h"
#include "support/list_window.h"

namespace {

class name_lists : public list_window_test {
protected:
    void SetUp() override
    {
        list_window_test::SetUp();
        SQLCA.execute("INSERT INTO warehouse (cac_name, mdmc) VALUES (:cac_name, '一号仓')");
        SQLCA.execute("INSERT INTO bill_line (cac_name, bh, types, spmc, mdmc, sl) "
                      "VALUES (:cac_name, '期初库存', '期初库存', '小麦', '一号仓', 5)");
    }
    static QStringList warehouses() { return stored("warehouse", "mdmc"); }
    static QStringList lines() { return stored("bill_line", "mdmc"); }

    static constexpr char rename_question[] =
        "仓库名称被修改，是否更新全部单据中的仓库名称?\n选‘是’更新所有单据；选‘否’仅更新仓库目录。";
};

TEST_F(name_lists, each_adds_and_deletes_names)
{
    const char *cases[][5] = {{"w_mdmc_modify", "warehouse", "mdmc", "一号仓,新名", "第3行仓库不能空缺!"},
                              {"w_ggdw_modify", "unit", "ggdw", "新名", "第2行单位不能空缺!"},
                              {"w_splb_modify", "category", "splb", "新名", "第2行分类名称不能空缺!"},
                              {"w_itemmode_modify", "money_account", "itemmc", "新名", "第2行帐户不能空缺!"}};
    for (const auto &[window, table, column, names, refusal] : cases) {
        open(window);
        alt('A');
        alt('S');
        EXPECT_EQ(hands.take_notices(), QStringList(refusal));
        list().go_to(0);
        alt('D');
        list().go_to(list().row_count() - 1);
        enter({"新名", ""}); // the second Enter presses the save button
        EXPECT_EQ(stored(table, column).join(','), names);
        EXPECT_FALSE(is_open());
    }
}

TEST_F(name_lists, closing_loses_nothing_unless_the_operator_says_so)
{
    open("w_mdmc_modify");
    alt('A');
    type("东仓");
    hands.expect(unsaved_question, QMessageBox::Cancel);
    alt('C');
    ASSERT_TRUE(is_open());

    refuse_writes("INSERT ON warehouse");
    hands.expect(unsaved_question, yes);
    alt('C');
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    ASSERT_TRUE(is_open());

    accept_writes();
    hands.expect(unsaved_question, yes);
    alt('C');
    EXPECT_FALSE(is_open());
    EXPECT_EQ(warehouses(), QStringList({"仓库", "一号仓", "东仓"}));

    open("w_mdmc_modify");
    alt('D');
    hands.expect(unsaved_question, no);
    alt('C');
    EXPECT_FALSE(is_open());
    EXPECT_EQ(warehouses().size(), 3);
}

TEST_F(name_lists, renames_by_keyboard_with_or_without_the_bills)
{
    for (const auto &[given, new_name] : {std::pair{yes, "东仓"}, {no, "西仓"}}) {
        open("w_mdmc_modify");
        press(Qt::Key_Down);
        hands.expect(rename_question, QMessageBox::Cancel);
        enter({"", "南仓"});
        hands.expect(rename_question, given);
        enter({new_name + QString(" ")});
        EXPECT_FALSE(is_open());
        EXPECT_EQ(warehouses(), QStringList({"仓库", new_name}));
        EXPECT_EQ(lines(), QStringList("东仓"));
    }
}

TEST_F(name_lists, bills_that_are_being_entered_take_the_new_name)
{
    auto &sale = open_as<bill_window>("w_ware_sales");
    sale.party.set_text("张三");
    sale.add_button.click();
    enter({"小麦"});
    sale.lines().go_to(0, "mdmc");
    type("一号仓"); // and not yet left
    auto &receipt = open_as<record_form>("w_finance_income");
    auto &transfer = open_as<record_form>("w_account_inout");
    auto &paying = static_cast<drop_down &>(transfer.field("account_out"));
    paying.setFocus();
    type("现金 "); // pinyin's second space

    open("w_mdmc_modify");
    press(Qt::Key_Down);
    hands.expect(rename_question, yes);
    enter({"", "东仓"});
    open("w_itemmode_modify");
    press(Qt::Key_Down);
    hands.expect("帐户名称被修改，是否更新全部单据中的帐户名称?\n选‘是’更新所有单据；选‘否’仅更新帐户目录。", yes);
    enter({"", "钱柜"});
    EXPECT_EQ(sale.lines().text(0, "mdmc"), "东仓");
    for (const QComboBox *account : {static_cast<QComboBox *>(&sale.account), static_cast<QComboBox *>(&paying),
                                     static_cast<QComboBox *>(&receipt.field("itemmc"))}) {
        EXPECT_EQ(account->currentText(), "钱柜");
        EXPECT_EQ(account->findText("现金"), -1);
    }
    sale.activateWindow();
    QApplication::processEvents();
    sale.lines().go_to(0, "mdmc");
    sale.lines().setFocus();
    type_over("南仓");
    sale.renamed({"mdmc"}, "南仓", "北仓");
    EXPECT_EQ(sale.lines().text(0, "mdmc"), "北仓") << "typed, and not yet left";
    sale.account.setFocus();
    type_over("农行 ");
    sale.renamed({"itemmc"}, "农行", "信用社");
    EXPECT_EQ(sale.account.text(), "信用社");
    sale.renamed({"spmc"}, "小麦", "麦子");
    EXPECT_EQ(sale.lines().text(0, "spmc"), "小麦") << "a product is followed when the bill is saved";
}

TEST_F(name_lists, a_rename_keeps_what_was_typed_and_added)
{
    open("w_mdmc_modify");
    alt('A');
    type("南仓");
    press(Qt::Key_Up);
    alt('M');
    type("东仓");
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("请点击修改更新按钮保存更新！"));

    refuse_writes("UPDATE ON bill_line");
    hands.expect(unsaved_question, yes);
    hands.expect(rename_question, yes);
    alt('M');
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_EQ(warehouses(), QStringList({"仓库", "一号仓", "南仓"}));

    accept_writes();
    hands.expect(rename_question, yes);
    alt('M');
    EXPECT_EQ(warehouses(), QStringList({"仓库", "东仓", "南仓"}));
}

}
