#pragma once
// What an operator does: types, presses keys, clicks, reads and answers what is asked.
#include "runtime/database/transaction.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include "support/texts.h"
#include <QAbstractButton>
#include <QApplication>
#include <QFileDialog>
#include <QTest>
#include <deque>
#include <gtest/gtest.h>

inline constexpr auto yes = QMessageBox::Yes, no = QMessageBox::No;

/// Types into the focused field as an input method does, so that Chinese arrives too.
inline void type(const QString &text)
{
    QInputMethodEvent typed;
    typed.setCommitString(text);
    QApplication::sendEvent(QApplication::focusWidget(), &typed);
}

inline void press(Qt::Key key, Qt::KeyboardModifiers with = Qt::NoModifier)
{
    ASSERT_NE(QApplication::focusWidget(), nullptr);
    QTest::keyClick(QApplication::focusWidget(), key, with);
}

/// A click as the screen reports it, by default so soon after the last one that two at the same place are a double
/// click.
inline void quick_click(QWidget &in, const QPoint &place, int pause = 100, Qt::MouseButton button = Qt::LeftButton)
{
    static int now = 1'000'000;
    now += pause;
    for (const Qt::MouseButton held : {button, Qt::NoButton})
        qt_handleMouseEvent(in.windowHandle(), in.mapFromGlobal(place), place, held, button,
                            held ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease, {}, now);
}

/// Types each text and presses Enter after it; "" only presses Enter.
inline void enter(const QStringList &texts)
{
    for (const QString &text : texts) {
        if (!text.isEmpty())
            type(text);
        press(Qt::Key_Return);
        QApplication::processEvents();
    }
}

/// Replaces the text of the focused field.
inline void type_over(const QString &text)
{
    press(Qt::Key_A, Qt::ControlModifier);
    type(text);
}

/// Replaces the text of a field and leaves it with Tab.
inline void fill(QWidget &field, const QString &text)
{
    field.setFocus(Qt::TabFocusReason);
    type_over(text);
    press(Qt::Key_Tab);
}

/// The first button whose caption begins like this, leaving out those that are hidden. Throws if there is none.
inline QAbstractButton &button_in(const QWidget &parent, const QString &caption)
{
    for (auto *each : parent.findChildren<QAbstractButton *>())
        if (each->isVisibleTo(&parent) && each->text().remove('&').startsWith(caption))
            return *each;
    throw std::invalid_argument("no button " + caption.toStdString());
}

/// The open window of this name. Throws if it is not open or of another class.
template<class W>
W &opened(const QString &name)
{
    if (auto *found = dynamic_cast<W *>(find_window(name)))
        return *found;
    throw std::invalid_argument(name.toStdString() + " is not open");
}

/// Opens a window and lets it take the focus.
template<class W>
W &open_as(const QString &name, const QString &parameter = {})
{
    open_window(name, parameter);
    QApplication::processEvents();
    return opened<W>(name);
}

/// For dialogs_test_hands::expect(): takes what the dialog proposes.
inline int accept_dialog(QDialog &dialog)
{
    dialog.accept();
    return dialog.result();
}

/// The same for a file dialog, with this file.
inline auto choosing_file(const QString &path)
{
    return [path](QDialog &dialog) {
        dynamic_cast<QFileDialog &>(dialog).selectFile(path);
        return int(QDialog::Accepted);
    };
}

/// Answers dialogs in the order stated, and fails the test at one that it did not expect or that stays unasked.
class dialogs_test_hands {
public:
    dialogs_test_hands()
    {
        dialog_answerer = [this](QDialog &dialog) { return respond(dialog); };
    }
    ~dialogs_test_hands()
    {
        dialog_answerer = nullptr;
        for (const reply &left : replies)
            ADD_FAILURE() << "never asked: " << left.text.toStdString();
    }

    void expect(const QString &text, QMessageBox::StandardButton button)
    {
        replies.push_back({text, [button](QDialog &) { return int(button); }});
    }
    /// Another modal window: found by its name, class or title, used by the function, whose result it closes with.
    void expect(const QString &name, std::function<int(QDialog &)> use) { replies.push_back({name, std::move(use)}); }

    /// Texts of plain messages since the last call.
    QStringList take_notices() { return std::exchange(notices, {}); }

private:
    struct reply {
        QString text;
        std::function<int(QDialog &)> use;
    };

    int respond(QDialog &dialog)
    {
        auto *box = qobject_cast<QMessageBox *>(&dialog);
        const QString text = box ? box->text() : dialog.windowTitle();
        if (SQLCA.in_unit_of_work())
            ADD_FAILURE() << "other programs can't write while this dialog is open: " << text.toStdString();
        if (box && box->standardButtons() == QMessageBox::Ok) {
            notices.append(text);
            return QMessageBox::Ok;
        }
        const QStringList known_as{text, dialog.objectName(), dialog.metaObject()->className()};
        if (replies.empty() || !known_as.contains(replies.front().text)) {
            ADD_FAILURE() << "unexpected dialog: " << text.toStdString();
            return box ? int(QMessageBox::No) : int(QDialog::Rejected);
        }
        const reply next = replies.front();
        replies.pop_front();
        return next.use(dialog);
    }

    std::deque<reply> replies;
    QStringList notices;
};
