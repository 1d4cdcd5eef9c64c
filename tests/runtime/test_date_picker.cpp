// The date field as an operator uses it, and the texts that windows exchange with it.
#include "runtime/window/date_picker.h"
#include "runtime/window/window.h"
#include "support/operator.h"
#include <QCalendarWidget>
#include <QCheckBox>
#include <QClipboard>
#include <QLineEdit>
#include <QPushButton>
#include <QVBoxLayout>

namespace {

struct date_picker : testing::Test {
    date_picker()
    {
        auto *fields = new QVBoxLayout(&form);
        fields->addWidget(&picker);
        fields->addWidget(&next);
        QObject::connect(&picker, &uo_comctl_datetime::datetimechanged, [this] { ++changes; });
        form.show();
        QApplication::setActiveWindow(&form);
        picker.setFocus(Qt::TabFocusReason);
    }

    window form{"日期"};
    uo_comctl_datetime picker;
    QLineEdit next;
    int changes = 0;
};

void press_digits(const QString &digits)
{
    for (QChar digit : digits)
        press(Qt::Key(digit.unicode()));
}

TEST_F(date_picker, starts_today_and_follows_the_keys)
{
    EXPECT_EQ(picker.date(), QDate::currentDate());
    ASSERT_TRUE(f_setdate(picker, "2024-03-01 08:15:00"));
    EXPECT_EQ(changes, 0); // set by the program

    press(Qt::Key_Down);
    press(Qt::Key_PageDown); // meant for lines
    EXPECT_EQ(f_getdate(picker), "2024/02/29");
    press_digits("07");
    press(Qt::Key_Return);
    EXPECT_EQ(f_getdate(picker), "2024/02/07");
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(QApplication::focusWidget(), &next);

    picker.setFocus(Qt::TabFocusReason);
    press(Qt::Key_Home);
    press_digits("20231231");
    press(Qt::Key_Tab);
    EXPECT_EQ(f_getdate(picker), "2023/12/31");
    EXPECT_EQ(picker.moment().date(), QDate(2023, 12, 31));
    EXPECT_LT(std::abs(picker.moment().time().secsTo(QTime::currentTime())), 2);

    uo_comctl_datetime time(picker_style::time, &form);
    f_setdate(time, "13:45:30");
    time.show();
    time.setFocus(Qt::TabFocusReason);
    press(Qt::Key_Home);
    press(Qt::Key_Colon);
    press(Qt::Key_Up);
    EXPECT_EQ(f_getdate(time), "13:46:30");
}

TEST_F(date_picker, a_typed_date_is_taken_whole_or_refused)
{
    auto *hint = new hint_line("");
    form.layout()->addWidget(hint);
    hint->show();
    const struct {
        const char *keys, *day; // null: refused
    } cases[] = {{"20251001", "2025/10/01"},
                 {"2025-10-31", "2025/10/31"},
                 {"2025.1.2", "2025/01/02"},
                 {"5", "2026/11/05"},
                 {"31", nullptr},
                 {"20260231", nullptr},
                 {"1001", nullptr},
                 {"2026101", nullptr}};
    for (const auto &[keys, day] : cases) {
        for (Qt::Key leave : {Qt::Key_Return, Qt::Key_Tab}) {
            SCOPED_TRACE(keys);
            f_setdate(picker, "2026-11-15");
            picker.setFocus(Qt::TabFocusReason);
            press_digits(keys);
            press(leave);
            EXPECT_EQ(QApplication::focusWidget() == &next, bool(day));
            EXPECT_EQ(hint->text().contains("不是日期"), !day);
            EXPECT_EQ(form.take_typed(), bool(day));
            EXPECT_EQ(f_getdate(picker), day ? day : "2026/11/15");
        }
    }
    next.setFocus(Qt::ShortcutFocusReason);
    hint->setText("the next field's hint");
    QApplication::processEvents();
    EXPECT_TRUE(picker.hasFocus() && hint->text().contains("不是日期"));
    press(Qt::Key_Escape);
    EXPECT_EQ(picker.text(), "2026-11-15");
    EXPECT_TRUE(form.isVisible() && form.take_typed());
}

TEST_F(date_picker, a_click_selects_what_is_typed_over_and_changes_nothing)
{
    auto *line = picker.findChild<QLineEdit *>();
    const auto click = [line](int x) { QTest::mouseClick(line, Qt::LeftButton, {}, {x, line->height() / 2}); };
    const int width = picker.width();
    for (int x = 0; x < width - 30; ++x) {
        f_setdate(picker, "2026-11-15");
        click(0);
        press(Qt::Key_Tab);
        QTest::mouseClick(&picker, Qt::LeftButton, {}, {x, picker.height() / 2});
        EXPECT_EQ(f_getdate(picker), "2026/11/15");
    }
    press_digits("20261201");
    press(Qt::Key_Tab);
    EXPECT_EQ(f_getdate(picker), "2026/12/01");

    for (int x = 0; x < line->width(); x += 3) {
        const qsizetype part = picker.text().left(line->cursorPositionAt({x, line->height() / 2})).count('-');
        const QStringList parts{"2025-1-9", "12", "9"}, days{"2025/01/09", "2026/12/20", "2026/11/09"};
        for (const QString &typed : {parts[part], QString("2025/1/9"), QString("20250109")}) {
            f_setdate(picker, "2026-11-15");
            picker.setFocus(Qt::TabFocusReason);
            press_digits("20");
            click(x);
            press_digits(typed);
            press(Qt::Key_Return);
            EXPECT_EQ(f_getdate(picker), typed == parts[part] ? days[part] : days[0]) << x;
        }
    }
}

TEST_F(date_picker, a_part_that_cannot_be_is_refused_and_changes_nothing)
{
    const struct {
        int from_the_day;
        const char *refused, *typed_over, *day;
    } cases[] = {{1, "13", "12", "2026/12/30"},      {1, "20261131", "20260228", "2026/02/28"},
                 {1, "1203", nullptr, "2026/12/03"}, {1, "012", "12", "2026/12/30"},
                 {2, "1201", "2025", "2025/11/30"},  {2, "25", "20251201", "2025/12/01"},
                 {2, "12-3", "2025", "2025/11/30"}};
    for (const auto &[from_the_day, refused, typed_over, day] : cases) {
        SCOPED_TRACE(refused);
        f_setdate(picker, "2026-11-30");
        picker.setFocus(Qt::TabFocusReason);
        for (int part = 0; part < from_the_day; ++part)
            press(Qt::Key_Left);
        press_digits(refused);
        press(Qt::Key_Return);
        EXPECT_EQ(picker.hasFocus(), bool(typed_over));
        if (typed_over) {
            EXPECT_EQ(picker.date(), QDate(2026, 11, 30));
            press_digits(typed_over);
            press(Qt::Key_Return);
        }
        EXPECT_EQ(f_getdate(picker), day);
    }
}

TEST_F(date_picker, a_click_finds_the_part_where_it_was_seen)
{
    auto *line = picker.findChild<QLineEdit *>();
    const auto click_behind = [line](int characters) {
        int x = 0;
        while (line->cursorPositionAt({x, 5}) < characters)
            ++x;
        QTest::mouseClick(line, Qt::LeftButton, {}, {x, 5});
    };
    for (const char *month : {"9", "11"}) {
        f_setdate(picker, "2026-11-15");
        click_behind(7);
        press_digits(month);
        click_behind(int(picker.text().lastIndexOf('-')) + 1); // before the day, which a 0 is about to move
        press_digits("8");
        press(Qt::Key_Return);
        EXPECT_EQ(picker.date(), QDate(2026, QString(month).toInt(), 8));
    }
}

TEST_F(date_picker, a_typed_date_is_corrected_by_mouse)
{
    auto *line = picker.findChild<QLineEdit *>();
    for (const auto &[typed, day_begins] : {std::pair{"2026-3-5", 7}, {"20260305", 6}, {"3-5", 2}})
        for (const bool twice : {false, true}) {
            picker.setFocus(Qt::TabFocusReason);
            if (day_begins == 2) // typed over the month
                press(Qt::Key_Left);
            press_digits(typed);
            int x = 0;
            while (line->cursorPositionAt({x, 5}) <= day_begins)
                ++x;
            QTest::mouseClick(line, Qt::LeftButton, {}, {x, 5});
            if (twice) {
                QTest::mouseDClick(line, Qt::LeftButton, {}, {x, 5});
                QTest::mouseRelease(line, Qt::LeftButton, {}, {x, 5});
            }
            press_digits("8");
            press(Qt::Key_Return);
            EXPECT_EQ(f_getdate(picker), "2026/03/08") << typed;
        }
    picker.setFocus(Qt::TabFocusReason);
    press(Qt::Key_Backspace);
    QTest::mouseClick(line, Qt::LeftButton, {}, {line->fontMetrics().horizontalAdvance("2026-0"), 5});
    press(Qt::Key_9);
    press(Qt::Key_Return);
    EXPECT_EQ(f_getdate(picker), "2026/09/08") << "the day was only emptied";
}

TEST_F(date_picker, a_slip_is_corrected_where_it_was_made)
{
    const struct {
        std::vector<Qt::Key> keys;
        const char *day;
    } cases[] = {
        {{Qt::Key_Left, Qt::Key_1, Qt::Key_Backspace, Qt::Key_9}, "2026/09/15"},
        {{Qt::Key_Left, Qt::Key_1, Qt::Key_3, Qt::Key_Return, Qt::Key_Escape, Qt::Key_1, Qt::Key_0}, "2026/10/15"},
        {{Qt::Key_Left, Qt::Key_1, Qt::Key_2, Qt::Key_A, Qt::Key_3}, "2026/12/03"},
        {{Qt::Key_Left, Qt::Key_1, Qt::Key_Delete, Qt::Key_9}, "2026/09/15"},
        {{Qt::Key_Left, Qt::Key_1, Qt::Key_Q, Qt::Key_2}, "2026/12/15"},
        {{Qt::Key_Home, Qt::Key_2, Qt::Key_0, Qt::Key_2, Qt::Key_5, Qt::Key_Tab, Qt::Key_5}, "2025/11/15"},
        {{Qt::Key_Home, Qt::Key_2, Qt::Key_0, Qt::Key_2, Qt::Key_5, Qt::Key_Right, Qt::Key_9}, "2025/09/15"},
        {{Qt::Key_Home, Qt::Key_Minus, Qt::Key_9}, "2026/09/15"},
        {{Qt::Key_Left, Qt::Key_Space, Qt::Key_1, Qt::Key_2, Qt::Key_Space, Qt::Key_5}, "2026/12/05"},
        {{Qt::Key_Left, Qt::Key_1, Qt::Key_2, Qt::Key_Minus, Qt::Key_3, Qt::Key_Left, Qt::Key_9}, "2026/09/03"},
        {{Qt::Key_Left, Qt::Key_1, Qt::Key_2, Qt::Key_Tab, Qt::Key_5}, "2026/12/15"}}; // the 5 is the next field's
    for (const auto &[keys, day] : cases) {
        f_setdate(picker, "2026-11-15");
        picker.setFocus(Qt::TabFocusReason);
        for (const Qt::Key key : keys)
            press(key, key == Qt::Key_A ? Qt::ControlModifier : Qt::NoModifier);
        press(Qt::Key_Return);
        EXPECT_EQ(f_getdate(picker), day);
    }
}

TEST_F(date_picker, a_selection_is_typed_over)
{
    auto *line = picker.findChild<QLineEdit *>();
    const struct {
        int from, length;
        const char *typed, *day;
    } cases[] = {{0, 10, "20251001", "2025/10/01"},
                 {10, -10, "2025-10-1", "2025/10/01"},
                 {4, 3, "12", "2026/12/15"}, // a dash too many
                 {5, 3, "12", "2026/12/15"},
                 {10, -3, "12", "2026/11/12"}};
    for (const auto &[from, length, typed, day] : cases) {
        f_setdate(picker, "2026-11-15");
        picker.setFocus(Qt::TabFocusReason);
        line->setSelection(from, length);
        QTest::mouseRelease(line, Qt::LeftButton); // as after a drag
        press_digits(typed);
        press(Qt::Key_Return);
        EXPECT_EQ(f_getdate(picker), day);
    }
}

TEST_F(date_picker, a_part_that_cannot_be_takes_nothing_meant_for_another)
{
    auto *line = picker.findChild<QLineEdit *>();
    const QPoint year(0, 5), day(line->width() - 1, 5);
    const auto click = [line](const QPoint &place) { QTest::mouseClick(line, Qt::LeftButton, {}, place); };
    const auto paste = [](const char *copied) {
        QApplication::clipboard()->setText(copied);
        press(Qt::Key_V, Qt::ControlModifier);
    };
    QPoint behind_year = year;
    while (line->cursorPositionAt(behind_year) < 4)
        behind_year.rx()++;
    const auto click_beside = [this] { QTest::mouseClick(&picker, Qt::LeftButton, {}, {1, 1}); };
    const auto double_click = [line](const QPoint &place) {
        QTest::mouseClick(line, Qt::LeftButton, {}, place);
        QTest::mouseDClick(line, Qt::LeftButton, {}, place);
        QTest::mouseRelease(line, Qt::LeftButton, {}, place);
    };
    const struct {
        int from_the_day;
        const char *typed;
        std::function<void()> then;
        const char *further, *result; // null: refused
    } cases[] = {
        {2, "26",
         [&] {
             click(day);
             EXPECT_EQ(line->selectedText(), "26-11-15");
         },
         "05", nullptr},
        {1, "13", click_beside, "05", nullptr},
        {2, "26", [&] { click(year); }, "2025", "2025/11/15"},
        {0, "31", [&] { click(year); }, "12", nullptr},
        {0, "31", [&] { click(year); }, "20261214", "2026/12/14"},
        {0, "31", [&] { press(Qt::Key_Left); }, "12", nullptr},
        {0, "31", [&] { press(Qt::Key_Left), press(Qt::Key_2), press(Qt::Key_Backspace); }, "12", nullptr},
        {0, "31", [&] { press(Qt::Key_End), press(Qt::Key_Backspace); }, "0", "2026/11/30"},
        {0, "055", [&] { click(day), press(Qt::Key_Backspace); }, "", "2026/11/05"},
        {0, "202612", [&] { click(year); }, "14", "2026/12/14"}, // he has only looked
        {0, "31", [&] { line->setSelection(7, 3), QTest::mouseRelease(line, Qt::LeftButton); }, "14", "2026/11/14"},
        {0, "31", [&] { double_click(year); }, "12", nullptr},
        {0, "20261131", [&] { double_click(year); }, "12", nullptr},
        {0, "1131", [&] { press(Qt::Key_Return); }, "30", nullptr},
        {0, "20261131", [&] { press(Qt::Key_Return), paste("30"); }, "", nullptr},
        {0, "31", [&] { double_click(behind_year); }, "20261114", "2026/11/14"},
        {0, "20261231", [&] { press(Qt::Key_Backspace), press(Qt::Key_2), press(Qt::Key_Return); }, "30", nullptr},
        {0, "20261131", [&] { double_click(year); }, "20261114", "2026/11/14"},
        {0, "31", [&] { double_click(day); }, "14", "2026/11/14"}};
    for (const auto &[from_the_day, typed, then, further, result] : cases) {
        SCOPED_TRACE(std::string(typed) + ' ' + further);
        f_setdate(picker, "2026-11-15");
        next.setFocus(Qt::TabFocusReason);
        picker.setFocus(Qt::TabFocusReason);
        for (int part = 0; part < from_the_day; ++part)
            press(Qt::Key_Left);
        press_digits(typed);
        then();
        press_digits(further);
        EXPECT_EQ(form.take_typed(), bool(result));
        if (!result)
            press(Qt::Key_Escape);
        EXPECT_EQ(f_getdate(picker), result ? result : "2026/11/15");
        EXPECT_EQ(line->selectedText(), picker.text().section('-', 2 - from_the_day, 2 - from_the_day));
    }
}

TEST_F(date_picker, shift_tab_leads_to_a_button_over_the_other_parts)
{
    QPushButton button;
    form.layout()->addWidget(&button); // the last one, which is before the first
    button.show();
    const auto back = [] { press(Qt::Key_Backtab, Qt::ShiftModifier); };
    f_setdate(picker, "2027-02-05");
    press_digits("300");
    press(Qt::Key_Return);
    back(); // from the next field, as he thinks
    press_digits("3");
    back();
    press_digits("1");
    back();
    back();
    EXPECT_TRUE(button.hasFocus());
    EXPECT_EQ(f_getdate(picker), "2027/01/03");
}

TEST_F(date_picker, a_date_may_be_pasted)
{
    for (const auto &[copied, day] : {std::pair{"2026-12-05", "2026/12/05"},
                                      {" 20261205\n", "2026/12/05"},
                                      {"05", "2026/11/05"},
                                      {"大米", "2026/11/15"},
                                      {"", "2026/11/15"}}) {
        f_setdate(picker, "2026-11-15");
        picker.setFocus(Qt::TabFocusReason);
        press(Qt::Key_A, Qt::ControlModifier);
        QApplication::clipboard()->setText(copied);
        press(Qt::Key_V, Qt::ControlModifier);
        if (!form.take_typed())
            press(Qt::Key_Escape);
        EXPECT_EQ(f_getdate(picker), day) << copied;
    }
}

TEST_F(date_picker, a_double_click_on_the_edge_of_a_part_selects_it)
{
    auto *line = picker.findChild<QLineEdit *>();
    f_setdate(picker, "2026-11-15");
    int x = 0;
    while (line->cursorPositionAt({x, 5}) < 7)
        ++x;
    QTest::mouseClick(line, Qt::LeftButton, {}, {x, 5});
    QTest::mouseDClick(line, Qt::LeftButton, {}, {x, 5});
    QTest::mouseRelease(line, Qt::LeftButton, {}, {x, 5});
    EXPECT_EQ(line->selectedText(), "11");
    press_digits("12");
    press(Qt::Key_Return);
    EXPECT_EQ(f_getdate(picker), "2026/12/15");
}

TEST_F(date_picker, a_day_may_be_typed_while_the_calendar_is_open)
{
    for (const auto &[pages, then, day] : {std::tuple{0, Qt::Key_Return, "2026/11/20"},
                                           {1, Qt::Key_Return, "2026/10/20"},
                                           {1, Qt::Key_Escape, "2026/11/15"}}) {
        f_setdate(picker, "2026-11-15");
        picker.setFocus(Qt::TabFocusReason);
        press(Qt::Key_Down, Qt::AltModifier);
        ASSERT_TRUE(picker.calendarWidget()->isVisible());
        QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), Qt::Key_Right);
        for (int page = 0; page < pages; ++page)
            picker.calendarWidget()->showPreviousMonth();
        QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), Qt::Key_2);
        EXPECT_FALSE(picker.calendarWidget()->isVisible());
        press_digits("0");
        press(then);
        EXPECT_EQ(f_getdate(picker), day);
    }
}

