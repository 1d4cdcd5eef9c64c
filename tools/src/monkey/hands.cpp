/*
 * Plays a user who works a window with keys and mouse, one small step per call. act_on picks a
 * step by chance, while work_on tries to fill the fields and save, and falls back on act_on where
 * it finds no field to fill, or now and then by chance. Both get their input through press, type
 * and click, which print a trace line before they act. A step may close or delete the window, so
 * after one the front window can't be taken for granted; type tells its callers whether it is
 * still there.
 */
#include "monkey/hands.h"

#include "runtime/datawindow/datawindow.h"
#include "runtime/window/window.h"
#include <QComboBox>
#include <QFileDialog>
#include <QMessageBox>
#include <QRegularExpression>
#include <QTest>

// Called before the step itself, while the window still exists to be named. A message box is named
// by its text, with line breaks turned into spaces to keep the trace on one line.
void trace(const QWidget &front, const QString &action)
{
    const auto *named = qobject_cast<const window *>(&front);
    const auto *box = qobject_cast<const QMessageBox *>(&front);
    const QString name = named ? named->class_name() : box ? box->text().simplified() : front.metaObject()->className();
    printf("%s: %s\n", qPrintable(name), qPrintable(action));
}

static QList<QWidget *> widgets_in_sight(QWidget &front)
{
    // The window itself is in the list, so a random pick from it has at least one choice.
    // findChildren also finds dialogs that belong to the window, which the comparison with
    // window() leaves out.
    QList<QWidget *> all{&front};
    for (QWidget *each : front.findChildren<QWidget *>())
        if (each->isVisible() && each->window() == &front && !each->size().isEmpty())
            all.append(each);
    return all;
}

// Knows the button by its label and takes the first one that can be seen. Null tells work_on that
// there is nothing to save here.
QAbstractButton *save_button_of(QWidget &shown)
{
    for (auto *each : shown.findChildren<QAbstractButton *>())
        if (each->isVisible() && each->window() == &shown && each->text().contains(QRegularExpression("保存|确定")))
            return each;
    return nullptr;
}

// Random keys in a file dialog could reach any file, and delete it.
static void answer_file_dialog(QFileDialog &dialog, bool cancels, int number)
{
    trace(dialog, cancels ? "cancel" : "choose a file");
    // A dialog that opens a file is cancelled in either case; one that saves goes on to get a name
    // in the current folder.
    if (cancels || dialog.acceptMode() == QFileDialog::AcceptOpen)
        return dialog.reject();
    dialog.setDirectory(QDir::current());
    // Finds the name field by the object name that it has in Qt's own dialog, so this relies on
    // the dialog not being a native one.
    dialog.findChild<QLineEdit *>("fileNameEdit")->setText(QString("file%1").arg(number));
    // accept is protected in QFileDialog but public in QDialog. The call is virtual, so the file
    // dialog's own version still runs.
    static_cast<QDialog &>(dialog).accept();
}

void hands::act_on(QWidget &front)
{
    if (auto *files = qobject_cast<QFileDialog *>(&front))
        return answer_file_dialog(*files, one_in(3), below(20));
    // The shares out of 100 are 30 for a word, 40 for a key, 10 for a letter, 17 for a click, 2
    // for a new size and 1 for closing, of which some do nothing. A message box is answered by key
    // below 80, so with a roll of 85 it is clicked like another window.
    const int roll = below(100);
    if (auto *box = qobject_cast<QMessageBox *>(&front); box && roll < 80)
        return press(front, box->button(QMessageBox::Yes) && !one_in(3) ? Qt::Key_Y : Qt::Key_Return);
    if (roll < 30) {
        type_a_word(front);
    } else if (roll < 70) {
        press_any_key(front);
    } else if (roll < 80) {
        press_a_letter_of(front);
    } else if (roll < 97) {
        click(front);
    } else if (roll < 99) {
        // Gives widths from 200 to 1399 and heights from 150 to 799.
        const QSize size(200 + below(1200), 150 + below(650));
        trace(front, QString("size %1 x %2").arg(size.width()).arg(size.height()));
        front.resize(size);
    } else if (one_in(2)) {
        trace(front, "close button");
        front.close();
    }
}

