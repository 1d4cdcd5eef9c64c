// Bills and lists on paper, read back from what was printed.
#include "core/bills/bill_kind.h"
#include "forms/list_output.h"
#include "print/bill.h"
#include "print/f_autosize.h"
#include "print/stc_print.h"
#include "print/w_print_preview.h"
#include "print/w_print_setup.h"
#include "runtime/window/window.h"
#include "support/account_set.h"
#include "support/paper.h"
#include <QListWidget>
#include <QPrintDialog>
#include <QScrollBar>

namespace {

// clang-format off
const definition parties = grid("test_printed_list", R"(
        SELECT khmc, bh, account_rec, ready_money
        FROM bill WHERE types = '销售' AND cac_name = :cac_name ORDER BY khmc, bh)")
    .column("khmc", "客户名称").width(200).sparse().column("bh", "单据编号")
    .column("account_rec", "金额", amount_format).total()
    .column("ready_money", "成本", amount_format).cost().total();
// clang-format on

class printing : public samples_test {
protected:
    void SetUp() override
    {
        // The base class goes first, because the remembered print settings are to be laid over
        // what it prepares.
        samples_test::SetUp();
        // One A4 copy without a preview. Tests that want other papers, more copies or the preview
        // remember their own settings over this.
        str_printparm{{"A4"}, 1, false}.remember();
    }

    /// A bill of `lines` products named 商品1., 商品2., ...
    void add_bill(const QString &bh, const QString &types, int lines, double sign = 1)
    {
        // Each line comes to 30, so 2 lines give 60.00 and 35 lines give 1050.00. The tests look
        // for these figures on the page. A sign of -1 makes both the total and the lines negative.
        const double total = sign * lines * 30;
        SQLCA.execute("INSERT INTO bill (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc) "
                      "VALUES (:cac_name, ?, ?, '2026-12-26 08:00:00', '李家屯粮油店', ?, ?, '现金')",
                      bh, types, total, total);
        // The recursion starts with i = 1 even when no lines are wanted, so the closing i <= ? is
        // what leaves such a bill without lines. Cost and selling price are both 3, which makes 30
        // per line either way. The dot after the number keeps a search for 商品1. from also finding
        // 商品10.
        SQLCA.execute("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?) "
                      "INSERT INTO bill_line (cac_name, bh, idbh, types, spmc, ggdw, sl, spjj, spsj, zk, zkje) "
                      "SELECT :cac_name, ?, i, ?, '商品' || i || '.', '斤', ?, 3, 3, 1, ? FROM n WHERE i <= ?",
                      std::max(lines, 1), bh, types, sign * 10, sign * 30, lines);
    }