TEST_F(date_picker, a_click_beside_the_calendar_is_for_what_lies_there)
{
    auto *line = picker.findChild<QLineEdit *>();
    form.resize(600, form.height()); // or the calendar covers the next field
    QApplication::processEvents();
    const QPoint arrow(picker.width() - 8, picker.height() / 2);
    const struct {
        QWidget &clicked;
        QPoint place;
        const char *day, *text;
    } cases[] = {
        {next, {500, 5}, "2026/11/15", "8"}, {*line, {40, 5}, "2026/08/15", ""}, {picker, arrow, "2026/11/08", ""}};
    for (const auto &[clicked, place, day, text] : cases) {
        f_setdate(picker, "2026-11-15");
        next.clear();
        picker.setFocus(Qt::TabFocusReason);
        press(Qt::Key_Down, Qt::AltModifier);
        QWidget *calendar = picker.calendarWidget()->window();
        const QPoint there = clicked.mapToGlobal(place);
        QMouseEvent pressed(QEvent::MouseButtonPress, calendar->mapFromGlobal(there), there, Qt::LeftButton,
                            Qt::LeftButton, {});
        QApplication::sendEvent(calendar, &pressed);
        QApplication::processEvents();
        EXPECT_FALSE(calendar->isVisible());
        QApplication::setActiveWindow(&form); // as X11 does when a popup closes
        press(Qt::Key_8);
        press(Qt::Key_Return);
        EXPECT_EQ(f_getdate(picker), day);
        EXPECT_EQ(next.text(), text);
    }
}

