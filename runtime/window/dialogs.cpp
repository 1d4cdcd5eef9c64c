#include "runtime/window/dialogs.h"

#include "runtime/database/transaction.h"
#include "runtime/value/format.h"
#include "runtime/window/keys.h"
#include "runtime/window/typed_field.h"
#include <QApplication>
#include <QCloseEvent>
#include <QDeadlineTimer>
#include <QFileDialog>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QMap>
#include <QPushButton>
#include <QSettings>
#include <QStandardPaths>

std::function<int(QDialog &)> dialog_answerer;
QPointer<QWidget> asking_window;

static int running_dialogs = 0;
static QList<QPointer<QObject>> closed_meanwhile;

void delete_after_dialogs(QObject &closed)
{
    if (running_dialogs > 0)
        closed_meanwhile.append(&closed);
    else
        closed.deleteLater();
}

int run_dialog(QDialog &dialog)
{
    if (dialog_answerer)
        return dialog_answerer(dialog);
    ++running_dialogs;
    const int result = dialog.exec();
    --running_dialogs;
    for (const QPointer<QObject> &closed : std::exchange(closed_meanwhile, {}))
        if (closed)
            delete_after_dialogs(*closed);
    // The screen gives the focus back a moment later; what is asked next belongs to the same window.
    if (QWidget *asking = dialog.parentWidget())
        QApplication::setActiveWindow(asking->window());
    return result;
}

static QMap<QString, std::function<int(const QString &)>> &dialog_classes()
{
    static QMap<QString, std::function<int(const QString &)>> all;
    return all;
}

int open_dialog(const QString &class_name, const QString &parameter)
{
    const auto open = dialog_classes().value(class_name);
    return open ? open(parameter) : int(QDialog::Rejected);
}

QStringList registered_dialogs() { return dialog_classes().keys(); }

void register_dialog_class(const QString &class_name, std::function<int(const QString &)> open)
{
    dialog_classes().insert(class_name, std::move(open));
}

namespace {

/// A question that is dismissed answers Cancel, whether it has such a button or not.
class message : public QMessageBox {
public:
    using QMessageBox::QMessageBox;

protected:
    // Text that was meant for a field answers nothing. It has ended when none of it came for a second; answers that are
    // pressed meanwhile don't prolong it.
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        if (event->type() != QEvent::KeyPress)
            return QMessageBox::eventFilter(watched, event);
        const auto *key = static_cast<QKeyEvent *>(event);
        static const QString answers = "ynoc "; // also one that is early, for the question behind this message
        if (is_typing(*key) && !answers.contains(key->text(), Qt::CaseInsensitive))
            stray_text.setRemainingTime(1000);
        const bool is_plain = key->key() != Qt::Key_Escape && !key->modifiers().testFlag(Qt::AltModifier);
        return is_plain && !stray_text.hasExpired();
    }
    void keyPressEvent(QKeyEvent *event) override
    {
        if (event->key() == Qt::Key_Escape)
            return done(Cancel);
        // A button's letter acts at once here too; Qt would let the next key overtake it.
        for (QAbstractButton *each : buttons())
            if (each->shortcut() == QKeySequence(Qt::ALT | Qt::Key(event->key()))
                && !event->modifiers().testFlag(Qt::ControlModifier))
                return each->click();
        QMessageBox::keyPressEvent(event);
    }
    void closeEvent(QCloseEvent *) override { done(Cancel); }

private:
    QDeadlineTimer stray_text{0};
};

}

void bring_to_front(QWidget &shown)
{
    shown.setWindowState(shown.windowState() & ~Qt::WindowMinimized);
    shown.raise();
    shown.activateWindow();
    QApplication::setActiveWindow(&shown); // the screen follows only a moment later
}

static QWidget *parent_of_message()
{
    if (asking_window && asking_window->isVisible() && !QApplication::activeModalWidget())
        bring_to_front(*asking_window);
    return QApplication::activeWindow();
}

// Qt leaves too little room beside the title for the icon and the buttons of the title bar.
static void widen_for_title(QMessageBox &box)
{
    constexpr int icon_and_buttons = 130;
    const int width = std::min(box.fontMetrics().horizontalAdvance(box.windowTitle()) + icon_and_buttons, 600);
    auto *places = static_cast<QGridLayout *>(box.layout());
    places->addItem(new QSpacerItem(width, 0, QSizePolicy::Minimum, QSizePolicy::Fixed), places->rowCount(), 0, 1, -1);
}

