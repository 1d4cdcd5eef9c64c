#include "runtime/window/date_picker.h"

#include "runtime/value/value.h"
#include <QCalendarWidget>
#include <QKeyEvent>

QDateTimeEdit *nvo_comctl_datetime::of_create(QWidget *parent)
{
    if (!field)
        field = new QDateTimeEdit(QDateTime::currentDateTime(), parent);
    return field;
}

bool nvo_comctl_datetime::of_destroy()
{
    delete field;
    return true;
}

void nvo_comctl_datetime::of_attach(QDateTimeEdit *to)
{
    if (!to || to == field)
        return;
    of_destroy();
    field = to;
}

static bool is_empty(const QDateTimeEdit &field)
{
    return !field.specialValueText().isEmpty() && field.dateTime() == field.minimumDateTime();
}

QDateTime nvo_comctl_datetime::of_getdatetime() const
{
    if (field && field == field->window()->focusWidget())
        field->interpretText(); // what is typed counts before the field is left
    return field && !is_empty(*field) ? field->dateTime() : QDateTime();
}

bool nvo_comctl_datetime::of_setdatetime(const QDateTime &moment)
{
    if (!field || (!moment.isValid() && field->specialValueText().isEmpty()))
        return false;
    const QSignalBlocker quiet(field);
    const QDateTime wanted = moment.isValid() ? moment : field->minimumDateTime();
    field->setDateTime(wanted);
    if (field->hasFocus())
        field->setSelectedSection(field->currentSection());
    return field->dateTime() == wanted;
}

int nvo_comctl_datetime::of_getrange(QDateTime &lower, QDateTime &upper) const
{
    lower = upper = {};
    if (!field)
        return -1;
    const QDateTimeEdit unlimited;
    if (field->minimumDateTime() != unlimited.minimumDateTime())
        lower = field->minimumDateTime();
    if (field->maximumDateTime() != unlimited.maximumDateTime())
        upper = field->maximumDateTime();
    return lower.isValid() + 2 * upper.isValid();
}

bool nvo_comctl_datetime::of_setrange(const QDateTime &lower, const QDateTime &upper)
{
    if (!field)
        return false;
    field->clearMinimumDateTime();
    field->clearMaximumDateTime();
    if (lower.isValid())
        field->setMinimumDateTime(lower);
    if (upper.isValid())
        field->setMaximumDateTime(upper);
    return true;
}

bool nvo_comctl_datetime::of_setformat(const QString &format)
{
    if (field)
        field->setDisplayFormat(format);
    return field;
}

uo_comctl_datetime::uo_comctl_datetime(picker_style look, QWidget *parent)
    : QDateTimeEdit(QDateTime::currentDateTime(), parent), picked(look)
{
    inv_picker.of_attach(this);
    inv_picker.of_setformat(look == picker_style::time ? "HH:mm:ss" : "yyyy-MM-dd");
    setCalendarPopup(look != picker_style::time);
    if (look == picker_style::optional_date)
        setSpecialValueText(" ");
    if (QCalendarWidget *calendar = calendarWidget()) {
        calendar->setFirstDayOfWeek(Qt::Monday);
        calendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
    }
    setCurrentSection(DaySection);
    setKeyboardTracking(false); // half a typed year is no change
    connect(this, &QDateTimeEdit::dateTimeChanged, this, [this] { emit datetimechanged(of_getdatetime()); });
}

void uo_comctl_datetime::stepBy(int steps)
{
    // The day before the first of a month is the last of the month before, not the first again.
    const Section section = currentSection();
    if (is_empty(*this))
        setDateTime(QDateTime::currentDateTime());
    else if (section == DaySection)
        setDateTime(dateTime().addDays(steps));
    else if (section == MonthSection)
        setDateTime(dateTime().addMonths(steps));
    else
        return QDateTimeEdit::stepBy(steps);
    setSelectedSection(section);
}

void uo_comctl_datetime::focusInEvent(QFocusEvent *event)
{
    // The day is what changes most; who comes back from a dialog goes on where he was.
    const Section section = event->reason() == Qt::ActiveWindowFocusReason ? currentSection() : DaySection;
    QDateTimeEdit::focusInEvent(event);
    if (event->reason() != Qt::MouseFocusReason && event->reason() != Qt::PopupFocusReason)
        setSelectedSection(section);
}

void uo_comctl_datetime::keyPressEvent(QKeyEvent *event)
{
    const auto select = [this](int index) { setSelectedSection(sectionAt(std::clamp(index, 0, sectionCount() - 1))); };
    switch (event->key()) {
    case Qt::Key_Left:
        return select(currentSectionIndex() - 1);
    case Qt::Key_Right:
        return select(currentSectionIndex() + 1);
    case Qt::Key_Home:
        return select(0);
    case Qt::Key_End:
        return select(sectionCount() - 1);
    case Qt::Key_Delete:
        if (picked == picker_style::optional_date)
            return setDateTime(minimumDateTime());
        [[fallthrough]];
    default:
        QDateTimeEdit::keyPressEvent(event);
    }
}

QString f_getdate(const uo_comctl_datetime *picker)
{
    if (!picker)
        return {};
    const QDateTime moment = picker->of_getdatetime();
    if (!moment.isValid())
        return "[NONE]";
    return moment.toString(picker->look() == picker_style::time ? "HH:mm:ss" : "yyyy/MM/dd");
}

bool f_setdate(uo_comctl_datetime &picker, const QString &text)
{
    const QTime time = QTime::fromString(text.trimmed(), "H:mm:ss");
    return picker.of_setdatetime(time.isValid() ? QDateTime(picker.date(), time) : parse_moment(text));
}

QString f_get_token(QString &source, const QString &separator)
{
    const qsizetype at = source.indexOf(separator);
    const QString token = source.left(at);
    source = at < 0 ? QString() : source.mid(at + 1);
    return token;
}