void hands::work_on(QWidget &front)
{
    if (auto *box = qobject_cast<QMessageBox *>(&front))
        return press(front, box->button(QMessageBox::Yes) ? Qt::Key_Y : Qt::Key_Return);
    QWidget *field = front.focusWidget();
    const QAbstractButton *save = save_button_of(front);
    // Without a save button chance takes over far more often, since there is no entry to complete.
    if (!field || one_in(save ? 20 : 2) || qobject_cast<QFileDialog *>(&front))
        return act_on(front);
    if (!save)
        return press(front, Qt::Key_Return); // takes what a list proposes
    const auto *grid = around<datawindow>(field);
    const bool at_button = qobject_cast<QAbstractButton *>(field);
    // An empty grid gets a row. One that has rows gets another at the first visit to this window,
    // unless it holds changes already. The exchange remembers the window as it asks: at first it
    // hands back another one, so a row is added, and next time it hands back this one, so the
    // steps below go on with the fields. It isn't reached while the grid is empty.
    if (grid && (!grid->row_count() || (std::exchange(row_added_in, &front) != &front && !grid->changes())))
        press(front, Qt::ALT | Qt::Key_A);
    else if (field == grid && one_in(2)) // no editor: a refusal points at a cell that can't be typed
        press(front, Qt::ALT | Qt::Key_D);
    else if (at_button && one_in(3)) // or a refused save would be tried for ever
        press(front, Qt::SHIFT | Qt::Key_Backtab);
    else if (at_button || one_in(15))
        press(front, QKeySequence::mnemonic(save->text())[0]);
    else
        fill_field(front, *field);
}

// Dates and passwords stay: no word would fit them.
void hands::fill_field(QWidget &front, QWidget &field)
{
    // A field that isn't a list is read by its property, so that editors of different classes work
    // alike; one without such a property counts as empty. A text such as 2026-11-03 matches the
    // pattern and stays. An echoMode other than 0 means hidden input, and a field without that
    // property gives 0.
    const auto *list = qobject_cast<QComboBox *>(&field);
    const QString text = list ? list->currentText() : field.property("text").toString();
    const bool stays = text.contains(QRegularExpression(R"(\d{4}-\d)")) || field.property("echoMode").toInt();
    if (!stays && (text.isEmpty() || text == "0" || one_in(6))) {
        // Selects the old text, so that the word replaces it instead of being added to it.
        press(front, Qt::CTRL | Qt::Key_A);
        if (!type(front, fitting_word(&field)))
            return;
    }
    press(front, Qt::Key_Return);
}

void hands::press(QWidget &front, QKeyCombination keys)
{
    trace(front, QKeySequence(keys).toString());
    // The key goes to the window and not to the field, so that shortcuts and the focus take part
    // as with a real keyboard. The window must have been shown, or it has no handle.
    QTest::keyClick(front.windowHandle(), keys.key(), keys.keyboardModifiers());
}

void hands::press_any_key(QWidget &front)
{
    using namespace Qt;
    // Return and Tab stand twice to be picked more often than Down.
    static const QList<QKeyCombination> usual{Key_Return, Key_Return, Key_Tab, Key_Tab, Key_Down};
    // clang-format off
    static const QList<QKeyCombination> rare{
        Key_Up, Key_Left, Key_Right, Key_Home, Key_End, Key_PageUp, Key_PageDown,
        Key_Space, Key_Backspace, Key_Delete, Key_Insert, Key_Escape, Key_F1, Key_F2, Key_F4, Key_F5,
        Key_0, Key_1, Key_7, Key_Minus, Key_Period, Key_X, SHIFT | Key_Backtab, ALT | Key_Down,
        CTRL | Key_A, CTRL | Key_C, CTRL | Key_V, CTRL | Key_Z, CTRL | Key_Tab};
    // clang-format on
    press(front, any_of(one_in(2) ? usual : rare));
}

