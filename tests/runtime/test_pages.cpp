#include "runtime/datawindow/datawindow.h"
#include "runtime/datawindow/pages.h"
#include "support/database.h"
#include <QApplication>
#include <QScrollBar>

namespace {

// clang-format off
const definition by_party = grid("test_grouped", "SELECT khmc, rq, sl, je FROM line ORDER BY khmc, rq")
    .column("khmc", "客户名称").sparse()
    .column("rq", "日期", date_format)
    .column("sl", "数量", quantity_format).total()
    .column("je", "金额", amount_format).cost().total()
    .grouped({"khmc"})
    .in(band_kind::group_trailer, 28, 1)
    .result("sl_group", "sum(sl for group 1)", {217, 0, 80, 28}, quantity_format).bold()
    .in(band_kind::footer, 24)
    .result("pages", "'第' + page() + '页 共' + pagecount() + '页'", {0, 0, 200, 24});

const definition bill_lines = grid("test_bill_lines", "SELECT sl, je FROM line WHERE khmc = :khmc ORDER BY rq")
    .column("sl", "数量", quantity_format).column("je", "金额", amount_format).total();

const definition bill_form = form("test_bill_form", "SELECT DISTINCT khmc FROM line WHERE khmc = :khmc")
    .in(band_kind::header, 60).put("t_1", "销售单", {200, 10, 200, 40}).size(15).bold()
    .in(band_kind::detail, 30).field("khmc", {0, 0, 200, 24})
    .report("lines", "test_bill_lines", {"khmc"}, {0, 30, 400, 30})
    .in(band_kind::summary, 30).put("t_sign", "签字:", {0, 4, 100, 20});

const definition long_memos = grid("test_long_memos", R"(
        SELECT replace(hex(zeroblob(je * 3)), '00', '粮') AS demo, je FROM line ORDER BY je)")
    .column("demo", "备注").width(80).column("je", "金额", amount_format).total();
// clang-format on

const paper a4;

class pages_test : public database_test {
protected:
    void SetUp() override
    {
        database_test::SetUp();
        SQLCA.run_script("CREATE TABLE line (khmc TEXT, rq TEXT, sl REAL, je REAL);"
                         "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 90)"
                         "INSERT INTO line SELECT CASE WHEN i <= 60 THEN '李家屯' ELSE '张三' END, "
                         "date('2026-01-01', '+' || i || ' days'), i, i * 2 FROM n");
    }
    static QImage picture(const pages &sheets, int page)
    {
        QImage image(sheets.size().toSize(), QImage::Format_RGB32);
        image.fill(Qt::white);
        QPainter painter(&image);
        sheets.draw(painter, page);
        return image;
    }
};

TEST_F(pages_test, hold_every_row_once_between_headings_and_totals)
{
    datastore rows(by_party);
    rows.retrieve();
    const flow strips(rows);
    EXPECT_EQ(strips.count(), 92) << "two groups end with their totals";
    EXPECT_EQ(rows.evaluate("sum(sl for group 1)", 30).integer(), 1830);
    const pages sheets(rows, a4);
    EXPECT_EQ(sheets.count(), 3);
    EXPECT_NE(picture(sheets, 0), picture(sheets, 1));
    rows.filter("sl > 1000");
    EXPECT_EQ(pages(rows, a4).count(), 1) << "no rows are a page too";
}

TEST_F(pages_test, keep_texts_longer_than_a_page_within_the_margins)
{
    datastore rows(long_memos);
    rows.retrieve();
    const paper low{{241, 93}, false, {14, 5, 14, 5}};
    const pages sheets(rows, low);
    const QRectF inner = QRectF({}, sheets.size()).marginsRemoved(low.margins * 96 / 25.4);
    QImage paper(sheets.size().toSize() * 3, QImage::Format_RGB32), blank = paper;
    blank.fill(Qt::white);
    for (int page = 0; page < sheets.count(); ++page) {
        paper = blank;
        QPainter painter(&paper);
        sheets.draw(painter, page);
        EXPECT_NE(paper, blank);
        painter.fillRect(inner.adjusted(-1, -1, 1, 1), Qt::white);
        EXPECT_EQ(paper, blank) << "page " << page + 1;
    }
}

TEST_F(pages_test, draw_a_form_with_its_lines)
{
    datastore rows(bill_form);
    rows.retrieve("张三");
    QImage empty = picture(pages(rows, a4), 0);
    empty.fill(Qt::white);
    EXPECT_NE(picture(pages(rows, a4), 0), empty);
    EXPECT_EQ(rows.nested(*bill_form.find("lines"), 0).row_count(), 30);
    EXPECT_GT(height_of(*bill_form.find_band(band_kind::detail), rows, 0), 30 * 28) << "the band grows with its lines";
}

TEST_F(pages_test, the_screen_shows_groups_too)
{
    datawindow rows(by_party);
    rows.resize(500, 400);
    rows.retrieve();
    rows.QWidget::show();
    rows.go_to(60);
    QApplication::processEvents();
    const QScrollBar &down = *rows.verticalScrollBar();
    EXPECT_GE(down.maximum() + rows.viewport()->height(), 92 * 28) << "90 rows, and the totals of two groups";
    EXPECT_GE(down.value() + rows.viewport()->height(), 62 * 28) << "the first group's total stands above the row";
}

}
