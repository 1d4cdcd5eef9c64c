#include "runtime/window/controls.h"

QPushButton *button(const QString &caption, std::function<void()> action)
{
    auto *made = new QPushButton(caption);
    QObject::connect(made, &QPushButton::clicked, made, std::move(action));
    return made;
}

QPushButton *main_button(const QString &caption, std::function<void()> action)
{
    QPushButton *made = button(caption, std::move(action));
    made->setProperty("main", true);
    return made;
}

adding_button::adding_button(std::function<void()> action, const QString &caption) : QPushButton(caption)
{
    connect(this, &QPushButton::clicked, this, std::move(action));
}

single_click_button::single_click_button(std::function<void()> action, const QString &caption) : QPushButton(caption)
{
    connect(this, &QPushButton::clicked, this, std::move(action));
}

deleting_button::deleting_button(std::function<void()> action, const QString &caption)
    : single_click_button(std::move(action), caption)
{
    // What is being typed elsewhere would else be taken at the click, and another row become the selected one.
    setFocusPolicy(Qt::TabFocus);
}

QHBoxLayout *button_row(const QList<QWidget *> &left, const QList<QWidget *> &right)
{
    auto *row = new QHBoxLayout;
    for (QWidget *each : left)
        row->addWidget(each);
    row->addStretch();
    for (QWidget *each : right)
        row->addWidget(each);
    return row;
}

QLabel *title_label(const QString &text)
{
    auto *made = new QLabel(text);
    made->setObjectName("title");
    made->setTextFormat(Qt::PlainText);
    return made;
}

QLabel *label_of(QWidget *field, const QString &name)
{
    auto *made = new QLabel(name);
    made->setBuddy(field);
    return made;
}
