// The parties, the catalogue and the barcodes.
#include "core/bills/save_bill.h"
#include "core/directories/names.h"
#include "forms/bill_window.h"
#include "forms/record_form.h"
#include "support/list_window.h"
#include <QPushButton>

namespace {

class directories : public list_window_test {
protected:
    // The rows are used by position below: party 0 and 2 are both 张三, as customer and as supplier,
    // and product 0, 1 and 2 are 小麦, 玉米 and 大豆. The products spell a missing value in several ways
    // ("--", "/", empty and NULL), which saving and clean-up treat differently.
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
    // Searches the direct children only, so that a combo box deeper inside the window is not taken
    // for the choice of kinds.
    void choose_kind(const QString &kind)
    {
        shown->findChild<QComboBox *>(QString(), Qt::FindDirectChildrenOnly)->setCurrentText(kind);
    }
    // The window is activated first because another one may have been in front, and the keys go to
    // whatever has the focus. Rows count as the list shows them at that moment, after filtering.
    void type_into(int row, const QString &column, const QString &text)
    {
        QApplication::setActiveWindow(shown);
        list().setFocus();
        list().go_to(row, column);
        type(text);
    }
    // Works on the current row of the list. The form must open with the focus in the name, as the
    // new name is typed without going to a field.
    void rename_in_form(const QString &to)
    {
        QApplication::setActiveWindow(shown);
        alt('M');
        type_over(to);
        alt('S');
    }
    // Several changed columns come as one text, joined by "、", and fill both places of %1.
    static QString bills_question(const QString &changed, const QString &directory = "商品目录")
    {
        return QString("%1被修改，是否更新全部单据中的%1?\n选‘是’更新所有单据；选‘否’仅更新%2。")
            .arg(changed, directory);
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
    // The nameless party is of a third kind and was hidden by the filter, but it is checked
    // nevertheless. The list then shows all four rows, so that the row number in the notice can be
    // found.
    EXPECT_EQ(hands.take_notices(), QStringList("第4行单位名称不能空缺!"));
    ASSERT_EQ(list().row_count(), 4);

    list().go_to(3);
    alt('D');
    choose_kind("客户");
    alt('S');
    // The number was typed while suppliers were shown and is saved while customers are: the filter
    // hides changed rows from view, not from the save.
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
    // This takes 王家粮站 out of the list without saving. It must still be stored at the end, and be
    // the one pending change, although a new party has been written in between.
    alt('D');
    alt('A');
    alt('S');
    type("张三");
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList({"单位名称不能空缺!", "单位名称“张三”已经存在!"}));
    auto &party = opened<record_form>("w_client_edit");
    fill(party.field("tel"), "5550123");
    // The form has unsaved input, so neither Escape nor opening it again may lose the telephone
    // number typed before.
    press(Qt::Key_Escape);
    open_window("w_client_edit");
    enter({"李四"});
    alt('S');
    EXPECT_EQ(find_window("w_client_edit"), nullptr);
    EXPECT_EQ(stored("party", "khmc, tel").last(), "李四|5550123") << "he corrects the name alone";
    EXPECT_EQ(hands.take_notices(), QStringList());
    EXPECT_EQ(stored("party", "khmc"), QStringList({"张三", "王家粮站", "张三", "李四"}));
    // Both 张三 are back, the customer too: the filter for suppliers has been lifted, and the new
    // party is the current row.
    EXPECT_EQ(shown_in("khmc"), QStringList({"张三", "张三", "李四"}));
    EXPECT_EQ(list().current_row(), 2);
    EXPECT_EQ(list().changes(), 1);
}

TEST_F(directories, a_renamed_party_takes_its_accounts_and_its_other_kind_along)
{
    const QString question = bills_question("单位名称", "客户资料");
    auto &sale = open_as<bill_window>("w_ware_sales");
    sale.party.set_text("张三");
    open("w_gysml_modify");
    type_into(2, "fax", "5550124");
    type_into(0, "tel", "5550123");
    alt('M');
    type_over("王家粮站");
    alt('S');
    // The renamed row is a customer and 王家粮站 a supplier, which alone would be allowed. But the
    // supplier 张三 goes along with the rename and would become a second supplier of that name.
    EXPECT_EQ(hands.take_notices(), QStringList("单位名称“王家粮站”已经存在!"));

    type("张三封");
    hands.expect(question, QMessageBox::Cancel);
    alt('S');
    // After Cancel the form is still open and the next text replaces the rejected one. The space
    // at the end must not get into the name.
    type("张三丰 ");
    // The failure comes in the accounts, not in the directory. The party must then keep its old
    // name as well, or its receivable would belong to nobody.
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
    EXPECT_EQ(sale.party.text(), "张三丰") << "or saving it would make the old name again";
    EXPECT_EQ(shown_in("khmc"), stored("party", "khmc"));
    EXPECT_EQ(shown_in("fax"), QStringList({"", "", "5550124"}));
    // The telephone number was in the renamed row and was stored with the form. The fax number
    // belongs to the other 张三 and stays in the list as its one unsaved change.
    EXPECT_EQ(list().changes(), 1);
}

TEST_F(directories, a_party_needs_a_kind_that_its_name_does_not_have_yet)
{
    open("w_gysml_modify");
    // Stored behind the back of the open list, so the third case below can be refused only by
    // looking into the database. The second one clashes with row 0 of the list itself.
    list_name(directory::party, "王家粮站", "客户"); // by a bill, meanwhile
    const QStringList before = stored("party", "flag");
    const std::tuple<int, const char *, const char *> cases[] = {{1, "", "第2行类别不能空缺!"},
                                                                 {2, "客户", "单位名称“张三”已经存在!"},
                                                                 {1, "客户", "单位名称“王家粮站”已经存在!"}};
    for (const auto &[row, kind, refusal] : cases) {
        list().set(row, "flag", kind);
        alt('S');
        EXPECT_EQ(hands.take_notices(), QStringList(refusal));
        EXPECT_EQ(list().current_row(), row);
        EXPECT_EQ(stored("party", "flag"), before);
        // Puts the old kind back, or the next case would be refused for this one's reason.
        list().set(row, "flag", before[row]);
    }
    // Row 2 takes the name and kind that row 0 gives up in the same save, so the deleted row must
    // no longer count as a double.
    list().set(2, "flag", "客户");
    list().delete_row(0);
    alt('S');
    EXPECT_EQ(stored("party", "khmc, flag"), QStringList({"王家粮站|供货商", "张三|客户", "王家粮站|客户"}));

    list().set(0, "flag", "");
    list().go_to(0);
    alt('M');
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("类别不能空缺!"));
}

