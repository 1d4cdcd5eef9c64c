// A datawindow as a long list that is only read.
#include "runtime/datawindow/datawindow.h"
#include "runtime/datawindow/pages.h"
#include "support/database.h"
#include "support/paper.h"
#include <QPdfWriter>
#include <QScrollBar>
#include <QTest>

namespace {

// clang-format off
const definition hundred = grid("test_hundred", R"(
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100)
        SELECT iif(i <= 3, '玉米', '小麦') AS spmc, i AS sl, i * 2 AS je FROM n)")
    .grouped({"spmc"})
    .column("spmc", "商品名称").width(400)
    .column("sl", "数量", quantity_format).subtotal().total()
    .column("je", "金额", amount_format).subtotal().total();
// clang-format on

class long_list : public database_test {
protected:
    void SetUp() override
    {
        database_test::SetUp();
        rows.emplace(hundred);
        rows->resize(300, 300);
        rows->retrieve();
        rows->show();
        QApplication::processEvents();
    }
    QScrollBar &down() { return *rows->verticalScrollBar(); }

    std::optional<datawindow> rows;
};

TEST_F(long_list, the_current_row_stays_in_sight_after_a_sort_and_a_retrieve)
{
    rows->sort("sl D");
    QApplication::processEvents();
    EXPECT_EQ(rows->current_row(), 99);
    EXPECT_GT(down().value(), down().maximum() - 56);
    rows->retrieve();
    QApplication::processEvents();
    EXPECT_EQ(rows->current_row(), 0);
    EXPECT_EQ(down().value(), 0);
}

TEST_F(long_list, spare_room_is_shared_where_a_number_comes_last_and_stays_out_of_a_workbook)
{
    const std::vector<int> designed = rows->widths();
    rows->resize(1300, 300);
    QApplication::processEvents();
    const QHeaderView &heading = *rows->findChild<QHeaderView *>();
    EXPECT_EQ(heading.length(), rows->viewport()->width());
    EXPECT_NEAR(heading.sectionSize(2), heading.sectionSize(1), 3);
    EXPECT_EQ(rows->widths(), designed);
}

TEST_F(long_list, keys_reach_its_ends_and_its_last_columns)
{
    QTest::keyClick(&*rows, Qt::Key_End);
    EXPECT_EQ(rows->current_row(), 99);
    QTest::keyClick(&*rows, Qt::Key_Home);
    EXPECT_EQ(rows->current_row(), 0);
    QTest::keyClick(&*rows, Qt::Key_Right);
    EXPECT_GT(rows->horizontalScrollBar()->value(), 0);
    QTest::keyClick(&*rows, Qt::Key_Left);
    EXPECT_EQ(rows->horizontalScrollBar()->value(), 0);
}

TEST_F(long_list, a_new_heading_reaches_the_screen)
{
    rows->set_caption("sl_t", "本期发生额");
    QApplication::processEvents();
    EXPECT_EQ(rows->findChild<QHeaderView *>()->model()->headerData(1, Qt::Horizontal).toString(), "本期发生额");
}

TEST_F(long_list, paper_names_each_sum_once_and_hides_those_of_a_hidden_column)
{
    rows->filter("sl <= 5");
    rows->set_visible("je", false);
    {
        QPdfWriter writer(file("list.pdf"));
        writer.setResolution(96);
        writer.setPageMargins({});
        QPainter painter(&writer);
        pages(*rows, {}).draw(painter, 0);
    }
    const QString text = pages_of(file("list.pdf")).join("").simplified();
    EXPECT_TRUE(text.contains("小计 6 4 小麦 4 5 小麦 5 小计 9 合计 15")) << text.toStdString();
    EXPECT_EQ(text.count("合计"), 1);
}

}
