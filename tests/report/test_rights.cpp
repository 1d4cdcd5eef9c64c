// What no report may show or do for an operator who lacks the right.
#include "print/w_print_preview.h"
#include "support/report_pages.h"
#include "support/reports.h"

namespace {

/// Changes every cost in the books. The totals of bills that someone pays or is owed stay: they are no secret.
void scale_costs(double factor)
{
    // The first statement takes the factor through a plain ?, the next two through the name :by,
    // which lets one value serve two columns.
    SQLCA.execute("UPDATE product SET spjj = spjj * ? WHERE cac_name = :cac_name", factor);
    SQLCA.execute("UPDATE bill_line SET spjj = spjj * :by, xscb = xscb * :by WHERE cac_name = :cac_name", factor);
    // je and zkje hold a cost only where no customer is charged for the goods. In 销售, 销售退货 and 报价单
    // they are selling amounts and must stay, or a page that rightly shows sales would look as if
    // it told of costs.
    SQLCA.execute("UPDATE bill_line SET je = je * :by, zkje = zkje * :by "
                  "WHERE cac_name = :cac_name AND types NOT IN ('销售', '销售退货', '报价单')",
                  factor);
    // A bill without a customer, where khmc is null or empty, is worth its costs, and so is a 采购订单
    // even when it names someone. The other totals are amounts that somebody owes, so they keep
    // their value.
    SQLCA.execute("UPDATE bill SET account_rec = account_rec * ? "
                  "WHERE cac_name = :cac_name AND (ifnull(khmc, '') = '' OR types = '采购订单')",
                  factor);
}

// Reduces a widget's picture to a short text that can be compared. Any difference in pixels
// counts, so the widget must have the same size and the same current row in both looks.
QByteArray fingerprint(QWidget &shown)
{
    QApplication::processEvents(); // lays it out
    const QImage image = shown.grab().toImage();
    return QByteArray::number(qHashBits(image.constBits(), size_t(image.sizeInBytes())));
}

class report_rights : public story_test {
protected:
    // The other kinds of bills are entered before any page opens. From then on every dialog is
    // handled by answer(), so no test of this fixture has to queue its answers.
    void SetUp() override
    {
        story_test::SetUp();
        story::enter_other_kinds();
        dialog_answerer = [this](QDialog &dialog) { return answer(dialog); };
    }

    /// Where a page shows something else once all costs are higher: "screen", "paper", "sheet".
    QStringList telling_of_costs(const listed_page &page)
    {
        // Looks at the page twice with the costs raised in between: a cost of 100 becomes 103.125.
        // The second scaling takes them back before the next page is looked at, otherwise the
        // rises would pile up.
        const QMap<QString, QByteArray> before = look_at(page);
        scale_costs(1.03125);
        const QMap<QString, QByteArray> after = look_at(page);
        scale_costs(1 / 1.03125);
        close_reports();
        // QMap keeps its keys sorted, so the media come out as paper, screen, sheet whatever the
        // order of looking.
        QStringList differing = before.keys();
        differing.removeIf([&](const QString &medium) { return before[medium] == after[medium]; });
        return differing;
    }

    QStringList notices;

private:
    // Fills `seen` partly by itself and partly through the dialogs: the click on print runs
    // answer(), which adds the paper while the click is still under way.
    QMap<QString, QByteArray> look_at(const listed_page &page)
    {
        seen.clear();
        report_window &shown = page.open(story::all_days);
        shown.resize(1600, 1000); // all rows and columns are in sight
        EXPECT_TRUE(page.query(shown));
        // An empty list looks alike before and after, so it would pass without having shown
        // anything.
        if (shown.rows.row_count() == 0)
            ADD_FAILURE() << "no rows to look at in " << page.name().toStdString();
        for (const QLabel *label : shown.findChildren<QLabel *>())
            seen["screen"] += label->text().toUtf8();
        seen["screen"] += fingerprint(shown.rows);
        // The lines belong to the current row, so each row has to be visited to see all of them.
        for (int row = 0; shown.page().lines && row < shown.rows.row_count(); ++row) {
            shown.rows.go_to(row);
            seen["screen"] += fingerprint(*shown.lines);
        }
        shown.print_button->click();
        shown.excel_button->click();
        QFile workbook(file("list.xls"));
        EXPECT_TRUE(workbook.open(QIODevice::ReadOnly));
        seen["sheet"] = workbook.readAll();
        // Without this, a later look whose export wrote nothing would read the old workbook and
        // find no difference.
        workbook.remove();
        return seen;
    }