void hands::press_a_letter_of(QWidget &front)
{
    QList<QKeySequence> letters;
    for (const QWidget *each : widgets_in_sight(front)) {
        // Turns a label such as 保存(&S) into Alt+S. Widgets without a text, or without a letter in
        // it, give an empty sequence and are left out.
        const QKeySequence letter = QKeySequence::mnemonic(each->property("text").toString());
        if (!letter.isEmpty() && (letter != QKeySequence("Alt+C") || one_in(4))) // closing ends the visit too early
            letters.append(letter);
    }
    if (!letters.isEmpty())
        press(front, any_of(letters)[0]);
}

QString hands::fitting_word(const QWidget *field)
{
    if (const auto *list = qobject_cast<const QComboBox *>(field); list && list->count() > 0 && !one_in(8))
        return list->itemText(below(list->count()));
    // A number below 2000, or the same with two decimals: 1234 becomes 1234 or 12.34.
    return QString::number(below(2000) / (one_in(2) ? 1.0 : 100.0));
}

// None has a slash, so that none names a file outside the working folder.
QString hands::any_word(const QWidget *field)
{
    // clang-format off
    static const QStringList odd{
        "", " ", "0", "-3", "0.000001", "99999999", "1,000", "1。5", "95%", "--", "'", "\"", "%", "_",
        "新名称", "小麦", "粮", "A-102", "6901234567001", "2024-02-29", "<b>", QString(90, u'长')};
    // clang-format on
    return one_in(4) ? any_of(odd) : fitting_word(field).left(one_in(4) ? 1 : -1);
}

// False when the window went meanwhile.
bool hands::type(QWidget &front, const QString &word)
{
    // Turns null when the window is deleted while the word is handled, where a plain pointer would
    // dangle.
    const QPointer<QWidget> still_there = &front;
    QInputMethodEvent typed;
    typed.setCommitString(word);
    trace(front, "type " + word);
    // The word arrives in one piece as from an input method, so Chinese text needs no keys. The
    // window must have a field with the focus, which both callers have checked.
    QApplication::sendEvent(front.focusWidget(), &typed);
    return still_there && front.isVisible();
}

void hands::type_a_word(QWidget &front)
{
    // The focus may lie in another window, such as one that has just opened, and then nothing is
    // typed.
    QWidget *field = QApplication::focusWidget();
    if (field && field->window() == &front && type(front, any_word(field)) && !one_in(3))
        press(front, Qt::Key_Return);
}

void hands::click(QWidget &front)
{
    const QWidget *target = any_of(widgets_in_sight(front));
    // The first rows of a grid are those that exist.
    const QPoint inside(below(target->width() + 1), below(std::min(target->height(), one_in(2) ? 90 : 900) + 1));
    // A widget can reach beyond the part of the window that shows it, as in a scrolled area, so
    // the point may fall outside; such a click is dropped without a trace.
    const QPoint at = target->mapTo(&front, inside);
    if (!front.rect().contains(at))
        return;
    const bool twice = one_in(3);
    trace(front, QString("%1 %2 at %3, %4")
                     .arg(twice ? "double click" : "click", target->metaObject()->className())
                     .arg(at.x())
                     .arg(at.y()));
    // The pointer moves there first, so that the widget sees it arrive before the button goes
    // down.
    QTest::mouseMove(front.windowHandle(), at);
    if (twice)
        QTest::mouseDClick(front.windowHandle(), Qt::LeftButton, {}, at);
    else
        QTest::mouseClick(front.windowHandle(), Qt::LeftButton, {}, at);
}
