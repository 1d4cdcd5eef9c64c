#pragma once
// The field for a day or a time of day, and the texts that windows read from it and write to it.
#include "runtime/window/typed_field.h"
#include <QDateTimeEdit>
#include <QPointer>

class QCheckBox;

/// An optional date has a check box, and is empty while that is cleared. All but up_down and time have a calendar.
enum class picker_style { date, up_down, optional_date, long_date, time, right_aligned };
enum class calendar_part { background, text, title_background, title_text, month_background, trailing_text };

/// Drives a date field; copies drive the same one. Without a field it reads nothing and sets nothing.
class nvo_comctl_datetime {
public:
    QDateTimeEdit *of_create(QWidget *parent, picker_style look, const QRect &place); // unless it drives one already
    bool of_destroy();
    void of_attach(QDateTimeEdit *to); // destroys the field that it drove before
    QDateTimeEdit *of_gethandle() const { return field; }
    QDateTime of_getdatetime() const;             // invalid: the field shows none
    bool of_setdatetime(const QDateTime &moment); // false where a field can't be empty
    /// Returns 1 for a lower bound plus 2 for an upper one; -1 without a field.
    int of_getrange(QDateTime &lower, QDateTime &upper) const;
    bool of_setrange(const QDateTime &lower, const QDateTime &upper); // an invalid bound is no limit
    bool of_setformat(const QString &format);
    bool of_setmccolor(calendar_part part, const QColor &colour); // false without a calendar
    QColor of_getmccolor(calendar_part part) const;               // invalid without one

private:
    QPointer<QDateTimeEdit> field;
};

/// Starts with the current moment. Digits, Up and Down change the selected part, at first the day; Enter and Tab go on
/// to the next field. More digits are read as a whole date: 20261101 or 2026-11-1. A day that doesn't exist is refused.
class uo_comctl_datetime : public QDateTimeEdit, public typed_field {
    Q_OBJECT
public:
    explicit uo_comctl_datetime(picker_style look = picker_style::date, QWidget *parent = nullptr);

    picker_style look() const { return picked; }
    nvo_comctl_datetime of_getpicker() const { return inv_picker; }
    QDateTime of_getdatetime() const { return inv_picker.of_getdatetime(); }
    bool of_setdatetime(const QDateTime &moment);
    bool accept_text() override;
    bool is_typed() const override { return changed; }

    /// A day that was set because it was today's becomes today's again; true if it was another by now. One that the
    /// operator chose stays. For the first entry in a window that may have stood open overnight.
    bool follow_today();

    /// The picked day with the current time of day, as bills are stored.
    QDateTime moment() const { return {of_getdatetime().date(), QTime::currentTime()}; }

    /// Raises datetimechanged unless the value is that of the last check. An empty field always counts as changed.
    void ue_check();
    void ue_checknow() { ue_check(); }
    void ue_checklater();
    /// For handlers of datetimechanged: the value before, and the new one.
    std::pair<QDateTime, QDateTime> ue_getvalues() const { return {idt_old, idt_new}; }

signals:
    /// A check found another value. The operator's edits and Enter run a check; setting a value from the program
    /// doesn't.
    void datetimechanged(const QDateTime &value);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void stepBy(int steps) override;
    StepEnabled stepEnabled() const override { return StepUpEnabled | StepDownEnabled; }
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    bool focusNextPrevChild(bool next) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    QValidator::State validate(QString &text, int &cursor) const override;

private:
    friend nvo_comctl_datetime;
    void add_check_box();
    void open_calendar();
    void pass_click_on(const QMouseEvent &click);
    bool type_in_calendar(QKeyEvent &key);
    bool edit_typed(const QKeyEvent &key); // false for a key that is no part of a date
    void show_typed();
    bool is_part_alone() const; // what is typed
    QDate typed_date() const;
    bool take_typed_day(); // false, and silent, when what is typed is no day
    void forget_typed();
    void note_clicked(const QPoint &place);
    Section part_at(int character) const;
    void select_clicked(const QPoint &place);
    void go_to(Section next);
    bool selects_parts() const; // more than one
    void note_choice();         // by the operator

    QString typed;                 // since a part was selected, and not yet taken
    Section part = DaySection;     // which that was
    bool needs_whole_date = false; // he left that part though it can't be
    Section clicked = DaySection;  // the part under the mouse when it was pressed
    QPoint pressed_at;             // where that was
    bool changed = false;          // by the operator since he came in
    picker_style picked;
    QCheckBox *box = nullptr;
    QDateTime idt_old, idt_new;
    QDate opened_over;                     // by the calendar
    QDate proposed = QDate::currentDate(); // null once another day was set, or any was chosen
    nvo_comctl_datetime inv_picker;
};

/// "yyyy/mm/dd", the time style "hh:mm:ss", "[NONE]" for an empty field, "" without a field.
QString f_getdate(const uo_comctl_datetime *picker);
inline QString f_getdate(const uo_comctl_datetime &picker) { return f_getdate(&picker); }

/// Takes "date time", a date or a time alone; any other text empties an optional field.
bool f_setdate(uo_comctl_datetime &picker, const QString &text);

/// Cuts the text before the first separator off the source; without one, all of it.
QString f_get_token(QString &source, const QString &separator);
