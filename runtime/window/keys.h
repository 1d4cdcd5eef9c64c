#pragma once
#include <QKeyEvent>

/// Whether the key types a character, and isn't a command.
inline bool is_typing(const QKeyEvent &event) { return !event.text().isEmpty() && event.text().front().isPrint(); }

/// Shift and the like, which also switch the input method.
inline bool is_modifier(const QKeyEvent &event)
{
    return event.key() >= Qt::Key_Shift && event.key() <= Qt::Key_ScrollLock;
}

/// Either Enter key: the main one or that of the number pad.
inline bool is_enter(const QKeyEvent &event) { return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter; }
