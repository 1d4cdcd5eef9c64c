#pragma once
// Every message, question, file choice and modal window goes through run_dialog(), so that whoever
// stands in for the operator can answer it.
#include <QDialog>
#include <QMessageBox>
#include <QPointer>
#include <functional>

enum class message_icon { none, information, exclamation, stop, question };
enum class answer { ok, yes, no, cancel };

/// A text with an OK button. A lone carriage return in the text is a line break. The reason stands below,
/// such as the database's own words.
void message_box(const QString &title, const QString &text, message_icon icon = message_icon::information,
                 const QString &reason = {});

/// Runs a save; false when the database refused it and the operator has read why.
bool saves(const std::function<void()> &save, const QString &failure_title = "错误",
           message_icon icon = message_icon::stop);

/// Yes or No; No is the default unless told otherwise, and what closing the box means.
bool ask(const QString &title, const QString &text, message_icon icon = message_icon::question,
         answer preselected = answer::no);

/// On while Escape closes a window: the next function then asks nothing, and says how to leave.
inline bool closes_by_escape = false;

/// The question of a window that closes with unsaved changes: Yes or No. Escape and the box's close button answer
/// cancel, which leads back into the window.
answer ask_before_closing(const QString &title, const QString &text, message_icon icon = message_icon::question,
                          answer preselected = answer::no);

/// The same with a button for Cancel.
answer ask_or_cancel(const QString &title, const QString &text, message_icon icon = message_icon::question,
                     answer preselected = answer::no);

/// Raises a window and makes it the active one at once, so that the next message belongs to it.
void bring_to_front(QWidget &shown);

/// While it is set, messages are about this window: it comes to the front for them, whichever was active.
extern QPointer<QWidget> asking_window;

/// "" when the operator cancels. Filters as in QFileDialog: "Excel 工作簿 (*.xls)".
QString choose_file_to_open(const QString &title, const QString &filter);
/// Asks before it returns a file that exists, unless the caller will ask that itself.
QString choose_file_to_save(const QString &title, const QString &filter, const QString &ending,
                            const QString &proposed = {}, bool asks_to_replace = true);

/// Shows a dialog until it is closed; its result code.
int run_dialog(QDialog &dialog);

/// Like deleteLater(), but waits until no dialog runs: the code that opened one may still use the object.
void delete_after_dialogs(QObject &closed);

/// Opens a modal window of another library by its class name; its result code. Its constructor takes the parameter.
int open_dialog(const QString &class_name, const QString &parameter = {});
QStringList registered_dialogs();
void register_dialog_class(const QString &class_name, std::function<int(const QString &)> open);

/// static const register_dialog<w_printchoose> registered("w_printchoose")
template<class D>
struct register_dialog {
    explicit register_dialog(const char *class_name)
    {
        register_dialog_class(class_name, [](const QString &parameter) {
            D dialog(parameter);
            return run_dialog(dialog);
        });
    }
};

/// Stands in for the operator where it is set: gets each dialog in place of the screen.
extern std::function<int(QDialog &)> dialog_answerer;
