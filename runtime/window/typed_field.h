#pragma once
// Fields whose text counts only once they are left, and how they refuse a text.
#include <QLineEdit>

class typed_field {
public:
    /// Takes what is typed, as leaving the field does. False when the field refuses it.
    virtual bool accept_text() = 0;
    /// Whether the operator has entered what it holds. Names and dates forget that when he comes in again.
    virtual bool is_typed() const { return false; }

protected:
    ~typed_field() = default;
};

/// Takes whatever is typed and not yet left in a window or dialog: cell, drop-down, date, number.
/// False when a field refuses its text; the cursor is in that field then.
bool take_typed(QWidget &within);

/// Where a field or an editable list takes what is typed; null for other widgets.
QLineEdit *line_of(QWidget *field);

/// The widget that Tab leads to from a field, or Shift+Tab; null if there is no other.
QWidget *field_beside(QWidget &field, bool forward);

/// What was typed over a text. Blanks around it don't count, or it would be another name that looks the same.
inline QString typed_over(const QString &before, const QString &typed)
{
    return typed == before ? typed : typed.trimmed();
}

/// Says in the window's hint line, or in a tip where it has none, why something was not done.
void say_why(QWidget &field, const QString &why);
/// Keeps the cursor in a field, with its text selected, and says why.
void refuse(QLineEdit &field, const QString &why);
/// Restores the text that the window's hint line had before the refusal.
void withdraw_refusal(QWidget &field);

/// The reasons for refuse() when a text is not a number, not a date, or not in its list.
QString no_number(const QString &typed);
QString no_date(const QString &typed);
QString not_listed(const QString &typed);