TEST_F(directories, a_party_stored_without_a_kind_does_not_block_the_others)
{
    // The kind is missing from the start and the row is not touched, unlike the kind that is
    // emptied in the test before and refused.
    SQLCA.execute("INSERT INTO party (cac_name, khmc) VALUES (:cac_name, '李四')");
    open("w_gysml_modify");
    type_into(0, "tel", "5550123");
    alt('S');
    EXPECT_EQ(stored("party", "tel").first(), "5550123");
}

TEST_F(directories, a_rename_joins_two_accounts_only_after_a_warning)
{
    const QString question = bills_question("单位名称", "客户资料");
    const QString warning = "“李四”已在单据或其他记录中使用。更新后，“张三”的记录将与它合并，不能再分开。是否继续?";
    // 李四 has a receivable but is no party, so a look at the directory alone would not reveal that
    // two accounts are about to be joined.
    SQLCA.execute(
        "INSERT INTO receivable (cac_name, bh, types, khmc) VALUES (:cac_name, '期初应收款', '期初应收款', '李四')");
    open("w_gysml_modify");
    // No warning is due either way. After the answer no, the receivable is still under 张三, but 张三丰
    // has none that could be mixed with it on the way back.
    for (const char *there_and_back : {"张三丰", "张三"}) {
        hands.expect(question, no);
        rename_in_form(there_and_back);
        EXPECT_EQ(stored("party", "khmc").first(), there_and_back);
    }
    hands.expect(warning, no);
    rename_in_form("李四");
    EXPECT_EQ(stored("party", "khmc").first(), "张三");

    hands.expect(warning, yes);
    hands.expect(question, yes);
    // The refused warning has left the form open with 李四 in it, so saving again is enough. The
    // warning comes before the question about the bills.
    alt('S');
    EXPECT_EQ(stored("receivable", "khmc"), QStringList({"李四", "李四"}));
}

