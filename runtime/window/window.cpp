#include "runtime/window/window.h"

#include "runtime/window/typed_field.h"
#include <QApplication>
#include <QCloseEvent>
#include <QMap>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QScreen>
#include <QSettings>
#include <QStyle>

namespace {

struct window_classes {
    QMap<QString, std::function<window *()>> makers;
    QMap<QString, window *> open;
};

window_classes &classes()
{
    static window_classes all;
    return all;
}

QString size_setting(const window &shown) { return "windows/" + shown.class_name() + "/size"; }

}

window::window(const QString &title) { setWindowTitle(title); }

bool window::take_typed() { return ::take_typed(*this); }

void window::closeEvent(QCloseEvent *event)
{
    // A save that the window's own question started may close the window too: one question, one close.
    if (closing)
        return;
    event->ignore(); // a save that fails with an exception leaves the window open
    {
        const QScopedValueRollback asking(closing, true);
        if (!take_typed() || !may_close())
            return;
    }
    event->accept();
    if (!registered_name.isEmpty())
        QSettings().setValue(size_setting(*this), size());
    if (classes().open.value(registered_name) == this)
        classes().open.remove(registered_name);
    deleteLater();
}

void window::keyPressEvent(QKeyEvent *event)
{
    // Fields and grids keep the keys that they use themselves; what arrives here is left over.
    switch (event->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (auto *button = qobject_cast<QPushButton *>(focusWidget()))
            button->click();
        else
            focusNextChild();
        break;
    case Qt::Key_Escape:
        close();
        break;
    default:
        QWidget::keyPressEvent(event);
    }
}

void f_windowcenter(QWidget &shown)
{
    shown.move(shown.screen()->availableGeometry().center() - shown.rect().center());
}

static void place_on_screen(window &shown)
{
    const QSize room = shown.screen()->availableSize();
    shown.resize(QSettings().value(size_setting(shown), shown.sizeHint()).toSize().boundedTo(room));
    f_windowcenter(shown);
}

window *open_window(const QString &class_name, const QString &parameter)
{
    window *shown = find_window(class_name);
    if (shown) {
        if (shown->parameter != parameter && shown->take_typed() && shown->may_close()) {
            shown->parameter = parameter;
            shown->load(parameter);
        }
    } else {
        const auto make = classes().makers.value(class_name);
        if (!make)
            return nullptr;
        shown = make();
        if (window::frame)
            shown->setParent(window::frame, shown->windowFlags());
        shown->registered_name = class_name;
        shown->parameter = parameter;
        classes().open.insert(class_name, shown);
        try {
            shown->load(parameter);
        } catch (...) {
            classes().open.remove(class_name);
            shown->deleteLater();
            throw;
        }
        if (find_window(class_name) != shown) // it had no reason to stay
            return nullptr;
        place_on_screen(*shown);
    }
    shown->show();
    shown->raise();
    shown->activateWindow();
    if (!shown->focusWidget())
        shown->focusNextChild();
    return shown;
}

window *find_window(const QString &class_name) { return classes().open.value(class_name); }
QList<window *> open_windows() { return classes().open.values(); }
QStringList registered_windows() { return classes().makers.keys(); }

bool close_other_windows(const window &kept)
{
    const QList<window *> open = open_windows();
    for (const QPointer<window> &other : QList<QPointer<window>>(open.begin(), open.end())) {
        if (!other || other == &kept || other == window::frame)
            continue;
        other->activateWindow(); // its question is seen with what it is about
        if (!other->close())
            return false;
    }
    return true;
}

void register_window_class(const QString &class_name, std::function<window *()> make)
{
    classes().makers.insert(class_name, std::move(make));
}

hint_line::hint_line(const QString &text) : QLabel(text)
{
    setObjectName("hint");
    setWordWrap(true);
    setTextFormat(Qt::PlainText);
    connect(&blinking, &QTimer::timeout, this, [this] {
        lit = !lit;
        style()->unpolish(this);
        style()->polish(this);
    });
    blinking.start(500);
}

void hint_line::show_refusal(const QString &why)
{
    if (refusal.isEmpty() || text() != refusal)
        before_refusal = text();
    refusal = why;
    setText(why);
}

void hint_line::withdraw_refusal()
{
    if (!refusal.isEmpty() && text() == std::exchange(refusal, {}))
        setText(before_refusal);
}
