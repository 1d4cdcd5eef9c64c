#pragma once
#include <QKeyEvent>

/// Either Enter key: the main one or that of the number pad.
inline bool is_enter(const QKeyEvent &event) { return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter; }