TEST_F(directories, a_rename_never_mixes_two_recipes)
{
    // Both names are products with a recipe of their own. Joined under one name, their lines could
    // not be told apart, so this is refused outright and no question is asked.
    SQLCA.execute("INSERT INTO recipe_line (cac_name, spmcfl) VALUES (:cac_name, '小麦'), (:cac_name, '麦仁')");
    open("w_commod");
    rename_in_form("麦仁");
    EXPECT_EQ(hands.take_notices(), QStringList("“麦仁”已有生产加工配料表，请改用其他名称!"));
    EXPECT_EQ(stored("recipe_line", "spmcfl"), QStringList({"小麦", "麦仁"}));
}

TEST_F(directories, the_form_writes_only_what_was_typed)
{
    open("w_commod");
    // From here on the list holds an outdated price and category, and the form below an outdated
    // name. Writing whole rows would bring back 1.12, "--" and 小麦. The remark was typed in the
    // list, not in the form, and is stored with it.
    SQLCA.execute("UPDATE product SET spjj = 1.5, splb = '原粮' WHERE cac_name = :cac_name");
    type_into(0, "demo", "新粮");
    alt('M');
    rename_entry(directory::product, "小麦", "冬麦", rename_reach::everywhere);
    alt('S');
    EXPECT_EQ(stored("product", "spmc, spjj, splb, demo").first(), "冬麦|1.5|原粮|新粮");
}

class completed_catalogue : public directories {
protected:
    void SetUp() override
    {
        directories::SetUp();
        // Product 玉米 has neither category nor colour. Lines A and B have none either, in different
        // spellings, C lacks the category alone, and D has both and is thus a variant of its own.
        // B moves 300 from 东 to 西.
        SQLCA.execute("INSERT INTO bill (cac_name, bh, types) VALUES (:cac_name, 'A', '进货'), "
                      "(:cac_name, 'B', '库存调拨'), (:cac_name, 'C', '代储入库'), (:cac_name, 'D', '进货')");
        SQLCA.execute(R"(
            INSERT INTO bill_line (cac_name, bh, types, spmc, splb, spys, mdmc, mdmc2, sl) VALUES
                (:cac_name, 'A', '进货', '玉米', '--', '--', '东', NULL, 1000),
                (:cac_name, 'B', '库存调拨', '玉米', NULL, '', '东', '西', 300),
                (:cac_name, 'C', '代储入库', '玉米', '', '白', '东', NULL, 50),
                (:cac_name, 'D', '进货', '玉米', '饲料', '白', '东', NULL, 7),
                (:cac_name, 'D', '进货', '小麦', '--', '--', '东', NULL, 9))");
        SQLCA.execute("INSERT INTO barcode (cac_name, spmc, splb) VALUES (:cac_name, '玉米', '--')");
        SQLCA.execute("INSERT INTO recipe_line (cac_name, spmcfl, spmc) VALUES (:cac_name, '玉米面', '玉米')");
        open("w_commod");
    }
    // Answers a message box as the Enter key would, and so tells which button is the default.
    static int by_enter(QDialog &dialog)
    {
        const auto &box = dynamic_cast<QMessageBox &>(dialog);
        return box.standardButton(box.defaultButton());
    }
    static QStringList lines() { return stored("bill_line", "spmc, splb, spys"); }
    // One entry per stock row: name, place, category, colour, quantity, then "/" and the number of
    // lines. "小麦东----9.0/1" is 小麦 at 东 with "--" twice, 9.0 from one line.
    static QString stock()
    {
        return SQLCA
            .get("SELECT group_concat(spmc || mdmc || splb || spys || sl || '/' || lines, ' ') FROM stock_place "
                 "WHERE cac_name = :cac_name")
            .text();
    }
};

