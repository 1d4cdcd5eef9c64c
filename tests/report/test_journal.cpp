// The journal and the other lists from which bills are found, changed, deleted and printed again.
#include "core/bills/save_bill.h"
#include "forms/bill_window.h"
#include "forms/record_form.h"
#include "support/paper.h"
#include "support/reports.h"

namespace {

constexpr char journal[] = "w_report_in_ex", cash_list[] = "w_report_in_out_query";
constexpr char unsaved_question[] = "正在编辑的单据尚未保存，是否保存?";

void open_bills_of_fourth_party(report_window &shown)
{
    shown.query();
    shown.rows.go_to(3);
    QTest::keyClick(&shown.rows, Qt::Key_Return);
}

// clang-format off
const figures_case cases[] = {
    {.name = "by_date_without_opening_bills", .window = journal, .days = {{2026, 9, 1}, {2026, 10, 5}},
     .columns = "rq types account_rec money_income money_outlay",
     .rows = {"10-02 进货 13000 - 10000", "10-05 销售 2280 2000 -"}},
    {.name = "a_refund_goes_the_other_way", .window = journal, .days = {{2026, 11, 3}, {2026, 11, 5}},
     .columns = "types account_rec money_income money_outlay", .rows = {"销售退货 200 - 50", "库存退货 400 100 -"}},
    {.name = "parties", .window = journal, .days = story::october, .choices = {{"view", "按客户名称显示"}},
     .columns = "khmc djsl money_income money_outlay",
     .rows = {"供电所 1 - 400", "合作社 2 1000 10000", "互助会 1 20000 -", "粮站 1 - 7000", "面馆 2 2800 -",
              "王农户 1 30 -", "养殖场 2 9300 -"}},
    {.name = "bills_of_a_party", .window = journal, .days = story::november, .choices = {{"view", "按客户名称显示"}},
     .then = open_bills_of_fourth_party, .columns = "khmc types", .rows = {"李师傅 借出款项"}},
    {.name = "income", .window = journal, .days = story::november, .choices = {{"view", "按收入项目显示"}},
     .columns = "types ready_money",
     .rows = {"库存退货 100", "预收货款 1000", "销售 750", "销售 12800", "兑换粮食 100", "其他收入 200", "销售 500"}},
    {.name = "one_item_of_the_expenses", .window = journal, .days = story::november,
     .then = [](report_window &shown) {
         shown.choose("view", "按费用项目显示"), shown.query(), shown.choose("types", "代储收购"); },
     .columns = "rq account_rec ready_money", .rows = {"11-14 1400 1000", "11-15 0 0"}},
    {.name = "an_item_leaves_the_parties_alone", .window = journal, .choices = {{"view", "按客户名称显示"}},
     .then = [](report_window &shown) {
         shown.query(), shown.choose("view", "按费用项目显示"), shown.choose("types", "进货"); },
     .columns = "khmc", .rows = {"养殖场"}},
    {.name = "payments_without_buy_backs", .window = cash_list, .days = story::november,
     .choices = {{"view", "支出项目"}, {"types", "进货"}}, .columns = "types ready_money",
     .rows = {"进货 0", "销售退货 50", "支付欠款 5000", "预付货款 1000", "借出款项 500", "其他费用 300"}},
    {.name = "purchase_lines", .window = "w_ware_stock_query", .days = story::november,
     .columns = "khmc spmc sl spjj jhje", .rows = {"粮站 小麦 5000 1.4 7000", "粮站 编织袋 1000 0.5 450"}},
    {.name = "sales_lines_by_keyword_and_customer", .window = "w_ware_sales_query", .days = story::all_days,
     .choices = {{"spmc", "粉"}, {"khmc", "面馆"}}, .columns = "rq sl xsje",
     .rows = {"10-05 1000 2280", "11-10 1500 3750"}},
    {.name = "supplier_return_lines", .window = "w_ware_stock_reback_h", .days = story::all_days,
     .choices = {{"spmc", "麸"}}, .columns = "khmc sl jhje", .rows = {"粮站 500 400"}},
    {.name = "customer_return_lines", .window = "w_ware_sales_reback_h", .days = story::all_days,
     .columns = "khmc sl xsje", .rows = {"养殖场 200 200"}},
    {.name = "transfer_lines", .window = "w_ware_stock_remove_h", .days = story::all_days,
     .choices = {{"spmc", "麸皮"}}, .columns = "mdmc mdmc2 sl dbje", .rows = {"一号库 二号库 1000 800"}},
    {.name = "transfer_lines_need_the_whole_name", .window = "w_ware_stock_remove_h", .days = story::all_days,
     .choices = {{"spmc", "麸"}}, .columns = "spmc"},
    {.name = "account_transfers", .window = "w_account_inout_query", .days = {{2026, 10, 28}, {2026, 10, 28}},
     .columns = "account_out account_in money_je", .rows = {"现金 银行 3000"}},
    {.name = "sales_by_category", .window = "w_ware_sales_khmc", .days = story::october,
     .columns = "splb spmc xssl xsje", .rows = {"成品 面粉 3000 7280", "副产品 麸皮 1000 1000", "原粮 小麦 5000 7500"}},
    {.name = "sales_by_customer_at_once", .window = "w_ware_sales_khmc", .days = story::november,
     .then = [](report_window &shown) { shown.choose("view", "按往来单位查询"); }, .columns = "khmc xssl xsje",
     .rows = {"合作社 8000 12800", "面馆 1500 3750", "养殖场 300 300"}},
    {.name = "sales_by_warehouse", .window = "w_ware_sales_khmc", .days = story::november,
     .choices = {{"view", "按仓位查询"}}, .columns = "mdmc spmc xsje",
     .rows = {"二号库 麸皮 500", "一号库 麸皮 -200", "一号库 面粉 3750", "一号库 小麦 12800"}},
};
// clang-format on

INSTANTIATE_TEST_SUITE_P(journal, story_figures, testing::ValuesIn(cases), case_name);

class bill_lists : public story_test {
protected:
    void SetUp() override
    {
        story_test::SetUp();
        for (const char *types : {"采购订单", "报价单"})
            SQLCA.execute("INSERT INTO bill (cac_name, bh, types, rq, khmc) "
                          "VALUES (:cac_name, :types, :types, '2026-11-02 09:00:00', '合作社')",
                          types);
    }

