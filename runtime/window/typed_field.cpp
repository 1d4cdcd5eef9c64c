#include "runtime/window/typed_field.h"

#include "runtime/value/typed_number.h"
#include "runtime/window/window.h"
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QToolTip>

// Those of other windows stay out, which the frame has as children too.
template<class T>
static QList<QPointer<T>> own_widgets(QWidget &within)
{
    QList<QPointer<T>> own;
    for (T *each : within.findChildren<T *>())
        if (each->window() == within.window() && each->isVisibleTo(&within))
            own.append(each);
    return own;
}

QLineEdit *line_of(QWidget *field)
{
    auto *list = qobject_cast<QComboBox *>(field);
    return list ? list->lineEdit() : qobject_cast<QLineEdit *>(field);
}

QWidget *field_beside(QWidget &field, bool forward)
{
    const auto beside = [forward](QWidget *of) {
        return forward ? of->nextInFocusChain() : of->previousInFocusChain();
    };
    for (QWidget *next = beside(&field); next != &field; next = beside(next))
        if (next->focusPolicy() & Qt::TabFocus && !next->focusProxy() && next->isEnabled()
            && next->window() == field.window() && next->isVisibleTo(field.window()) && !field.isAncestorOf(next))
            return next;
    return nullptr;
}

// Pinyin whose word is not yet chosen would come into its field only later, when the focus leaves. Its letters are
// seldom the name that was meant, so they are refused once, and selected for another try.
static bool refuses_unchosen_word(QWidget &focused)
{
    QLineEdit *field = line_of(&focused);
    const auto length = [field] { return field ? int(field->text().size()) : 0; };
    const int before = length();
    QApplication::inputMethod()->commit();
    QApplication::inputMethod()->reset(); // fcitx hands it over only at this
    withdraw_refusal(focused);
    const int letters = length() - before;
    if (letters <= 0)
        return false;
    const int start = field->cursorPosition() - letters;
    refuse(*field, "“" + field->text().mid(start, letters) + "”还没有选字，请重新输入。");
    field->setSelection(start, letters);
    return true;
}

bool take_typed(QWidget &within)
{
    if (QWidget *focused = QApplication::focusWidget(); within.isAncestorOf(focused) && refuses_unchosen_word(*focused))
        return false;
    for (const QPointer<QWidget> &each : own_widgets<QWidget>(within))
        if (auto *field = dynamic_cast<typed_field *>(each.data()); field && !field->accept_text())
            return false;
    if (auto *spin_box = qobject_cast<QAbstractSpinBox *>(within.focusWidget()))
        spin_box->interpretText();
    return true;
}

void say_why(QWidget &field, const QString &why)
{
    if (hint_line *hint = own_widgets<hint_line>(*field.window()).value(0))
        hint->show_refusal(why);
    else
        QToolTip::showText(field.mapToGlobal(field.rect().bottomLeft()),
                           "<p style='white-space:pre'>" + why.toHtmlEscaped(), &field);
}

void refuse(QLineEdit &field, const QString &why)
{
    say_why(field, why);
    field.selectAll();
    field.setModified(true); // a click then places the cursor, to correct it
    // The focus may be on its way to another field right now.
    if (!field.hasFocus())
        QTimer::singleShot(0, &field, [&field, why] {
            if (!field.isVisible())
                return;
            // Or both would look current.
            if (QLineEdit *other = line_of(QApplication::focusWidget()))
                other->deselect();
            field.setFocus(Qt::PopupFocusReason); // a return, which runs no rule of the field
            field.selectAll();
            say_why(field, why); // the other field has put up its own hint meanwhile
        });
}

void withdraw_refusal(QWidget &field)
{
    for (hint_line *hint : field.window()->findChildren<hint_line *>())
        hint->withdraw_refusal();
}

QString no_number(const QString &typed)
{
    return "“" + typed + (has_too_many_digits(typed) ? "”位数太多" : "”不是数字") + "，请重新输入；按 Esc 键恢复原值。";
}

QString no_date(const QString &typed) { return "“" + typed + "”不是日期，请按 年-月-日 输入；按 Esc 键恢复原值。"; }

QString not_listed(const QString &typed)
{
    return "“" + typed + "”不是可选的内容，请按 Alt+↓ 从列表中选择；按 Esc 键恢复原值。";
}
