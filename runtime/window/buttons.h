#pragma once
#include <QHBoxLayout>
#include <QPushButton>
#include <functional>

/// A button with its letter, "保存(&S)", and what it does. The main one of a window is green.
QPushButton *button(const QString &caption, std::function<void()> action);
QPushButton *main_button(const QString &caption, std::function<void()> action);

/// Buttons below a window's contents: actions on the left, what ends the work on the right.
QHBoxLayout *button_row(const QList<QWidget *> &left, const QList<QWidget *> &right);