TEST_F(date_picker, escape_in_the_calendar_brings_back_the_day)
{
    f_setdate(picker, "2026-11-15");
    press(Qt::Key_Down, Qt::AltModifier);
    const auto *days = picker.calendarWidget()->findChild<QAbstractItemView *>();
    const QModelIndex last = days->model()->index(days->model()->rowCount() - 1, 1);
    EXPECT_LE(days->visualRect(last).bottom(), days->viewport()->rect().bottom());
    for (const Qt::Key key : {Qt::Key_Up, Qt::Key_Escape})
        QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), key);
    EXPECT_FALSE(picker.calendarWidget()->isVisible());
    EXPECT_EQ(f_getdate(picker), "2026/11/15");
    press(Qt::Key_Down, Qt::AltModifier);
    QTest::keyClick(QApplication::activePopupWidget()->focusWidget(), Qt::Key_Down, Qt::AltModifier);
    EXPECT_FALSE(picker.calendarWidget()->isVisible());
    EXPECT_EQ(f_getdate(picker), "2026/11/15");
}

TEST_F(date_picker, the_calendar_tells_the_days_of_other_months)
{
    f_setdate(picker, "2026-11-15");
    auto *days = picker.calendarWidget()->findChild<QAbstractItemView *>();
    days->ensurePolished();
    const auto colour_of = [days](int week, int day) {
        return days->model()->index(week, day).data(Qt::ForegroundRole).value<QColor>();
    };
    EXPECT_NE(colour_of(1, 1), colour_of(2, 1)) << "27 October and 3 November";
}

