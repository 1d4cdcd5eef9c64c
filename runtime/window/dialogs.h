#pragma once
// Every message, question, file choice and modal window goes through run_dialog(), so that whoever
// stands in for the operator can answer it.
#include <QDialog>
#include <QMessageBox>
#include <functional>

enum class message_icon { none, information, exclamation, stop, question };
enum class answer { ok, yes, no, cancel };

/// A text with an OK button. A lone carriage return in the text is a line break. The reason stands below,
/// such as the database's own words.
void message_box(const QString &title, const QString &text, message_icon icon = message_icon::information, const QString &reason = {});

/// Yes or No; No is the default, and what closing the box means.
bool ask(const QString &title, const QString &text, message_icon icon = message_icon::question);

/// Yes, No or Cancel, for windows that close with unsaved changes.
answer ask_or_cancel(const QString &title, const QString &text, message_icon icon = message_icon::question);

/// "" when the operator cancels. Filters as in QFileDialog: "Excel 工作簿 (*.xls)".
QString choose_file_to_open(const QString &title, const QString &filter);
QString choose_file_to_save(const QString &title, const QString &filter, const QString &ending, const QString &proposed = {});

/// Shows a dialog until it is closed; its result code.
int run_dialog(QDialog &dialog);

/// Stands in for the operator where it is set: gets each dialog in place of the screen.
extern std::function<int(QDialog &)> dialog_answerer;
