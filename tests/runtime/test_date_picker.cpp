// The date field as an operator uses it, and the texts that windows exchange with it.
#include "runtime/window/date_picker.h"
#include "runtime/window/window.h"
#include "support/operator.h"
#include <QCalendarWidget>
#include <QLineEdit>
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
    picker.of_create(&parent);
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
