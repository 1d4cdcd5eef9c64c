#pragma once
#include <QKeyEvent>

/// Whether the key types a character, and isn't a command.
inline bool is_typing(const QKeyEvent &event) { return !event.text().isEmpty() && event.text().front().isPrint(); }

/// Either Enter key: the main one or that of the number pad.
inline bool is_enter(const QKeyEvent &event) { return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter; }
