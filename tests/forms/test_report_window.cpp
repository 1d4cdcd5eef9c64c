// The family of lists and reports, and the way from a list to a bill.
#include "core/bills/save_bill.h"
#include "core/session/account_sets.h"
#include "forms/bill_window.h"
#include "support/clock.h"
#include "support/paper.h"
#include "support/report_pages.h"
#include "support/reports.h"
#include "support/xls_reader.h"

namespace {

using lists = story_test;
constexpr char purchases[] = "w_ware_stock_query_dj", sales[] = "w_ware_sales_query_dj";

// clang-format off
const definition by_party = grid("tested_report.parties", R"(
        SELECT khmc, count(*) AS bills FROM bill
        WHERE cac_name = :cac_name AND khmc LIKE :pattern AND rq >= :first AND rq < :end GROUP BY khmc)")
    .column("khmc", "名称").column("bills", "单据", whole_format);
// The arguments come in another order than in the query above, as they are matched by name and not
// by place. The end itself is excluded, so it must be the day after the last one.
const definition of_party = grid("tested_report.bills", R"(
        SELECT bh, types FROM bill WHERE cac_name = :cac_name AND rq < :end AND khmc = :khmc AND rq >= :first
        ORDER BY bh)")
    .column("bh", "编号");

// Return on a row opens the detail window with the khmc of that row as its key. The order by
// falling count puts the party with 3 bills before the one with 1.
const register_report summary("tested_summary", {
    .title = "汇总", .days = period::this_month, .choosers = {{"pattern", "名称(&K)", {}, matching::keyword}},
    .pages = {{.rows = &by_party, .order = "bills D", .opens = open_detail("tested_detail", {"khmc"})}}});
// The rules make the rows of this page bills that can be deleted. types is selected without a
// column on the screen, and the tests still read it from the rows.
const register_report detail("tested_detail", {
    .title = "明细", .keys = {{"khmc", "客户"}}, .pages = {{.rows = &of_party, .bills = &rules::journal}}});
// clang-format on

TEST_F(lists, every_page_of_every_report_gets_the_arguments_that_its_query_names)
{
    dialog_answerer = [](QDialog &) { return int(no); };
    for (const QString &name : registered_reports()) {
        report_window &shown = open(name);
        shown.set_period(story::all_days.first, story::all_days.last);
        for (const report_page &page : shown.record.pages) {
            // Pages are chosen by name, so one without a name is taken only where it is the first.
            if (!*page.name && &page != &shown.record.pages.front())
                continue;
            shown.view.set_text(page.name);
            // grab() paints the window, so that a fault in what is worked out while drawing shows
            // up as well as one in the query.
            EXPECT_NO_THROW(shown.query(); shown.grab()) << name.toStdString() << ' ' << page.name;
        }
    }
}

TEST_F(lists, a_detail_window_follows_its_keys_and_a_delete_there_reaches_the_list_behind)
{
    report_window &shown = open("tested_summary");
    shown.field("pattern").set_text("站");
    shown.query();
    // The keyword matches within the name: 站 finds both parties.
    EXPECT_EQ(rows_of(shown.rows, "khmc bills"), QStringList({"粮站 3", "废品站 1"}));
    EXPECT_EQ(shown.coverage(), "名称：站　日期：2026-11-01 至 2026-11-30");
    QTest::keyClick(&shown.rows, Qt::Key_Return);
    auto &bills = opened<report_window>("tested_detail");
    EXPECT_EQ(rows_of(bills.rows, "types"), QStringList({"进货", "库存退货", "支付欠款"}));

    // The question must be announced before the click, which asks it while click() is still
    // running.
    hands.expect("您确定要删除进货单 " + story::bill(17) + " ？", yes);
    bills.delete_button->click();
    // The list behind was not queried by the test; its count fell from 3 to 2 through the delete
    // in the other window.
    EXPECT_EQ(shown.rows.num(0, "bills"), 2);

    shown.rows.go_to(1);
    // The detail window is used again for the second party, so the reference taken above shows the
    // new rows.
    QTest::keyClick(&shown.rows, Qt::Key_Return);
    EXPECT_EQ(rows_of(bills.rows, "types"), QStringList("其他收入"));
    EXPECT_EQ(bills.coverage(), "客户：废品站　日期：2026-11-01 至 2026-11-30");
}

TEST_F(lists, opened_again_they_show_what_was_saved_meanwhile)
{
    report_window &parties = open("tested_summary", story::october);
    const auto open_row = [&] {
        // Found by name and not by number, as a changed count may move the row.
        parties.rows.go_to(parties.rows.find_row("khmc = '供电所'"));
        QTest::keyClick(&parties.rows, Qt::Key_Return);
        return opened<report_window>("tested_detail").rows.row_count();
    };
    EXPECT_EQ(open_row(), 1);
    // Written past the windows, so that they can learn of it only by a query of their own when
    // opened again.
    SQLCA.execute("UPDATE bill SET khmc = '供电所' WHERE bh = ? AND cac_name = :cac_name", story::bill(16));
    EXPECT_EQ(open_row(), 2);
    // Opening the name again refreshes the window that is already there, to which parties still
    // refers.
    open("tested_summary");
    EXPECT_EQ(parties.rows.num(parties.rows.find_row("khmc = '供电所'"), "bills"), 2);

    // Clears the fixed day, so that the list goes by the clock and days_ahead can carry it past
    // midnight.
    today_stand_in = {};
    report_window &of_the_day = open(sales);
    const QDate evening = QDate::currentDate(), morning = evening.addDays(1);
    ++days_ahead;
    // A list opened without a period follows the day: its query now asks for the next one.
    of_the_day.query();
    EXPECT_EQ(of_the_day.period_arguments().value("first").text(), morning.toString(Qt::ISODate));
    EXPECT_EQ(of_the_day.coverage(), "日期：" + morning.toString(Qt::ISODate));
    // The evening is now yesterday, but a period given on opening is kept and not moved on to
    // today.
    open(sales, {evening, evening});
    EXPECT_EQ(of_the_day.coverage(), "日期：" + evening.toString(Qt::ISODate)) << "as chosen";
}

TEST_F(lists, every_page_finds_the_bills_of_the_last_day_of_the_calendar)
{
    dialog_answerer = [](QDialog &) { return int(no); };
    story::enter_other_kinds();
    // The day after would lie in the year 10000, and as a text 10000-01-01 sorts before
    // 9999-12-31, so an end made in the usual way would find nothing. Rows with an empty rq keep
    // it.
    for (const QString table : {"bill", "bill_line", "receivable", "payable", "money_journal", "account_transfer"})
        SQLCA.execute("UPDATE " + table + " SET rq = '9999-12-31 08:00:00' WHERE cac_name = :cac_name AND rq <> ''");
    const story::days december{{9999, 12, 1}, {9999, 12, 31}};
    today_stand_in = december.last;
    for (const listed_page &page : all_report_pages(december)) {
        report_window &shown = page.open(december);
        page.query(shown);
        if (page.window != "w_stock_sales_query_gro" || !shown.page().before) // no goods need be slow or short
            EXPECT_GT(shown.rows.row_count(), 0) << page.name().toStdString();
        // Closed after each page, so that the next one does not start from the settings of this
        // one.
        close_reports();
    }
    EXPECT_EQ(open(sales, december).coverage(), "日期：9999-12-01 至 9999-12-31");
}

TEST_F(lists, lines_follow_the_current_bill_and_an_empty_result_says_so)
{
    report_window &shown = open(purchases, story::october);
    EXPECT_EQ(rows_of(*shown.lines, "spmc"), QStringList("小麦"));
    // The lines belong to the current row, so a move in the upper list must replace them.
    QTest::keyClick(&shown.rows, Qt::Key_Down);
    EXPECT_EQ(rows_of(*shown.lines, "spmc ysje"), QStringList({"面粉 6000", "麸皮 800"}));
    EXPECT_TRUE(shown.nothing_found.isHidden());

    QApplication::processEvents();
    shown.first_day.setFocus();
    shown.first_day.setSelectedSection(QDateTimeEdit::DaySection);
    // 99 is no day of a month, so the field is left with unfinished input and the query is
    // refused.
    QTest::keyClicks(&shown.first_day, "99");
    shown.query_button->click();
    EXPECT_TRUE(shown.first_day.hasFocus()) << "a refused query leaves the cursor in its field";
    press(Qt::Key_Escape);

    // A name with a quote that no bill has: the query must take it as text, find nothing and empty
    // the lines as well.
    shown.field("khmc").set_text("d'Or");
    shown.query();
    EXPECT_EQ(shown.lines->row_count(), 0);
    EXPECT_FALSE(shown.nothing_found.isHidden());
}

TEST_F(lists, keep_their_place_after_a_delete_and_after_an_edit)
{
    report_window &shown = open(sales, story::all_days);
    shown.rows.go_to(2);
    const QString question = "您确定要删除销售单 " + story::bill(13) + " ？";
    // Answered with no first, to show that the bill outlives the question; the same question is
    // then answered with yes.
    hands.expect(question, no);
    shown.delete_button->click();
    EXPECT_TRUE(load_bill(story::bill(13)));
    hands.expect(question, yes);
    shown.delete_button->click();
    EXPECT_FALSE(load_bill(story::bill(13)));
    // The bill that followed the deleted one becomes the current one, and the lines change with
    // it.
    EXPECT_EQ(shown.current_bill(), story::bill(22));
    EXPECT_EQ(rows_of(*shown.lines, "sl"), QStringList("1500"));

    shown.edit_button->click();
    // Changes the date while the edit window is open, as a save there would, so that closing it
    // must bring the new date into the list.
    SQLCA.execute("UPDATE bill SET rq = '2026-11-20 08:00:00' WHERE bh = ? AND cac_name = :cac_name", story::bill(22));
    find_window("w_ware_sales_modify")->close();
    // processEvents leaves deferred deletes alone, so they are sent by hand; the second call
    // handles what the deletion sets off.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    QCoreApplication::processEvents();
    EXPECT_EQ(rows_of(shown.rows, "rq").join(' '), "10-05 10-08 11-12 11-20 11-30");
    // The current row stays with its bill, wherever the new date has put it.
    EXPECT_EQ(shown.current_bill(), story::bill(22));
}

TEST_F(lists, a_click_is_for_the_bill_that_stood_there)
{
    report_window &shown = open("w_report_in_ex", story::october);
    shown.choose("view", "按收入项目显示");
    shown.query();
    // Leaves an item typed but not yet applied, with the focus still in its field. The next click
    // or key thus arrives while the rows are about to change. The old filter is cleared first, so
    // that each case starts from all rows.
    const auto begin_to_filter = [&shown] {
        shown.rows.filter("");
        shown.field("types").set_text("");
        shown.field("types").setFocus();
        type("销售");
    };
    const auto double_click = [&shown](int row) {
        // Takes rows of 28 pixels, counted from the top of an unscrolled list, and aims at the
        // middle: row 2 is hit at 28 * 2 + 14 = 70.
        const QPoint at = shown.rows.viewport()->mapTo(&shown, QPoint(20, 28 * row + 14));
        QTest::mouseDClick(shown.windowHandle(), Qt::LeftButton, {}, at);
    };
    // The sale is searched from the other row on, so it stands below one that the typed item hides
    // and moves up when the filter applies.
    const int other = shown.rows.find_row("types <> '销售'"), sale = shown.rows.find_row("types = '销售'", other);
    const QString bh = shown.rows.text(other, "bh"), sold = shown.rows.text(sale, "bh");
    shown.rows.go_to(other);
    begin_to_filter();
    // The question must name the bill that was current at the click, although the typed item would
    // hide it. The answer no keeps it for the cases below.
    hands.expect("您确定要删除单据 " + bh + " ？", no);
    QTest::mouseClick(shown.delete_button, Qt::LeftButton);
    begin_to_filter();
    shown.rows.go_to(sale);
    press(Qt::Key_Return);
    EXPECT_EQ(shown.current_bill(), sold) << "as the next click may be for it too";
    begin_to_filter();
    double_click(other);
    // The one window is the list itself: no bill was opened, neither the hidden one nor the one
    // that moved into its place.
    EXPECT_EQ(open_windows().size(), 1) << "the typed item hides it";
    begin_to_filter();
    double_click(sale);
    // The row was aimed at where the sale stood before the filter, and it is the sale that opens.
    EXPECT_TRUE(opened<bill_window>("w_ware_sales_modify").bill_number.text().endsWith(sold));
}

TEST_F(lists, a_delete_that_fails_says_so_and_keeps_the_bill)
{
    report_window &shown = open(purchases, story::november);
    // The bill also has rows in payable, so its delete fails partway and has to be undone as a
    // whole.
    refuse_writes("DELETE ON payable");
    hands.expect("您确定要删除进货单 " + story::bill(17) + " ？", yes);
    shown.delete_button->click();
    EXPECT_EQ(hands.take_notices(), QStringList("删除失败!"));
    // Queried again, so that the two lines counted below come from the database and not from what
    // was on the screen.
    shown.query();
    EXPECT_EQ(shown.lines->row_count(), 2);
}

TEST_F(lists, each_list_demands_its_rights_and_those_of_the_kind)
{
    const struct {
        const list_rules &list;
        int entry;
        std::vector<right> lacking;
        const char *on_edit, *on_delete; // the function that is refused; "" where it is granted
    } cases[] = {
        {rules::kind_list, 5, {right::purchase}, "采购进货操作", "进货管理操作"},
        {rules::kind_list, 6, {right::sales, right::bill_edit}, "单据修改操作", "单据修改操作"},
        {rules::kind_list, 24, {right::deposit_buyback}, "代储收购操作", "代储收购操作"},
        {rules::kind_list, 35, {right::price_adjustment}, "库存调价操作", "库存调价操作"},
        {rules::kind_list, 37, {right::stock_gain_loss}, "库存损益操作", "库存损益操作"},
        {rules::kind_list, 38, {right::production}, "生产加工操作", "生产加工操作"},
        {rules::journal, 14, {right::cash_income}, "现金收入操作", "现金收入操作"},
        {rules::journal, 28, {right::cash_outlay}, "现金支出操作", "现金支出操作"},
        {rules::cash_list, 18, {right::customer_return}, "顾客退货操作", "商品退货操作"},
        {rules::cash_list, 19, {right::cash_query, right::bill_edit}, "收支单据查询", "收支单据查询"},
        {rules::transfers, 9, {right::transfer}, "库存调拨操作", "库存调拨操作"},
        {rules::account_transfers, 15, {right::account_transfer}, "账户转存操作", "账户转存操作"},
        {rules::journal, 8, {right::bill_edit}, "单据修改操作", ""},
        {rules::cash_list, 17, {right::bill_edit}, "单据修改操作", ""},
    };
    story::enter_other_kinds();
    // Where two rights are lacking, the refusal shows which is asked for first: entry 6 lacks
    // sales and bill_edit and is refused for the edit, entry 19 lacks cash_query and bill_edit and
    // is refused for the query.
    for (const auto &[list, entry, lacking, on_edit, on_delete] : cases) {
        SCOPED_TRACE(entry);
        const QString bh = story::bill(entry), refusal = "您没有%1权限!";
        // Starts from full rights each time, so that what one case revokes does not reach the
        // next.
        gstr_user = administrator_rights();
        for (const right each : lacking)
            revoke(each);
        EXPECT_EQ(edit_saved_bill(list, bh), nullptr);
        EXPECT_EQ(hands.take_notices(), QStringList(refusal.arg(on_edit)));
        // Where a delete is granted the question follows, and the bill is really deleted; a
        // refused one must not even ask.
        if (!*on_delete)
            hands.expect("您确定要删除进货单 " + bh + " ？", yes);
        // An empty on_delete means granted, so the delete must report success exactly then.
        EXPECT_EQ(delete_saved_bill(list, bh), !*on_delete);
        EXPECT_EQ(hands.take_notices().join(""), *on_delete ? refusal.arg(on_delete) : "");
    }
}

TEST_F(lists, a_statement_opens_bills_without_the_right_to_edit_and_deletes_none)
{
    revoke(right::bill_edit);
    // The same missing right refuses an edit from the journal in the test above; a statement opens
    // the bill all the same.
    EXPECT_NE(edit_saved_bill(rules::statement, story::bill(6)), nullptr);
    EXPECT_FALSE(delete_saved_bill(rules::statement, story::bill(6)));
    EXPECT_EQ(edit_saved_bill(rules::statement, story::bill(3)), nullptr);
    EXPECT_FALSE(delete_saved_bill(rules::journal, story::bill(3)));
    // Three calls were refused, but there is just one notice, which sends the user to the menu
    // where opening amounts are kept.
    EXPECT_EQ(hands.take_notices(), QStringList("修改期初应收款请选择菜单 ‘系统设置’ — ‘期初建账’ — ‘期初应收款’"));
}

TEST_F(lists, an_account_transfer_is_deleted_like_a_bill)
{
    EXPECT_TRUE(delete_saved_bill(rules::account_transfers, story::bill(15)));
    // Counted in the table of transfers itself, so a delete that removed something else would not
    // pass.
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM account_transfer WHERE cac_name = :cac_name").integer(), 0);
}

TEST_F(lists, a_workbook_says_whose_bills_they_are_and_keeps_costs_hidden)
{
    hide_costs();
    store_company_details({.dwmc = "丰收粮油"}, {});
    report_window &shown = open(purchases);
    shown.field("khmc").set_text("粮站");
    // The end is the first day not wanted, so the heading below must name 2026-10-31 as the last.
    shown.query({{"first", "2026-10-01"}, {"end", "2026-11-01"}});
    // The field now differs from the rows shown. The workbook must name the party that was
    // queried, or its heading would belong to other bills.
    shown.field("khmc").set_text("合作社"); // not queried
    hands.expect("请选择输出到文件名:", choosing_file(file("list.xls")));
    shown.excel_button->click();
    const QJsonObject sheet = read_xls(file("list.xls"))["sheets"].toObject().begin()->toObject();
    EXPECT_EQ(sheet["A1"]["value"], "进货明细表");
    EXPECT_EQ(sheet["A2"]["value"], "供货商：粮站　日期：2026-10-01 至 2026-10-31");
    EXPECT_EQ(sheet["A3"]["value"], "丰收粮油　制表：系统管理员  " + QDate::currentDate().toString(Qt::ISODate));
    EXPECT_EQ(sheet["C5"]["value"], "粮站");
    for (const QJsonValue &cell : sheet)
        EXPECT_NE(cell["value"], 6800);
}

TEST_F(lists, reprint_the_current_bill_without_any_right)
{
    // An empty user has no rights at all, yet the list opens and the bill is printed.
    gstr_user = {};
    // Must stand before the printing, as it collects the jobs.
    const paper_tray tray;
    report_window &shown = open(sales, story::october);
    shown.rows.go_to(1);
    // Two dialogs follow one click, first the question and then the choice of how to print, and
    // they are announced in that order.
    hands.expect("是否打印选中单据 " + story::bill(7) + " ？", yes);
    hands.expect("w_printchoose", accept_dialog);
    shown.print_bill_button->click();
    ASSERT_EQ(tray.jobs.size(), 1u);
    // The pages are joined, as the test does not care on which of them the party is printed.
    EXPECT_TRUE(tray.jobs[0].pages().join("").contains("养殖场"));
}

}
