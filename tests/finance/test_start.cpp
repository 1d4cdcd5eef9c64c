// The road of an operator from the first start to the navigation panel, and what stands along it.
#include "core/bills/save_bill.h"
#include "core/session/password.h"
#include "finance/application.h"
#include "finance/menus.h"
#include "finance/sound.h"
#include "finance/uo_view_datawindow.h"
#include "finance/w_cac_set.h"
#include "forms/bill_window.h"
#include "runtime/window/number_field.h"
#include "runtime/window/window.h"
#include "support/account_set.h"
#include <QCalendarWidget>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QMenuBar>
#include <QPushButton>
#include <QScopeGuard>
#include <QScrollBar>
#include <QTextBrowser>
#include <QTimer>

namespace {

/// Nobody has logged in yet.
class start : public account_set_test {
protected:
    void SetUp() override
    {
        account_set_test::SetUp();
        only_one_set();
        set = std::exchange(gs_cac_name, {});
        gstr_login = {};
        gstr_user = {};
    }
    void TearDown() override
    {
        if (window::frame)
            leave();
        account_set_test::TearDown();
    }

    void log_in(const QString &password = {})
    {
        open_window("w_login");
        QApplication::processEvents();
        type(password);
        press(Qt::Key_Return);
        QApplication::processEvents();
    }
    void enter_panel()
    {
        log_in();
        press(Qt::Key_Return);
        QApplication::processEvents();
        hands.take_notices();
    }
    void leave()
    {
        if (window::frame->windowTitle().contains('_'))
            hands.expect(backup_question, no);
        window::frame->close();
        QApplication::processEvents();
    }
    static void click(const QString &caption) { button_in(*QApplication::activeWindow(), caption).click(); }

