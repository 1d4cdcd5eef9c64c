// Bills that move or value stock without money, and orders: typed by keyboard, opened again and listed.
#include "core/figures/lots.h"
#include "core/figures/stock.h"
#include "forms/bill_window.h"
#include "support/clock.h"
#include "support/paper.h"
#include "support/random_books.h"
#include "support/reports.h"
#include <QRegularExpression>

namespace {

// The samples hold 6000 小麦 二等 at 1.12 in 一号仓.
class stock_bills : public samples_test {
protected:
    static bill_window &open(const char *name) { return open_as<bill_window>(name); }

    /// Walks on with Enter until the cursor is in the grid.
    static void walk_into(const datawindow &grid)
    {
        for (int field = 0; field < 20 && !grid.isAncestorOf(QApplication::focusWidget()); ++field)
            press(Qt::Key_Return);
    }

    /// Saves, and declines what is asked afterwards.
    void save(bill_window &bill, const QStringList &questions)
    {
        hands.expect("是否确认保存单据?", yes);
        for (const QString &question : questions)
            hands.expect(question, no);
        bill.save_button.click();
    }

    QStringList refusal_of(bill_window &bill)
    {
        save(bill, {});
        return hands.take_notices();
    }

    static QString stored(const QString &select)
    {
        return SQLCA.get("SELECT group_concat(t, ', ') FROM (" + select + " AND cac_name = :cac_name)").text();
    }
    static QString places_of(const QString &spmc)
    {
        return stored("SELECT printf('%s %g', mdmc, sl) AS t FROM stock_on_hand WHERE spmc = '" + spmc + "'");
    }
    static QString last_bill()
    {
        return SQLCA.get("SELECT bh FROM bill WHERE cac_name = :cac_name ORDER BY id DESC").text();
    }

    static QStringList listed(const char *name, const QString &columns)
    {
        auto &list = dynamic_cast<report_window &>(*open_window(name));
        query_at_once(list);
        return rows_of(list.rows, columns);
    }

    static QString paper_of(const QString &bh)
    {
        const paper_tray tray;
        print_bill(bh);
        return tray.jobs.at(0).pages().join("");
    }

    void move_wheat(const QString &quantity, const QString &price)
    {
        bill_window &bill = open("w_ware_stock_remove");
        walk_into(bill.lines());
        enter({"小麦 二等", quantity, "一号仓", "新仓", price});
        save(bill, {"是否打印仓库调拨单"});
    }

    /// 玉米 in 仓库: 1000 at 1 from the opening stock, and 1000 bought at 2, early yesterday.
    void stock_maize()
    {
        const struct {
            const char *window, *price, *time;
            QStringList questions;
        } bills[] = {{"w_ware_stock_setvalue", "1", "00:00:01", {}},
                     {"w_ware_stock", "2", "00:00:02", {"是否打印采购进货单?", next}}};
        for (const auto &[window, price, time, questions] : bills) {
            bill_window &bill = open(window);
            if (bill.kind.party) {
                enter({"王家粮站"});
                bill.paid.set_value(2000);
            }
            walk_into(bill.lines());
            enter({"玉米", "1000", price});
            save(bill, questions);
            date_back(bill.kind.fixed_number ? bill.kind.fixed_number : last_bill(), time);
        }
    }

    static void date_back(const QString &bh, const QString &time)
    {
        for (const QString table : {"bill", "bill_line"})
            SQLCA.execute("UPDATE " + table + " SET rq = ? WHERE bh = ? AND cac_name = :cac_name",
                          QDate::currentDate().addDays(-1).toString("yyyy-MM-dd ") + time, bh);
    }

    static bill_window &type_new_price(const QString &price, const QDate &day = QDate::currentDate())
    {
        bill_window &bill = open("w_price_adjustment_bill");
        bill.date.setDate(day);
        enter({"北方农垦粮食集团第三分公司"});
        walk_into(bill.lines());
        enter({"玉米", price});
        return bill;
    }

    /// Answers the number of the bill.
    QString price_maize(const QString &price, const QDate &day = QDate::currentDate())
    {
        save(type_new_price(price, day), {"是否打印库存调价单?", next});
        return last_bill();
    }