TEST_F(completed_catalogue, takes_lines_and_stock_along_and_leaves_variants_apart)
{
    const QStringList before = lines();
    type_into(1, "splb", "杂粮");
    type_into(1, "spys", "黄");
    type_into(2, "ggxh", "50"); // on no bill
    // The size of 大豆 is changed as well but is not asked about, since no bill has that product.
    const QString question = bills_question("分类、颜色");
    hands.expect(question, QMessageBox::Cancel);
    alt('S');
    refuse_writes("UPDATE ON product");
    hands.expect(question, yes);
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_EQ(lines(), before);

    accept_writes();
    hands.expect(question, by_enter);
    alt('S');
    EXPECT_EQ(lines(), QStringList({"玉米|杂粮|黄", "玉米|杂粮|黄", "玉米|杂粮|白", "玉米|饲料|白", "小麦|--|--"}));
    // Both lines without values now agree, so 东 has one row of 1000 - 300 = 700 from two lines,
    // and 西 has 300. The 50 of line C are of the type 代储入库 and do not appear in this stock. D
    // keeps its own row.
    EXPECT_EQ(stock(), "小麦东----9.0/1 玉米东杂粮黄700.0/2 玉米东饲料白7.0/1 玉米西杂粮黄300.0/1");
    EXPECT_GT(load_bill("C")->revision, 1) << "a window that has it open must not save the old values";
    EXPECT_EQ(load_bill("D")->revision, 1);

    // A value that is taken away again follows the same path: lines with 黄 get "--", not an empty
    // text. Clean-up saves the pending change and therefore asks too.
    type_into(1, "spys", "");
    press(Qt::Key_Delete);
    hands.expect(bills_question("颜色"), yes);
    alt('L');
    EXPECT_EQ(lines().first(), "玉米|杂粮|--") << "as the next bill will have it";
}

TEST_F(completed_catalogue, can_leave_the_bills_but_never_barcodes_and_recipes)
{
    const QStringList before = lines();
    type_into(1, "splb", "杂粮");
    alt('M');
    hands.expect(bills_question("分类"), no);
    alt('S');
    EXPECT_EQ(lines(), before);
    // The answer no spares the bills alone. The recipe line is found by its ingredient 玉米, not by
    // the 玉米面 that is made from it.
    EXPECT_EQ(stored("barcode", "splb") + stored("recipe_line", "splb"), QStringList({"杂粮", "杂粮"}));
}

TEST_F(completed_catalogue, asks_once_together_with_a_rename)
{
    type_into(1, "splb", "杂粮");
    // The colour does not count as changed, so the question below names only the product name and
    // the category.
    type_into(1, "spys", "--"); // the same as none
    hands.expect(bills_question("商品名称、分类"), [](QDialog &box) {
        // The rename decides the default: Enter means no here, but yes where values are merely
        // completed.
        EXPECT_EQ(by_enter(box), no) << "a rename keeps its own default";
        return int(yes);
    });
    rename_in_form("苞米");
    // The colours of the lines were not completed, so their spellings still keep two rows apart at
    // 东. "杂粮-300.0" has an empty colour and a quantity of -300, while "杂粮--1000.0" has the colour
    // "--" and a quantity of 1000.
    EXPECT_EQ(stock(), "小麦东----9.0/1 苞米东杂粮-300.0/1 苞米东杂粮--1000.0/1 苞米东饲料白7.0/1 苞米西杂粮300.0/1");
    EXPECT_EQ(stored("recipe_line", "spmc, splb"), QStringList("苞米|杂粮"));
}

