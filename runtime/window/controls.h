#pragma once
// What every window needs below and beside its fields.
#include <QHBoxLayout>
#include <QLabel>
#include <QPushButton>
#include <functional>

/// A button with its letter, "保存(&S)", and what it does. The main one of a window is green.
QPushButton *button(const QString &caption, std::function<void()> action);
QPushButton *main_button(const QString &caption, std::function<void()> action);

/// A button that adds a line. The application keeps the second half of a double click from it.
class adding_button : public QPushButton {
public:
    explicit adding_button(std::function<void()> action, const QString &caption = "增加(&A)");
};

/// A button that would undo itself, or go further, when clicked again. The application keeps any quick further click
/// from it.
class single_click_button : public QPushButton {
public:
    single_click_button(std::function<void()> action, const QString &caption);
};

class deleting_button : public single_click_button {
public:
    explicit deleting_button(std::function<void()> action, const QString &caption = "删除(&D)");
};

/// Buttons below a window's contents: actions on the left, what ends the work on the right.
QHBoxLayout *button_row(const QList<QWidget *> &left, const QList<QWidget *> &right);

/// What a window is, in large type at its top left.
QLabel *title_label(const QString &text);

/// A field's name, "备注(&B)": Alt with its letter leads to the field.
QLabel *label_of(QWidget *field, const QString &name);