    /// The list of all days, with the cursor on that bill.
    static report_window &go_to(const QString &list, const QString &view, const QString &bh)
    {
        report_window &shown = open(list);
        shown.choose("view", view);
        open(list, story::all_days);
        shown.rows.go_to(shown.rows.find_row("bh = " + quoted(bh)));
        EXPECT_EQ(shown.current_bill(), bh);
        return shown;
    }
    static bool lists(report_window &shown, const QString &bh)
    {
        return shown.rows.find_row("bh = " + quoted(bh)) >= 0;
    }
};

struct road {
    const char *list, *view;
    QString bh;
    right needed;
    const char *refused, *edit_window;
    const char *called; // in the question; null where a delete asks none
    const char *on_paper;
};

// clang-format off
std::vector<road> roads()
{
    using story::bill;
    return {
        {journal, "", bill(5), right::purchase, "采购进货", "w_ware_stock_modify", "进货单", "合作社"},
        {journal, "", bill(12), right::deposit_in, "代储入库", "w_ware_stock_storage_temp", "代储入库单", "王农户"},
        {journal, "按收入项目显示", bill(6), right::sales, "商品销售", "w_ware_sales_modify", "销售单", "面馆"},
        {journal, "按收入项目显示", bill(26), right::grain_exchange, "兑换粮食", "w_ware_sales_storage_temp", "兑换单据", "大米"},
        {journal, "按费用项目显示", bill(24), right::deposit_buyback, "代储收购", "w_ware_stock_storagereback_temp",
         "代储收购单", "稻谷"},
        {cash_list, "收入项目", bill(10), right::cash_income, "现金收入", "w_finance_income", "单据", "捌佰元整"},
        {cash_list, "支出项目", bill(11), right::cash_outlay, "现金支出", "w_finance_outlay", "单据", "供电所"},
        {"w_ware_stock_reback_dj", "", bill(19), right::supplier_return, "库存退货", "w_ware_stock_reback_modify",
         "退货单", "粮站"},
        {"w_ware_sales_reback_dj", "", bill(18), right::customer_return, "顾客退货", "w_ware_sales_reback_modify",
         "退货单", "养殖场"},
        {"w_ware_stock_remove_dj", "", bill(9), right::transfer, "库存调拨", "w_ware_stock_remove", "调拨单", "二号库"},
        {"w_account_inout_query", "", bill(15), right::account_transfer, "账户转存", "w_account_inout", nullptr, "叁仟元整"},
        {"w_ware_stock_title_temp", "", "采购订单", right::purchase_order, "采购订单", "w_purchase_order_edit",
         nullptr, nullptr},
        {"w_ware_sales_title_temp", "", "报价单", right::quotation, "报价单", "w_quotation_edit", nullptr, nullptr},
    };
}
// clang-format on

TEST_F(bill_lists, refuse_to_change_and_delete_without_the_right_of_the_kind)
{
    for (const road &each : roads()) {
        SCOPED_TRACE(each.edit_window);
        gstr_user = administrator_rights();
        revoke(each.needed);
        report_window &shown = go_to(each.list, each.view, each.bh);
        QTest::keyClick(&shown.rows, Qt::Key_Return);
        shown.edit_button->click();
        shown.delete_button->click();
        EXPECT_EQ(hands.take_notices(), QStringList(3, QString("您没有%1操作权限!").arg(each.refused)));
        EXPECT_FALSE(find_window(each.edit_window));
        shown.query();
        EXPECT_TRUE(lists(shown, each.bh));
    }
}

TEST_F(bill_lists, need_the_right_to_change_bills_where_they_say_so)
{
    const struct {
        const char *list;
        int entry;
        bool edits, deletes;
    } cases[] = {{journal, 7, false, true},
                 {cash_list, 13, false, true},
                 {"w_ware_stock_reback_dj", 19, false, false},
                 {"w_ware_sales_reback_dj", 18, false, false},
                 {"w_ware_stock_remove_dj", 9, true, true}};
    revoke(right::bill_edit);
    for (const auto &[list, entry, edits, deletes] : cases) {
        SCOPED_TRACE(list);
        report_window &shown = go_to(list, list == cash_list ? "收入项目" : "", story::bill(entry));
        shown.edit_button->click();
        if (deletes)
            hands.expect(QString("您确定要删除%1 %2 ？").arg(edits ? "调拨单" : "销售单", story::bill(entry)), no);
        shown.delete_button->click();
        EXPECT_EQ(hands.take_notices(), QStringList(!edits + !deletes, "您没有单据修改操作权限!"));
    }
}

TEST_F(bill_lists, open_print_and_delete_the_current_bill)
{
    paper_tray tray;
    for (const road &each : roads()) {
        SCOPED_TRACE(each.edit_window);
        report_window &shown = go_to(each.list, each.view, each.bh);
        QTest::keyClick(&shown.rows, Qt::Key_Return);
        window *editor = find_window(each.edit_window);
        ASSERT_TRUE(editor);
        const QList<QLabel *> labels = editor->findChildren<QLabel *>();
        EXPECT_TRUE(std::ranges::any_of(labels, [&](QLabel *label) { return label->text().endsWith(each.bh); }));
        if (each.list == cash_list) // opening a cash bill changes its handler
            hands.expect(unsaved_question, no);
        editor->close();

        if (each.on_paper) {
            hands.expect(each.list == journal ? "是否按当前选定的单据打印?" : "是否打印选中单据 " + each.bh + " ？",
                         yes);
            hands.expect("w_printchoose", accept_dialog);
            shown.print_bill_button->click();
            ASSERT_EQ(tray.jobs.size(), 1u);
            const QString paper = std::exchange(tray.jobs, {})[0].pages().join("");
            EXPECT_TRUE(paper.contains(each.bh) && paper.contains(each.on_paper)) << paper.toStdString();
        }

        const int before = shown.rows.row_count();
        if (each.called)
            hands.expect(QString("您确定要删除%1 %2 ？").arg(each.called, each.bh), yes);
        shown.delete_button->click();
        EXPECT_EQ(hands.take_notices().join(""), each.on_paper ? "" : "删除成功!");
        EXPECT_FALSE(lists(shown, each.bh));
        EXPECT_EQ(shown.rows.row_count(), before - 1);
    }
}

TEST_F(bill_lists, title_the_question_before_a_purchase_is_deleted_except_by_date)
{
    for (const auto &[list, view] : {std::pair{journal, ""}, {journal, "按费用项目显示"}, {cash_list, "支出项目"}}) {
        hands.expect("您确定要删除进货单 " + story::bill(5) + " ？", [titled = *view != 0](QDialog &question) {
            EXPECT_EQ(question.windowTitle() == "提示", titled);
            return no;
        });
        go_to(list, view, story::bill(5)).delete_button->click();
    }
}

TEST_F(bill_lists, a_bill_that_is_deleted_while_it_is_open_is_not_saved_again)
{
    report_window &shown = go_to(journal, "", story::bill(6));
    shown.edit_button->click();
    hands.expect("您确定要删除销售单 " + story::bill(6) + " ？", yes);
    shown.delete_button->click();
    hands.expect("是否确认保存单据?", yes);
    opened<bill_window>("w_ware_sales_modify").save_button.click();
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    shown.query();
    EXPECT_FALSE(lists(shown, story::bill(6)));
}

TEST_F(bill_lists, a_receipt_that_went_on_to_a_next_one_shows_its_change_and_opens_again)
{
    report_window &shown = go_to(cash_list, "收入项目", story::bill(10));
    shown.choose("types", "收回欠款");
    shown.edit_button->click();
    auto &receipt = opened<record_form>("w_finance_income");
    receipt.set("ready_money", 900);
    hands.expect(unsaved_question, yes);
    hands.expect("是否确认保存单据?", yes);
    hands.expect("是否打印收款单?", no);
    hands.expect("是否继续录入新单据?", yes);
    receipt.close();
    hands.take_notices();
    QCoreApplication::processEvents();
    ASSERT_TRUE(receipt.is_new());
    EXPECT_EQ(rows_of(shown.rows, "ready_money"), QStringList("900"));

    hands.expect(unsaved_question, no);
    shown.edit_button->click();
    EXPECT_EQ(receipt.get("bh").text(), story::bill(10));
    hands.expect(unsaved_question, no);
    receipt.close();
}

TEST_F(bill_lists, the_cash_list_keeps_to_the_chosen_family)
{
    report_window &shown = go_to(cash_list, "收入项目", story::bill(6));
    shown.choose("view", "支出项目");
    EXPECT_EQ(shown.field("types").itemText(6), "预付货款");
    shown.edit_button->click();
    shown.delete_button->click();
    EXPECT_FALSE(find_window("w_ware_sales_modify"));
    shown.choose("view", "");
    shown.query_button->click();
    EXPECT_EQ(hands.take_notices(), QStringList("请选择查询单据类型"));
    EXPECT_TRUE(lists(shown, story::bill(6)));
}

TEST_F(bill_lists, the_lines_of_a_return_stand_positive_and_a_line_only_prints_its_bill)
{
    EXPECT_EQ(rows_of(*open("w_ware_sales_reback_dj", story::november).lines, "sl zkje xscb"),
              QStringList("200 200 0.8"));
    report_window &shown = open("w_ware_sales_reback_h", story::november);
    QTest::keyClick(&shown.rows, Qt::Key_Return);
    emit shown.rows.double_clicked(0, "spmc");
    EXPECT_FALSE(find_window("w_ware_sales_reback_modify"));
    EXPECT_TRUE(shown.delete_button->isHidden());
    const paper_tray tray;
    hands.expect("是否打印选中单据 " + story::bill(18) + " ？", yes);
    hands.expect("w_printchoose", accept_dialog);
    shown.print_bill_button->click();
    ASSERT_EQ(tray.jobs.size(), 1u);
    EXPECT_TRUE(tray.jobs[0].pages().join("").contains("顾客退货单"));
}

TEST_F(bill_lists, hidden_costs_leave_what_is_paid_or_owed)
{
    hide_costs();
    report_window &shown = open(journal, {{2026, 10, 8}, {2026, 10, 15}});
    EXPECT_EQ(rows_of(shown.rows, "types account_rec money_income money_outlay"),
              QStringList({"销售 8500 9000 -", "进货 6800 - 7000", "库存调拨 - - -", "收回欠款 800 800 -"}));
    EXPECT_EQ(go_to(cash_list, "支出项目", story::bill(5)).current({"ready_money"}).first(), value(10000));
}

TEST_F(bill_lists, the_sales_summary_stands_behind_its_own_right)
{
    QAbstractButton &summary = button_in(open("w_ware_sales_query"), "货品销售汇总表");
    revoke(right::goods_sales_summary);
    summary.click();
    EXPECT_EQ(hands.take_notices(), QStringList("您没有货品销售汇总查看权限!"));
    EXPECT_FALSE(find_window("w_ware_sales_khmc"));
    grant(right::goods_sales_summary);
    summary.click();
    EXPECT_TRUE(find_window("w_ware_sales_khmc"));
}

}