static int run_message(const QString &title, const QString &text, message_icon icon,
                       QMessageBox::StandardButtons buttons, const QString &reason = {},
                       QMessageBox::StandardButton preselected = QMessageBox::No)
{
    static constexpr QMessageBox::Icon icons[] = {QMessageBox::NoIcon, QMessageBox::Information, QMessageBox::Warning,
                                                  QMessageBox::Critical, QMessageBox::Question};
    QWidget *asking = parent_of_message();
    message box(icons[int(icon)], title.isEmpty() && asking ? asking->windowTitle() : title, with_plain_line_ends(text),
                buttons, asking);
    box.setInformativeText(reason);
    for (QLabel *label : box.findChildren<QLabel *>()) // the box's own setTextFormat() leaves out the reason
        label->setTextFormat(Qt::PlainText);
    widen_for_title(box);
    const std::pair<QMessageBox::StandardButton, const char *> captions[] = {{QMessageBox::Ok, "确定(&O)"},
                                                                             {QMessageBox::Yes, "是(&Y)"},
                                                                             {QMessageBox::No, "否(&N)"},
                                                                             {QMessageBox::Cancel, "取消(&C)"}};
    for (const auto &[button, caption] : captions)
        if (QAbstractButton *shown = box.button(button)) {
            shown->setText(caption);
            shown->installEventFilter(&box); // the one with the focus gets the keys first
        }
    if (buttons & QMessageBox::No)
        box.setDefaultButton(preselected);
    return run_dialog(box);
}

void message_box(const QString &title, const QString &text, message_icon icon, const QString &reason)
{
    run_message(title, text, icon, QMessageBox::Ok, reason);
}

bool saves(const std::function<void()> &save, const QString &failure_title, message_icon icon)
{
    try {
        save();
        return true;
    } catch (const database_error &error) {
        message_box(failure_title, "保存失败!", icon, error.text());
        return false;
    }
}

static QMessageBox::StandardButton button_of(answer given)
{
    return given == answer::yes ? QMessageBox::Yes : given == answer::cancel ? QMessageBox::Cancel : QMessageBox::No;
}

bool ask(const QString &title, const QString &text, message_icon icon, answer preselected)
{
    return run_message(title, text, icon, QMessageBox::Yes | QMessageBox::No, {}, button_of(preselected))
           == QMessageBox::Yes;
}

static answer answer_of(int button)
{
    return button == QMessageBox::Yes ? answer::yes : button == QMessageBox::No ? answer::no : answer::cancel;
}

answer ask_before_closing(const QString &title, const QString &text, message_icon icon, answer preselected)
{
    if (QWidget *shown = QApplication::focusWidget(); shown && closes_by_escape) {
        say_why(*shown, "还没有保存。要离开，请按“关闭”。");
        return answer::cancel;
    }
    return answer_of(run_message(title, text, icon, QMessageBox::Yes | QMessageBox::No, {}, button_of(preselected)));
}

answer ask_or_cancel(const QString &title, const QString &text, message_icon icon, answer preselected)
{
    return answer_of(run_message(title, text, icon, QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, {},
                                 button_of(preselected)));
}

// Opens where the last file was chosen.
static QString run_file_dialog(QFileDialog &dialog)
{
    dialog.setViewMode(QFileDialog::List); // the details are cut off, and their types and dates are in English
    // Qt's list of completions takes the keyboard from the input method, which garbles the name being typed.
    for (QLineEdit *field : dialog.findChildren<QLineEdit *>())
        field->setCompleter(nullptr);
    if (run_dialog(dialog) != QDialog::Accepted)
        return {};
    QSettings().setValue("files/folder", dialog.directory().absolutePath());
    return dialog.selectedFiles().value(0);
}

static QString last_folder()
{
    return QSettings()
        .value("files/folder", QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation))
        .toString();
}

QString choose_file_to_open(const QString &title, const QString &filter)
{
    QFileDialog dialog(QApplication::activeWindow(), title, last_folder(), filter);
    dialog.setFileMode(QFileDialog::ExistingFile);
    return run_file_dialog(dialog);
}

QString choose_file_to_save(const QString &title, const QString &filter, const QString &ending, const QString &proposed,
                            bool asks_to_replace)
{
    QFileDialog dialog(QApplication::activeWindow(), title, last_folder(), filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setOption(QFileDialog::DontConfirmOverwrite); // Qt would ask about the name without its ending
    dialog.selectFile(proposed);
    QString path = run_file_dialog(dialog);
    if (!path.isEmpty() && !path.endsWith('.' + ending, Qt::CaseInsensitive))
        path += '.' + ending;
    const QString question = QFileDialog::tr("%1 already exists.\nDo you want to replace it?");
    if (asks_to_replace && QFile::exists(path)
        && !ask(title, question.arg(QFileInfo(path).fileName()), message_icon::exclamation))
        return choose_file_to_save(title, filter, ending, path, asks_to_replace);
    return path;
}
