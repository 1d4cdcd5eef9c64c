#include "runtime/window/date_picker.h"

#include "runtime/value/value.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "runtime/window/line_edit.h"
#include <QAbstractItemView>
#include <QApplication>
#include <QCalendarWidget>
#include <QCheckBox>
#include <QClipboard>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QRegularExpression>
#include <QStyleOptionComboBox>
#include <QTimer>
#include <QWindow>

QDateTimeEdit *nvo_comctl_datetime::of_create(QWidget *parent, picker_style look, const QRect &place)
{
    if (!field && parent) {
        field = new uo_comctl_datetime(look, parent);
        field->setGeometry(place);
        field->show();
    }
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
    const auto *box = field.findChild<QCheckBox *>();
    return box && !box->isChecked();
}

static QDateTime in_whole_seconds(const QDateTime &moment) { return moment.addMSecs(-moment.time().msec()); }

QDateTime nvo_comctl_datetime::of_getdatetime() const
{
    // What is typed counts before the field is left.
    auto *picker = qobject_cast<uo_comctl_datetime *>(field);
    if (field && field == field->window()->focusWidget() && (!picker || picker->take_typed_day()))
        field->interpretText();
    return field && !is_empty(*field) ? in_whole_seconds(field->dateTime()) : QDateTime();
}