    /// As another program would.
    static void sell_maize(int quantity, const char *mdmc)
    {
        any_bill sale(*find_kind("销售"), QString("卖%1").arg(quantity));
        sale.add_lines({{"spmc", "玉米"}, {"mdmc", mdmc}, {"quantity", quantity}});
        sale.save(0);
    }

    /// Types a product and a quantity, and leaves all else as it is proposed.
    void book_maize(const char *window, const QString &party, const QStringList &cells, const QStringList &questions)
    {
        bill_window &bill = open(window);
        if (!party.isEmpty())
            enter({party});
        walk_into(bill.lines());
        enter(QStringList("玉米") + cells);
        save(bill, questions);
        hands.take_notices();
    }

    static QString worth_of_maize(const value &mdmc = {})
    {
        const char *held = "SELECT sum(sl) FROM stock_on_hand "
                           "WHERE spmc = '玉米' AND cac_name = :cac_name AND mdmc = ifnull(?, mdmc)";
        return lot_value(SQLCA.get(held, mdmc).num(), {"玉米", mdmc}).text();
    }

    const QString next = "是否继续录入新单据?";
};

TEST_F(stock_bills, a_transfer_moves_goods_and_is_changed_in_its_own_window)
{
    move_wheat("1000", "");
    EXPECT_EQ(find_window("w_ware_stock_remove"), nullptr) << "it asks for no next bill";
    EXPECT_EQ(places_of("小麦 二等"), "一号仓 5000, 新仓 1000");

    // Enter on a line that is as it was saved opens no list of similar names.
    SQLCA.execute("UPDATE product SET spmc = '小麦 二等 新' WHERE spmc = '小麦 二等' AND cac_name = :cac_name");
    auto &again = dynamic_cast<bill_window &>(*edit_saved_bill(rules::transfers, last_bill()));
    QApplication::processEvents();
    walk_into(again.lines());
    enter({"", "400", ""});
    press(Qt::Key_Delete);
    EXPECT_EQ(refusal_of(again), QStringList("第1行收货仓库不能空缺!"));
    enter({"东库"});
    save(again, {"是否重新打印仓库调拨单"});
    EXPECT_EQ(places_of("小麦 二等"), "一号仓 5600, 东库 400");
}

TEST_F(stock_bills, a_transfer_says_once_from_where_to_where)
{
    bill_window &bill = open("w_ware_stock_remove");
    walk_into(bill.lines());
    enter({"小麦 二等", "1000"});
    EXPECT_EQ(refusal_of(bill), QStringList("第1行收货仓库不能空缺!"));
    enter({"新仓"});
    bill.lines().go_to(0, "mdmc");
    type("一号仓");
    press(Qt::Key_Tab);
    enter({"玉米"});
    EXPECT_EQ(rows_of(bill.lines(), "mdmc mdmc2"), QStringList({"一号仓 新仓", "一号仓 新仓"}));
}

TEST_F(stock_bills, the_opening_stock_is_one_bill_that_may_be_emptied)
{
    bill_window &bill = open("w_ware_stock_setvalue");
    ++days_ahead;
    bill.lines_changed();
    EXPECT_EQ(bill.date.date(), QDate::currentDate());
    bill.date.of_setdatetime(QDateTime({2020, 1, 1}, {8, 0}));
    walk_into(bill.lines());
    enter({"玉米", "40", "12.5", "", "", "90", "", "", "", "", "", "", "690"});
    save(bill, {});
    EXPECT_EQ(places_of("玉米"), "仓库 40");
    EXPECT_EQ(stored("SELECT spjj || '/' || sptm AS t FROM product WHERE spmc = '玉米'"), "12.5/690");

    bill_window &again = open("w_ware_stock_setvalue");
    again.lines().setFocus(Qt::TabFocusReason);
    EXPECT_EQ(again.lines().current_column(), "") << "or a new product would take the first one's place";
    press(Qt::Key_Down);
    EXPECT_EQ(again.lines().current_column(), "spmc");
    EXPECT_EQ(again.date.date(), QDate(2020, 1, 1));
    EXPECT_EQ(again.total.text(), "450.00");
    SQLCA.execute("UPDATE product SET sptm = '691' WHERE spmc = '玉米' AND cac_name = :cac_name");
    enter_value(again.line(0, 0), "jhsl", 50);
    save(again, {});
    EXPECT_EQ(stored("SELECT sptm AS t FROM product WHERE spmc = '玉米'"), "691") << "no barcode was typed";

    bill_window &emptied = open("w_ware_stock_setvalue");
    emptied.delete_button.click();
    save(emptied, {});
    EXPECT_EQ(places_of("玉米"), "");
    EXPECT_EQ(hands.take_notices(), QStringList());
}

TEST_F(stock_bills, losses_and_finds_are_valued_at_cost)
{
    SQLCA.execute("UPDATE product SET spjj = 9 WHERE cac_name = :cac_name");
    bill_window &bill = open("w_stock_adjustment_bill");
    EXPECT_EQ(refusal_of(bill), QStringList("没有商品信息!"));
    walk_into(bill.lines());
    emit bill.lines().clicked(0, "spmc");
    EXPECT_FALSE(bill.tip.isVisible()) << "of a line without a product";
    enter({"小麦 二等", "-100"});
    press(Qt::Key_Tab);
    enter({"玉米", "2"});
    press(Qt::Key_Tab);
    enter({"大豆", "5"});
    enter_value(bill.line(0, 2), "spmc", "绿豆");
    EXPECT_EQ(bill.lines().num(2, "spjj"), 0) << "nobody could correct the cost of the product before";
    bill.delete_button.click();
    EXPECT_EQ(bill.total.text(), "-94.00");
    save(bill, {"是否打印库存损益单?", next});
    EXPECT_EQ(places_of("小麦 二等") + ", " + places_of("玉米"), "一号仓 5900, 仓库 2");
    EXPECT_EQ(listed("w_stock_adjustment_query", "je"), QStringList("-94"));
}

TEST_F(stock_bills, a_new_price_revalues_every_place_once)
{
    move_wheat("1000", "1.2");
    bill_window &bill = open("w_price_adjustment_bill");
    enter({"王家粮站"});
    walk_into(bill.lines());
    enter({"小麦 二等"});
    press(Qt::Key_Backtab);
    enter({"玉米"});
    EXPECT_EQ(rows_of(bill.lines(), "spmc jhsl"), QStringList("玉米 -")) << "all that the wrong product had is gone";
    press(Qt::Key_Escape);
    enter({"小麦 二等", "7"});
    press(Qt::Key_Escape);
    enter({"1"});
    EXPECT_EQ(rows_of(bill.lines(), "mdmc jhsl xscb spjj ysje"),
              QStringList({"新仓 1000 1.12 1 -120", "一号仓 5000 1.12 1 -600"}))
        << "the transfer's price is nobody's cost";
    EXPECT_TRUE(bill.save_button.hasFocus()) << "one price is for all places";
    for (const char *without_stock_left : {"小麦 二等", "玉米"}) {
        press(Qt::Key_Tab); // at first on the save button
        enter({without_stock_left, "9"});
        EXPECT_EQ(bill.lines().text(2, "mdmc"), "");
        EXPECT_EQ(refusal_of(bill), QStringList("第3行价格、数量、折扣等不能空缺!"));
        bill.delete_button.click();
        EXPECT_EQ(bill.lines().current_column(), "") << "the other lines are no empty ones";
    }
    save(bill, {"是否打印库存调价单?", next});
    const QString page = paper_of(last_bill());
    EXPECT_TRUE(page.contains(QRegularExpression(R"(5000\s+1\.12\s+1\.00\s+-600\.00)"))) << page.toStdString();
    EXPECT_EQ(f_cbj_info("小麦 二等"), 1);
    EXPECT_EQ(places_of("小麦 二等"), "一号仓 5000, 新仓 1000");
    EXPECT_EQ(stored("SELECT ready_money AS t FROM payable WHERE khmc = '王家粮站'"), "-720.0");
    EXPECT_EQ(listed("w_price_adjustment_query", "khmc je"), QStringList("王家粮站 -720"));

    auto &again = dynamic_cast<bill_window &>(*edit_saved_bill(rules::kind_list, last_bill()));
    QApplication::processEvents();
    walk_into(again.lines());
    enter({"2"});
    EXPECT_EQ(again.total.text(), "5280.00") << "typing replaces the price that the cursor walked into";
    again.delete_button.click();
    EXPECT_EQ(again.lines().row_count(), 0) << "a product's lines go together";
}

TEST_F(stock_bills, a_saved_new_price_may_be_given_to_another_product)
{
    move_wheat("1000", "1.2");
    stock_maize();
    bill_window &bill = open("w_price_adjustment_bill");
    walk_into(bill.lines());
    enter({"小麦 二等", "1"});
    save(bill, {"是否打印库存调价单?", next});
    const QString bh = last_bill();
    auto &again = dynamic_cast<bill_window &>(*edit_saved_bill(rules::kind_list, bh));
    QApplication::processEvents();
    walk_into(again.lines());
    press(Qt::Key_Backtab);
    enter({"玉米", "3"});
    save(again, {"是否重新打印库存调价单?"});
    EXPECT_EQ(stored("SELECT spmc || ' ' || spjj AS t FROM bill_line WHERE bh = '" + bh + "'"), "玉米 3.0");
    EXPECT_EQ(f_cbj_info("小麦 二等").text() + ' ' + f_cbj_info("玉米").text(), "1.12 3");
}

TEST_F(stock_bills, new_prices_are_corrected_one_after_the_other)
{
    stock_maize();
    bill_window &bill = open("w_price_adjustment_bill");
    walk_into(bill.lines());
    enter({"小麦 二等", "1"});
    press(Qt::Key_Tab);
    enter({"玉米", "3"});
    bill.lines().go_to(0, "spjj");
    bill.lines().setFocus();
    enter({"1.1", "3.1"});
    press(Qt::Key_Tab);
    press(Qt::Key_Up);
    press(Qt::Key_Down);
    EXPECT_EQ(bill.lines().current_column(), "spmc") << "a new line begins with its name";
    bill.delete_button.click();
    press(Qt::Key_Up);
    enter({"3.2"});
    EXPECT_EQ(rows_of(bill.lines(), "spmc spjj"), QStringList({"小麦 二等 1.1", "玉米 3.2"}));
}

TEST_F(stock_bills, a_new_price_is_saved_only_for_the_stock_that_is_there)
{
    stock_maize();
    bill_window &bill = type_new_price("2.5");
    sell_maize(1800, "别的库");
    EXPECT_TRUE(refusal_of(bill).value(0).startsWith("保存失败!"));
    EXPECT_EQ(stored("SELECT bh AS t FROM bill WHERE types = '库存调价'"), "");
    EXPECT_EQ(rows_of(bill.lines(), "mdmc jhsl xscb spjj ysje"), QStringList("仓库 200 2 2.5 100"));
    EXPECT_EQ(bill.total.text(), "100.00");
    save(bill, {"是否打印库存调价单?", next});
    EXPECT_EQ(stored("SELECT ready_money AS t FROM payable WHERE types = '库存调价'"), "100.0");
    EXPECT_EQ(worth_of_maize(), "500");

    bill_window &too_early = type_new_price("3");
    too_early.date.setDate(QDate::currentDate().addDays(-2));
    EXPECT_EQ(refusal_of(too_early).size(), 1);
    EXPECT_EQ(too_early.lines().row_count(), 0);
}

TEST_F(stock_bills, goods_that_were_transferred_back_have_their_old_cost)
{
    stock_maize();
    book_maize("w_ware_stock_remove", "", {"-100", "新仓", "仓库"}, {"是否打印仓库调拨单"});
    EXPECT_EQ(rows_of(type_new_price("3").lines(), "mdmc jhsl xscb").last(), "新仓 100 1.5");
}

TEST_F(stock_bills, two_new_prices_at_the_end_of_one_day_keep_their_order)
{
    stock_maize();
    const QDate yesterday = QDate::currentDate().addDays(-1);
    const QStringList saved{price_maize("2", yesterday), price_maize("3", yesterday)};
    for (const QString &bh : {saved[1], saved[0]})
        save(dynamic_cast<bill_window &>(*edit_saved_bill(rules::kind_list, bh)), {"是否重新打印库存调价单?"});
    EXPECT_EQ(load_bill(saved[0])->total.text() + " then " + load_bill(saved[1])->total.text(), "1000 then 2000");
    EXPECT_EQ(worth_of_maize(), "6000");
    for (const auto &[new_place, typed, known] : {std::tuple("新仓", 0, "3.0"), {"东库", 4, "4.0"}}) {
        auto &renewed = dynamic_cast<bill_window &>(*edit_saved_bill(rules::kind_list, saved[0]));
        if (typed)
            enter_value(renewed.line(0, 1), "spjj", typed);
        book_maize("w_ware_stock_remove", "", {"100", "", new_place}, {"是否打印仓库调拨单"});
        date_back(last_bill(), "00:00:03");
        EXPECT_EQ(refusal_of(renewed).size(), 1);
        save(renewed, {"是否重新打印库存调价单?"});
        EXPECT_EQ(stored("SELECT spjj AS t FROM product WHERE spmc = '玉米'"), known) << "the price typed last";
    }
}

TEST_F(stock_bills, a_new_price_holds_through_sales_returns_and_transfers_until_it_is_deleted)
{
    stock_maize();
    const QString adjustment = price_maize("3");
    EXPECT_EQ(worth_of_maize(), "6000");
    book_maize("w_ware_sales", "张三", {"600"}, {"是否打印销售单?", next});
    EXPECT_EQ(stored("SELECT xscb AS t FROM bill_line WHERE types = '销售' AND spmc = '玉米'"), "3.0");
    book_maize("w_ware_sales_reback", "张三", {"100"}, {"是否打印退货单?", next});
    book_maize("w_ware_stock_reback", "王家粮站", {"300"}, {"是否打印退货单?", next});
    book_maize("w_ware_stock_remove", "", {"200", "", "新仓"}, {"是否打印仓库调拨单"});
    EXPECT_EQ(worth_of_maize() + " = " + worth_of_maize("仓库") + " + " + worth_of_maize("新仓"), "3600 = 3000 + 600");

    delete_bill(adjustment);
    EXPECT_EQ(worth_of_maize(), "2000") << "800 at 2 and 400 at 1: the supplier got back the newest";
    EXPECT_EQ(stored("SELECT bh AS t FROM payable WHERE types = '库存调价'"), "");
}

TEST_F(stock_bills, a_bill_that_is_saved_again_keeps_its_place_among_the_lots)
{
    stock_maize();
    const QString purchase = last_bill();
    book_maize("w_ware_sales", "张三", {"1500"}, {"是否打印销售单?", next});
    bill_window &opening = open("w_ware_stock_setvalue");
    enter_value(opening.line(0, 0), "jhsl", 1100);
    save(opening, {});
    EXPECT_EQ(worth_of_maize(), "1200") << "what is left was bought after the opening";
    EXPECT_EQ(stored("SELECT spjj AS t FROM product WHERE spmc = '玉米'"), "2.0") << "the price paid last";

    date_back(price_maize("3"), "00:00:03");
    save(dynamic_cast<bill_window &>(*edit_saved_bill(rules::kind_list, purchase)), {"是否重新打印采购进货单?"});
    EXPECT_EQ(worth_of_maize(), "1800");
}

TEST_F(stock_bills, a_new_price_starts_from_the_stock_at_its_date)
{
    stock_maize();
    date_back(last_bill(), "23:59:59");
    book_maize("w_ware_stock", "王家粮站", {"500", "4"}, {"是否打印采购进货单?", next});
    const QString adjustment = price_maize("3", QDate::currentDate().addDays(-1));
    EXPECT_EQ(load_bill(adjustment)->total, 3000);
    EXPECT_EQ(worth_of_maize(), "8000") << "2000 at the new price, and today's 500 at 4";

    auto &again = dynamic_cast<bill_window &>(*edit_saved_bill(rules::kind_list, adjustment));
    QApplication::processEvents();
    again.delete_button.click();
    again.add_button.click();
    enter({"玉米", "2.5"});
    EXPECT_EQ(rows_of(again.lines(), "jhsl xscb ysje"), QStringList("2000 1.5 2000")) << "not from its own price";
    save(again, {"是否重新打印库存调价单?"});
    EXPECT_EQ(stored("SELECT ready_money AS t FROM payable WHERE types = '库存调价'"), "2000.0");
    EXPECT_EQ(worth_of_maize(), "7000");
}

TEST_F(stock_bills, hidden_costs_show_in_no_total_and_allow_no_new_price)
{
    hide_costs();
    for (const char *name : {"w_ware_stock_remove", "w_ware_stock_setvalue", "w_stock_adjustment_bill",
                             "w_production_bill", "w_production_receipt", "w_purchase_order_edit"})
        EXPECT_FALSE(open(name).total.isVisible()) << name;
    EXPECT_TRUE(open("w_quotation_edit").total.isVisible());
    EXPECT_EQ(open_window("w_price_adjustment_bill"), nullptr);
    EXPECT_EQ(hands.take_notices().size(), 1);
}

TEST_F(stock_bills, hidden_costs_show_on_no_paper)
{
    stock_maize();
    QStringList saved{price_maize("7.77")};
    hide_costs();
    const struct {
        const char *window, *party;
        QStringList cells, questions;
    } cases[] = {{"w_ware_stock_remove", "", {"100", "", "新仓"}, {"是否打印仓库调拨单"}},
                 {"w_stock_adjustment_bill", "", {"100"}, {"是否打印库存损益单?", next}},
                 {"w_production_bill", "", {"100"}, {"是否打印生产加工单?", next}},
                 {"w_production_receipt", "", {"100"}, {"是否打印成品入库单?", next}},
                 {"w_purchase_order_edit", "王家粮站", {"100"}, {"是否打印采购订单?", next}}};
    for (const auto &[window, party, cells, questions] : cases) {
        book_maize(window, party, cells, questions);
        EXPECT_EQ(stored("SELECT zkje AS t FROM bill_line WHERE bh = '" + last_bill() + "'"), "777.0") << window;
        saved << last_bill();
    }
    for (const QString &bh : saved) {
        const QString page = paper_of(bh);
        EXPECT_TRUE(page.contains("玉米") && !page.contains(QRegularExpression(R"(\d\.\d|元整)")))
            << page.toStdString();
    }
}

TEST_F(stock_bills, a_recipe_fills_both_grids_of_a_production_bill)
{
    SQLCA.execute(
        "INSERT INTO recipe_line (cac_name, spmcfl, idbh, spmc, spdw, spjj, sl) VALUES "
        "(:cac_name, '特一粉 25kg', 2, '编织袋', '条', 0.5, 1), (:cac_name, '特一粉 25kg', 1, '小麦', '斤', 1.2, 4), "
        "(:cac_name, '豆油', 1, '大豆', '斤', 2, 6)");
    SQLCA.execute("INSERT INTO product (cac_name, spmc, spbh) VALUES (:cac_name, '编织袋', 'B-7')");
    bill_window &bill = open("w_production_bill");
    walk_into(bill.lines());
    enter({"玉米", "10"});
    hands.expect("w_query_struct", [](QDialog &dialog) {
        dialog.show();
        QApplication::processEvents();
        enter({"特一粉 25kg", "两袋"});
        EXPECT_TRUE(dialog.isVisible()) << "that is no number";
        enter({"2.5"});
        return dialog.result();
    });
    button_in(bill, "配料表").click();
    const QString columns = "spmc ggdw jhsl spjj zkje";
    EXPECT_EQ(rows_of(bill.lines(0), columns),
              QStringList({"玉米 斤 10 0.93 9.3", "小麦 斤 10 1.2 12", "编织袋 条 2.5 0.5 1.25"}));
    EXPECT_EQ(rows_of(bill.lines(1), columns), QStringList("特一粉 25kg 袋 2.5 71.5 178.75"));
    EXPECT_EQ(bill.total.text(), "178.75");
    EXPECT_EQ(rows_of(bill.lines(0), "spbh splb ggxh spys sptm").mid(1),
              QStringList({"-- -- -- -- --", "B-7 -- -- -- --"}))
        << "the recipe leaves it open";
    SQLCA.execute("UPDATE product SET splb = '包装' WHERE spmc = '编织袋' AND cac_name = :cac_name");
    EXPECT_EQ(refusal_of(bill), QStringList("保存失败!"));
    EXPECT_EQ(bill.lines(0).text(2, "splb"), "包装") << "a recipe's line follows the catalogue";
    save(bill, {"是否打印生产加工单?", next});
    const QString page = paper_of(last_bill());
    EXPECT_TRUE(page.contains(QRegularExpression(R"(成品合计\s+178\.75)"))) << page.toStdString();
    EXPECT_EQ(places_of("小麦") + ", " + places_of("特一粉 25kg"), "仓库 -10, 仓库 2.5, 成品库 210");
    EXPECT_EQ(listed("w_production_query", "je") + listed("w_production_receipt_query", "je"),
              QStringList({"22.55", "178.75"}));

    auto &again = dynamic_cast<bill_window &>(*edit_saved_bill(rules::kind_list, last_bill()));
    ASSERT_EQ(again.class_name(), "w_production_bill");
    enter_value(again.line(1, 0), "spjj", 0);
    save(again, {"是否重新打印生产加工单?"});
    EXPECT_TRUE(paper_of(last_bill()).contains(QRegularExpression(R"(成品合计\s+0\.00)"))) << "not the issues' sum";
}

TEST_F(stock_bills, issues_and_finished_goods_may_be_saved_apart)
{
    bill_window &bill = open("w_production_bill");
    walk_into(bill.lines(0));
    enter({"玉米", "10"});
    walk_into(bill.lines(1));
    EXPECT_EQ(refusal_of(bill), QStringList("第1行商品名称不能空缺!"));
    bill.delete_button.click();
    save(bill, {"是否打印生产加工单?", next});
    const QString issues = paper_of(last_bill());
    EXPECT_TRUE(issues.contains(QRegularExpression(R"(\s合计\s+10\s+9\.30)"))) << issues.toStdString();

    bill_window &receipt = open("w_production_receipt");
    walk_into(receipt.lines());
    enter({"玉米面", "8", "2"});
    save(receipt, {"是否打印成品入库单?", next});
    EXPECT_TRUE(paper_of(last_bill()).contains("成品入库单"));
    EXPECT_EQ(places_of("玉米") + ", " + places_of("玉米面"), "仓库 -10, 仓库 8");
    EXPECT_EQ(listed("w_production_query", "je") + listed("w_production_receipt_query", "je"),
              QStringList({"9.3", "16"}));
    EXPECT_EQ(edit_saved_bill(rules::kind_list, last_bill())->class_name(), "w_production_receipt");
}

TEST_F(stock_bills, orders_and_quotations_propose_their_own_prices)
{
    const struct {
        const char *window, *party, *no_party, *question, *total;
    } cases[] = {{"w_purchase_order_edit", "王家粮站", "请选择供货商!", "是否打印采购订单?", "93"},
                 {"w_quotation_edit", "张三", "请选择客户名称!", "是否打印报价单?", "105"}};
    for (const auto &[name, party, no_party, question, total] : cases) {
        bill_window &bill = open(name);
        enter({party});
        walk_into(bill.lines());
        enter({"玉米", "100"});
        bill.party.set_text("");
        EXPECT_EQ(refusal_of(bill), QStringList(no_party));
        bill.party.set_text(party);
        save(bill, {question, next});
        EXPECT_EQ(load_bill(last_bill())->total.text(), total);
        SQLCA.execute("UPDATE bill_line SET mdmc = '仓库' WHERE bh = ? AND cac_name = :cac_name", last_bill());
        EXPECT_FALSE(paper_of(last_bill()).contains("仓库")) << "not even where older bills have stored one";
    }
}

}
