#include "runtime/window/controls.h"
#include "runtime/window/window.h"
#include "support/operator.h"
#include <QAbstractEventDispatcher>
#include <QScreen>
#include <QSettings>

namespace {

struct w_test_window : window {
    w_test_window() : window("单据")
    {
        setLayout(button_row({}, {button("保存(&S)", [this] { ++saves; })}));
    }
    void load(const QString &bh) override
    {
        if (bh == "deleted")
            close();
    }
    void paintEvent(QPaintEvent *) override
    {
        if (fails_to_paint)
            throw std::runtime_error("no such column");
    }
    int saves = 0;
    bool fails_to_paint = false;
};

class window_test : public testing::Test {
protected:
    window_test()
    {
        register_window_class(name, [] { return new w_test_window; });
        shown = static_cast<w_test_window *>(open_window(name));
        QApplication::processEvents();
    }
    ~window_test() override
    {
        if (window *left = find_window(name))
            left->close();
        register_window_class(name, nullptr);
        QSettings().clear();
    }
    const QString name = "w_test_window";
    QPointer<w_test_window> shown;
};

TEST_F(window_test, a_buttons_letter_acts_before_the_next_key)
{
    press(Qt::Key_S, Qt::AltModifier);
    EXPECT_EQ(shown->saves, 1);
}

TEST_F(window_test, tells_a_held_letter_on_x11_by_its_time)
{
    const auto drops_press = [](quint32 released_at, quint32 pressed_at) {
        quint32 release[8] = {3, released_at}, press[8] = {2, pressed_at}; // QTest's keys have the code 0
        QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", release, nullptr);
        return QAbstractEventDispatcher::instance()->filterNativeEvent("xcb_generic_event_t", press, nullptr);
    };
    press(Qt::Key_S, Qt::AltModifier);
    EXPECT_TRUE(drops_press(1660, 1660));
    EXPECT_FALSE(drops_press(1700, 1730)) << "pressed anew";
    press(Qt::Key_Down);
    EXPECT_FALSE(drops_press(2660, 2660)) << "other keys repeat";
}

TEST_F(window_test, takes_no_click_once_it_is_closed)
{
    QPushButton *save = shown->findChild<QPushButton *>();
    QObject::connect(save, &QPushButton::clicked, shown, &QWidget::hide); // close() would delete it under QTest
    QTest::mouseDClick(shown->windowHandle(), Qt::LeftButton, {}, save->geometry().center());
    EXPECT_EQ(shown->saves, 1);
}

TEST_F(window_test, outlives_its_dialog)
{
    QTimer::singleShot(0, [this] {
        QPointer<QWidget> box = QApplication::activeModalWidget();
        shown->close();
        QTimer::singleShot(20, [this, box] {
            ASSERT_TRUE(shown);
            box->close();
        });
    });
    message_box("", "已保存");
    QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(shown);
}

TEST(message_box, shows_its_title_whole_and_markup_as_it_was_typed)
{
    const auto width_of = [](const QString &title, const QString &reason) {
        int width = 0;
        dialog_answerer = [&width](QDialog &box) {
            box.show();
            width = box.width();
            return 0;
        };
        message_box(title, "好", message_icon::none, reason);
        dialog_answerer = nullptr;
        return width;
    };
    const QString title = "粮食购销存管理系统_默认帐套";
    EXPECT_GT(width_of(title, ""), QFontMetrics(QApplication::font()).horizontalAdvance(title) + 100);
    EXPECT_GT(width_of("", "<b></b><b></b><b></b><b></b>1"), width_of("", "1"));
}

TEST_F(window_test, tells_once_that_it_cannot_be_painted)
{
    dialogs_test_hands hands;
    shown->fails_to_paint = true;
    for (int time = 0; time < 3; ++time) {
        shown->repaint();
        QApplication::processEvents();
    }
    EXPECT_EQ(hands.take_notices(), QStringList("操作没有完成!"));
}

TEST_F(window_test, stays_closed_when_what_it_is_opened_for_is_gone)
{
    EXPECT_EQ(open_window(name, "deleted"), nullptr);
    EXPECT_FALSE(shown->isVisible());
}

TEST_F(window_test, comes_back_maximized_and_keeps_its_normal_size)
{
    shown->resize(400, 300);
    shown->close();
    open_window(name)->showMaximized();
    QApplication::processEvents();
    find_window(name)->close();
    window *again = open_window(name);
    EXPECT_TRUE(again->isMaximized());
    again->showNormal();
    QApplication::processEvents();
    EXPECT_EQ(again->size(), QSize(400, 300));
}

}