TEST_F(date_picker, a_check_announces_a_change_once)
{
    const QDateTime first(QDate(2015, 7, 1), QTime(8, 0));
    std::pair<QDateTime, QDateTime> values;
    QObject::connect(&picker, &uo_comctl_datetime::datetimechanged, [&] { values = picker.ue_getvalues(); });
    picker.of_setdatetime(first);
    picker.ue_checklater();
    EXPECT_EQ(changes, 0);
    QApplication::processEvents();
    EXPECT_EQ(changes, 1);
    press(Qt::Key_Up);
    press(Qt::Key_Return);
    QApplication::processEvents();
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(values, std::pair(first, first.addDays(1)));
}

TEST_F(date_picker, an_optional_date_is_empty_while_its_box_is_cleared)
{
    uo_comctl_datetime optional(picker_style::optional_date, &form);
    QObject::connect(&optional, &uo_comctl_datetime::datetimechanged, [this] { ++changes; });
    f_setdate(optional, "2015-07-01");
    optional.show();
    optional.setFocus(Qt::TabFocusReason);
    press(Qt::Key_Space);
    EXPECT_EQ(f_getdate(optional), "[NONE]");
    optional.ue_checknow();
    EXPECT_EQ(changes, 2) << "an empty field counts as changed at each check";
    optional.findChild<QCheckBox *>()->click();
    EXPECT_EQ(f_getdate(optional), "2015/07/01");
    press(Qt::Key_Space);
    press_digits("15");
    EXPECT_EQ(f_getdate(optional), "2015/07/15");
}

