// Emptying an account set.
#include "runtime/window/window.h"
#include "support/account_set.h"
#include <QPushButton>

namespace {

constexpr char first_question[] = "初始化操作将会清除帐套中所有数据，是否继续?",
               second_question[] = "初始化全部数据选 [ 是 ]；仅保留基本资料（客户资料、商品目录等）选 [ 否 ]。";
using row_counts = std::map<std::string, int>;

class initialisation : public account_set_test {
protected:
    void SetUp() override
    {
        account_set_test::SetUp();
        as_new = rows_of(gs_cac_name);
        add_samples();
        fill_set();
        SQLCA.execute("INSERT INTO account_sets (cac_name) VALUES ('分厂')");
        seed_account_set(gs_cac_name = "分厂");
        fill_set();
        gs_cac_name = "默认帐套";
        filled = rows_of(gs_cac_name);
        other_set = rows_of("分厂");
    }
    void TearDown() override
    {
        EXPECT_EQ(rows_of("分厂"), other_set);
        account_set_test::TearDown();
    }

    static void fill_set()
    {
        for (const QString table : {"memo", "repair", "barcode", "recipe_line", "party", "product"})
            SQLCA.execute("INSERT INTO " + table + " (cac_name) VALUES (:cac_name)");
        SQLCA.execute("INSERT INTO account_transfer (cac_name, bh) VALUES (:cac_name, '1')");
    }

    /// Of every table that belongs to a set, so that a new one can't be forgotten.
    static row_counts rows_of(const QString &set)
    {
        row_counts counts;
        for (const record &table : SQLCA.all("SELECT t.name FROM sqlite_master t, pragma_table_info(t.name) c "
                                             "WHERE t.type = 'table' AND c.name = 'cac_name'"))
            counts[table[0].text().toStdString()] =
                SQLCA.get("SELECT count(*) FROM " + table[0].text() + " WHERE cac_name = ?", set).integer();
        return counts;
    }

    void start(const std::vector<std::pair<const char *, QMessageBox::StandardButton>> &answers)
    {
        for (const auto &[question, given] : answers)
            hands.expect(question, given);
        button_in(*open_window("w_system"), "开始初始化").click();
    }

    row_counts as_new, filled, other_set;
};

TEST_F(initialisation, keeps_the_basic_data_or_leaves_a_new_set)
{
    row_counts expected = filled;
    for (const char *table : {"bill", "bill_line", "stock_place", "receivable", "payable", "money_journal",
                              "account_transfer", "memo", "repair"})
        expected[table] = as_new[table];
    start({{first_question, yes}, {second_question, no}});
    EXPECT_EQ(rows_of(gs_cac_name), expected);
    EXPECT_EQ(hands.take_notices(), QStringList("请关闭软件重新登录！"));
    EXPECT_FALSE(find_window("w_system"));

    start({{first_question, yes}, {second_question, yes}});
    as_new["operators"] = filled["operators"];
    EXPECT_EQ(rows_of(gs_cac_name), as_new);
}

TEST_F(initialisation, changes_nothing_when_declined_refused_or_failing)
{
    start({{first_question, no}});

    open_window("w_account_inout");
    start({{first_question, yes}, {"正在编辑的单据尚未保存，是否保存?", yes}});

    refuse_writes("DELETE ON memo");
    start({{first_question, yes}, {"正在编辑的单据尚未保存，是否保存?", no}});

    revoke(right::system_maintenance);
    start({});
    EXPECT_EQ(hands.take_notices(), QStringList({"付款帐户、收款帐户不能空缺!", "初始化失败!", "您没有系统维护权限!"}));
    EXPECT_EQ(rows_of(gs_cac_name), filled);
}

}