TEST_F(directories, the_catalogue_numbers_its_rows_and_offers_new_names)
{
    open("w_commod");
    alt('D');
    type_into(0, "splb", "杂粮");
    type_into(0, "ggxh", "/");
    alt('S');
    EXPECT_TRUE(is_open());
    // With 小麦 deleted, the others move up to 1 and 2. A typed "/" is stored as "--", while the
    // size of 大豆, which nobody touched, stays empty.
    EXPECT_EQ(stored("product", "idbh, spmc, ggxh"), QStringList({"1|玉米|--", "2|大豆|"}));
    EXPECT_EQ(stored("category", "splb"), QStringList({"--", "杂粮"}));

    alt('A');
    enter({"特一粉", "F-25", "", "25", "/", "袋"});
    alt('S');
    // Conversion rate and cost method were not typed and get their defaults, 1 and 加权平均. The empty
    // third entry is the category, which is skipped.
    EXPECT_EQ(stored("product", "idbh, spmc, spbh, ggxh, spys, spdw, dhl1, cbjflag").last(),
              "3|特一粉|F-25|25|--|袋|1|加权平均");
    EXPECT_EQ(stored("unit", "ggdw"), QStringList({"斤", "袋"}));
}

TEST_F(directories, one_of_two_products_of_a_name_is_renamed_alone)
{
    SQLCA.execute("INSERT INTO product (cac_name, idbh, spmc) VALUES (:cac_name, 4, '小麦')");
    open("w_commod");
    // Row 3 is the second 小麦. The rename has to go by the row and not by the name, or the first
    // one would change too.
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
    // A hidden cost has no field in the form at all, so asking for it throws. Saving the form must
    // nevertheless leave the stored 1.12 in place.
    EXPECT_THROW(opened<record_form>("w_product_edit").field("spjj"), std::out_of_range);
    fill(opened<record_form>("w_product_edit").field("spsj1"), "1.3");
    alt('S');
    EXPECT_EQ(stored("product", "spjj, spsj1").first(), "1.12|1.3");
}

TEST_F(directories, clean_up_keeps_the_oldest_product_and_fills_gaps)
{
    // Inserted last but numbered 0: the oldest is the one stored first, not the one with the
    // lowest idbh. So the price of 1.12 survives and the 9 goes.
    SQLCA.execute("INSERT INTO product (cac_name, idbh, spmc, spjj) VALUES (:cac_name, 0, '小麦', 9)");
    SQLCA.execute(
        "INSERT INTO bill_line (cac_name, bh, types, spmc, spbh, sl) VALUES "
        "(:cac_name, '期初库存', '期初库存', '玉米', '/', 5), (:cac_name, '期初库存', '期初库存', '玉米', '--', 7)");
    SQLCA.execute("INSERT INTO recipe_line (cac_name, spmcfl, spmc, ggxh) VALUES (:cac_name, '玉米面', '玉米', '/')");
    SQLCA.execute("UPDATE product SET dhl1 = iif(idbh = 2, 0, NULL), cbjflag = '先进先出' WHERE cac_name = :cac_name");
    open("w_commod");
    // Rows are in the order of idbh, so the added 小麦 is row 0 and 玉米 is row 2. The failed clean-up
    // must keep this change pending, and the next one saves it.
    type_into(2, "spjj", "0.95");
    refuse_writes("DELETE ON product");
    alt('L');
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_EQ(list().changes(), 1);

    accept_writes();
    alt('L');
    // A rate of 0 is a value and stays, while NULL becomes 1. The "/" in the number of 玉米 becomes
    // "--", but 大豆 keeps its empty number and the "/" in its category.
    EXPECT_EQ(stored("product", "idbh, spmc, spbh, splb, spys, spjj, dhl1, cbjflag"),
              QStringList({"1|小麦|A-1|--|--|1.12|1|加权平均", "2|玉米|--|--|--|0.95|0|加权平均",
                           "3|大豆||/|--|0|1|加权平均"}));
    EXPECT_EQ(list().row_count(), 3);
    EXPECT_EQ(stored("bill_line", "spbh") + stored("recipe_line", "ggxh"), QStringList({"--", "--", "--"}));
    // Once "/" has become "--" the two opening lines are the same article, and their stock joins
    // in one row: 5 + 7 = 12.
    EXPECT_EQ(SQLCA.get("SELECT group_concat(sl) FROM stock_place WHERE cac_name = :cac_name").text(), "12.0");
    EXPECT_EQ(load_bill("期初库存")->revision, 2) << "a window that has it open must not save the old values";
}

