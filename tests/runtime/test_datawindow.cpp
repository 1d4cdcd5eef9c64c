#include "forms/look.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/datawindow/pages.h"
#include "support/database.h"
#include "support/operator.h"
#include <QClipboard>
#include <QScrollBar>
#include <QSettings>
#include <QSignalSpy>
#include <QVBoxLayout>
#include <numeric>

namespace {

const definition products =
    grid("test_products", "SELECT name FROM product ORDER BY name COLLATE pinyin").column("name", "商品");

// clang-format off
const definition bill = grid("test_bill", R"(
        SELECT id, name, code, sl AS xssl, price, round(sl * price, 6) AS je, paid FROM line ORDER BY id)")
    .column("name", "商品名称").list("test_products").width(150)
    .column("code", "货号").width(70)
    .column("xssl", "数量", quantity_format).editable().total()
    .column("price", "单价", price_format).editable().cost()
    .computed("je2", "金额", "xssl * price", amount_format).total("sum(xssl * price for all)")
    .column("paid", "已付").check()
    .updates("line");
// clang-format on

class datawindow_test : public database_test {
protected:
    void SetUp() override
    {
        database_test::SetUp();
        SQLCA.run_script(
            "CREATE TABLE product (id INTEGER PRIMARY KEY, name TEXT);"
            "INSERT INTO product (name) VALUES ('小麦面粉'), ('小麦'), ('玉米');"
            "CREATE TABLE line (id INTEGER PRIMARY KEY, name TEXT, code TEXT, sl REAL, price REAL, paid TEXT);"
            "INSERT INTO line (name, code, sl, price, paid) "
            "VALUES ('小麦', 'A-102', 1200, 1.28, 'Y'), ('特一粉 25kg', 'F-025', 40, 86, 'N')");
        rows = std::make_unique<datawindow>(bill);
        rows->resize(760, 300);
        rows->retrieve();
        rows->show();
        rows->setFocus();
        QApplication::processEvents();
    }
    void TearDown() override
    {
        rows.reset();
        database_test::TearDown();
    }
    std::unique_ptr<datawindow> rows;
};

TEST_F(datawindow_test, closed_lists_take_only_what_they_offer)
{
    // clang-format off
    static const definition matching = grid("test_matching", "SELECT name FROM product WHERE name LIKE ?");
    static const definition closed = grid("test_closed", "SELECT name, code FROM line")
        .column("name", "商品名称").list("test_matching").list_arguments({"小麦%"}).closed()
        .column("code", "标志").choices({"兑入商品", "兑出商品"});
    // clang-format on
    rows->use(closed);
    const char *cases[][3] = {{"name", "小麦", "小麦"},
                              {"name", "面粉", "小麦面粉"},
                              {"name", "玉米", nullptr},
                              {"code", "兑出", "兑出商品"},
                              {"code", "商品", nullptr}};
    rows->retrieve();
    for (const auto &[column, typed, taken] : cases) {
        rows->go_to(1, column);
        const QString before = rows->text(1, column);
        type(typed);
        EXPECT_EQ(rows->accept_text(), taken != nullptr) << typed;
        EXPECT_EQ(rows->text(1, column), taken ? taken : before);
        press(Qt::Key_Escape);
    }
    for (const auto &[move, leave, taken] : {std::tuple{Qt::Key_Home, Qt::Key_Return, "兑入商品"},
                                             {Qt::Key_Down, Qt::Key_Escape, "兑入商品"},
                                             {Qt::Key_Down, Qt::Key_Tab, "兑出商品"}}) {
        press(Qt::Key_Down, Qt::AltModifier);
        press(move);
        press(leave);
        EXPECT_EQ(rows->text(1, "code"), taken);
    }
}

TEST_F(datawindow_test, is_filled_from_the_keyboard)
{
    QSignalSpy changed(rows.get(), &datawindow::item_changed), passed(rows.get(), &datawindow::end_passed);
    QObject::connect(rows.get(), &datawindow::end_passed, [this](bool by_tab) {
        if (by_tab)
            rows->go_to(rows->add_row(), "name");
    });
    EXPECT_EQ(rows->current_column(), "name");
    press(Qt::Key_Down);
    press(Qt::Key_Tab);
    EXPECT_EQ(rows->current_column(), "xssl") << "the number is not for typing";
    type("50");
    press(Qt::Key_Return);
    EXPECT_EQ(rows->num(1, "xssl"), 50);
    EXPECT_EQ(changed.count(), 1);
    EXPECT_EQ(rows->display(*bill.find("je2_total"), 0), "5836.00");
    press(Qt::Key_Tab);
    press(Qt::Key_Space);
    EXPECT_EQ(rows->text(1, "paid"), "Y");
    press(Qt::Key_Tab);
    ASSERT_EQ(rows->row_count(), 3);
    EXPECT_EQ(rows->current_row(), 2);
    type("小麦");
    press(Qt::Key_Return);
    EXPECT_EQ(rows->text(2, "name"), "小麦") << "suggestions must not complete what is typed";
    type("1x");
    press(Qt::Key_Tab);
    press(Qt::Key_Return);
    press(Qt::Key_Up);
    EXPECT_FALSE(rows->accept_text());
    EXPECT_TRUE(rows->get(2, "xssl").is_null()) << "what is no number never counts as 0";
    type("1，200。5");
    press(Qt::Key_Tab);
    EXPECT_EQ(rows->num(2, "xssl"), 1200.5) << "the cursor stayed, with the refused text selected";
}

TEST_F(datawindow_test, what_is_typed_next_replaces_a_number)
{
    const auto click = [] {
        QWidget *editor = QApplication::focusWidget();
        QTest::mouseClick(editor, Qt::LeftButton, {}, {editor->width() - 4, 8});
    };
    rows->go_to(0, "xssl");
    for (const char *taken_back : {"50", "1200"}) { // also the number that stood there
        type(taken_back);
        press(Qt::Key_Escape);
    }
    type("60");
    EXPECT_TRUE(rows->accept_text());
    EXPECT_EQ(rows->num(0, "xssl"), 60);
    type("70");
    press(Qt::Key_Return);
    EXPECT_EQ(rows->num(0, "xssl"), 70) << "after a save that came to nothing";
    press(Qt::Key_Escape);
    enter({"80"});
    EXPECT_EQ(rows->num(0, "xssl"), 80) << "Escape leads back behind Enter";
    press(Qt::Key_Down), press(Qt::Key_Up);
    press(Qt::Key_Escape);
    EXPECT_EQ(rows->current_column(), "price") << "but only at once";
    click(), click();
    type("9o");
    press(Qt::Key_Return);
    click(); // refused, it can be corrected
    press(Qt::Key_Backspace);
    type("5");
    press(Qt::Key_Return);
    EXPECT_EQ(rows->num(0, "price"), 95);
}

TEST_F(datawindow_test, keeps_what_a_rule_writes_into_the_edited_cell)
{
    QObject::connect(rows.get(), &datawindow::item_changed, [this](int row, const QString &column) {
        rows->accept_text();
        rows->set(row, column, rows->num(row, column) / 100);
    });
    rows->go_to(0, "price");
    type("95");
    press(Qt::Key_Tab);
    EXPECT_EQ(rows->num(0, "price").text(), "0.95");
    rows->go_to(0, "price");
    rows->accept_text();
    EXPECT_EQ(rows->num(0, "price").text(), "0.95") << "entered once, the rule runs once";
}

TEST_F(datawindow_test, typed_text_goes_into_its_own_row_or_nowhere)
{
    rows->go_to(0, "xssl");
    type("7");
    rows->delete_row(0);
    rows->accept_text();
    EXPECT_EQ(rows->num(0, "xssl"), 40);

    type("50");
    rows->retrieve();
    rows->accept_text();
    EXPECT_EQ(rows->num(0, "xssl"), 1200);

    rows->go_to(0, "xssl");
    type("7");
    rows->sort("xssl A");
    rows->accept_text();
    EXPECT_EQ(rows->num(0, "xssl"), 40);
    EXPECT_EQ(rows->num(1, "xssl"), 7);
}

TEST_F(datawindow_test, the_cursor_stays_with_its_row)
{
    SQLCA.execute("INSERT INTO line (name, sl) VALUES ('大豆', 5)");
    QStringList entered;
    QObject::connect(rows.get(), &datawindow::row_entered, [&](int row) { entered.append(rows->text(row, "name")); });
    const auto current = [&] {
        QApplication::processEvents();
        return entered.isEmpty() ? QString() : entered.last();
    };
    rows->retrieve();
    EXPECT_EQ(current(), "小麦");
    rows->go_to(1);
    rows->sort("xssl A");
    EXPECT_EQ(rows->current_row(), 1);
    rows->sort("xssl D");
    rows->delete_row(0);
    EXPECT_EQ(rows->current_row(), 0);
    EXPECT_EQ(current(), "特一粉 25kg");
    rows->delete_row(0);
    EXPECT_EQ(current(), "大豆");
    rows->retrieve();
    rows->go_to(2);
    rows->filter("xssl > 40");
    EXPECT_EQ(rows->current_row(), 0);
    EXPECT_EQ(current(), "小麦");
    rows->filter("1 = 2");
    EXPECT_EQ(rows->current_row(), -1);
    EXPECT_EQ(current(), "") << "who shows details of a row hears that there is none";
    EXPECT_EQ(rows->text(rows->current_row(), "name"), "");
    rows->accept_text();
}

TEST_F(datawindow_test, lets_the_keyboard_in_and_out)
{
    QWidget around;
    QVBoxLayout down(&around);
    QLineEdit before, behind;
    for (QWidget *each :
         {static_cast<QWidget *>(&before), static_cast<QWidget *>(rows.get()), static_cast<QWidget *>(&behind)})
        down.addWidget(each);
    around.show();
    around.activateWindow();
    before.setFocus();
    QApplication::processEvents();

    press(Qt::Key_Tab);
    EXPECT_EQ(rows->current_column(), "name");
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(QApplication::focusWidget(), &before);
    press(Qt::Key_Tab);
    QStringList walked;
    for (int step = 0; step < 8; ++step) {
        walked.append(rows->current_column());
        press(step % 2 ? Qt::Key_Return : Qt::Key_Tab);
    }
    EXPECT_EQ(walked, QStringList({"name", "xssl", "price", "paid", "name", "xssl", "price", "paid"}));
    EXPECT_EQ(QApplication::focusWidget(), &behind);
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(rows->current_column(), "paid");
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(rows->current_column(), "price");
    rows->waits = true;
    rows->delete_row(rows->current_row());
    behind.setFocus();
    rows->waits = false;
    rows->resize(rows->width(), rows->height() - 1);
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(rows->current_column(), "price") << "back to the column in which a row was deleted";
    rows->setParent(nullptr);
}

TEST_F(datawindow_test, is_used_with_the_mouse)
{
    const std::vector<int> widths = rows->widths();
    const auto middle = [&](size_t column) {
        return QPoint(std::accumulate(widths.begin(), widths.begin() + ptrdiff_t(column), widths[column] / 2), 14);
    };
    const QPoint paid = middle(5), price = middle(3);
    QSignalSpy changed(rows.get(), &datawindow::item_changed), twice(rows.get(), &datawindow::double_clicked);
    QTest::mouseClick(rows->viewport(), Qt::LeftButton, {}, paid);
    EXPECT_EQ(rows->text(0, "paid"), "N");
    EXPECT_EQ(changed.count(), 1);
    QTest::mouseClick(rows->viewport(), Qt::LeftButton, {}, price);
    QTest::mouseDClick(rows->viewport()->childAt(price), Qt::LeftButton);
    ASSERT_EQ(twice.count(), 1) << "the editor lies over the cell";
    EXPECT_EQ(twice[0][1], "price");

    const QPoint number = rows->viewport()->pos() + QPoint(-9, 28 + 14); // of the second row, left of it
    QWidget *numbers = rows->childAt(number);
    QTest::mouseClick(numbers, Qt::LeftButton, {}, numbers->mapFrom(rows.get(), number));
    EXPECT_EQ(rows->current_row(), 1);
    press(Qt::Key_Delete);
    press(Qt::Key_Down);
    EXPECT_EQ(rows->text(1, "price"), "86") << "he wanted to delete the row";
    EXPECT_EQ(rows->current_column(), "price");
    QTest::mouseClick(rows->viewport(), Qt::LeftButton, {}, rows->viewport()->rect().bottomLeft());
    type("2");
    EXPECT_TRUE(rows->accept_text());
    EXPECT_EQ(rows->num(1, "price"), 2) << "a click beside the rows leaves the number selected";

    type("3");
    QObject::connect(rows.get(), &datawindow::item_changed, [this] { rows->delete_row(0); });
    QTest::mouseClick(rows->windowHandle(), Qt::LeftButton, {}, rows->viewport()->pos() + middle(2) + QPoint(0, 28));
    EXPECT_EQ(rows->current_column(), "xssl") << "the click is for the row that stood there";
}

TEST_F(datawindow_test, scrolls_just_as_far_as_its_rows_reach_at_any_size)
{
    const std::vector<int> designed = rows->datastore::widths();
    const QSize contents(std::accumulate(designed.begin(), designed.end(), 0), int(flow(*rows).height()));
    const QSize fitting = rows->size() - rows->maximumViewportSize() + contents;
    // Around this size each scroll bar decides whether the other is needed.
    for (const QSize more :
         {QSize(5, -5), QSize(5, 5), QSize(-5, 5), QSize(0, 0), QSize(-5, 20), QSize(20, -5), QSize(5, 5)}) {
        rows->resize(fitting + more);
        QTest::qWait(1);
        EXPECT_EQ(QSize(rows->horizontalScrollBar()->maximum(), rows->verticalScrollBar()->maximum()),
                  (contents - rows->viewport()->size()).expandedTo({0, 0}));
    }
}

TEST_F(datawindow_test, remembers_only_widths_that_were_dragged)
{
    rows->set_visible("paid", false); // the column before it takes the room
    QApplication::processEvents();
    std::vector<int> wanted = rows->datastore::widths();
    auto *heading = rows->findChild<QHeaderView *>();
    heading->resizeSection(1, wanted[1] = 99);
    EXPECT_TRUE(QSettings().allKeys().filter("columns/").isEmpty()) << "each write waits for the disk";
    QTest::mouseRelease(heading->viewport(), Qt::LeftButton);
    rows.reset();
    EXPECT_EQ(datawindow(bill).widths(), wanted);
    QSettings().remove("columns");
}

TEST_F(datawindow_test, tells_the_input_method_where_the_cell_is)
{
    rows->go_to(1, "xssl");
    const QWidget *editor = QApplication::focusWidget();
    const QRect cell(editor->mapTo(rows.get(), QPoint()), editor->size());
    EXPECT_TRUE(cell.contains(QApplication::inputMethod()->cursorRectangle().center().toPoint()));
}

TEST_F(datawindow_test, takes_texts_from_other_programs)
{
    rows->go_to(1, "name");
    QApplication::clipboard()->setText("不在目录的商品\r\n"); // a cell copied from a workbook
    press(Qt::Key_V, Qt::ControlModifier);
    press(Qt::Key_Tab);
    EXPECT_EQ(rows->text(1, "name"), "不在目录的商品");
    press(Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(rows->text(1, "name"), "不在目录的商品") << "what the list lacks stays";
    type("x");
    press(Qt::Key_Escape);
    press(Qt::Key_Tab);
    EXPECT_EQ(rows->text(1, "name"), "不在目录的商品");
}

}
