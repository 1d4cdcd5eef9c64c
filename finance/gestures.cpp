#include "finance/gestures.h"

#include "runtime/window/controls.h"
#include <QApplication>
#include <QKeyEvent>
#include <QMessageBox>

static bool message_is_open() { return qobject_cast<QMessageBox *>(QApplication::activeModalWidget()); }

static bool may_press_a_button(QKeyCombination keys)
{
    const Qt::Key key = keys.key();
    const bool is_alt_letter = keys.keyboardModifiers().testFlag(Qt::AltModifier) && key <= Qt::Key_Z;
    const bool presses = key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space;
    return is_alt_letter || message_is_open() || (presses && qobject_cast<QPushButton *>(QApplication::focusWidget()));
}

static bool deletes_or_answers(QObject *clicked)
{
    return dynamic_cast<deleting_button *>(clicked) || (qobject_cast<QPushButton *>(clicked) && message_is_open());
}

// To Qt a third click is a first one again, and so is a second after the hand has slipped a little.
bool gesture_filter::past_click::is_followed_by(const QMouseEvent &click, int slip) const
{
    return std::cmp_less(click.timestamp() - time, QApplication::doubleClickInterval())
           && (click.globalPosition() - place).manhattanLength() < slip;
}

// The first half of a double click closes a list, a menu or the calendar. What lies behind it isn't meant.
bool gesture_filter::falls_through(QWindow &window, const QMouseEvent &click)
{
    constexpr int slip = 8; // the next field is near
    if (in_list && list != &window && in_list->is_followed_by(click, slip))
        return true;
    const QPointF place = click.globalPosition();
    const bool is_list = window.type() == Qt::Popup || window.type() == Qt::ToolTip;
    in_list.reset();
    if (is_list && window.geometry().contains(place.toPoint())) // it gets the clicks beside it too
        in_list = {click.timestamp(), place};
    list = &window;
    return false;
}

bool gesture_filter::only_repeats(QObject *receiver, QEvent *event)
{
    const bool is_double = event->type() == QEvent::MouseButtonDblClick;
    if (is_double || event->type() == QEvent::MouseButtonPress) {
        const auto &click = *static_cast<QMouseEvent *>(event);
        if (receiver->isWindowType())
            return falls_through(*static_cast<QWindow *>(receiver), click);
        if (dynamic_cast<adding_button *>(receiver)) // who clicks on and on wants several rows
            return is_double;
        if (!deletes_or_answers(receiver))
            return false;
        const past_click before = std::exchange(answered, {click.timestamp(), click.globalPosition()});
        return is_double || before.is_followed_by(click, 20);
    }
    if (event->type() != QEvent::KeyPress && event->type() != QEvent::ShortcutOverride)
        return false;
    const auto *key = static_cast<QKeyEvent *>(event);
    if (!key->isAutoRepeat()) {
        held = key->keyCombination();
        held_code = key->nativeScanCode();
        return false;
    }
    if (!may_press_a_button(key->keyCombination()))
        return false;
    event->accept(); // or it would still act as a shortcut
    return true;
}

bool gesture_filter::nativeEventFilter(const QByteArray &system, void *message, qintptr *)
{
    enum { key_press = 2, key_release = 3 };
    struct x11_key_event {
        quint8 type, code;
        quint16 sequence;
        quint32 milliseconds;
    };
    const auto *key = static_cast<const x11_key_event *>(message);
    if (system != "xcb_generic_event_t" || key->code != held_code)
        return false;
    if (key->type == key_release)
        released_at = key->milliseconds;
    return key->type == key_press && key->milliseconds - released_at <= 1 && may_press_a_button(held);
}