TEST_F(directories, a_barcode_row_follows_its_product)
{
    open("w_spmc_modify");
    alt('A');
    enter({"小麦", "690001", "B-7", "红"});
    alt('A');
    // 玉 is no complete name, so the pick window opens, and accepting it fills in 玉米 with its
    // number, unit and price.
    hands.expect("w_product_pick", accept_dialog);
    enter({"玉", "690002"});
    alt('A');
    alt('S');
    EXPECT_EQ(hands.take_notices(), QStringList("第3行商品名称不能空缺!"));
    enter({"小麦"});
    // 荞麦 is not in the catalogue, so the unit and price taken from 小麦 must go: "--" and 0 are
    // stored. The "/" typed here becomes "--", while the one that 玉米 brought from the catalogue
    // stays.
    type_into(2, "spmc", "荞麦");
    type_into(2, "spbh", "/");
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
    // The 9 in row 3 is repeated only in row 6, after the pair of 8 in rows 4 and 5, but it is the
    // earlier row that counts. The two empty barcodes are no double.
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
    // The product of the deleted 691 and that of 692, now 70, both lose their barcode. The new one
    // is not passed on to the product, and 693 is untouched.
    EXPECT_EQ(stored("product", "sptm"), QStringList({"", "", "693"}));
}

TEST_F(directories, barcodes_of_a_product_are_scanned_in_from_the_catalogue)
{
    SQLCA.execute("INSERT INTO barcode (cac_name, spmc, sptm) VALUES (:cac_name, '小麦', '1'), "
                  "(:cac_name, '小麦', '2'), (:cac_name, '玉米', '3')");
    open("w_commod");
    alt('B');
    // From here on list() and is_open() mean the scanning window, no longer the catalogue.
    shown = find_window(name = "w_sptm_temp");
    ASSERT_TRUE(is_open());
    enter({"4"});
    press(Qt::Key_5);
    press(Qt::Key_Tab); // as some scanners do
    // The barcodes 1, 2, 4 and 5 and an empty row for the next scan. The 3 belongs to 玉米 and is
    // not shown, and the label does not count the empty row.
    EXPECT_EQ(list().row_count(), 5);
    EXPECT_TRUE(std::ranges::count(shown->findChildren<QLabel *>(), "当前共  4  行条形码", &QLabel::text));
    list().go_to(2);
    // Deletes 4 and then 5, which has moved into its place. That leaves the empty row as the
    // current one, and the 6 goes there.
    alt('D');
    alt('D');
    press(Qt::Key_6);
    enter({"", "7"});
    list().go_to(0);
    // Emptying a barcode removes its row when saved, which is why the 1 is missing below.
    press(Qt::Key_Delete);
    rename_entry(directory::product, "小麦", "冬麦", rename_reach::everywhere); // by another program
    alt('S');
    EXPECT_FALSE(is_open());
    // The new barcodes go to the product under its new name although the window was opened for 小麦.
    // They take its number A-1, while the 2 that was there before keeps its empty one.
    EXPECT_EQ(stored("barcode", "sptm, spmc, spbh"), QStringList({"2|冬麦|", "3|玉米|", "6|冬麦|A-1", "7|冬麦|A-1"}));
}

}
