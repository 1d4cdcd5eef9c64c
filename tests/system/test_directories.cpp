// The parties, the catalogue and the barcodes.
#include "forms/record_form.h"
#include "support/list_window.h"

namespace {

class directories : public list_window_test {
protected:
    void SetUp() override
    {
        list_window_test::SetUp();
        SQLCA.execute("INSERT INTO party (cac_name, khmc, flag) VALUES (:cac_name, '张三', '客户'), "
                      "(:cac_name, '王家粮站', '供货商'), (:cac_name, '张三', '供货商')");
        SQLCA.execute("INSERT INTO receivable (cac_name, bh, types, khmc, ready_money) "
                      "VALUES (:cac_name, '期初应收款', '期初应收款', '张三', 70)");
        SQLCA.execute("INSERT INTO product (cac_name, idbh, spmc, spbh, splb, spdw, spjj) VALUES "
                      "(:cac_name, 1, '小麦', 'A-1', '--', '斤', 1.12), (:cac_name, 2, '玉米', '/', NULL, '斤', 0.9), "
                      "(:cac_name, 3, '大豆', '', '/', '斤', NULL)");
    }

    QStringList shown_in(const QString &column)
    {
        QStringList texts;
        for (int row = 0; row < list().row_count(); ++row)
            texts.append(list().text(row, column));
        return texts;
    }
    void choose_kind(const QString &kind)
    {
        shown->findChild<QComboBox *>(QString(), Qt::FindDirectChildrenOnly)->setCurrentText(kind);
    }
    void type_into(int row, const QString &column, const QString &text)
    {
        QApplication::setActiveWindow(shown);
        list().setFocus();
        list().go_to(row, column);
        type(text);
    }
};

TEST_F(directories, parties_are_narrowed_by_kind_and_checked_all_the_same)
{
    SQLCA.execute("INSERT INTO party (cac_name, flag) VALUES (:cac_name, '收支科目')");
    open("w_gysml_modify");
    choose_kind("供货商");
    EXPECT_EQ(shown_in("khmc"), QStringList({"王家粮站", "张三"}));
    type_into(0, "tel", "5550123");
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("第4行单位名称不能空缺!"));
    ASSERT_EQ(list().row_count(), 4);

    list().go_to(3);
    alt('D');
    choose_kind("客户");
    alt('S');
    EXPECT_EQ(stored("party", "khmc, tel"), QStringList({"张三|", "王家粮站|5550123", "张三|"}));
    EXPECT_EQ(list().row_count(), 1) << "the filter outlasts the save";

    revoke(right::system_maintenance);
    alt('E');
    EXPECT_EQ(hands.take_notices(), QStringList("您没有系统维护权限!"));
}

TEST_F(directories, a_search_reaches_a_party_that_the_kind_hides)
{
    open("w_gysml_modify");
    choose_kind("客户");
    hands.expect("w_client_pick", [](QDialog &pick) {
        auto &rows = *pick.findChild<datawindow *>();
        rows.go_to(rows.find_row("khmc = '王家粮站'"));
        return int(QDialog::Accepted);
    });
    alt('Q');
    EXPECT_EQ(list().text(list().current_row(), "khmc"), "王家粮站");
}

TEST_F(directories, a_new_party_is_stored_at_once_and_the_list_keeps_its_own_changes)
{
    open("w_gysml_modify");
    choose_kind("供货商");
    alt('D');
    alt('A');
    alt('S');
    type("张三");
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList({"单位名称不能空缺!", "单位名称“张三”已经存在!"}));
    type("李四");
    alt('S');
    EXPECT_EQ(find_window("w_client_edit"), nullptr);
    EXPECT_EQ(stored("party", "khmc"), QStringList({"张三", "王家粮站", "张三", "李四"}));
    EXPECT_EQ(shown_in("khmc"), QStringList({"张三", "张三", "李四"}));
    EXPECT_EQ(list().current_row(), 2);
    EXPECT_EQ(list().changes(), 1);
}

TEST_F(directories, a_renamed_party_takes_its_accounts_and_its_other_kind_along)
{
    const QString question =
        "单位名称被修改，是否更新全部单据中的单位名称?\n选‘是’更新所有单据；选‘否’仅更新客户资料。";
    open("w_gysml_modify");
    type_into(0, "tel", "5550123");
    alt('M');
    type_over("王家粮站");
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("单位名称“王家粮站”已经存在!"));

    type("张三丰");
    refuse_writes("UPDATE ON receivable");
    hands.expect(question, yes);
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_EQ(stored("party", "khmc").first(), "张三");

    accept_writes();
    hands.expect(question, yes);
    alt('S');
    EXPECT_EQ(stored("party", "khmc, tel"), QStringList({"张三丰|5550123", "王家粮站|", "张三丰|"}));
    EXPECT_EQ(stored("receivable", "khmc"), QStringList("张三丰"));
    EXPECT_EQ(shown_in("khmc"), stored("party", "khmc"));
    EXPECT_EQ(list().changes(), 0);
}

TEST_F(directories, the_catalogue_numbers_its_rows_and_offers_new_names)
{
    open("w_commod");
    alt('D');
    type_into(0, "splb", "杂粮");
    alt('S');
    EXPECT_TRUE(is_open());
    EXPECT_EQ(stored("product", "idbh, spmc"), QStringList({"1|玉米", "2|大豆"}));
    EXPECT_EQ(stored("category", "splb"), QStringList({"--", "杂粮"}));

    alt('A');
    enter({"特一粉", "F-25", "", "25", "", "袋"});
    alt('S');
    EXPECT_EQ(stored("product", "idbh, spmc, spbh, ggxh, spdw, dhl1, cbjflag").last(),
              "3|特一粉|F-25|25|袋|1|加权平均");
    EXPECT_EQ(stored("unit", "ggdw"), QStringList({"斤", "袋"}));
}

