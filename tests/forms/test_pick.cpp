/*
 * Opens the lists from which products, clients, prices, barcodes and warehouses are chosen, and
 * checks what they offer and what they return. A test first states with expect() what to do in the
 * next list, then calls the function that opens it; the steps run while the dialog is open, and
 * the function returns the chosen value, or null after Escape. The expectation must therefore come
 * before the call.
 */
#include "forms/pick.h"
#include "runtime/datawindow/datawindow.h"
#include "support/account_set.h"

namespace {

class pick : public samples_test {
protected:
    /// Uses the list that opens next, and closes it with Escape if it is still open then.
    void expect(const QString &name, std::function<void(datawindow &rows)> use)
    {
        hands.expect(name, [use](QDialog &dialog) {
            dialog.show();
            QApplication::processEvents();
            use(*dialog.findChild<datawindow *>());
            // A Return in the steps above may have closed the list already, and Escape would then
            // reach another window.
            if (dialog.isVisible())
                press(Qt::Key_Escape);
            // Hands on how the keys ended the dialog, so that a choice and an Escape stay distinct
            // for the caller.
            return dialog.result();
        });
    }
};

TEST_F(pick, typing_narrows_the_products_and_enter_chooses)
{
    expect("w_product_pick", [](datawindow &rows) {
        EXPECT_EQ(rows.row_count(), 2);
        type("A-");
        EXPECT_EQ(rows.row_count(), 3) << "numbers count too";
        EXPECT_EQ(rows.text(1, "spmc"), "小麦 二等");
        EXPECT_EQ(rows.num(1, "sl"), 6000);
        // Goes from the first row to row 1, whose name pick_product returns below.
        press(Qt::Key_Down);
        QAbstractButton &choose = button_in(*rows.window(), "选择");
        // Press and release are sent apart so that the focus can be looked at between them; the
        // release completes the choice.
        QTest::mousePress(&choose, Qt::LeftButton);
        EXPECT_FALSE(choose.hasFocus()) << "pinyin that stands in the field would be taken, and narrow the list";
        QTest::mouseRelease(&choose, Qt::LeftButton);
    });
    EXPECT_EQ(pick_product("米").text(), "小麦 二等");
    expect("w_product_pick", [](datawindow &rows) { EXPECT_EQ(rows.text(0, "spmc"), "玉米") << "by its barcode"; });
    EXPECT_TRUE(pick_product("567025").is_null());
    // The quote in the name must reach the query as plain text.
    EXPECT_TRUE(pick_product("没有的'商品").is_null()) << "nothing opens for a new name";
    expect("w_client_pick", [](datawindow &) { press(Qt::Key_Return); });
    // The text typed is not part of the name returned, so clients are not found by name alone.
    EXPECT_EQ(pick_client("李强").text(), "李家屯粮油店");
}

TEST_F(pick, prices_come_newest_first_and_obey_the_cost_right)
{
    // Just the lines with the newest rq of their types get these prices, so the first row yields
    // 1.5 and 0.99 only if the newest come first.
    SQLCA.execute("UPDATE bill_line SET spsj = 1.5, spjj = 0.99 WHERE cac_name = :cac_name AND spmc = '小麦 二等' "
                  "AND rq = (SELECT max(rq) FROM bill_line b WHERE b.types = bill_line.types)");
    expect("w_sale_price_history", [](datawindow &) { press(Qt::Key_Return); });
    EXPECT_EQ(pick_sale_price("小麦 二等").num().text(), "1.5");
    expect("w_cost_history", [](datawindow &) { press(Qt::Key_Return); });
    EXPECT_EQ(pick_purchase_price("小麦 二等").num().text(), "0.99");

    hide_costs();
    EXPECT_TRUE(pick_purchase_price("小麦 二等").is_null());
    EXPECT_EQ(hands.take_notices(), QStringList("您没有查看进货价格权限!"));
    // Without the right the product list still opens, but its cost column is hidden.
    expect("w_product_pick", [](datawindow &rows) { EXPECT_FALSE(rows.is_visible(*rows.shown().find("spjj"))); });
    pick_product("小麦");
}

TEST_F(pick, warehouses_and_barcodes_of_a_product)
{
    SQLCA.execute("INSERT INTO barcode (cac_name, spmc, sptm) "
                  "VALUES (:cac_name, '玉米', '6901234567025'), (:cac_name, '玉米', '111')");
    expect("w_barcode_pick", [](datawindow &rows) {
        EXPECT_EQ(rows.row_count(), 2);
        press(Qt::Key_Return);
    });
    // The first row is 111, although it was inserted second.
    EXPECT_EQ(pick_barcode("玉米").text(), "111");
    expect("w_stock_lookup", [](datawindow &) { press(Qt::Key_Return); });
    EXPECT_EQ(pick_warehouse("小麦 二等").text(), "一号仓");
    expect("w_stock_lookup", [](datawindow &rows) {
        EXPECT_EQ(rows.row_count(), 0);
        press(Qt::Key_Return);
    });
    // The list opens empty, and Return in it chooses nothing.
    EXPECT_TRUE(pick_warehouse("玉米").is_null());
}

TEST_F(pick, a_clients_bills_add_up_to_the_balance)
{
    // An opening amount belongs to the balance though no bill stands behind it, so the list must
    // include it too.
    SQLCA.execute("INSERT INTO receivable (cac_name, bh, types, khmc, ready_money) "
                  "VALUES (:cac_name, '期初应收款', '期初应收款', '李家屯粮油店', 300)");
    const number balance =
        SQLCA.get("SELECT sum(ready_money) FROM receivable WHERE khmc = '李家屯粮油店' AND cac_name = :cac_name").num();
    EXPECT_TRUE(balance >= 300);
    expect("w_client_history", [&](datawindow &rows) {
        EXPECT_EQ(rows.evaluate("sum(receivable for all)", 0).num(), balance);
        press(Qt::Key_Return); // there is nothing to choose
        // The list is still open after Return; expect() closes it with Escape.
        EXPECT_TRUE(rows.isVisible());
    });
    show_client_history("李家屯粮油店");
}

TEST_F(pick, a_suppliers_amounts_are_costs)
{
    // Adds up the amounts that can be seen: a hidden column adds nothing, and abs keeps payments
    // from cancelling debts. A sum of 0 therefore means that no amount is shown.
    const auto shown = [this](const QString &khmc) {
        number sum = 0;
        expect("w_client_history", [&](datawindow &rows) {
            for (const char *column : {"account_rec", "ready_money", "payable"})
                for (int row = 0; row < rows.row_count() && rows.is_visible(*rows.shown().find(column)); ++row)
                    sum += abs(rows.num(row, column).or_zero());
        });
        show_client_history(khmc);
        return sum;
    };
    EXPECT_TRUE(shown("北方农垦粮食集团第三分公司") > 0);
    hide_costs();
    EXPECT_EQ(shown("北方农垦粮食集团第三分公司"), 0);
    EXPECT_TRUE(shown("李家屯粮油店") > 0);
}

}
