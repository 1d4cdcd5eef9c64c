#include "finance/gestures.h"

#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QApplication>
#include <QKeyEvent>
#include <QMessageBox>
#include <QStyleHints>

static bool message_is_open() { return qobject_cast<QMessageBox *>(QApplication::activeModalWidget()); }

static bool may_press_a_button(QKeyCombination keys)
{
    const Qt::Key key = keys.key();
    const bool is_alt_letter = keys.keyboardModifiers().testFlag(Qt::AltModifier) && key <= Qt::Key_Z;
    const bool presses = key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space;
    return is_alt_letter || message_is_open() || (presses && qobject_cast<QPushButton *>(QApplication::focusWidget()));
}

static bool acts_once(QObject *clicked)
{
    return dynamic_cast<single_click_button *>(clicked) || (qobject_cast<QPushButton *>(clicked) && message_is_open());
}

// To Qt a third click is a first one again, and so is a second after the hand has slipped a little.
bool gesture_filter::follows_a_click(const QMouseEvent &click)
{
    constexpr int slip = 20;
    const quint64 pause = click.timestamp() - std::exchange(clicked_at, click.timestamp());
    const QPointF way = click.globalPosition() - std::exchange(clicked_spot, click.globalPosition());
    return std::cmp_less(pause, QApplication::doubleClickInterval()) && way.manhattanLength() < slip;
}

static bool is_close_button(QWidget *clicked)
{
    const auto *button = qobject_cast<QPushButton *>(clicked);
    return button && button->text() == "关闭(&C)";
}

static bool is_shown(const QWidget *shown) { return shown && shown->isVisible(); }

// Newer versions of Qt tell a double click only within one window, so one that goes on in another is told here. It is
// measured from its first half: a third click at once belongs to it too, but who goes on knocking gets through.
bool gesture_filter::is_second_half(const QMouseEvent &click) const
{
    if (click.type() == QEvent::MouseButtonDblClick || click.flags() & Qt::MouseEventCreatedDoubleClick)
        return true;
    const quint64 pause = click.timestamp() - first.at;
    const QPointF way = click.globalPosition() - first.spot;
    const int slip = QApplication::styleHints()->mouseDoubleClickDistance();
    return click.button() == first.button && std::cmp_less(pause, QApplication::doubleClickInterval())
           && std::abs(way.x()) <= slip && std::abs(way.y()) <= slip;
}

// A double click is one click: what its first half has opened, or uncovered by closing a list, a question or a window,
// isn't meant. Only windows may be closed one after the other at the same spot.
bool gesture_filter::falls_through(const QMouseEvent &click)
{
    const QPoint place = click.globalPosition().toPoint();
    QWidget *there = QApplication::topLevelAt(place), *popup = QApplication::activePopupWidget();
    const bool closes = is_close_button(QApplication::widgetAt(place));
    if (!is_second_half(click)) {
        first = {click.button(), click.timestamp(), click.globalPosition()};
        clicked_window = there;
        open_popup = popup;
        closes_windows = closes;
        window::opened = nullptr;
        in_front = QApplication::activeWindow();
        return false;
    }
    if (window::opened) {
        bring_to_front(*window::opened); // the screen has raised the one that was clicked
        return true;
    }
    if (popup && popup != open_popup)
        return true;
    if (there == clicked_window || (closes && closes_windows))
        return false;
    // The screen has raised the clicked window over a bill that may be half typed. Only the main window isn't brought
    // back: under some window managers it would cover a bill that keeps the keyboard.
    if (is_shown(in_front) && in_front != window::frame && !QApplication::activeModalWidget())
        bring_to_front(*in_front);
    return true;
}

bool gesture_filter::only_repeats(QObject *receiver, QEvent *event)
{
    if (event->type() == QEvent::WindowActivate && !is_shown(in_front))
        in_front = QApplication::activeWindow();
    const bool is_double = event->type() == QEvent::MouseButtonDblClick;
    if (is_double || event->type() == QEvent::MouseButtonPress) {
        const auto &click = *static_cast<QMouseEvent *>(event);
        if (receiver->isWindowType())
            return falls_through(click);
        if (dynamic_cast<adding_button *>(receiver)) // the third click in a row adds one again
            return is_double;
        return acts_once(receiver) && (follows_a_click(click) || is_double);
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