TEST_F(directories, one_of_two_products_of_a_name_is_renamed_alone)
{
    SQLCA.execute("INSERT INTO product (cac_name, idbh, spmc) VALUES (:cac_name, 4, '小麦')");
    open("w_commod");
    list().go_to(3);
    alt('M');
    type_over("冬小麦");
    alt('S');
    EXPECT_EQ(stored("product", "spmc"), QStringList({"小麦", "玉米", "大豆", "冬小麦"}));
}

TEST_F(directories, costs_and_barcodes_obey_the_rights)
{
    hide_costs();
    revoke(right::barcodes);
    open("w_commod");
    alt('B');
    EXPECT_EQ(hands.take_notices(), QStringList("您没有条形码操作权限!"));
    EXPECT_FALSE(list().is_visible(*list().shown().find("spjj")));
    alt('M');
    EXPECT_THROW(opened<record_form>("w_product_edit").field("spjj"), std::out_of_range);
    fill(opened<record_form>("w_product_edit").field("spsj1"), "1.3");
    alt('S');
    EXPECT_EQ(stored("product", "spjj, spsj1").first(), "1.12|1.3");
}

TEST_F(directories, clean_up_keeps_the_oldest_product_and_fills_gaps)
{
    SQLCA.execute("INSERT INTO product (cac_name, idbh, spmc, spjj) VALUES (:cac_name, 0, '小麦', 9)");
    SQLCA.execute("UPDATE product SET dhl1 = iif(idbh = 2, 0, NULL), cbjflag = '先进先出' WHERE cac_name = :cac_name");
    open("w_commod");
    type_into(2, "spjj", "0.95");
    refuse_writes("DELETE ON product");
    alt('L');
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_EQ(list().changes(), 1);

    accept_writes();
    alt('L');
    EXPECT_EQ(stored("product", "idbh, spmc, spbh, splb, spys, spjj, dhl1, cbjflag"),
              QStringList({"1|小麦|A-1|--|--|1.12|1|加权平均", "2|玉米|--|--|--|0.95|0|加权平均",
                           "3|大豆||/|--|0|1|加权平均"}));
    EXPECT_EQ(list().row_count(), 3);
}

TEST_F(directories, a_barcode_row_follows_its_product)
{
    open("w_spmc_modify");
    alt('A');
    enter({"小麦", "690001", "B-7"});
    alt('A');
    hands.expect("w_product_pick", accept_dialog);
    enter({"玉", "690002"});
    alt('A');
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("第3行商品名称不能空缺!"));
    enter({"小麦"});
    type_into(2, "spmc", "荞麦");
    alt('S');
    EXPECT_EQ(stored("barcode", "idbh, spmc, sptm, spbh, spdw, spjj"),
              QStringList({"1|小麦|690001|B-7|斤|1.12", "2|玉米|690002|/|斤|0.9", "3|荞麦||--|--|0"}));
}

TEST_F(directories, barcode_clean_up_points_at_the_first_double)
{
    for (const char *sptm : {"", "", "7", "9", "8", "8", "9"})
        SQLCA.execute("INSERT INTO barcode (cac_name, spmc, sptm) VALUES (:cac_name, '小麦', ?)", sptm);
    open("w_spmc_modify");
    alt('L');
    EXPECT_EQ(hands.take_notices(), QStringList("条形码目录中  9  存在重复条形码信息，请手工删除。"));
    EXPECT_EQ(list().current_row(), 3);
    EXPECT_EQ(stored("barcode", "idbh, spys, spjj").last(), "7|--|0");
}

TEST_F(directories, a_barcode_that_is_deleted_or_changed_leaves_its_product_too)
{
    SQLCA.execute("UPDATE product SET sptm = '69' || idbh WHERE cac_name = :cac_name");
    SQLCA.execute("INSERT INTO barcode (cac_name, spmc, sptm) SELECT cac_name, spmc, sptm FROM product "
                  "WHERE cac_name = :cac_name ORDER BY id");
    open("w_spmc_modify");
    alt('D');
    type_into(0, "sptm", "70");
    alt('S');
    EXPECT_EQ(stored("product", "sptm"), QStringList({"", "", "693"}));
}

TEST_F(directories, barcodes_of_a_product_are_scanned_in_from_the_catalogue)
{
    SQLCA.execute("INSERT INTO barcode (cac_name, spmc, sptm) VALUES (:cac_name, '小麦', '1'), "
                  "(:cac_name, '小麦', '2'), (:cac_name, '玉米', '3')");
    open("w_commod");
    alt('B');
    shown = find_window(name = "w_sptm_temp");
    ASSERT_TRUE(is_open());
    enter({"4", "5"});
    EXPECT_TRUE(std::ranges::count(shown->findChildren<QLabel *>(), "当前共  4  行条形码", &QLabel::text));
    list().go_to(0);
    press(Qt::Key_Delete);
    alt('S');
    EXPECT_FALSE(is_open());
    EXPECT_EQ(stored("barcode", "sptm, spmc, spbh"),
              QStringList({"2|小麦|A-1", "3|玉米|", "4|小麦|A-1", "5|小麦|A-1"}));
}

}
