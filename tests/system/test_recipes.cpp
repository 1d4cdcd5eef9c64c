// The recipe editor.
#include "core/directories/names.h"
#include "support/list_window.h"

namespace {

class recipe_editor : public list_window_test {
protected:
    void SetUp() override
    {
        list_window_test::SetUp();
        add_samples();
        SQLCA.execute("DELETE FROM recipe_line WHERE cac_name = :cac_name");
        SQLCA.execute("INSERT INTO recipe_line (cac_name, spmcfl, idbh, spmc, sl) VALUES "
                      "(:cac_name, '玉米', 1, '甲', 2), (:cac_name, '大豆', 1, '乙', 3)");
        open("w_commod_struct");
    }
    drop_down &product() { return *shown->findChild<drop_down *>({}, Qt::FindDirectChildrenOnly); }
    void retype_product(const QString &text)
    {
        product().setFocus();
        press(Qt::Key_A, Qt::ControlModifier);
        text.isEmpty() ? press(Qt::Key_Delete) : type(text);
    }
    static QStringList lines() { return stored("recipe_line", "spmcfl, idbh, spmc, sl"); }
};

TEST_F(recipe_editor, lines_are_filled_in_numbered_and_saved_without_the_empty_ones)
{
    alt('A');
    hands.expect("w_product_pick", accept_dialog);
    enter({"特一"});
    EXPECT_EQ(hands.take_notices(),
              QStringList({"请先选择成品名称再添加原材料。", "生产加工配料表不存在，点击添加按钮填写原材料信息。"}));
    alt('A');
    hands.expect("w_product_pick", accept_dialog);
    enter({"小麦", "68"});
    for (const char *corrected : {"小麦 二等", "大豆", "6901234567001"}) {
        list().go_to(0, "spmc");
        enter({corrected});
    }
    alt('A');
    alt('A');
    SQLCA.execute("UPDATE product SET spbh = '/' WHERE spmc = '玉米' AND cac_name = :cac_name");
    for (const auto &[typed, shown] : {std::pair{"/", "-- "}, {"a-301", "A-301 大豆"}}) {
        list().go_to(2, "spbh");
        enter({typed});
        EXPECT_EQ(list().text(2, "spbh") + ' ' + list().text(2, "spmc"), shown);
    }
    alt('S');
    EXPECT_FALSE(is_open());
    EXPECT_EQ(stored("recipe_line", "spmcfl, idbh, spmc, sl, spbh, splb, spjj, sptm").mid(2),
              QStringList({"特一粉 25kg|1|小麦 二等|68|A-102|原粮|1.12|6901234567001",
                           "特一粉 25kg|2|大豆|1|A-301|原粮|2.35|6901234567049"}));
}

TEST_F(recipe_editor, a_recipe_may_take_a_free_name_but_not_that_of_another)
{
    enter({"玉米"});
    for (const char *refused : {"大豆", ""}) {
        retype_product(refused);
        alt('S');
        EXPECT_EQ(hands.take_notices().size(), 1) << refused;
        EXPECT_EQ(lines(), QStringList({"玉米|1|甲|2", "大豆|1|乙|3"}));
    }
    retype_product("小麦 二等");
    alt('S');
    EXPECT_EQ(lines(), QStringList({"小麦 二等|1|甲|2", "大豆|1|乙|3"}));
    open("w_commod_struct");
    enter({"大豆"});
    retype_product("玉米");
    QTest::mouseClick(&button_in(*shown, "保存"), Qt::LeftButton);
    EXPECT_EQ(hands.take_notices().size(), 1) << "the click leaves the box, so 玉米 is opened, which has none";
    EXPECT_EQ(lines(), QStringList({"小麦 二等|1|甲|2", "大豆|1|乙|3"}));
    open("w_commod_struct");
    enter({"玉米"});
    EXPECT_EQ(hands.take_notices().size(), 1) << "it has none";
    alt('A');
    enter({"甲", "4"});
    retype_product("特一粉 25kg");
    QTest::mouseClick(&button_in(*shown, "保存"), Qt::LeftButton);
    EXPECT_EQ(lines().last(), "特一粉 25kg|1|甲|4") << "a new one has no other name to keep";
}

TEST_F(recipe_editor, a_new_name_begins_a_recipe_and_takes_none_from_the_open_one)
{
    QStringList expected = lines();
    for (const auto &[new_name, key] : {std::pair{"挂面", Qt::Key_Return}, {"面条", Qt::Key_Down}}) {
        retype_product("玉米");
        press(Qt::Key_Return);
        retype_product("");
        press(Qt::Key_Tab);
        retype_product(new_name);
        press(key);
        EXPECT_EQ(product().text(), new_name);
        alt('A');
        EXPECT_EQ(hands.take_notices().size(), 1) << "it has none";
        enter({"大豆", "2"});
        alt('S');
        EXPECT_EQ(lines(), expected << new_name + QString("|1|大豆|2"));
        open("w_commod_struct");
    }
}

TEST_F(recipe_editor, a_refused_name_gives_way_to_another)
{
    enter({"玉米"});
    list().set(0, "sl", 5);
    retype_product("大豆");
    alt('S');
    EXPECT_EQ(hands.take_notices().size(), 1);
    hands.expect(unsaved_question, yes);
    retype_product("面条");
    press(Qt::Key_Return);
    EXPECT_EQ(lines(), QStringList({"玉米|1|甲|5", "大豆|1|乙|3"})) << "saved as what it was";
    EXPECT_EQ(product().text(), "面条");
}

TEST_F(recipe_editor, a_product_that_is_typed_and_left_brings_its_own_recipe)
{
    enter({"玉米"});
    fill(product(), "大豆");
    EXPECT_EQ(list().text(0, "spmc"), "乙");
    retype_product("玉米");
    alt('A');
    EXPECT_EQ(list().text(0, "spmc"), "甲");
    hands.expect(unsaved_question, no);
    fill(product(), "小麦 二等");
    EXPECT_EQ(hands.take_notices().size(), 1) << "it has none";
    fill(product(), "玉米");
    list_name(directory::product, "细麸");
    fill(product(), "细麸");
    EXPECT_EQ(hands.take_notices().size(), 1) << "nor has one that was listed since the window opened";
    alt('S');
    EXPECT_EQ(lines(), QStringList({"玉米|1|甲|2", "大豆|1|乙|3"}));
}

TEST_F(recipe_editor, an_open_recipe_follows_the_rename_of_its_product)
{
    enter({"玉米"});
    list().set(0, "sl", 5);
    rename_entry(directory::product, "玉米", "苞米", rename_reach::everywhere);
    alt('A');
    enter({"大豆"});
    alt('S');
    EXPECT_EQ(lines(), QStringList({"苞米|1|甲|5", "大豆|1|乙|3", "苞米|2|大豆|1"}));
}

TEST_F(recipe_editor, changes_are_saved_under_their_own_product_before_another_is_opened)
{
    enter({"玉米"});
    list().set(0, "sl", 5);
    product().setFocus();
    hands.expect(unsaved_question, yes);
    product().setCurrentIndex(product().findText("大豆"));
    EXPECT_EQ(lines(), QStringList({"玉米|1|甲|5", "大豆|1|乙|3"}));
    EXPECT_EQ(product().text() + list().text(0, "spmc"), "大豆乙");
    retype_product("玉米");
    hands.expect(unsaved_question, yes);
    QTest::mouseClick(&button_in(*shown, "删除"), Qt::LeftButton);
    EXPECT_EQ(lines(), QStringList("玉米|1|甲|5")) << "the click deletes what was selected";
}

}