TEST_F(date_picker, a_style_has_its_text_and_calendar)
{
    using enum picker_style;
    const struct {
        picker_style look;
        const char *text;
        bool has_calendar;
    } cases[] = {{date, "2015-07-01", true},          {up_down, "2015-07-01", false},
                 {optional_date, "2015-07-01", true}, {long_date, "2015年7月1日", true},
                 {time, "13:45:30", false},           {right_aligned, "2015-07-01", true}};
    form.resize(700, 200);
    for (const auto &[look, text, has_calendar] : cases) {
        SCOPED_TRACE(int(look));
        nvo_comctl_datetime made;
        QDateTimeEdit *field = made.of_create(&form, look, {400, 10, 140, 28});
        made.of_setdatetime({{2015, 7, 1}, {13, 45, 30, 500}});
        EXPECT_EQ(made.of_getdatetime().time(), QTime(13, 45, 30));
        EXPECT_EQ(field->text(), text);
        EXPECT_EQ(made.of_setmccolor(calendar_part::month_background, Qt::yellow), has_calendar);
        EXPECT_EQ(made.of_getmccolor(calendar_part::month_background), has_calendar ? QColor(Qt::yellow) : QColor());
        if (has_calendar) {
            QTest::mouseClick(field, Qt::LeftButton, {}, {130, 14});
            QWidget *popup = field->calendarWidget()->window();
            EXPECT_EQ(popup->geometry().right() == field->mapToGlobal(QPoint(139, 0)).x(), look == right_aligned);
            const QImage shown = popup->grab().toImage();
            EXPECT_EQ(shown.pixelColor(4, shown.height() - 4), Qt::yellow);
        }
        made.of_destroy();
    }
}

