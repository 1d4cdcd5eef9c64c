#include "runtime/value/typed_number.h"
#include "runtime/window/date_picker.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/number_field.h"
#include "runtime/window/window.h"
#include "support/operator.h"
#include <QSignalSpy>
#include <QTabBar>
#include <QVBoxLayout>

namespace {

TEST(typed_number, reads_numbers_and_nothing_else)
{
    const std::pair<const char *, const char *> cases[] = {{"1,000", "1000"},
                                                           {"1。5", "1.5"},
                                                           {"－１２，３４５．６", "-12345.6"},
                                                           {" .5 ", "0.5"},
                                                           {"+7.", "7"},
                                                           {"95%", ""},
                                                           {"1,5", ""},
                                                           {"0,100", ""},
                                                           {"1.2.3", ""},
                                                           {"2²", ""},
                                                           {"1e3", ""},
                                                           {"-", ""},
                                                           {"", ""},
                                                           {"6901234567001", ""},
                                                           {"1234567.123456789", ""},
                                                           {"-99,999,999,999.9999", "-99999999999.9999"}};
    for (const auto &[typed, read] : cases)
        EXPECT_EQ(typed_number(typed).text(), read) << typed;
}

struct payment : window {
    payment() : window("付款")
    {
        auto *down = new QVBoxLayout(this);
        for (QWidget *each : std::initializer_list<QWidget *>{&paid, &party, &day, &hint})
            down->addWidget(each);
        paid.set_value(50);
        show();
        activateWindow();
        QApplication::processEvents();
    }
    number_field paid;
    drop_down party;
    uo_comctl_datetime day;
    hint_line hint{"提示"};
};

TEST(number_field, keeps_the_cursor_until_its_text_is_a_number)
{
    payment shown;
    type("5千");
    press(Qt::Key_Tab);
    press(Qt::Key_Return);
    EXPECT_TRUE(shown.paid.hasFocus());
    shown.party.setFocus(Qt::MouseFocusReason);
    QApplication::processEvents();
    EXPECT_TRUE(shown.paid.hasFocus());
    EXPECT_FALSE(shown.close());
    EXPECT_EQ(shown.paid.value(), 50);
    EXPECT_TRUE(shown.hint.text().contains("5千"));
    press(Qt::Key_Escape);
    EXPECT_EQ(shown.paid.text(), "50");
    EXPECT_EQ(shown.hint.text(), "提示");
    type("6901234567001");
    press(Qt::Key_Return);
    EXPECT_TRUE(shown.hint.text().contains("位数太多"));
    type("5,000");
    press(Qt::Key_Return);
    EXPECT_EQ(shown.paid.value(), 5000);
    EXPECT_TRUE(shown.party.hasFocus());
}

TEST(number_field, is_selected_until_it_is_changed)
{
    payment shown;
    const auto click = [](QWidget &field) { QTest::mouseClick(&field, Qt::LeftButton, {}, {field.width() - 6, 8}); };
    click(shown.paid), click(shown.paid);
    type("500");
    EXPECT_EQ(shown.paid.text(), "500");
    click(shown.paid);
    type("0");
    EXPECT_EQ(shown.paid.text(), "5000") << "what is being typed can be corrected";
    EXPECT_TRUE(shown.take_typed());
    type("600");
    EXPECT_TRUE(shown.take_typed());
    EXPECT_EQ(shown.paid.text(), "600") << "after a save that came to nothing";
    EXPECT_TRUE(shown.paid.is_typed());
    shown.paid.set_value(number::parse("-20.5"));
    EXPECT_FALSE(shown.paid.is_typed());
    QTest::mouseDClick(&shown.paid, Qt::LeftButton, {}, {shown.paid.width() - 6, 8});
    type("7");
    EXPECT_EQ(shown.paid.text(), "7") << "not only the digits behind the point";
    shown.party.set_text("现金");
    click(*shown.party.lineEdit());
    type("农行");
    EXPECT_EQ(shown.party.text(), "农行");
    click(*shown.party.lineEdit());
    type("二");
    EXPECT_EQ(shown.party.text(), "农行二") << "a second click places the cursor in a name";
    shown.paid.setFocus();
    shown.party.setFocus(Qt::TabFocusReason);
    click(*shown.party.lineEdit());
    type("现金");
    EXPECT_EQ(shown.party.text(), "现金") << "he clicks there all the same";
    shown.party.set_items({"农行", "现金"});
    type_over("农行");
    shown.paid.setFocus();
    EXPECT_FALSE(shown.party.lineEdit()->hasSelectedText()) << "it would look like the current field";
}

TEST(window, takes_what_is_typed_and_not_left)
{
    payment shown;
    QSignalSpy committed(&shown.party, &drop_down::committed);
    press(Qt::Key_Tab);
    shown.party.set_items({"面馆 ", "粮站", "粮站 "});
    for (const auto &[typed, taken] : {std::pair{"张三 ", "张三"}, {"面馆 ", "面馆 "}, {"粮站 ", "粮站"}, {" ", ""}}) {
        type_over(typed);
        EXPECT_TRUE(shown.take_typed());
        EXPECT_EQ(shown.party.text(), taken) << "a blank counts only in a name that is listed with it";
    }
    EXPECT_EQ(committed.count(), 4);
    for (int down = 0; down < 3; ++down)
        press(Qt::Key_Down);
    EXPECT_EQ(shown.party.text(), "粮站 ") << "as chosen";
    EXPECT_TRUE(shown.take_typed());
    EXPECT_EQ(shown.party.text(), "粮站 ");
    type_over("张三");
    EXPECT_TRUE(shown.take_typed());
    type_over("粮站 ");
    press(Qt::Key_Down, Qt::AltModifier);
    press(Qt::Key_Return);
    EXPECT_EQ(shown.party.text(), "粮站 ") << "as marked";
    f_setdate(shown.day, "2024-03-20");
    press(Qt::Key_Tab);
    QTest::keyClicks(&shown.day, "1");
    EXPECT_EQ(f_getdate(shown.day), "2024/03/01");
}

TEST(window, takes_neither_the_wheel_nor_a_letter_with_alt_for_typing)
{
    payment shown;
    shown.paid.selectAll();
    press(Qt::Key_Space, Qt::AltModifier);
    press(Qt::Key_5, Qt::AltModifier);
    EXPECT_EQ(shown.paid.text(), "5") << "a digit was typed before Alt was quite let go";
    press(Qt::Key_Tab);
    press(Qt::Key_N, Qt::AltModifier);
    EXPECT_EQ(shown.party.text(), "");
    QComboBox closed(&shown);
    closed.addItems({"sales", "nora"});
    closed.show();
    closed.setFocus();
    press(Qt::Key_N, Qt::AltModifier);
    EXPECT_EQ(closed.currentText(), "sales");

    shown.party.set_items({"李四", "张三"});
    shown.party.set_text("李四");
    const QDate day = shown.day.date();
    QTabBar tabs(&shown);
    tabs.addTab("1"), tabs.addTab("2");
    shown.paid.setFocus();
    for (QWidget *over : std::initializer_list<QWidget *>{shown.party.lineEdit(), &shown.day, &closed, &tabs}) {
        QWheelEvent turned({}, over->mapToGlobal(QPointF()), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
        QSpontaneKeyEvent::setSpontaneous(&turned);
        qApp->notify(over, &turned);
        EXPECT_TRUE(shown.paid.hasFocus());
    }
    EXPECT_EQ(shown.party.text() + closed.currentText(), "李四sales");
    EXPECT_EQ(shown.day.date(), day);
    EXPECT_EQ(tabs.currentIndex(), 0);
}

TEST(drop_down, keeps_its_name_from_the_arrow_keys)
{
    payment shown;
    shown.party.set_items({"甲店", "乙店", "丙店"});
    shown.party.keeps_name = true;
    const auto after = [&](std::initializer_list<Qt::Key> keys) {
        for (const Qt::Key key : keys)
            press(key);
        return shown.party.text();
    };
    press(Qt::Key_Tab);
    type("乙店");
    EXPECT_EQ(after({Qt::Key_Down, Qt::Key_PageDown}), "乙店");
    press(Qt::Key_Return);
    shown.party.setFocus(Qt::TabFocusReason);
    EXPECT_EQ(after({Qt::Key_Up, Qt::Key_PageDown}), "乙店");
    shown.party.lineEdit()->deselect();
    EXPECT_EQ(after({Qt::Key_Down}), "乙店");
    press(Qt::Key_A, Qt::ControlModifier);
    EXPECT_EQ(after({Qt::Key_Delete, Qt::Key_Down}), "丙店");
    EXPECT_EQ(after({Qt::Key_Up, Qt::Key_Up}), "甲店") << "past the name that stood there";
    type("丁店");
    EXPECT_EQ(after({Qt::Key_Down}), "丁店") << "in place of what was chosen";
    press(Qt::Key_Return);
    shown.party.setFocus(Qt::OtherFocusReason);
    shown.party.lineEdit()->deselect();
    shown.party.showPopup();
    shown.party.hidePopup();
    type("乙店");
    EXPECT_EQ(shown.party.text(), "乙店") << "after a list that was opened and closed again";
    EXPECT_TRUE(shown.take_typed());
    type("甲店");
    EXPECT_EQ(shown.party.text(), "甲店") << "after a save that came to nothing";
}

TEST(drop_down, suggests_without_taking_the_keyboard)
{
    payment shown;
    const QString long_name = "李家屯粮油购销有限责任公司哈尔滨市道外区东风粮油批发市场第三门市部";
    shown.party.set_items({"李四", "张三", long_name});
    press(Qt::Key_Tab);
    type("李");
    QApplication::processEvents();
    const auto *list = shown.party.findChild<suggestions *>();
    ASSERT_TRUE(list->isVisible());
    EXPECT_EQ(QApplication::activePopupWidget(), nullptr);
    EXPECT_EQ(QApplication::focusWidget(), &shown.party);
    EXPECT_GE(list->y(), shown.party.mapToGlobal(shown.party.rect().bottomLeft()).y());
    EXPECT_LE(list->visualRect(list->model()->index(1, 0)).bottom(), list->viewport()->rect().bottom());
    EXPECT_GE(list->viewport()->width(), list->sizeHintForColumn(0));
    press(Qt::Key_Escape);
    EXPECT_FALSE(list->isVisible());
    EXPECT_TRUE(shown.isVisible());
    press(Qt::Key_Backspace);
    type("李");
    press(Qt::Key_Down);
    press(Qt::Key_Down);
    press(Qt::Key_Return);
    EXPECT_EQ(shown.party.text(), long_name);
    EXPECT_FALSE(list->isVisible());
}

TEST(drop_down, its_open_list_leaves_the_keyboard_to_the_field)
{
    payment shown;
    shown.party.set_items({"甲店", "乙店", "乙店二部"});
    shown.party.keeps_name = true;
    const auto *list = shown.party.findChild<suggestions *>();
    press(Qt::Key_Tab);
    const auto after = [&](std::initializer_list<Qt::Key> keys) {
        press(Qt::Key_Down, Qt::AltModifier);
        EXPECT_TRUE(list->isVisible());
        for (const Qt::Key key : keys)
            press(key);
        EXPECT_FALSE(list->isVisible());
        return shown.party.text();
    };
    for (const char *name : {"丙店", "乙店", "乙店"}) {
        press(Qt::Key_Down, Qt::AltModifier);
        type(name);
        press(Qt::Key_Return);
        EXPECT_EQ(shown.party.text(), name) << "what is typed is a name, and not looked for in the list";
        shown.party.setFocus(Qt::TabFocusReason);
    }
    EXPECT_EQ(after({Qt::Key_Down, Qt::Key_Escape}), "乙店");
    EXPECT_TRUE(shown.isVisible());
    EXPECT_EQ(shown.party.lineEdit()->selectedText(), "乙店");
    EXPECT_EQ(after({Qt::Key_Down, Qt::Key_Return}), "乙店二部");
    EXPECT_EQ(after({Qt::Key_Home, Qt::Key_Space}), "甲店");
    EXPECT_TRUE(shown.party.hasFocus());
    EXPECT_EQ(after({Qt::Key_End, Qt::Key_Tab}), "乙店二部");
    shown.party.setFocus(Qt::TabFocusReason);
    type("乙");
    EXPECT_EQ(after({Qt::Key_Escape}), "乙");
    type("店");
    EXPECT_EQ(shown.party.text(), "乙店") << "he goes on with what he had begun";
    press(Qt::Key_A, Qt::ControlModifier);
    press(Qt::Key_Delete);
    EXPECT_EQ(after({Qt::Key_Shift, Qt::Key_Down, Qt::Key_Return}), "乙店") << "the first was marked already";
    press(Qt::Key_Down);
    EXPECT_EQ(shown.party.text(), "乙店") << "this one was meant for the lines";
    type_over("丙店");
    EXPECT_EQ(after({Qt::Key_Return}), "丙店");
}

TEST(drop_down, a_second_thought_in_its_list_leaves_what_the_field_shows)
{
    payment shown;
    shown.party.set_items({"甲店", "乙店", "乙店二部"});
    const auto *list = shown.party.findChild<suggestions *>();
    const auto click_beside = [&] {
        QTest::mouseClick(shown.windowHandle(), Qt::LeftButton, {}, shown.hint.geometry().center());
        EXPECT_FALSE(list->isVisible());
    };
    const auto point_at_first = [&] { QTest::mouseMove(list->windowHandle(), {9, 9}); };
    const auto press_one = [](Qt::Key key) { return [key] { press(key); }; };
    const std::function<void()> down = press_one(Qt::Key_Down), escape = press_one(Qt::Key_Escape);
    const struct {
        const char *typed;
        std::vector<std::function<void()>> then;
        const char *further, *name;
    } cases[] = {{"乙店", {escape}, "丙店", "丙店"},
                 {"乙店", {click_beside}, "丙店", "丙店"},
                 {"丙", {escape}, "店", "丙店"},
                 {"丙", {down, escape}, "店", "丙店"},
                 {"乙店 ", {down, escape}, "", "乙店"},
                 {"甲店", {down, click_beside, escape}, "", "甲店"},
                 {"甲店", {down, click_beside}, "", "乙店"},
                 {"甲店", {down, point_at_first, down, press_one(Qt::Key_Return)}, "", "乙店二部"}};
    for (const auto &[typed, then, further, name] : cases) {
        shown.party.setFocus(Qt::TabFocusReason);
        type(typed);
        press(Qt::Key_Down, Qt::AltModifier);
        for (const auto &step : then)
            step();
        type(further);
        press(Qt::Key_Tab);
        EXPECT_EQ(shown.party.text(), name);
    }
    shown.party.setFocus(Qt::TabFocusReason);
    type_over(shown.party.text());
    press(Qt::Key_Down, Qt::AltModifier);
    press(Qt::Key_Escape);
    EXPECT_TRUE(shown.party.input().isModified()) << "it was typed all the same";
    type("丙店");
    press(Qt::Key_Down, Qt::AltModifier);
    press(Qt::Key_Return);
    EXPECT_EQ(shown.party.text(), "丙店");
    EXPECT_FALSE(shown.party.hasFocus()) << "no line is marked";
}

TEST(drop_down, takes_the_line_on_which_the_button_is_let_go)
{
    payment shown;
    shown.party.set_items({"甲店", "乙店", "丙店"});
    const auto *list = shown.party.findChild<suggestions *>();
    for (const auto &[closed, line] : {std::pair{false, 1}, {true, 2}}) {
        shown.party.closed = closed; // then it opens anywhere
        QWidget *pressed = closed ? static_cast<QWidget *>(shown.party.lineEdit()) : &shown.party;
        const QPoint edge(pressed->width() - 8, pressed->height() - 4);
        QTest::mousePress(pressed, Qt::LeftButton, {}, edge);
        const auto let_go = [&pressed = pressed](const QPointF &there) {
            QMouseEvent release(QEvent::MouseButtonRelease, {}, there, Qt::LeftButton, {}, {});
            QApplication::sendEvent(pressed, &release);
        };
        let_go(pressed->mapToGlobal(edge + QPoint(0, 8)));
        ASSERT_TRUE(list->isVisible()) << "the click has slipped";
        const QModelIndex index = list->model()->index(line, 0);
        let_go(list->viewport()->mapToGlobal(list->visualRect(index).center()));
        EXPECT_EQ(shown.party.text(), index.data().toString());
        EXPECT_FALSE(list->isVisible());
        QTest::mouseRelease(pressed, Qt::LeftButton, {}, edge); // or it would stay down for the tests after this one
    }
}

TEST(closing_question, leads_back_into_the_window_when_it_is_dismissed)
{
    const auto answer_to = [](std::function<void(QWidget *)> act) {
        QTimer::singleShot(0, [act] { act(QApplication::activeModalWidget()); });
        return ask_before_closing("", "是否保存?");
    };
    EXPECT_EQ(answer_to([](QWidget *box) { QTest::keyClick(box, Qt::Key_Escape); }), answer::cancel);
    EXPECT_EQ(answer_to([](QWidget *box) { box->close(); }), answer::cancel);
    EXPECT_EQ(answer_to([](QWidget *box) { QTest::keyClick(box, Qt::Key_Return); }), answer::no);
    const auto letter = [](QWidget *box) {
        QTest::keyClick(box, Qt::Key_Y);
        EXPECT_FALSE(box->isVisible()) << "or Enter overtakes the letter";
    };
    EXPECT_EQ(answer_to(letter), answer::yes);
    const auto still_held = [](QWidget *box) {
        QTest::simulateEvent(box->focusWidget(), true, Qt::Key_Return, {}, {}, true);
        QTest::simulateEvent(box->focusWidget(), true, Qt::Key_N, {}, "n", true);
        EXPECT_TRUE(box->isVisible()) << "the key answered the question before";
        QTest::keyClick(box, Qt::Key_Escape);
    };
    EXPECT_EQ(answer_to(still_held), answer::cancel);
    const auto typed_on = [](QWidget *box) {
        for (const Qt::Key key : {Qt::Key_O, Qt::Key_1, Qt::Key_Y, Qt::Key_Space, Qt::Key_Return})
            QTest::keyClick(box->focusWidget(), key);
        EXPECT_TRUE(box->isVisible()) << "this was meant for a field";
        for (int again = 0; again < 11 && box->isVisible(); ++again) {
            QTest::qWait(100);
            QTest::keyClick(box->focusWidget(), Qt::Key_Return);
        }
        EXPECT_FALSE(box->isVisible()) << "answers pressed again and again get through";
    };
    EXPECT_EQ(answer_to(typed_on), answer::no);
}

}