    static QString only_page(const paper_tray &tray)
    {
        // A function that returns a value cannot use ASSERT, so a missing job is recorded as a
        // failure and then turned into an empty page instead of reading past an empty list.
        EXPECT_EQ(tray.jobs.size(), 1);
        const QStringList pages = tray.jobs.empty() ? QStringList() : tray.jobs.back().pages();
        EXPECT_EQ(pages.size(), 1);
        return pages.join("");
    }
};

TEST_F(printing, a_bill_of_every_kind_has_its_title_and_lines)
{
    struct printed {
        const char *types, *title;
        int lines;
        double sign;
    };
    // These two are added by hand and have no lines. The loop below adds the registered kinds,
    // except those with claims or a fixed number, with two lines each and the sign of their kind.
    std::vector<printed> cases{{"收回欠款", "收款单", 0, 1}, {"营业费用", "付款单", 0, 1}};
    for (const bill_kind *kind : registered_kinds())
        if (!kind->claims && !kind->fixed_number)
            cases.push_back({kind->types, kind->title, 2, double(kind->sign())});
    for (const auto &[types, title, lines, sign] : cases) {
        SCOPED_TRACE(types);
        // The kind's name also serves as the bill number, which keeps the numbers distinct and
        // lets the heading be checked against it.
        add_bill(types, types, lines, sign);
        // A new tray for each kind, so that only_page finds this bill's job and not those of
        // earlier rounds.
        const paper_tray tray;
        print_bill(types);
        const QString page = only_page(tray);
        EXPECT_TRUE(page.contains(QString("李家屯粮油购销有限责任公司") + title)) << page.toStdString();
        EXPECT_TRUE(page.contains(QString("单据编号：") + types));
        for (int line = 1; line <= lines; ++line)
            EXPECT_EQ(page.count(QString("商品%1.").arg(line)), 1);
        // Two lines of 30 make 60.00. The receipts without lines have a total of 0, so the figure
        // must be absent there.
        EXPECT_EQ(page.contains("60.00"), lines > 0);
        EXPECT_FALSE(page.contains("-30.00")) << "the title tells which way the goods went";
    }
}

TEST_F(printing, a_receipt_spells_out_what_was_paid)
{
    add_bill("R", "营业收入", 0);
    // The two amounts differ so that the words reveal their source: 陆佰元整 is 600, the ready_money,
    // and not the 1000 of account_rec.
    SQLCA.execute("UPDATE bill SET account_rec = 1000, ready_money = 600 WHERE bh = 'R' AND cac_name = :cac_name");
    const paper_tray tray;
    print_bill("R");
    EXPECT_TRUE(only_page(tray).contains("陆佰元整"));
}

TEST_F(printing, a_long_bill_repeats_its_heading_and_ends_with_its_totals)
{
    add_bill("L", "销售", 35);
    // Two papers with three copies make two jobs, each carrying its copy count, and not six jobs.
    // On the low paper the 35 lines need four pages, on A4 one.
    str_printparm{{"241 × 93 mm 三等分", "A4"}, 3, false}.remember();
    const paper_tray tray;
    print_bill("L");
    ASSERT_EQ(tray.jobs.size(), 2) << "a job for each paper";
    EXPECT_EQ(tray.jobs[0].copies, 3);
    EXPECT_NEAR(tray.jobs[0].millimetres.height(), 93, 1);
    EXPECT_EQ(tray.jobs[1].pages().size(), 1);
    const QStringList pages = tray.jobs[0].pages();
    EXPECT_EQ(pages.size(), 4);
    for (const QString &page : pages) {
        EXPECT_TRUE(page.contains("单据编号：L") && page.contains("商品名称"));
        // Comparing addresses singles out the last page, which works because the loop refers to
        // the elements of this same list. The total, 35 × 30 = 1050.00, must stand there in
        // figures and words and on no earlier page.
        EXPECT_EQ(page.contains("1050.00"), &page == &pages.last());
        EXPECT_EQ(page.contains("壹仟零伍拾元整"), &page == &pages.last());
    }
    // Looking through all pages together shows that no line is lost or printed twice at a page
    // break.
    for (int line = 1; line <= 35; ++line)
        EXPECT_EQ(pages.join("").count(QString("商品%1.").arg(line)), 1);
}

TEST_F(printing, rights_decide_about_the_customer_line_and_costs)
{
    add_bill("S", "销售", 1);
    add_bill("P", "进货", 1);
    SQLCA.execute("UPDATE party SET address = '东风街 12 号' WHERE khmc = '李家屯粮油店' AND cac_name = :cac_name");
    // The memo contains wording and a comma like those of a printed debt line. It must come out
    // whole, even when the customer's line is left off.
    SQLCA.execute("UPDATE bill SET demo = '送货 , 累计应收款金额：5000' WHERE bh = 'S' AND cac_name = :cac_name");
    // Each call prints into its own tray, so changes of rights between calls show up in the next
    // print. simplified() reduces the gaps between printed texts to single spaces, which the
    // search for phone and address relies on.
    const auto printed = [](const char *number) {
        const paper_tray tray;
        print_bill(number);
        return only_page(tray).simplified();
    };
    // This print comes before the rights change and proves that phone and address are there at
    // first; without it the later absence would prove nothing.
    EXPECT_TRUE(printed("S").contains("0451-5550123 东风街 12 号"));
    grant(right::print_sales_note_line);
    hide_costs();
    EXPECT_FALSE(printed("S").contains("0451-5550123"));
    EXPECT_TRUE(printed("S").contains("备注：送货 , 累计应收款金额：5000")) << "the debt stands in the memo";
    EXPECT_TRUE(printed("S").contains("30.00")) << "what a customer pays is no cost";
    EXPECT_TRUE(printed("P").contains("商品1."));
    // On a purchase the same 30.00 is a cost, so it has to vanish in figures and in words, while
    // the product name stays.
    EXPECT_FALSE(printed("P").contains("30.00") || printed("P").contains("叁拾元整"));
}

TEST_F(printing, the_chooser_has_its_caller_print)
{
    add_bill("C", "销售", 1);
    // The chooser is given just the window's name, so the caller must be open, and stay open, for
    // its bill to be printed.
    const std::unique_ptr<window> caller(open_window("w_ware_sales_modify", "C"));
    const paper_tray tray;
    hands.expect("w_printchoose", [&](QDialog &dialog) {
        // SetUp remembered A4, so this click unticks it and leaves no format chosen. Printing then
        // gives a notice and the dialog stays open for the next choice. The bracket in 打印( tells
        // that button apart from 打印前预览.
        button_in(dialog, "A4").click();
        button_in(dialog, "打印(").click();
        EXPECT_EQ(hands.take_notices(), QStringList("请选择打印格式"));
        button_in(dialog, "241 × 140").click();
        dialog.findChild<QSpinBox *>()->setValue(2);
        button_in(dialog, "打印(").click();
        return dialog.result();
    });
    open_dialog("w_printchoose", "w_ware_sales_modify");
    ASSERT_EQ(tray.jobs.size(), 1);
    EXPECT_EQ(tray.jobs[0].copies, 2);
    EXPECT_EQ(tray.jobs[0].title, "销售单 C");
    hands.expect("w_printchoose", [&](QDialog &dialog) {
        EXPECT_TRUE(button_in(dialog, "241 × 140").isChecked()) << "the last choice";
        EXPECT_FALSE(button_in(dialog, "A4").isChecked());
        // The tick for a preview is followed by a cancel. Nothing is printed, and the next opening
        // starts unticked, since one click there is enough to get a preview.
        button_in(dialog, "打印前预览").click();
        button_in(dialog, "取消").click();
        return dialog.result();
    });
    open_dialog("w_printchoose", "w_ware_sales_modify");
    EXPECT_EQ(tray.jobs.size(), 1);
    hands.expect("w_printchoose", [&](QDialog &dialog) {
        button_in(dialog, "打印前预览").click();
        button_in(dialog, "打印(").click();
        return dialog.result();
    });
    // The preview is closed without printing, so the job count stays at the one from the first
    // round.
    hands.expect("w_print_preview", [](QDialog &) { return int(QDialog::Rejected); });
    open_dialog("w_printchoose", "w_ware_sales_modify");
    hands.expect("w_printchoose", [&](QDialog &dialog) {
        EXPECT_FALSE(button_in(dialog, "打印前预览").isChecked()) << "asked for one bill";
        return int(QDialog::Rejected);
    });
    open_dialog("w_printchoose", "w_ware_sales_modify");
    EXPECT_EQ(tray.jobs.size(), 1);
}

TEST_F(printing, without_its_printer_a_bill_still_becomes_a_pdf)
{
    add_bill("N", "销售", 1);
    print_setup setup("A4");
    setup.printer = "仓库里的旧打印机";
    setup.remember();
    // SetUp asked for no preview, yet one opens, because the remembered printer is not installed.
    // Printing from it gives another notice, and the PDF remains as the way out.
    hands.expect("w_print_preview", [&](QDialog &dialog) {
        EXPECT_EQ(hands.take_notices(), QStringList("未找到指定的打印机！"));
        auto &preview = dynamic_cast<w_print_preview &>(dialog);
        preview.cb_print.click();
        EXPECT_EQ(hands.take_notices().size(), 1);
        // The name already has a dot, but .26 must not pass for the file type: .pdf is added and
        // the file becomes 12.26.pdf.
        hands.expect("保存为 PDF 文件", choosing_file(file("12.26")));
        preview.cb_pdf.click();
        // The second attempt meets the file just written. The question names it with the added
        // .pdf, and answering no leads back to the file dialog, which is then cancelled. The
        // expectations stand in the order in which the dialogs appear.
        hands.expect("保存为 PDF 文件", choosing_file(file("12.26")));
        hands.expect(QFileDialog::tr("%1 already exists.\nDo you want to replace it?").arg("12.26.pdf"), no);
        hands.expect("保存为 PDF 文件", [](QDialog &) { return int(QDialog::Rejected); });
        preview.cb_pdf.click();
        return int(QDialog::Rejected);
    });
    print_bill("N");
    EXPECT_TRUE(pages_of(file("12.26.pdf")).value(0).contains("商品1."));
}

TEST_F(printing, a_list_prints_what_it_shows)
{
    // The amounts run from 1 to 300 and add up to 300 × 301 / 2 = 45150. The first 200 rows belong
    // to 钱家粮站 and the last 100 to 赵国强, so a group runs over several pages.
    SQLCA.execute("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 300) "
                  "INSERT INTO bill (cac_name, bh, types, khmc, account_rec) "
                  "SELECT :cac_name, 'X' || i || '.', '销售', iif(i > 200, '赵国强', '钱家粮站'), i FROM n");
    hide_costs();
    datastore rows(parties);
    rows.retrieve();
    // Keeps the added rows and drops sales with other numbers. The printed total has to follow the
    // filter to come to 45150.00.
    rows.filter("bh like 'X%'");
    const paper_tray tray;
    hands.expect("w_print_preview", [&](QDialog &dialog) {
        auto &preview = dynamic_cast<w_print_preview &>(dialog);
        preview.cb_excel.click();
        preview.cb_print.click();
        return dialog.result();
    });
    // The Excel button proposes the list's title as the file name. Cancelling leaves the preview
    // usable, as the print after it shows.
    hands.expect("请选择输出到文件名:", [](QDialog &dialog) {
        EXPECT_TRUE(dynamic_cast<QFileDialog &>(dialog).selectedFiles().value(0).endsWith("/销售单据.xls"));
        return int(QDialog::Rejected);
    });
    preview_list(rows, "销售单据", "2026-12-01 至 2026-12-31");
    ASSERT_EQ(tray.jobs.size(), 1);
    const QStringList pages = tray.jobs[0].pages();
    ASSERT_GT(pages.size(), 5);
    for (const QString &page : pages) {
        EXPECT_TRUE(page.contains("李家屯粮油购销有限责任公司") && page.contains("销售单据")
                    && page.contains("2026-12-01 至 2026-12-31"));
        // The customer column is sparse and leaves out repeated names. A page that starts within a
        // group must still name the customer at its top.
        EXPECT_TRUE(page.contains("赵国强") || page.contains("钱家粮站")) << "a page says again whose rows go on";
        EXPECT_FALSE(page.contains("成本"));
        EXPECT_EQ(page.contains("45150.00"), &page == &pages.last());
    }
    // The blanks and the dot around the number keep X1. from being found in X11. or X100., so a
    // count of 1 means exactly this row.
    for (int row = 1; row <= 300; ++row)
        EXPECT_EQ(pages.join("").count(QString(" X%1. ").arg(row)), 1) << row;
}

TEST_F(printing, the_preview_is_used_from_the_keyboard)
{
    add_bill("K", "销售", 40);
    str_printparm{{"241 × 93 mm 三等分"}, 1, true}.remember();
    const paper_tray tray;
    hands.expect("w_print_preview", [&](QDialog &dialog) {
        auto &preview = dynamic_cast<w_print_preview &>(dialog);
        dialog.resize(1000, 420);
        dialog.show();
        QApplication::processEvents();
        preview.cb_fit.click();
        EXPECT_TRUE(preview.dw_print.shows_whole_page());
        press(Qt::Key_PageDown);
        EXPECT_TRUE(preview.st_page.text().startsWith("第2页（共"));
        // Page Down after End must stay on the last page. In the expected text a single arg()
        // fills both places of %1, so page and page count are the same number.
        press(Qt::Key_End);
        press(Qt::Key_PageDown);
        const int last = preview.dw_print.page();
        EXPECT_EQ(preview.st_page.text(), QString("第%1页（共%1页）").arg(last));
        const int zoom = preview.dw_print.zoom();
        press(Qt::Key_Plus);
        EXPECT_EQ(preview.sle_scale.value(), zoom + 10);
        EXPECT_EQ(preview.dw_print.page(), last);
        // The zoom takes 10 to 400. 401, 9 and abc leave it as it was, while both limits
        // themselves are accepted. The rejected entries come first, so that they are all compared
        // with the same unchanged zoom.
        for (const auto &[typed, applied] :
             {std::pair{"401", zoom + 10}, {"9", zoom + 10}, {"abc", zoom + 10}, {"400", 400}, {"10", 10}}) {
            // The typed figure has to replace the old one: were it merely appended, 400 could not
            // be applied as 400.
            QTest::mouseClick(preview.sle_scale.findChild<QLineEdit *>(), Qt::LeftButton);
            QApplication::processEvents();
            QTest::keyClicks(&preview.sle_scale, typed);
            press(Qt::Key_Return);
            EXPECT_EQ(preview.dw_print.zoom(), applied) << typed;
            EXPECT_TRUE(preview.cb_rule.hasFocus());
        }
        // Return was pressed five times in the zoom field and must not have set off a print.
        // Ctrl+P then prints and closes the preview.
        EXPECT_TRUE(tray.jobs.empty());
        press(Qt::Key_P, Qt::ControlModifier);
        EXPECT_FALSE(dialog.isVisible());
        return dialog.result();
    });
    print_bill("K");
    EXPECT_EQ(tray.jobs.size(), 1);
}

TEST_F(printing, sheets_fed_by_hand_are_asked_for)
{
    add_bill("H", "销售", 40);
    str_printparm{{"241 × 93 mm 三等分"}, 1, true}.remember();
    const auto question = [](const char *start, int page) {
        return QString(
                   "%1第『%2』页，请准备好打印纸张 ……\n\n按【是】开始打印，【否】取消本页打印，【取消】取消剩余全部打印作业！")
            .arg(start)
            .arg(page);
    };
    const paper_tray tray;
    hands.expect("w_print_preview", [&](QDialog &dialog) {
        auto &preview = dynamic_cast<w_print_preview &>(dialog);
        hands.expect("w_print_setup", [&](QDialog &shown) {
            auto &setup = dynamic_cast<w_print_setup &>(shown);
            setup.rb_range.click();
            // A range that runs backwards is refused with a notice and the setup stays open. The
            // next entry uses a full-width comma and names page 3 first, yet the pages are asked
            // for in ascending order.
            setup.sle_range.setText("9-7");
            setup.cb_1.click();
            EXPECT_EQ(hands.take_notices(), QStringList("页码范围选择出错！ "));
            setup.sle_range.setText("3，1-2");
            setup.em_copies.setValue(2);
            setup.cbx_normal.click();
            setup.cb_1.click();
            return shown.result();
        });
        preview.cb_option.click();
        // The first copy prints page 1, skips page 2 and prints page 3. The cancel at page 1 of
        // the second copy ends everything that is left. Each sheet is a job of its own, so two
        // jobs remain and the second holds page 3.
        hands.expect(question("正准备打印", 1), yes);
        hands.expect(question("正准备打印", 2), no);
        hands.expect(question("正准备打印", 3), yes);
        hands.expect(question("正准备打印", 1), QMessageBox::Cancel);
        preview.cb_print.click();
        return dialog.result();
    });
    print_bill("H");
    ASSERT_EQ(tray.jobs.size(), 2);
    EXPECT_TRUE(tray.jobs[1].pages().value(0).contains("第3页"));
}

TEST(page_choice, takes_existing_pages_once_and_ascending)
{
    using choice = page_choice;
    // Chosen from five pages with page 2 on show, so the shown page with odd sides gives nothing.
    // Full-width signs, blanks and repeats are accepted, and 4-2000000000 is cut to 4 and 5. A bad
    // part is dropped as a whole: 0-2 does not become 1 and 2.
    const struct {
        decltype(choice::which) which;
        const char *range;
        decltype(choice::sides) sides;
        QList<int> pages;
    } cases[] = {{choice::all, "", choice::every, {1, 2, 3, 4, 5}},
                 {choice::all, "", choice::odd, {1, 3, 5}},
                 {choice::shown, "", choice::every, {2}},
                 {choice::shown, "", choice::odd, {}},
                 {choice::typed, "5,1-3", choice::every, {1, 2, 3, 5}},
                 {choice::typed, "1-4", choice::even, {2, 4}},
                 {choice::typed, " 4 ， 4，2－3", choice::every, {2, 3, 4}},
                 {choice::typed, "4-2000000000", choice::every, {4, 5}},
                 {choice::typed, "5-3", choice::every, {}},
                 {choice::typed, "a-2,0-2,-1,7", choice::every, {}}};
    for (const auto &[which, range, sides, pages] : cases)
        EXPECT_EQ((choice{which, range, sides, false}.among(5, 2)), pages) << range;
}

TEST_F(printing, a_format_keeps_its_paper_direction_and_printer)
{
    add_bill("F", "销售", 1);
    const paper_tray tray;
    // Changes the setup of one format from within the preview. The preview itself is then
    // cancelled, so nothing is printed here, but the accepted setup is kept for the format.
    const auto choose = [&](const QString &format, const QString &printer, bool landscape) {
        str_printparm{{format}, 1, true}.remember();
        hands.expect("w_print_preview", [](QDialog &dialog) {
            dynamic_cast<w_print_preview &>(dialog).cb_option.click();
            return int(QDialog::Rejected);
        });
        hands.expect("w_print_setup", [&](QDialog &shown) {
            auto &setup = dynamic_cast<w_print_setup &>(shown);
            setup.ddlb_paper.setCurrentText("A5");
            setup.ddlb_printername.setCurrentText(printer);
            (landscape ? setup.rb_l : setup.rb_t).click();
            return int(QDialog::Accepted);
        });
        print_bill("F");
    };
    choose(bill_papers()[0], "针式", true);
    choose(bill_papers()[1], "激光", false);
    // Prints one job for each bill paper. The first two have become A5, lying and upright, while
    // the third was not touched and keeps its 241 × 93 mm.
    str_printparm{bill_papers(), 1, false}.remember();
    print_bill("F");
    ASSERT_EQ(tray.jobs.size(), 3);
    EXPECT_EQ(tray.jobs[0].millimetres.toSize(), QSize(210, 148));
    EXPECT_EQ(tray.jobs[1].millimetres.toSize(), QSize(148, 210));
    EXPECT_EQ(tray.jobs[2].millimetres.toSize(), QSize(241, 93));
    EXPECT_EQ(setup_of_format(bill_papers()[0]).printer, "针式");
    EXPECT_EQ(setup_of_format(bill_papers()[1]).printer, "激光");
}

TEST_F(printing, a_bill_opens_as_wide_as_the_window)
{
    add_bill("W", "销售", 1);
    str_printparm{{"A4"}, 1, true}.remember();
    hands.expect("w_print_preview", [&](QDialog &dialog) {
        auto &preview = dynamic_cast<w_print_preview &>(dialog);
        dialog.resize(1100, 680);
        dialog.show();
        // The first click shows the rulers and the second hides them. Both change the room for the
        // page, and the width must fit again without a horizontal scroll bar.
        for (const bool rulers : {true, false}) {
            preview.cb_rule.click();
            // The new layout has to be worked out before zoom and scroll bar are measured.
            QApplication::processEvents();
            EXPECT_EQ(preview.dw_print.has_rulers(), rulers);
            EXPECT_GT(preview.dw_print.zoom(), 120);
            EXPECT_EQ(preview.dw_print.horizontalScrollBar()->maximum(), 0);
        }
        return int(QDialog::Rejected);
    });
    print_bill("W");
}

TEST_F(printing, the_setup_says_which_printers_cannot_be_read)
{
    // The remembered printer is in none of these lists. The default takes its place, or the first
    // of the list if there is no default. With an empty list nothing is chosen, even if a default
    // is named, and one notice appears when both are missing.
    const struct {
        uo_printer installed;
        QStringList notices;
        const char *chosen;
    } cases[] = {{{{"针式", "激光"}, "激光"}, {}, "激光"},
                 {{{"针式"}, ""}, {"取得默认打印机时出错！ "}, "针式"},
                 {{{}, ""}, {"取得默认打印机时出错！ "}, ""},
                 {{{}, "激光"}, {"取得打印机列表时出错！ "}, ""}};
    const paper_tray tray;
    print_setup before("A4");
    before.printer = "仓库里的旧打印机";
    for (const auto &[installed, notices, chosen] : cases) {
        uo_printer::stand_in = installed;
        EXPECT_EQ(w_print_setup(before, 1).chosen().printer, chosen);
        EXPECT_EQ(hands.take_notices(), notices);
    }
}

TEST_F(printing, the_print_dialog_hands_its_copies_to_the_setup)
{
    const paper_tray tray;
    w_print_setup setup(print_setup("A4"), 1);
    // The rejected round comes first: the dialog sets four copies both times, and after an
    // accepted round the 4 would already be there and hide a mistake.
    for (const QDialog::DialogCode result : {QDialog::Rejected, QDialog::Accepted}) {
        hands.expect("QPrintDialog", [&](QDialog &dialog) {
            dynamic_cast<QPrintDialog &>(dialog).printer()->setCopyCount(4);
            return int(result);
        });
        setup.cb_advance.click();
        EXPECT_EQ(setup.chosen().copies, result == QDialog::Accepted ? 4 : 1);
    }
    EXPECT_TRUE(tray.jobs.empty());
}

TEST_F(printing, a_caller_states_paper_and_margins)
{
    datastore rows(parties);
    rows.retrieve();
    const QMarginsF wide(3, 1, 2, 1);
    // With false the caller's paper and margins are ignored and the left margin is 1.2 cm. With
    // true the margins hold, and a size in centimetres goes before the paper number: 20 × 10
    // becomes 200 × 100 mm in spite of the 11. The size 42 × 1 is out of range, so A4 is used with
    // a notice, but the margin of 3 still holds.
    const struct {
        stc_print request;
        QSize millimetres;
        double left;
        int notices;
    } cases[] = {{{rows, "表", false, 11, QSizeF(20, 10), wide}, {210, 297}, 1.2, 0},
                 {{rows, "表", true, 11, {}, wide}, {148, 210}, 3, 0},
                 {{rows, "表", true, 8, {}, wide}, {297, 420}, 3, 0},
                 {{rows, "表", true, 0, {}, wide}, {210, 297}, 3, 0},
                 {{rows, "表", true, 11, QSizeF(20, 10), wide}, {200, 100}, 3, 0},
                 {{rows, "表", true, 11, QSizeF(42, 1), wide}, {210, 297}, 3, 1}};
    for (const auto &each : cases) {
        SCOPED_TRACE(&each - cases);
        const paper_tray tray;
        hands.expect("打印预览窗口『表』", [](QDialog &dialog) {
            auto &preview = dynamic_cast<w_print_preview &>(dialog);
            preview.cb_option.click();
            preview.cb_print.click();
            return dialog.result();
        });
        hands.expect("w_print_setup", [&](QDialog &shown) {
            EXPECT_EQ(dynamic_cast<w_print_setup &>(shown).em_left.value(), each.left);
            // Rejecting the setup leaves the request as the caller stated it, so the job that
            // follows shows the caller's paper.
            return int(QDialog::Rejected);
        });
        wf_buildpreview(each.request);
        ASSERT_EQ(tray.jobs.size(), 1);
        EXPECT_EQ(tray.jobs[0].millimetres.toSize(), each.millimetres);
        EXPECT_EQ(hands.take_notices().size(), each.notices);
    }
}

TEST(autosize, controls_keep_their_share_of_the_window)
{
    // Sizes are scaled by now / reference and cut towards zero: at one half, -15 becomes -7 and 51
    // becomes 25. A reference width of 0 allows no ratio, so nothing is moved, not even in height.
    const struct {
        QSize now, reference;
        QRect before, after;
    } cases[] = {{{800, 600}, {400, 300}, {10, 20, 101, 51}, {20, 40, 202, 102}},
                 {{400, 300}, {800, 600}, {-15, 15, 101, 51}, {-7, 7, 50, 25}},
                 {{400, 300}, {0, 600}, {10, 20, 101, 51}, {10, 20, 101, 51}}};
    for (const auto &[now, reference, before, after] : cases) {
        QWidget shown;
        QGroupBox box(&shown);
        QLabel inside(&box);
        QListWidget list(&shown);
        for (QWidget *each : std::initializer_list<QWidget *>{&box, &inside, &list})
            each->setGeometry(before);
        // The window gets its size before the call, because f_autosize compares the present size
        // with the reference.
        shown.resize(now);
        f_autosize(shown, reference);
        EXPECT_EQ(box.geometry(), after);
        // The label lies inside the box and not directly in the window, so it keeps its place. The
        // list is a direct child and is left alone all the same.
        EXPECT_EQ(inside.geometry(), before);
        EXPECT_EQ(list.geometry(), before);
    }
}

TEST_F(printing, a_paper_keeps_its_size_margins_and_printer)
{
    const paper_tray tray;
    w_print_setup setup(print_setup("A4"), 1);
    setup.ddlb_paper.setCurrentText(custom_paper);
    // Width and height are both wrong now, but one click reports just the first fault, the width.
    // At 41.91, the upper limit itself, the width passes and the height is reported.
    setup.em_width.setValue(41.92);
    setup.em_height.setValue(1);
    setup.cb_1.click();
    setup.em_width.setValue(41.91);
    setup.cb_1.click();
    EXPECT_EQ(hands.take_notices(), QStringList({"自定义纸张的宽度尺寸不对，应在『1.27cm-41.91cm』之间！ ",
                                                 "自定义纸张的高度尺寸不对，应在『1.27cm-231.19cm』之间！ "}));
    setup.em_height.setValue(20);
    setup.em_left.setValue(2.5);
    setup.cb_1.click();
    EXPECT_EQ(setup.result(), QDialog::Accepted);
    setup.chosen().remember();
    // The dialog works in centimetres and the sheet in millimetres: 41.91 × 20 becomes 419.1 ×
    // 200, and a margin of 2.5 becomes 25. A4 keeps its 12, as the settings belong to one paper.
    EXPECT_EQ(print_setup(custom_paper).sheet.millimetres, QSizeF(419.1, 200));
    EXPECT_EQ(print_setup(custom_paper).sheet.margins.left(), 25);
    EXPECT_EQ(print_setup("A4").sheet.margins.left(), 12);
}

TEST_F(printing, a_paper_brings_its_printer_unless_one_was_just_picked)
{
    const paper_tray tray;
    print_setup fed("A5");
    fed.printer = "针式";
    fed.remember();
    w_print_setup setup(print_setup("A4"), 1);
    setup.ddlb_paper.setCurrentText("A5");
    EXPECT_EQ(setup.chosen().printer, "针式");
    setup.ddlb_paper.setCurrentText("A4");
    EXPECT_EQ(setup.chosen().printer, "激光");
    // A real key press counts as a choice by the user, unlike a change made by the program. From
    // then on the picked 针式 stays, even when the paper changes to B5.
    QTest::keyClick(&setup.ddlb_printername, Qt::Key_Up);
    setup.ddlb_paper.setCurrentText("B5");
    EXPECT_EQ(setup.chosen().printer, "针式");
}

}