    const QString backup_question =
        "如果您刚刚重新安装完软件还没有恢复备份数据，请不要进行备份操作！！\n是否开始备份？";
    QString set;
};

TEST_F(start, leads_to_the_panel_by_keyboard)
{
    set_password(administrator, "粮食8");
    SQLCA.disconnect();
    ASSERT_TRUE(static_cast<finance *>(qApp)->open());
    QApplication::processEvents();
    type("8");
    press(Qt::Key_Return);
    EXPECT_EQ(hands.take_notices(), QStringList("输入口令有误,不能进入系统!"));
    type("粮食8");
    press(Qt::Key_Return);
    QApplication::processEvents();
    EXPECT_EQ(hands.take_notices(), QStringList());
    EXPECT_EQ(find_window("w_login"), nullptr);
    EXPECT_EQ(gstr_login.operator_id, "0000");

    press(Qt::Key_Return); // the only set is the current one
    QApplication::processEvents();
    EXPECT_EQ(gs_cac_name, set);
    EXPECT_TRUE(gstr_user.may(right::purchase));
    EXPECT_TRUE(window::frame->windowTitle().endsWith("_" + set));
    for (Qt::Key key : {Qt::Key_End, Qt::Key_Right, Qt::Key_Left, Qt::Key_Right, Qt::Key_Right, Qt::Key_Return})
        press(key);
    EXPECT_NE(find_window("w_password"), nullptr); // the second tile of the last category
}

TEST_F(start, without_a_sound_database_there_is_a_message)
{
    // The operators' table is torn, all that is read before it is whole.
    damage_table("operators");
    for (const QString &path : {file("nowhere/granaria.db"), file()}) {
        QSettings().setValue("database/path", path);
        EXPECT_FALSE(static_cast<finance *>(qApp)->open());
        EXPECT_EQ(hands.take_notices().size(), 1);
        EXPECT_TRUE(open_windows().isEmpty());
    }
}

TEST_F(start, refuses_sets_that_the_operator_may_not_use)
{
    add_operator(set, "1", "王敏", true);
    SQLCA.execute("UPDATE operators SET idbh = 99 WHERE empname = '王敏'");
    QSettings().setValue("login/operator", "王敏");
    log_in();
    hands.take_notices();
    for (int twice = 0; twice < 2; ++twice) {
        press(Qt::Key_Return);
        QApplication::processEvents();
    }
    EXPECT_EQ(hands.take_notices(), QStringList(2, "您没有使用该帐套的权限!"));
    EXPECT_EQ(gs_cac_name, "");
    EXPECT_FALSE(gstr_user.may(right::purchase));
}

TEST_F(start, makes_a_set_and_deletes_it)
{
    add_operator(set, "1", "王敏", false);
    set_password(administrator, "x");
    QSettings().setValue("login/operator", "王敏");
    log_in();
    hands.take_notices();
    auto *tabs = window::frame->findChild<QTabWidget *>();
    tabs->setCurrentIndex(1);
    click("创建");
    type(set);
    click("创建");
    type_over("二号帐套 ");
    press(Qt::Key_Tab);
    type("李家屯粮油购销公司 ");
    {
        number_field refusing; // in place of unchosen pinyin, which needs an input method
        refusing.setParent(tabs->parentWidget());
        refusing.show();
        refusing.setText("gongsi");
        click("创建");
    }
    hands.expect("是否开始创建帐套?", yes);
    press(Qt::Key_Return);
    QApplication::processEvents();
    EXPECT_EQ(hands.take_notices(),
              QStringList({"请输入帐套信息！", "已经存在同名帐套不能重复创建！", "帐套创建成功！"}));
    EXPECT_EQ(gs_cac_name, "二号帐套");
    EXPECT_EQ(SQLCA.get("SELECT dwmc FROM account_sets WHERE cac_name = '二号帐套'").text(), "李家屯粮油购销公司");
    EXPECT_TRUE(gstr_user.may(right::account_set_info));
    EXPECT_EQ(
        SQLCA.get("SELECT group_concat(empname) FROM operators WHERE cac_name = '二号帐套' AND idbh = 100").text(),
        "王敏,系统管理员");
    EXPECT_FALSE(check_password(administrator, "")) << "the administrator's new entry has his password";
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM warehouse WHERE cac_name = '二号帐套'").integer(), 1);
    leave();

    w_cac_set sets;
    sets.show();
    QApplication::setActiveWindow(&sets);
    sets.setFocus();
    click("删除"); // the first set: he has no rights there
    EXPECT_EQ(hands.take_notices(), QStringList("您没有设置帐套操作权限!不能执行删除操作!"));
    press(Qt::Key_Down);
    hands.expect("您要删除帐套 '二号帐套' ，是否确认?", yes);
    click("删除");
    EXPECT_EQ(hands.take_notices(), QStringList("帐套删除成功!"));
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM warehouse").integer(), 1);

    gstr_login.operator_name = administrator;
    hands.expect("您要删除帐套 '" + set + "' ，是否确认?", yes);
    click("删除");
    EXPECT_EQ(hands.take_notices(), QStringList("不能删除唯一的帐套!您可以选择执行初始化操作。"));
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM account_sets").integer(), 1);
}

TEST_F(start, the_last_set_stays_when_another_program_deleted_the_other)
{
    SQLCA.execute("INSERT INTO account_sets (cac_name, idbh) VALUES ('二号帐套', 2)");
    log_in();
    hands.take_notices();
    hands.expect("您要删除帐套 '" + set + "' ，是否确认?", [](QDialog &) {
        SQLCA.execute("DELETE FROM account_sets WHERE idbh = 2");
        return int(yes);
    });
    click("删除");
    EXPECT_EQ(hands.take_notices(), QStringList("不能删除唯一的帐套!您可以选择执行初始化操作。"));
    EXPECT_EQ(SQLCA.get("SELECT cac_name FROM account_sets").text(), set);
}

TEST_F(start, a_set_is_made_whole_or_not_at_all)
{
    log_in();
    hands.take_notices();
    window::frame->findChild<QTabWidget *>()->setCurrentIndex(1);
    type("二号帐套");
    press(Qt::Key_Return);
    refuse_writes("INSERT ON money_account");
    hands.expect("是否开始创建帐套?", yes);
    press(Qt::Key_Return);
    EXPECT_EQ(hands.take_notices(), QStringList("操作没有完成!"));
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM account_sets").integer(), 1);
    EXPECT_FALSE(gstr_user.may(right::purchase));
}

/// The items that open a window, hidden ones too.
std::vector<const menu_item *> window_items(const std::vector<menu_item> &items)
{
    std::vector<const menu_item *> found;
    for (const menu_item &item : items) {
        std::ranges::copy(window_items(item.items), std::back_inserter(found));
        if (item.items.empty() && !item.action && !item.is_separator())
            found.push_back(&item);
    }
    return found;
}

// By the captions in menu and panel; "heading/caption" where the caption alone leaves it open.
// clang-format off
const std::pair<right, QStringList> items_behind[] = {
    {right::purchase, {"进货", "采购进货"}},
    {right::sales, {"销售", "商品销售"}},
    {right::cash_income, {"现金收入"}},
    {right::cash_outlay, {"现金支出"}},
    {right::supplier_return, {"进货管理/退货", "库存退货"}},
    {right::customer_return, {"销售管理/退货", "顾客退货"}},
    {right::production, {"生产加工", "成品入库", "生产加工配料表"}},
    {right::purchase_order, {"采购订单"}},
    {right::quotation, {"报价单"}},
    {right::production_report, {"领料出库明细表", "成品入库明细表", "生产加工单据查询", "成品入库查询"}},
    {right::purchase_order_report, {"采购订单明细表"}},
    {right::quotation_report, {"报价单明细表"}},
    {right::receivables, {"应收款查询", "收回欠款明细表"}},
    {right::payables, {"应付款查询"}},
    {right::stock_list, {"库存一览表", "商品查询", "仓库查询", "分类查询", "库存查询"}},
    {right::stock_summary, {"库存分类查询", "库存汇总查询", "库存品种查询"}},
    {right::purchase_report, {"进货明细表（供货商）", "进货明细表（商品名称）", "采购进货查询"}},
    {right::sales_report, {"销售明细表（客户名称）", "销售明细表（商品名称）", "商品销售查询"}},
    {right::sales_analysis, {"销售统计分析"}},
    {right::goods_sales_summary, {"货品销售汇总表"}},
    {right::goods_in_out_summary, {"商品进销汇总表", "商品销售汇总表"}},
    {right::bill_edit, {"单据修改", "收支明细表"}},
    {right::monthly_report, {"营业月报表"}},
    {right::business_summary, {"营业汇总一览表"}},
    {right::opening_balances, {"期初库存", "期初资金", "期初应收款", "期初应付款"}},
    {right::catalogue, {"商品目录"}},
    {right::barcodes, {"条形码"}},
    {right::system_maintenance, {"银行帐户", "仓库", "分类", "单位", "初始化数据库", "数据库维护", "备忘录"}},
    {right::operator_setup, {"操作员设置"}},
    {right::transfer, {"库存调拨"}},
    {right::transfer_report, {"库存调拨明细表（单据编号）", "库存调拨明细表（商品名称）", "库存调拨查询"}},
    {right::return_report, {"退货明细表（供货商）", "退货明细表（客户名称）", "退货明细表（商品名称）",
                            "库存退货查询", "顾客退货查询"}},
    {right::daily_sales_report, {"销售日报表", "代储兑换日报表"}},
    {right::daily_business_report, {"营业日报表"}},
    {right::customer_summary, {"客户进销汇总表"}},
    {right::repair, {"维修业务"}},
    {right::stock_gain_loss, {"库存损益"}},
    {right::gain_loss_report, {"库存损益明细表", "库存损益查询"}},
    {right::customers, {"客户资料"}},
    {right::price_adjustment, {"库存调价"}},
    {right::price_adjustment_report, {"库存调价明细表", "库存调价查询"}},
    {right::account_set_info, {"帐套信息"}},
    {right::account_transfer, {"账户转存"}},
    {right::account_transfer_report, {"账户转存明细表"}},
    {right::account_funds_report, {"帐户资金汇总表"}},
    {right::cash_query, {"收支单据明细表", "收支单据查询"}},
    {right::deposit_in, {"代储"}},
    {right::deposit_buyback, {"代储收购"}},
    {right::grain_exchange, {"兑换"}},
    {right::deposit_report, {"代储明细表（客户名称）", "代储明细表（商品名称）", "代储库存汇总表", "代储查询"}},
    {right::buyback_report, {"代储收购明细表（客户名称）", "代储收购明细表（商品名称）", "代储收购查询"}},
    {right::exchange_report, {"兑换明细表（客户名称）", "兑换明细表（商品名称）", "兑换查询"}},
};
// clang-format on

/// Of the items that open a window and are not open to all. One that the table lacks gets right::none.
std::vector<std::pair<const menu_item *, right>> needed_rights(const menu_item &heading)
{
    std::vector<std::pair<const menu_item *, right>> found;
    for (const menu_item &item : heading.items) {
        std::ranges::copy(needed_rights(item), std::back_inserter(found));
        if (!*item.window || item.caption == "密码设置" || item.caption == "关于..")
            continue;
        right &needed = found.emplace_back(&item, right::none).second;
        for (const auto &[each, captions] : items_behind)
            if (captions.contains(item.caption) || captions.contains(heading.caption + '/' + item.caption))
                needed = each;
    }
    return found;
}

TEST_F(start, every_item_stands_behind_its_right)
{
    for (const menu_item &menu : {menu_item("", m_main()), menu_item("", m_module_system())}) {
        const auto items = needed_rights(menu);
        EXPECT_GT(items.size(), 60u);
        for (const auto &[item, needed] : items) {
            SCOPED_TRACE(item->caption.toStdString());
            ASSERT_NE(needed, right::none);
            gstr_user.flags.fill("Y");
            revoke(needed);
            item->pick();
            EXPECT_EQ(hands.take_notices().filter(QRegularExpression("^您没有.+权限!$")).size(), 1);
        }
    }
}

TEST_F(start, every_item_opens_its_window)
{
    gs_cac_name = set;
    gstr_login = {"0000", administrator};
    gstr_user = administrator_rights();
    const QMap<QString, QString> questions{{"w_report_cred_group", "是否与应付款账目相冲抵?"},
                                           {"w_report_debt_group", "是否与应收款账目相冲抵?"}};
    for (const auto *menu : {&m_main(), &m_module_system()}) {
        for (const menu_item *item : window_items(*menu)) {
            SCOPED_TRACE(item->caption.toStdString());
            if (questions.contains(item->window))
                hands.expect(questions[item->window], no);
            item->pick();
            QApplication::processEvents();
            window *opened = find_window(item->window);
            EXPECT_TRUE(opened && opened->isVisible());
            EXPECT_EQ(hands.take_notices(), QStringList());
            delete opened; // or a second item for the same window would find it open
        }
    }
}

TEST_F(start, hidden_items_are_offered_nowhere)
{
    enter_panel();
    QStringList offered;
    for (const QAction *action : window::frame->findChildren<QAction *>())
        offered.append(action->text());
    EXPECT_TRUE(offered.contains("生产加工配料表"));
    for (const char *hidden : {"成品入库", "货品销售汇总表", "收支明细表"})
        EXPECT_FALSE(offered.contains(hidden)) << hidden;

    gstr_user = {};
    window::frame->findChild<uo_view_datawindow *>("headings")->setCurrentRow(6);
    EXPECT_EQ(window::frame->findChild<uo_view_datawindow *>("tiles")->count(), 4);
    for (Qt::Key key : {Qt::Key_Right, Qt::Key_End, Qt::Key_Return})
        press(key);
    EXPECT_EQ(hands.take_notices(), QStringList("您没有维修业务操作权限!")) << "the tile behind the hidden ones";
}

TEST_F(start, a_tile_shows_its_picture_where_the_folder_has_it)
{
    QImage red(32, 32, QImage::Format_RGB32);
    red.fill(Qt::red);
    ASSERT_TRUE(red.save(file("110.bmp")));
    QSettings().setValue("panel/pictures", QFileInfo(file()).path());
    enter_panel();
    auto *tiles = window::frame->findChild<uo_view_datawindow *>("tiles");
    const QImage shown = tiles->viewport()->grab().toImage();
    for (int row = 0; row < tiles->count(); ++row) {
        const QRect tile = tiles->visualItemRect(tiles->item(row));
        EXPECT_EQ(shown.pixelColor(tile.left() + 43, tile.center().y()) == Qt::red,
                  tiles->item(row)->text() == "现金收入")
            << row;
    }
}

TEST_F(start, passwords_are_changed_by_who_knows_the_old_one)
{
    gstr_login = {"0000", administrator};
    const struct {
        const char *old_one, *new_one, *again, *answer;
    } cases[] = {{"x", "neu", "neu", "原有密码不正确!"},
                 {"", "neu", "new", "新密码检验不匹配!"},
                 {"", "neu", "neu", "密码修改成功!"}};
    for (const auto &[old_one, new_one, again, answer] : cases) {
        open_window("w_password"); // no set is chosen yet
        QApplication::processEvents();
        for (const char *text : {old_one, new_one, again}) {
            type(text);
            press(Qt::Key_Return);
        }
        press(Qt::Key_Return);
        EXPECT_EQ(hands.take_notices(), QStringList(answer));
    }
    EXPECT_EQ(find_window("w_password"), nullptr);
    EXPECT_TRUE(check_password(administrator, "neu"));
}

TEST_F(start, a_password_that_was_not_stored_is_not_called_changed)
{
    gstr_login = {"0000", administrator};
    window *password = open_window("w_password");
    QApplication::processEvents();
    refuse_writes("UPDATE ON operators");
    click("确定");
    accept_writes();
    SQLCA.execute("UPDATE operators SET empname = '王敏'");
    click("确定");
    EXPECT_EQ(hands.take_notices(), QStringList({"保存失败!", "原有密码不正确!"}));
    EXPECT_TRUE(password->close());
}

TEST_F(start, company_details_are_saved_on_request)
{
    gs_cac_name = set;
    const QString question = "您所修改的信息尚未保存数据，是否保存?";
    window *details = open_window("w_cac_set_dw");
    QApplication::processEvents();
    for (const char *text : {"李家屯粮油", "李家屯镇北街12号", "电话 0431-2233"}) {
        type(text);
        press(Qt::Key_Return);
    }
    SQLCA.execute("UPDATE account_sets SET logopath = '别处选的.png'");
    hands.expect(question, yes);
    EXPECT_TRUE(details->close());
    EXPECT_EQ(SQLCA.get("SELECT dwmc || print_line1 || print_line2 || logopath FROM account_sets").text(),
              "李家屯粮油李家屯镇北街12号电话 0431-2233别处选的.png");

    details = open_window("w_cac_set_dw");
    QApplication::processEvents();
    type("x");
    SQLCA.execute("DELETE FROM account_sets");
    hands.expect(question, yes);
    EXPECT_FALSE(details->close());
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    hands.expect(question, no);
    EXPECT_TRUE(details->close());
}

TEST_F(start, a_sets_name_is_no_markup)
{
    gs_cac_name = "<b>一</b>";
    EXPECT_EQ(open_window("w_cac_set_dw")->findChild<QLabel *>("title")->textFormat(), Qt::PlainText);
}

TEST_F(start, a_save_into_a_deleted_set_says_that_it_is_gone)
{
    gs_cac_name = set;
    SQLCA.execute("DELETE FROM account_sets");
    try {
        save_bill({.bh = "1", .types = "销售", .rq = QDateTime::currentDateTime()});
        FAIL() << "saved";
    } catch (const database_error &error) {
        EXPECT_TRUE(error.text().startsWith("帐套或单据已被其他程序删除")) << error.what();
    }
}

// X11 gives the second half of a double click to what lies there by then, and the keyboard with it.
TEST_F(start, a_double_click_opens_one_window_in_front)
{
    enter_panel();
    auto *tiles = window::frame->findChild<uo_view_datawindow *>("tiles");
    const QPoint tile = tiles->viewport()->mapToGlobal(tiles->visualItemRect(tiles->item(0)).center());
    const auto *bar = window::frame->findChild<QMenuBar *>();
    const auto place_in = [](const auto &menu, QAction *item) {
        return menu.mapToGlobal(menu.actionGeometry(item).center());
    };
    QAction *title = bar->actions().at(1);
    QMenu *menu = title->menu(), *purchases = menu->actions().front()->menu();
    const auto expect_purchase = [] {
        QApplication::processEvents();
        auto &bill = opened<bill_window>("w_ware_stock");
        EXPECT_TRUE(bill.isActiveWindow() && bill.party.hasFocus());
        EXPECT_EQ(open_windows().size(), 2);
        EXPECT_TRUE(bill.close());
        QApplication::processEvents();
    };
    for (const bool covers : {false, true}) {
        quick_click(*window::frame, tile);
        QApplication::processEvents();
        auto &bill = opened<bill_window>("w_ware_stock");
        if (covers)
            bill.move(bill.pos() + tile - bill.memo.mapToGlobal(bill.memo.rect().center()));
        else
            QApplication::setActiveWindow(window::frame);
        quick_click(covers ? static_cast<QWidget &>(bill) : *window::frame, tile);
        expect_purchase();

        quick_click(*window::frame, place_in(*bar, title));
        quick_click(*menu, place_in(*bar, title));
        EXPECT_TRUE(menu->isVisible());
        menu->setAttribute(Qt::WA_NoMouseReplay); // as on X11
        quick_click(*menu, tile);
        EXPECT_FALSE(menu->isVisible());
        quick_click(*window::frame, tile);
        expect_purchase();

        quick_click(*window::frame, place_in(*bar, title));
        purchases->popup(menu->geometry().topRight());
        const QPoint item = place_in(*purchases, purchases->actions().front());
        quick_click(*purchases, item);
        QApplication::processEvents();
        QApplication::setActiveWindow(window::frame);
        quick_click(*window::frame, item);
        expect_purchase();
    }
}

// The screen raises the window that the second half hits, and a half-typed bill would vanish behind it.
TEST_F(start, a_double_click_beyond_the_edge_of_a_window_leaves_it_in_front)
{
    enter_panel();
    window &list = *open_window("w_account_inout_query"), &bill = *open_window("w_account_inout");
    QApplication::processEvents();
    auto &date = *bill.findChild<uo_comctl_datetime *>();
    const auto double_click = [](QWidget &first, const QPoint &place, window &left, window &hit) {
        quick_click(first, place, 1000);
        QApplication::setActiveWindow(&left);
        QApplication::processEvents();
        for (int click = 2; click <= 3; ++click) { // a third one at once isn't meant either
            QApplication::setActiveWindow(&hit);
            quick_click(hit, place);
        }
    };
    for (window *behind : {&list, window::frame.get()}) {
        date.setFocus(Qt::TabFocusReason);
        press(Qt::Key_Down, Qt::AltModifier);
        auto *days = date.calendarWidget()->findChild<QAbstractItemView *>();
        const QPoint last = days->viewport()->mapToGlobal(days->viewport()->rect().bottomRight() - QPoint(9, 9));
        ASSERT_FALSE(bill.geometry().contains(last));
        behind->setGeometry(QRect(last - QPoint(300, 300), QSize(600, 600)));
        double_click(*days->window(), last, bill, *behind);
        EXPECT_TRUE(bill.isActiveWindow() && date.hasFocus()) << behind->windowTitle().toStdString();
    }
    const auto close = [&double_click](const char *name, window &left, window &hit) {
        window &closed = *open_window(name);
        QApplication::processEvents();
        const QAbstractButton &closes = button_in(closed, "关闭");
        double_click(closed, closes.mapToGlobal(closes.rect().center()), left, hit);
        EXPECT_FALSE(find_window(name));
    };
    close("w_account_sort", *window::frame, bill);
    EXPECT_TRUE(bill.isActiveWindow());
    hands.expect("正在编辑的单据尚未保存，是否保存?", no);
    close("w_account_inout", list, *window::frame);
    EXPECT_TRUE(list.isActiveWindow());
}

TEST_F(start, a_double_click_leaves_the_question_in_front_that_it_has_opened)
{
    enter_panel();
    window &list = *open_window("w_account_inout_query");
    QApplication::processEvents();
    QMessageBox question;
    question.setModal(true);
    const QPoint middle = list.geometry().center();
    quick_click(list, middle);
    question.show();
    question.move(middle - question.rect().center());
    QApplication::processEvents();
    quick_click(question, middle);
    EXPECT_TRUE(question.isActiveWindow());
}

TEST_F(start, a_double_click_closes_two_windows_but_saves_one)
{
    for (const auto &[caption, first, closes_both] : {std::tuple("保存(&S)", Qt::LeftButton, false),
                                                      {"保存(&S)", Qt::RightButton, true},
                                                      {"关闭(&C)", Qt::LeftButton, true}}) {
        QPointer<window> shown[2];
        for (QPointer<window> &each : shown) {
            each = new window("");
            auto *closes = button(caption, [each] { each->close(); });
            closes->setParent(each);
            each->setGeometry(100, 100, 300, 200);
            each->show();
        }
        quick_click(*shown[1], QPoint(110, 110), 1000, first);
        delete shown[1];
        quick_click(*shown[0], QPoint(110, 110));
        EXPECT_EQ(shown[0]->isVisible(), !closes_both) << caption << first;
        delete shown[0];
    }
}

TEST_F(start, who_goes_on_knocking_answers_the_next_question_too)
{
    QMessageBox next(QMessageBox::Question, "", "", QMessageBox::No),
        first(QMessageBox::Question, "", "", QMessageBox::No);
    for (QMessageBox *each : {&next, &first}) {
        each->setModal(true);
        each->move(100, 100);
        each->show();
    }
    const QAbstractButton &answer = *first.button(QMessageBox::No);
    const QPoint place = answer.mapToGlobal(answer.rect().center());
    quick_click(first, place, 1000);
    EXPECT_FALSE(first.isVisible());
    quick_click(next, place, 150);
    EXPECT_TRUE(next.isVisible()) << "that was a double click";
    for (int knock = 0; knock < 3; ++knock)
        quick_click(next, place, 150);
    EXPECT_FALSE(next.isVisible());
}

TEST_F(start, a_double_click_adds_one_line)
{
    gs_cac_name = set;
    gstr_user = administrator_rights();
    for (const char *name : {"w_itemmode_modify", "w_emp_user"}) {
        auto &list = open_as<window>(name);
        const datawindow &rows = *list.findChild<datawindow *>();
        const int before = rows.row_count();
        const QAbstractButton &add = button_in(list, "增加");
        QTest::mouseDClick(list.windowHandle(), Qt::LeftButton, {}, add.mapTo(&list, add.rect().center()));
        EXPECT_EQ(rows.row_count(), before + 1) << name;
    }
}

TEST_F(start, a_pointer_on_its_way_to_the_tiles_changes_no_category)
{
    enter_panel();
    auto *headings = window::frame->findChild<uo_view_datawindow *>("headings");
    auto *tiles = window::frame->findChild<uo_view_datawindow *>("tiles");
    // No events are processed on the way, so no timer can fire between two moves, however slow the machine is.
    const auto point_at = [](uo_view_datawindow &list, int row) {
        QCursor::setPos(list.viewport()->mapToGlobal(list.visualItemRect(list.item(row)).center()));
    };
    const auto comes_to = [](uo_view_datawindow &list, int row) {
        return QTest::qWaitFor([&] { return list.currentRow() == row; }, 60'000);
    };
    point_at(*headings, 3);
    point_at(*tiles, 2);
    EXPECT_TRUE(comes_to(*tiles, 2));
    QTest::qWait(200);
    EXPECT_EQ(headings->currentRow(), 0);

    QElapsedTimer rested;
    rested.start();
    point_at(*headings, 3);
    EXPECT_TRUE(comes_to(*headings, 3));
    EXPECT_GE(rested.elapsed(), 100) << "a real pointer takes a while to cross a heading";
}

TEST_F(start, what_the_pointer_enters_sounds_once)
{
    std::vector<int> rates;
    speaker_stand_in = [&](const sound &played) { rates.push_back(played.rate); };
    const auto restore = qScopeGuard([] { speaker_stand_in = nullptr; });
    enter_panel();
    const auto cross = [](QWidget *widget, QPoint place) {
        for (const int step : {0, 2}) {
            QTest::mouseMove(widget, place + QPoint(step, 0));
            QApplication::processEvents();
            QTest::qWait(5);
        }
    };
    const auto cross_board = [&](const char *name) { cross(window::frame->findChild<QLabel *>(name), {8, 8}); };
    auto *tiles = window::frame->findChild<uo_view_datawindow *>("tiles");
    QSettings().setValue("panel/sound", file("own.wav"));
    cross(tiles->viewport(), tiles->visualItemRect(tiles->item(3)).center());
    cross_board("p_3");
    EXPECT_EQ(rates, std::vector(2, 22050)) << "the program's sound in place of a missing file";

    QFile built_in(":/sounds/hover.wav"), own(file("own.wav"));
    ASSERT_TRUE(built_in.open(QIODevice::ReadOnly) && own.open(QIODevice::WriteOnly));
    own.write(built_in.readAll().replace(24, 2, "\x40\x1f"));
    own.close();
    cross_board("t_5");
    QSettings().setValue("panel/sound", "");
    cross_board("p_4");
    EXPECT_EQ(rates, std::vector({22050, 22050, 8000}));
}

TEST(wave_file, is_read_only_when_it_holds_plain_samples)
{
    const QByteArray start("RIFF....WAVE"), odd_chunk = "LIST" + QByteArray::fromHex("01000000 ff 00");
    const auto format = [](const char *kind_and_channels) {
        return "fmt " + QByteArray::fromHex(QByteArray("10000000") + kind_and_channels + "401f0000 401f0000 0100 0800");
    };
    const auto data = [](const char *size) { return "data" + QByteArray::fromHex(size) + "abcd"; };
    const std::pair<QByteArray, QByteArray> cases[] = {
        {start + odd_chunk + format("0100 0100") + data("02000000"), "ab"},
        {start + format("0100 0200") + data("ffffffff"), "abcd"},
        {start + format("0300 0100") + data("04000000"), ""},
        {start + format("0100 0000") + data("04000000"), ""},
        {start + format("0100 0100").left(20), ""},
        {"", ""}};
    for (const auto &[file, samples] : cases)
        EXPECT_EQ(read_wave(file).value_or(sound{}).samples, samples) << file.toHex().data();
}

TEST_F(start, help_is_read_in_a_window_by_keyboard)
{
    enter_panel();
    click("帮助");
    QApplication::processEvents();
    ASSERT_NE(find_window("w_help"), nullptr);
    const auto *page = find_window("w_help")->findChild<QTextBrowser *>();
    EXPECT_TRUE(page->toPlainText().contains("键盘操作"));
    press(Qt::Key_Tab);
    press(Qt::Key_Tab);
    press(Qt::Key_Return);
    EXPECT_GT(page->verticalScrollBar()->value(), 0) << "the second topic";
    press(Qt::Key_Escape);
    EXPECT_EQ(find_window("w_help"), nullptr);
}

bool leads_to_an_item(const std::vector<menu_item> &items, const QStringList &captions)
{
    return captions.isEmpty() || std::ranges::any_of(items, [&](const menu_item &item) {
               return item.visible && item.caption == captions.first() && leads_to_an_item(item.items, captions.mid(1));
           });
}

TEST_F(start, help_follows_the_menus)
{
    const QString text = open_window("w_help")->findChild<QTextBrowser *>()->toPlainText();
    int paths = 0;
    for (const auto &path : QRegularExpression("【[^】]+】(→“[^”]+”)*").globalMatch(text)) {
        EXPECT_TRUE(leads_to_an_item(m_main(), path.captured().remove(QRegularExpression("[“”]")).split("→")))
            << path.captured().toStdString();
        ++paths;
    }
    EXPECT_GT(paths, 20);
    for (const menu_item *item : window_items(m_main()))
        EXPECT_TRUE(!item->visible || text.contains(item->caption.section("（", 0, 0))) << item->caption.toStdString();
    for (const menu_item *tile : window_items(m_module_system()))
        EXPECT_TRUE(!tile->visible || text.contains(QString(tile->picture) + ' ')) << tile->picture;
}

struct stubborn : window {
    stubborn() : window("销售单") {}
    bool may_close() override { return ask("提示", "保存?"); }
};
const register_window<stubborn> registered("stubborn");

TEST_F(start, the_catalogue_opens_a_window_by_its_name)
{
    struct named_by_parameter : window {
        named_by_parameter() : window("") {}
        void load(const QString &parameter) override { setWindowTitle(parameter); }
    };
    const register_window<named_by_parameter> known("named_by_parameter");
    of_openwindow("w_unknown");
    of_openwindow("named_by_parameter");
    ASSERT_EQ(open_windows().size(), 1);
    EXPECT_EQ(open_windows().first()->windowTitle(), "窗口参数");
}

TEST_F(start, the_frame_closes_last)
{
    enter_panel();
    open_window("stubborn");
    hands.expect("保存?", no);
    EXPECT_FALSE(window::frame->close());
    EXPECT_TRUE(window::frame->isVisible());

    QSettings().setValue("backup/path", "/dev/null/granaria.db");
    hands.expect("保存?", yes);
    hands.expect(backup_question, yes);
    EXPECT_FALSE(window::frame->close()) << "who wants a backup and gets none can still look after it";
    EXPECT_EQ(hands.take_notices().size(), 1);
    hands.expect(backup_question, QMessageBox::Cancel);
    EXPECT_FALSE(window::frame->close()) << "Escape leads back";

    const QString copy = file("数据备份/granaria.db");
    QSettings().setValue("backup/path", copy);
    hands.expect(backup_question, yes);
    EXPECT_TRUE(window::frame->close());
    EXPECT_TRUE(hands.take_notices().value(0).contains(copy));
    transaction backup;
    backup.connect(copy);
    EXPECT_EQ(backup.get("SELECT cac_name FROM account_sets").text(), set);
    QApplication::processEvents();
}

TEST_F(start, an_error_that_nobody_caught_becomes_a_message)
{
    QPushButton button;
    QObject::connect(&button, &QPushButton::clicked, [] { SQLCA.execute("UPDATE nothing SET x = 1"); });
    QTest::mouseClick(&button, Qt::LeftButton);
    EXPECT_EQ(hands.take_notices().size(), 1);
}

}
