#include "runtime/window/window.h"

#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "runtime/window/line_edit.h"
#include "runtime/window/typed_field.h"
#include <QApplication>
#include <QCloseEvent>
#include <QInputMethodEvent>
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

QString setting(const window &shown, const char *name) { return "windows/" + shown.class_name() + '/' + name; }

void remember_size(const window &shown)
{
    QSettings().setValue(setting(shown, "maximized"), shown.isMaximized());
    if (!shown.isMaximized())
        QSettings().setValue(setting(shown, "size"), shown.size());
}

void discard(window &shown)
{
    if (classes().open.value(shown.class_name()) == &shown)
        classes().open.remove(shown.class_name());
    delete_after_dialogs(shown);
}

bool lets_go(window &shown)
{
    const QScopedValueRollback<QPointer<QWidget>> its_questions(asking_window, &shown);
    return shown.take_typed() && shown.may_close();
}

}

window::window(const QString &title) { setWindowTitle(title); }

bool window::take_typed() { return ::take_typed(*this); }

void window::closeEvent(QCloseEvent *event)
{
    event->ignore(); // a save that fails with an exception leaves the window open
    {
        const QScopedValueRollback asking(closing, true);
        if (!lets_go(*this))
            return;
    }
    event->accept();
    if (!registered_name.isEmpty() && isVisible())
        remember_size(*this);
    discard(*this);
}

void window::pass_by_enter()
{
    QWidget *from = focusWidget();
    const auto *field = dynamic_cast<typed_field *>(from);
    const auto *text = qobject_cast<QLineEdit *>(from);
    const bool typed = field ? field->is_typed() : text && text->isModified();
    if (from != entered) // Escape has led back there, and may do so again
        entered = typed ? from : nullptr;
    focusNextChild();
    reached = focusWidget();
    if (reached)
        reached->installEventFilter(this);
}

// Whether the operator goes on in the field, or leaves it.
static bool goes_on(QEvent *event)
{
    switch (event->type()) {
    case QEvent::KeyPress: {
        const auto *key = static_cast<QKeyEvent *>(event);
        return key->key() != Qt::Key_Escape && !is_modifier(*key);
    }
    case QEvent::InputMethod: {
        const auto *word = static_cast<QInputMethodEvent *>(event);
        return !(word->preeditString() + word->commitString()).isEmpty();
    }
    default:
        return event->type() == QEvent::FocusOut && is_operators_move(*static_cast<QFocusEvent *>(event));
    }
}

bool window::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == reached && goes_on(event))
        entered = reached = nullptr;
    return QWidget::eventFilter(watched, event);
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
            pass_by_enter();
        break;
    case Qt::Key_Escape: {
        QLineEdit *here = line_of(focusWidget());
        const QPointer<QWidget> back = reached ? entered : nullptr;
        // Whoever types on without looking would answer the question whether to save, and Enter discards.
        const QScopedValueRollback no_question(closes_by_escape, true);
        close();
        if (!isVisible())
            break;
        if (back)
            back->setFocus(Qt::BacktabFocusReason);
        else if (here)
            here->selectAll(); // he takes it back, and types another text
        entered = back;
        break;
    }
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
    const QSize title_bar_and_border(4, 32);
    const QSize room = shown.screen()->availableSize() - title_bar_and_border;
    shown.resize(QSettings().value(setting(shown, "size"), shown.sizeHint()).toSize().boundedTo(room));
    f_windowcenter(shown);
    const QPoint corner = shown.screen()->availableGeometry().topLeft();
    shown.move(std::max(corner.x(), shown.x() - title_bar_and_border.width() / 2),
               std::max(corner.y(), shown.y() - title_bar_and_border.height() / 2));
    if (QSettings().value(setting(shown, "maximized")).toBool())
        shown.setWindowState(Qt::WindowMaximized);
}

// False when the window closed itself. One that fails half loaded is closed without a question.
static bool stays_after_loading(window &shown, const QString &parameter)
{
    try {
        shown.load(parameter);
    } catch (...) {
        shown.hide();
        discard(shown);
        throw;
    }
    return find_window(shown.class_name()) == &shown;
}

window *open_window(const QString &class_name, const QString &parameter)
{
    window *shown = find_window(class_name);
    const bool reloads = shown && shown->parameter != parameter && lets_go(*shown);
    shown = find_window(class_name); // the save that its question led to may have closed it
    const bool is_new = !shown;
    if (is_new) {
        const auto make = classes().makers.value(class_name);
        if (!make)
            return nullptr;
        shown = make();
        if (window::frame)
            shown->setParent(window::frame, shown->windowFlags());
        shown->registered_name = class_name;
        classes().open.insert(class_name, shown);
        QObject::connect(shown, &QObject::destroyed, [class_name, shown] {
            if (find_window(class_name) == shown) // deleted without being closed, as with its frame
                classes().open.remove(class_name);
        });
    }
    if (is_new || reloads) {
        shown->parameter = parameter;
        if (!stays_after_loading(*shown, parameter))
            return nullptr;
    } else if (shown->parameter == parameter) {
        shown->reopen(parameter);
    }
    if (is_new)
        place_on_screen(*shown);
    shown->setWindowState(shown->windowState() & ~Qt::WindowMinimized);
    shown->show();
    shown->raise();
    shown->activateWindow();
    window::opened = shown;
    if (!shown->focusWidget())
        shown->focusNextChild();
    if (QLineEdit *first = is_new || reloads ? line_of(shown->focusWidget()) : nullptr) {
        first->selectAll(); // as on any way into a field, so that typing replaces what stands there
        if (auto *offering = qobject_cast<line_edit *>(first)) // also after a click there
            offering->offer();
    }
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
        if (!other->close()) {
            bring_to_front(*other);
            return false;
        }
    }
    return true;
}

void register_window_class(const QString &class_name, std::function<window *()> make)
{
    if (make)
        classes().makers.insert(class_name, std::move(make));
    else
        classes().makers.remove(class_name);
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
