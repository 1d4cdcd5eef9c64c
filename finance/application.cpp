#include "finance/application.h"

#include "core/schema/schema.h"
#include "forms/look.h"
#include "runtime/database/transaction.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "runtime/window/window.h"
#include <QAbstractButton>
#include <QAbstractSpinBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <QShortcutEvent>
#include <QTabBar>
#include <QWindow>

finance::finance(int &argc, char **argv) : QApplication(argc, argv)
{
    prepare_application(*this);
    installNativeEventFilter(&gestures);
}

finance::~finance() { SQLCA.disconnect(); }

bool finance::open()
{
    try {
        open_database();
        open_window("w_login");
        return true;
    } catch (const database_error &error) {
        message_box("不能连接数据库", error.text(), message_icon::stop);
        return false;
    }
}

// Qt clicks a button 100 ms after its Alt+letter, and the keys typed meanwhile would act first.
static bool clicks_at_once(QObject *receiver, QEvent *event)
{
    if (event->type() != QEvent::Shortcut || static_cast<QShortcutEvent *>(event)->isAmbiguous())
        return false;
    auto *button = qobject_cast<QAbstractButton *>(receiver);
    if (!button)
        return false;
    if (button->isCheckable() && button->focusPolicy() & Qt::ClickFocus)
        button->setFocus(Qt::ShortcutFocusReason);
    button->click();
    return true;
}

// Qt leaves a field alone that has the focus already. Who starts over there means to replace what he has typed.
static void select_again(QObject *receiver, const QEvent &event)
{
    const auto *label = event.type() == QEvent::Shortcut ? qobject_cast<QLabel *>(receiver) : nullptr;
    QWidget *field = label ? label->buddy() : nullptr;
    if (!field || !field->hasFocus())
        return;
    QLineEdit *text = qobject_cast<QLineEdit *>(field);
    if (!text)
        text = field->findChild<QLineEdit *>(); // of a list or a date
    if (text)
        text->selectAll();
}

// With Alt a letter means a button. One that no button takes would be typed into the field. A digit or a sign belongs
// there: it was typed before Alt was quite let go.
static bool is_no_typing(QObject *receiver, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || !receiver->isWidgetType())
        return false;
    const auto *key = static_cast<QKeyEvent *>(event);
    const bool with_alt = (key->modifiers() & (Qt::AltModifier | Qt::ControlModifier)) == Qt::AltModifier;
    return with_alt && is_typing(*key) && (key->text().front().isLetter() || key->text().front().isSpace());
}

// The wheel is for what scrolls. It would change a field, turn a page of tabs, or take the cursor away from the typing.
static QObject *behind_fields(QObject *receiver, const QEvent &event)
{
    auto *under = event.type() == QEvent::Wheel ? qobject_cast<QWidget *>(receiver) : nullptr;
    for (QWidget *each = under; each && !each->isWindow(); each = each->parentWidget())
        if (qobject_cast<QComboBox *>(each) || qobject_cast<QAbstractSpinBox *>(each) || qobject_cast<QTabBar *>(each))
            return each->parentWidget();
    return receiver;
}

// The second half of a double click may still be on its way when the first has closed the window.
static bool comes_too_late(QObject *receiver, QEvent *event)
{
    const bool presses = event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick
                         || event->type() == QEvent::KeyPress;
    return presses && receiver->isWindowType() && !static_cast<QWindow *>(receiver)->isVisible();
}

// While a window is closing, Qt lets a further close past the modal question and accepts it without asking the widget.
static bool closes_again(QObject *receiver, QEvent *event)
{
    const auto is_asking = [receiver](QWidget *each) {
        const auto *shown = qobject_cast<window *>(each); // null for one that its destructor closes
        return shown && shown->windowHandle() == receiver && shown->is_closing();
    };
    if (event->type() != QEvent::Close || std::ranges::none_of(QApplication::topLevelWidgets(), is_asking))
        return false;
    event->ignore();
    return true;
}

static void report_failure(const QString &reason)
{
    static bool reporting = false;
    if (reporting)
        return qWarning("%s", qPrintable(reason));
    const QScopedValueRollback one_at_a_time(reporting, true);
    message_box("错误", "操作没有完成!", message_icon::stop, reason);
}

// Closing the message repaints the widget, which fails again. So each failure is reported once, after the painting.
static void report_failed_painting(QObject &painted, const QString &reason)
{
    if (painted.property("failed_painting") == reason)
        return;
    painted.setProperty("failed_painting", reason);
    QTimer::singleShot(0, qApp, [reason] { report_failure(reason); });
}

bool finance::notify(QObject *receiver, QEvent *event)
{
    QString reason;
    try {
        select_again(receiver, *event);
        return comes_too_late(receiver, event) || closes_again(receiver, event)
               || gestures.only_repeats(receiver, event) || clicks_at_once(receiver, event)
               || is_no_typing(receiver, event) || QApplication::notify(behind_fields(receiver, *event), event);
    } catch (const std::exception &error) {
        reason = QString::fromUtf8(error.what());
    }
    if (event->type() == QEvent::Paint)
        report_failed_painting(*receiver, reason);
    else
        report_failure(reason);
    return true; // or the key would go on to the next widget
}

QLayout *program_heading()
{
    auto *picture = new QLabel;
    picture->setPixmap(QApplication::windowIcon().pixmap(40, 40));
    QLabel *title = title_label(program_title);
    auto *heading = new QHBoxLayout;
    heading->setSpacing(12);
    heading->addWidget(picture);
    heading->addWidget(title, 1);
    return heading;
}