bool nvo_comctl_datetime::of_setdatetime(const QDateTime &moment)
{
    if (!field)
        return false;
    auto *box = field->findChild<QCheckBox *>();
    if (box)
        box->setChecked(moment.isValid());
    if (!moment.isValid())
        return box;
    const QSignalBlocker quiet(field);
    if (auto *picker = qobject_cast<uo_comctl_datetime *>(field))
        picker->forget_typed();
    field->setDateTime(moment);
    if (field->hasFocus())
        field->setSelectedSection(field->currentSection());
    return field->dateTime() == moment;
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

namespace {

struct calendar_colour {
    const char *name, *usual, *rule; // its property on the calendar, and where a style sheet puts it
};

// In the order of calendar_part.
// clang-format off
constexpr calendar_colour calendar_colours[] = {
    {"background",       "#f6f7f4", "QCalendarWidget QAbstractItemView { alternate-background-color: %1; }"},
    {"text",             "#23292a", "QCalendarWidget QAbstractItemView:enabled { color: %1; }"},
    {"title_background", "#f6f7f4", "#qt_calendar_navigationbar, QToolButton { background: %1; }"},
    {"title_text",       "#23292a", "QToolButton { color: %1; }"},
    {"month_background", "#f6f7f4", "QCalendarWidget QAbstractItemView { background: %1; }"},
    {"trailing_text",    "#9aa5a0", "QCalendarWidget QAbstractItemView:disabled { color: %1; }"}};
// clang-format on

}

bool nvo_comctl_datetime::of_setmccolor(calendar_part part, const QColor &colour)
{
    QCalendarWidget *calendar = field ? field->calendarWidget() : nullptr;
    if (!calendar)
        return false;
    calendar->setProperty(calendar_colours[int(part)].name, colour);
    QString sheet;
    for (const calendar_colour &each : calendar_colours)
        sheet += QString(each.rule).arg(of_getmccolor(calendar_part(&each - calendar_colours)).name());
    calendar->setStyleSheet(sheet);
    return true;
}

QColor nvo_comctl_datetime::of_getmccolor(calendar_part part) const
{
    const QCalendarWidget *calendar = field ? field->calendarWidget() : nullptr;
    if (!calendar)
        return {};
    const QVariant chosen = calendar->property(calendar_colours[int(part)].name);
    return chosen.isValid() ? chosen.value<QColor>() : QColor(calendar_colours[int(part)].usual);
}

uo_comctl_datetime::uo_comctl_datetime(picker_style look, QWidget *parent)
    : QDateTimeEdit(QDateTime::currentDateTime(), parent), picked(look)
{
    inv_picker.of_attach(this);
    inv_picker.of_setformat(look == picker_style::time        ? "HH:mm:ss"
                            : look == picker_style::long_date ? "yyyy年M月d日"
                                                              : "yyyy-MM-dd");
    setCalendarPopup(look != picker_style::time && look != picker_style::up_down);
    setProperty("stepped", !calendarPopup()); // the style sheet draws its arrows
    if (look == picker_style::optional_date)
        add_check_box();
    if (QCalendarWidget *calendar = calendarWidget()) {
        calendar->setFirstDayOfWeek(Qt::Monday);
        calendar->setVerticalHeaderFormat(QCalendarWidget::NoVerticalHeader);
        calendar->setDateEditEnabled(false); // a blank would begin another date there
        calendar->findChild<QAbstractItemView *>()->installEventFilter(this);
        calendar->setMinimumSize(280, 220); // or the last week is cut off
        for (const auto chosen : {&QCalendarWidget::clicked, &QCalendarWidget::activated})
            connect(calendar, chosen, this, &uo_comctl_datetime::note_choice); // also the day that stood there
        calendar->window()->installEventFilter(this);
    }
    lineEdit()->installEventFilter(this);
    setCurrentSection(DaySection);
    setKeyboardTracking(false); // half a typed year is no change
    connect(this, &QDateTimeEdit::dateTimeChanged, this, &uo_comctl_datetime::ue_checknow);
    idt_old = of_getdatetime();
}

bool uo_comctl_datetime::of_setdatetime(const QDateTime &moment)
{
    const QDate today = QDate::currentDate();
    proposed = moment.date() == today ? today : QDate();
    return inv_picker.of_setdatetime(moment);
}

bool uo_comctl_datetime::follow_today()
{
    if (date() != proposed || proposed == QDate::currentDate())
        return false;
    of_setdatetime(QDateTime::currentDateTime());
    return true;
}

void uo_comctl_datetime::add_check_box()
{
    box = new QCheckBox(this);
    box->setChecked(true);
    box->setFocusPolicy(Qt::NoFocus);
    (new QHBoxLayout(this))->addWidget(box, 0, Qt::AlignLeft);
    layout()->setContentsMargins(6, 0, 0, 0);
    setProperty("optional", true); // the style sheet leaves room for the box
    connect(box, &QCheckBox::toggled, this, [this](bool on) { lineEdit()->setStyleSheet(on ? "" : "color: #9aa5a0"); });
    connect(box, &QCheckBox::clicked, this, &uo_comctl_datetime::ue_checknow);
    // Picking or typing a day ticks the box.
    const auto tick = [this] {
        if (!box->isChecked())
            box->click();
    };
    connect(lineEdit(), &QLineEdit::textEdited, this, [this] { box->setChecked(true); });
    connect(calendarWidget(), &QCalendarWidget::clicked, this, tick);
    connect(calendarWidget(), &QCalendarWidget::activated, this, tick);
}

void uo_comctl_datetime::ue_check()
{
    idt_new = of_getdatetime();
    if (idt_new.isValid() && idt_new == idt_old)
        return;
    emit datetimechanged(idt_new);
    idt_old = idt_new;
}

void uo_comctl_datetime::ue_checklater() { QTimer::singleShot(0, this, &uo_comctl_datetime::ue_check); }

bool uo_comctl_datetime::eventFilter(QObject *watched, QEvent *event)
{
    const auto *mouse = dynamic_cast<QMouseEvent *>(event);
    const QPoint place = mouse ? mouse->position().toPoint() : QPoint();
    const bool presses = event->type() == QEvent::MouseButtonPress, shows = event->type() == QEvent::Show;
    if (watched == lineEdit()) {
        if (presses)
            note_clicked(place);
        else if (event->type() == QEvent::MouseButtonRelease && hasFocus()) // no field has kept it
            select_clicked(place);
    } else if (auto *calendar = qobject_cast<QWidget *>(watched); calendar->isWindow()) {
        if (presses && !calendar->rect().contains(place))
            pass_click_on(*mouse);
        else if (shows && picked == picker_style::right_aligned)
            calendar->move(std::max(0, mapToGlobal(QPoint(width() - calendar->width(), 0)).x()), calendar->y());
    } else if (shows) {
        opened_over = date();
    } else if (event->type() == QEvent::KeyPress) {
        return type_in_calendar(*static_cast<QKeyEvent *>(event));
    }
    return QDateTimeEdit::eventFilter(watched, event);
}

// X11 loses the click that closes the calendar. The cursor would stay here, and an amount that is typed next become the
// day.
void uo_comctl_datetime::pass_click_on(const QMouseEvent &click)
{
    const auto pass_on = [this, place = click.globalPosition(), time = click.timestamp()] {
        QWidget *there = QApplication::widgetAt(place.toPoint());
        if (!there || there == this) // its own arrow
            return;
        bring_to_front(*there->window());
        const QPointer<QWindow> whole = there->window()->windowHandle();
        for (const Qt::MouseButton held : {Qt::LeftButton, Qt::NoButton}) {
            if (!whole) // the press has closed it
                return;
            QMouseEvent half(held ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease, whole->mapFromGlobal(place),
                             place, Qt::LeftButton, held, {});
            half.setTimestamp(time);
            QApplication::sendEvent(whole, &half);
        }
    };
    if (click.button() == Qt::LeftButton)
        QTimer::singleShot(0, this, pass_on);
}

static bool types_digit(const QKeyEvent &key) { return key.key() >= Qt::Key_0 && key.key() <= Qt::Key_9; }

// As a list opens. Qt does it for the mouse alone.
void uo_comctl_datetime::open_calendar()
{
    const QPointF arrow(width() - 8, height() / 2);
    QMouseEvent press(QEvent::MouseButtonPress, arrow, mapToGlobal(arrow), Qt::LeftButton, Qt::LeftButton, {});
    mousePressEvent(&press);
}

// Its arrow keys move the day at once, so that Escape and a typed day have to bring back the one before.
bool uo_comctl_datetime::type_in_calendar(QKeyEvent &key)
{
    if (key.key() == Qt::Key_Down && key.modifiers() & Qt::AltModifier) // as it has opened it
        return calendarWidget()->window()->close();
    const QString page = QDate(calendarWidget()->yearShown(), calendarWidget()->monthShown(), 1).toString("yyyy-MM-");
    if (key.key() == Qt::Key_Escape || types_digit(key))
        setDate(opened_over);
    if (!types_digit(key))
        return false;
    calendarWidget()->window()->close();
    if (page != date().toString("yyyy-MM-")) { // he has turned to it
        part = DaySection;
        typed = page;
        show_typed();
    }
    keyPressEvent(&key);
    return true;
}

// Stands between two parts, also before an emptied one. The sign behind 5日 doesn't.
static const QRegularExpression between("-|\\D(?=.)");

// What was typed is taken then, and may move the parts away from under the mouse.
void uo_comctl_datetime::note_clicked(const QPoint &place)
{
    pressed_at = place;
    // The position is that of the nearest gap, and in 20260305 nothing lies between the parts.
    const int half_digit = lineEdit()->text().contains(between) ? 0 : fontMetrics().horizontalAdvance('0') / 2;
    clicked = part_at(lineEdit()->cursorPositionAt(place - QPoint(half_digit, 0)));
    take_typed_day();
}

// Counted from the end, since the year may be left out.
QDateTimeEdit::Section uo_comctl_datetime::part_at(int character) const
{
    const QString text = lineEdit()->text();
    const qsizetype behind =
        text.contains(between) ? text.mid(character).count(between) : (text.size() - 1 - character) / 2;
    return sectionAt(std::max(0, sectionCount() - 1 - int(behind)));
}

void uo_comctl_datetime::select_clicked(const QPoint &place)
{
    const bool selected = lineEdit()->hasSelectedText();
    const bool dragged = selected && (place - pressed_at).manhattanLength() >= QApplication::startDragDistance();
    // A selection may begin with the dash before its part.
    const Section hit = dragged ? part_at(lineEdit()->selectionStart() + 1) : clicked;
    if (typed.isEmpty()) {
        if (!selects_parts())
            go_to(hit);
        return;
    }
    show_typed(); // it is no day, and Qt has put the date before back
    if (!is_part_alone() && !selected)
        return; // he goes on with a longer text
    accept_text();
    go_to(is_part_alone() ? hit : NoSection);
}

// What is typed next replaces this part. As long as what was typed for another one can't be, only a whole date counts.
void uo_comctl_datetime::go_to(Section next)
{
    if (typed.isEmpty())
        setSelectedSection(next);
    else if (next != part)
        needs_whole_date = true;
}

bool uo_comctl_datetime::selects_parts() const
{
    static const QRegularExpression parts("\\d\\D+\\d");
    return lineEdit()->selectedText().contains(parts);
}

void uo_comctl_datetime::note_choice()
{
    proposed = {};
    changed = true;
}

void uo_comctl_datetime::stepBy(int steps)
{
    // The day before the first of a month is the last of the month before, not the first again.
    const Section section = currentSection();
    note_choice();
    if (is_empty(*this))
        box->click();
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
    // Selects the day, which changes most often. After a dialog the section stays as it was.
    const Section section = event->reason() == Qt::ActiveWindowFocusReason ? currentSection() : DaySection;
    QDateTimeEdit::focusInEvent(event);
    changed &= !is_operators_move(*event);
    if (!typed.isEmpty())
        show_typed();
    else if (event->reason() != Qt::MouseFocusReason && event->reason() != Qt::PopupFocusReason)
        setSelectedSection(section);
}

void uo_comctl_datetime::focusOutEvent(QFocusEvent *event)
{
    QDateTimeEdit::focusOutEvent(event);
    if (typed.isEmpty())
        return;
    show_typed(); // Qt has put the date before back
    if (is_operators_move(*event))
        accept_text();
}

bool uo_comctl_datetime::focusNextPrevChild(bool next)
{
    if (!accept_text())
        return true;
    // A button before it would be pressed by a blank, so the way back to it leads over the other parts.
    const int index = currentSectionIndex();
    if (next || index == 0 || !qobject_cast<QAbstractButton *>(field_beside(*this, false)))
        return QWidget::focusNextPrevChild(next);
    setSelectedSection(sectionAt(index - 1));
    return true;
}

void uo_comctl_datetime::mousePressEvent(QMouseEvent *event)
{
    QStyleOptionComboBox field; // as which a date with a calendar is drawn
    field.initFrom(this);
    field.editable = true;
    const QPoint place = event->position().toPoint();
    const auto hit = style()->hitTestComplexControl(QStyle::CC_ComboBox, &field, place, this);
    if (calendarPopup() && hit != QStyle::SC_ComboBoxArrow) { // Qt takes it for a click on "up"
        accept_text();
        return go_to(DaySection);
    }
    if (!take_typed_day())
        forget_typed(); // the calendar is the other way to say it
    if (calendarPopup())
        setSelectedSection(DaySection);
    QDateTimeEdit::mousePressEvent(event);
}

QValidator::State uo_comctl_datetime::validate(QString &text, int &cursor) const
{
    return typed.isEmpty() ? QDateTimeEdit::validate(text, cursor) : QValidator::Intermediate;
}

static QDate typed_day(const QString &typed)
{
    const QDate without_dashes = typed.size() == 8 ? QDate::fromString(typed, "yyyyMMdd") : QDate();
    return without_dashes.isValid() ? without_dashes : parse_moment(typed).date();
}

bool uo_comctl_datetime::is_part_alone() const
{
    return !needs_whole_date && typed.size() <= (part == YearSection ? 4 : 2);
}

static QDate with_part(const QDate &day, QDateTimeEdit::Section part, int number)
{
    if (part == QDateTimeEdit::DaySection)
        return {day.year(), day.month(), number};
    if (part == QDateTimeEdit::YearSection)
        return day.addYears(number - day.year());
    return number >= 1 && number <= 12 ? day.addMonths(number - day.month()) : QDate();
}

QDate uo_comctl_datetime::typed_date() const
{
    if (is_part_alone())
        return with_part(date(), part, typed.toInt());
    QStringList readings{typed};
    if (const QString year = date().toString("yyyy"); part == MonthSection && !needs_whole_date) // and a day after it
        readings += {year + typed, year + '-' + typed};
    for (const QString &whole : readings)
        if (const QDate day = typed_day(whole); day.isValid())
            return day;
    return {};
}

bool uo_comctl_datetime::edit_typed(const QKeyEvent &key)
{
    const bool pastes = key.matches(QKeySequence::Paste); // Qt would keep the day before
    const QString copied = pastes ? QGuiApplication::clipboard()->text().trimmed() : QString();
    if (key.modifiers() & (Qt::AltModifier | Qt::ControlModifier) && copied.isEmpty())
        return false;
    const bool begins = types_digit(key) || !copied.isEmpty();
    const bool over_parts = selects_parts();
    if (begins && lineEdit()->hasSelectedText())
        take_typed_day();
    if (typed.isEmpty()) {
        if (!begins || !(currentSection() & DateSections_Mask))
            return false;
        part = over_parts ? DaySection : currentSection();
    }
    // A refused text is typed over. After 20261131, a 30 is no day of the date before.
    if (begins && lineEdit()->hasSelectedText()) {
        needs_whole_date |= typed.size() > 3 && !is_part_alone();
        typed.clear();
    }
    if (!copied.isEmpty())
        typed += copied;
    else if (begins || key.key() == Qt::Key_Minus || key.key() == Qt::Key_Slash || key.key() == Qt::Key_Period)
        typed += QChar(key.key());
    else if (key.key() == Qt::Key_Backspace && typed.size() > 1)
        typed.chop(1);
    else if (key.key() == Qt::Key_Escape
             || (!needs_whole_date && (key.key() == Qt::Key_Backspace || key.key() == Qt::Key_Delete)))
        forget_typed();
    else
        return is_typing(key) && key.key() != Qt::Key_Space; // a slip changes nothing
    if (!typed.isEmpty())
        show_typed();
    return true;
}

void uo_comctl_datetime::show_typed()
{
    const QSignalBlocker quiet(lineEdit());
    if (!is_part_alone())
        return lineEdit()->setText(typed);
    const QRegularExpression place(part == YearSection ? "y+" : part == MonthSection ? "M+" : "d+");
    const QDate shown = typed_date().isValid() ? typed_date() : date();
    const QString around = shown.toString(displayFormat().replace(place, "#"));
    lineEdit()->setText(QString(around).replace('#', typed));
    lineEdit()->setCursorPosition(int(around.indexOf('#') + typed.size()));
}

void uo_comctl_datetime::forget_typed()
{
    if (std::exchange(typed, {}).isEmpty())
        return;
    setDateTime(dateTime()); // the text alone isn't enough: Qt would still turn a 31 February into the 28th
    needs_whole_date = false;
    if (hasFocus())
        setSelectedSection(part);
    withdraw_refusal(*this);
}

bool uo_comctl_datetime::take_typed_day()
{
    if (typed.isEmpty())
        return true;
    const QDate day = typed_date();
    if (!day.isValid() || day < minimumDate() || day > maximumDate())
        return false;
    if (!is_part_alone())
        part = DaySection;
    forget_typed();
    note_choice();
    if (box)
        box->setChecked(true);
    setDate(day);
    return true;
}

bool uo_comctl_datetime::accept_text()
{
    if (take_typed_day())
        return true;
    const QSignalBlocker quiet(lineEdit());
    refuse(*lineEdit(), no_date(lineEdit()->text()));
    return false;
}

void uo_comctl_datetime::keyPressEvent(QKeyEvent *event)
{
    if (is_modifier(*event) || edit_typed(*event))
        return;
    const bool has_typed = !typed.isEmpty(), accepted = accept_text();
    const auto select = [this](int index) { go_to(sectionAt(std::clamp(index, 0, sectionCount() - 1))); };
    switch (event->key()) {
    case Qt::Key_Down:
        if (calendarPopup() && event->modifiers() & Qt::AltModifier)
            return open_calendar();
        break;
    case Qt::Key_PageUp: // they are meant for the lines
    case Qt::Key_PageDown:
        return;
    case Qt::Key_Left:
        return select(currentSectionIndex() - 1);
    case Qt::Key_Space:
        if (!has_typed)
            break;
        [[fallthrough]];
    case Qt::Key_Minus: // at these two, Qt would go on to the next field, as Tab does
    case Qt::Key_Colon:
    case Qt::Key_Right:
        return select(currentSectionIndex() + 1);
    case Qt::Key_Home:
        return select(0);
    case Qt::Key_End:
        return select(sectionCount() - 1);
    }
    if (!accepted)
        return;
    if (event->key() == Qt::Key_Space && box)
        return box->click();
    if (is_enter(*event))
        ue_checklater();
    QDateTimeEdit::keyPressEvent(event);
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