TEST(date_texts, go_in_and_out)
{
    uo_comctl_datetime day, time(picker_style::time), optional(picker_style::optional_date);
    EXPECT_TRUE(f_setdate(day, " 2015/7/1 13:45:30 "));
    EXPECT_EQ(day.of_getdatetime(), QDateTime(QDate(2015, 7, 1), QTime(13, 45, 30)));
    EXPECT_FALSE(f_setdate(day, "明天"));
    EXPECT_EQ(f_getdate(day), "2015/07/01");

    EXPECT_TRUE(f_setdate(time, "13:45:30"));
    EXPECT_EQ(f_getdate(time), "13:45:30");

    EXPECT_TRUE(f_setdate(optional, ""));
    EXPECT_EQ(f_getdate(optional), "[NONE]");
    EXPECT_EQ(f_getdate(nullptr), "");
}

TEST(picker_object, drives_one_field_with_its_copies)
{
    nvo_comctl_datetime picker;
    const QDateTime day(QDate(2015, 7, 1), QTime(0, 0));
    QDateTime lower, upper;
    EXPECT_FALSE(picker.of_setdatetime(day) || picker.of_setrange(day, {}) || picker.of_getdatetime().isValid());
    EXPECT_EQ(picker.of_getrange(lower, upper), -1);

    QWidget parent;
    auto *field = new uo_comctl_datetime(picker_style::date, &parent);
    const nvo_comctl_datetime copy = field->of_getpicker();
    EXPECT_EQ(picker.of_create(&parent, picker_style::time, {5, 5, 120, 30})->displayFormat(), "HH:mm:ss");
    picker.of_attach(field);
    EXPECT_EQ(parent.findChildren<QDateTimeEdit *>().size(), 1) << "the field that it drove before is gone";
    EXPECT_EQ(picker.of_getrange(lower, upper), 0);
    EXPECT_TRUE(picker.of_setrange(day, {}));
    EXPECT_EQ(copy.of_getrange(lower, upper), 1);
    EXPECT_EQ(lower, day);
    EXPECT_FALSE(picker.of_setdatetime(day.addDays(-1)));
    picker.of_destroy();
    EXPECT_EQ(copy.of_gethandle(), nullptr);
}

TEST(tokens, are_cut_off_the_source)
{
    const struct {
        QString source, separator, token, left;
    } cases[] = {{"2015-07-01 12:30:00", " ", "2015-07-01", "12:30:00"},
                 {"whole", " ", "whole", ""},
                 {" b", " ", "", "b"},
                 {"a ", " ", "a", ""},
                 {"", " ", "", ""},
                 {"a--b", "--", "a", "-b"}};
    for (const auto &[source, separator, token, left] : cases) {
        QString rest = source;
        EXPECT_EQ(f_get_token(rest, separator), token);
        EXPECT_EQ(rest, left);
    }
}

}
