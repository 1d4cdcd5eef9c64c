#include "runtime/window/dialogs.h"

#include <QApplication>
#include <QFileDialog>
#include <QPushButton>

std::function<int(QDialog &)> dialog_answerer;

int run_dialog(QDialog &dialog) { return dialog_answerer ? dialog_answerer(dialog) : dialog.exec(); }

static int run_message(const QString &title, QString text, message_icon icon, QMessageBox::StandardButtons buttons,
                       const QString &reason = {})
{
    static constexpr QMessageBox::Icon icons[] = {QMessageBox::NoIcon, QMessageBox::Information, QMessageBox::Warning,
                                                  QMessageBox::Critical, QMessageBox::Question};
    QWidget *asking = QApplication::activeWindow();
    QMessageBox box(icons[int(icon)], title.isEmpty() && asking ? asking->windowTitle() : title,
                    text.replace("\r\n", "\n").replace('\r', '\n'), buttons, asking);
    box.setTextFormat(Qt::PlainText);
    box.setInformativeText(reason);
    const std::pair<QMessageBox::StandardButton, const char *> captions[] = {
        {QMessageBox::Ok, "确定(&O)"}, {QMessageBox::Yes, "是(&Y)"}, {QMessageBox::No, "否(&N)"}, {QMessageBox::Cancel, "取消(&C)"}};
    for (const auto &[button, caption] : captions)
        if (QAbstractButton *shown = box.button(button))
            shown->setText(caption);
    if (buttons & QMessageBox::No) {
        box.setDefaultButton(QMessageBox::No);
        box.setEscapeButton(buttons & QMessageBox::Cancel ? QMessageBox::Cancel : QMessageBox::No);
    }
    return run_dialog(box);
}

void message_box(const QString &title, const QString &text, message_icon icon, const QString &reason)
{
    run_message(title, text, icon, QMessageBox::Ok, reason);
}

bool ask(const QString &title, const QString &text, message_icon icon)
{
    return run_message(title, text, icon, QMessageBox::Yes | QMessageBox::No) == QMessageBox::Yes;
}

answer ask_or_cancel(const QString &title, const QString &text, message_icon icon)
{
    switch (run_message(title, text, icon, QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel)) {
    case QMessageBox::Yes:
        return answer::yes;
    case QMessageBox::No:
        return answer::no;
    default:
        return answer::cancel;
    }
}

static QString run_file_dialog(QFileDialog &dialog)
{
    return run_dialog(dialog) == QDialog::Accepted ? dialog.selectedFiles().value(0) : QString();
}

QString choose_file_to_open(const QString &title, const QString &filter)
{
    QFileDialog dialog(QApplication::activeWindow(), title, {}, filter);
    dialog.setFileMode(QFileDialog::ExistingFile);
    return run_file_dialog(dialog);
}

QString choose_file_to_save(const QString &title, const QString &filter, const QString &ending, const QString &proposed)
{
    QFileDialog dialog(QApplication::activeWindow(), title, {}, filter);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix(ending);
    dialog.selectFile(proposed);
    return run_file_dialog(dialog);
}