    // Accepts the file dialog with a fixed name and says no to the rest, after reading what a
    // preview or a message box shows.
    int answer(QDialog &dialog)
    {
        if (auto *files = qobject_cast<QFileDialog *>(&dialog)) {
            files->selectFile(file("list.xls"));
            return QDialog::Accepted;
        }
        if (auto *preview = qobject_cast<w_print_preview *>(&dialog))
            read_pages(preview->dw_print);
        if (auto *box = qobject_cast<QMessageBox *>(&dialog))
            notices.append(box->text());
        return no;
    }

    void read_pages(page_view &paper)
    {
        paper.setFixedSize(800, 800);
        paper.fit();
        // Ends when the paper does not follow to the page asked for, which is how the last page is
        // noticed.
        for (int page = 1; paper.page() == page; paper.go_to(++page))
            seen["paper"] += fingerprint(paper);
    }

    QMap<QString, QByteArray> seen;
};

/// Each takes its share of the pages, so that they run side by side.
class hidden_costs : public report_rights, public testing::WithParamInterface<int> {};
// Share 1 takes pages 1, 5, 9 and so on. The step of the loop and the range of parameters both use
// this number, so that no page is left out or done twice.
constexpr int shares = 4;

TEST_P(hidden_costs, change_nothing_that_a_report_shows)
{
    hide_costs();
    std::vector<listed_page> pages = all_report_pages(story::all_days);
    pages.push_back({"w_report_day_query_mx", 0, {{"rq", story::november.last}}}); // the day of the other kinds
    for (size_t at = size_t(GetParam()); at < pages.size(); at += shares) {
        if (pages[at].window.startsWith("tested_"))
            continue;
        EXPECT_EQ(telling_of_costs(pages[at]), QStringList()) << pages[at].name().toStdString();
    }
}
INSTANTIATE_TEST_SUITE_P(all, hidden_costs, testing::Range(0, shares));

// The counterpart of the test above: it would fail if the scaling or the comparison had no effect,
// in which case hidden costs would seem to hold everywhere.
TEST_F(report_rights, costs_that_are_not_hidden_are_seen_everywhere)
{
    EXPECT_EQ(telling_of_costs({"w_report_month_query", 0}), QStringList({"paper", "screen", "sheet"}));
    EXPECT_EQ(telling_of_costs({"w_ware_sales_query_dj", 0}), QStringList("screen")) << "in the lines of a bill";
}

TEST_F(report_rights, no_list_and_no_detail_window_changes_or_deletes_a_bill_without_them)
{
    const auto count_bills = [] {
        return SQLCA.get("SELECT (SELECT count(*) FROM bill) + (SELECT count(*) FROM account_transfer)").integer();
    };
    const int stored = count_bills();
    // From here on the operator has no rights at all. The bills are counted before, to be compared
    // at the end.
    gstr_user = {};
    for (const listed_page &page : all_report_pages(story::all_days)) {
        SCOPED_TRACE(page.name().toStdString());
        report_window &shown = page.open(story::all_days);
        page.query(shown);
        shown.rows.go_to(shown.rows.row_count() - 1);
        for (QPushButton *button : {shown.edit_button, shown.delete_button}) {
            if (button->isHidden() || page.window.startsWith("tested_"))
                continue;
            notices.clear();
            button->click();
            // One notice and no more: a second box, such as a question whether to delete, would
            // mean that the click got past the check of the right.
            EXPECT_TRUE(notices.size() == 1 && notices[0].startsWith("您没有")) << notices.join(' ').toStdString();
        }
        // The double click is sent as a signal, since it is another way to a bill than the buttons
        // and needs the same check.
        emit shown.rows.double_clicked(shown.rows.current_row(), "bh");
        close_reports();
        EXPECT_EQ(open_windows().size(), 0);
    }
    EXPECT_EQ(count_bills(), stored);
}

}
