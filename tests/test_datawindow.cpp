#include "core/application.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/datawindow/pages.h"
#include "support/database.h"
#include "support/operator.h"
#include <QSignalSpy>


namespace {

const definition products = grid("test_products", "SELECT name FROM product ORDER BY name COLLATE pinyin").column("name", "商品");

const definition bill = grid("test_bill", "SELECT id, name, code, sl AS xssl, price, round(sl * price, 6) AS je, paid FROM line ORDER BY id")
                            .column("name", "商品名称").list("test_products").width(150)
                            .column("code", "货号").width(70)
                            .column("xssl", "数量", quantity_format).editable().total()
                            .column("price", "单价", price_format).editable().cost()
                            .computed("je2", "金额", "xssl * price", amount_format).total("sum(xssl * price for all)")
                            .column("paid", "已付").check()
                            .updates("line");

class datawindow_test : public database_test {
protected:
    void SetUp() override
    {
        database_test::SetUp();
        SQLCA.run_script("CREATE TABLE product (id INTEGER PRIMARY KEY, name TEXT);"
                         "INSERT INTO product (name) VALUES ('小麦面粉'), ('小麦'), ('玉米');"
                         "CREATE TABLE line (id INTEGER PRIMARY KEY, name TEXT, code TEXT, sl REAL, price REAL, paid TEXT);"
                         "INSERT INTO line (name, code, sl, price, paid) VALUES ('小麦', 'A-102', 1200, 1.28, 'Y'), ('特一粉 25kg', 'F-025', 40, 86, 'N')");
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
    EXPECT_EQ(rows->num(2, "xssl"), 0);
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

TEST_F(datawindow_test, forgets_typed_text_with_its_row)
{
    rows->go_to(0, "xssl");
    type("7");
    rows->delete_row(0);
    rows->accept_text();
    EXPECT_EQ(rows->num(0, "xssl"), 40);
}


}
