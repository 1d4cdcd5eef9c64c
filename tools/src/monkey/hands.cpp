#include "monkey/hands.h"

#include "runtime/window/window.h"
#include <QComboBox>
#include <QFileDialog>
#include <QMessageBox>
#include <QTest>

void trace(const QWidget &front, const QString &action)
{
    const auto *named = qobject_cast<const window *>(&front);
    const auto *box = qobject_cast<const QMessageBox *>(&front);
    const QString name = named ? named->class_name() : box ? box->text().simplified() : front.metaObject()->className();
    printf("%s: %s\n", qPrintable(name), qPrintable(action));
}

static QList<QWidget *> widgets_in_sight(QWidget &front)
{
    QList<QWidget *> all{&front};
    for (QWidget *each : front.findChildren<QWidget *>())
        if (each->isVisible() && each->window() == &front && !each->size().isEmpty())
            all.append(each);
    return all;
}

// Random keys in a file dialog could reach any file, and delete it.
static void answer_file_dialog(QFileDialog &dialog, bool cancels, int number)
{
    trace(dialog, cancels ? "cancel" : "choose a file");
    if (cancels || dialog.acceptMode() == QFileDialog::AcceptOpen)
        return dialog.reject();
    dialog.setDirectory(QDir::current());
    dialog.findChild<QLineEdit *>("fileNameEdit")->setText(QString("file%1").arg(number));
    static_cast<QDialog &>(dialog).accept();
}

void hands::act_on(QWidget &front)
{
    if (auto *files = qobject_cast<QFileDialog *>(&front))
        return answer_file_dialog(*files, one_in(3), below(20));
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
        const QSize size(200 + below(1200), 150 + below(650));
        trace(front, QString("size %1 x %2").arg(size.width()).arg(size.height()));
        front.resize(size);
    } else if (one_in(2)) {
        trace(front, "close button");
        front.close();
    }
}

void hands::press(QWidget &front, QKeyCombination keys)
{
    trace(front, QKeySequence(keys).toString());
    QTest::keyClick(front.windowHandle(), keys.key(), keys.keyboardModifiers());
}

void hands::press_any_key(QWidget &front)
{
    using namespace Qt;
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
        const QKeySequence letter = QKeySequence::mnemonic(each->property("text").toString());
        if (!letter.isEmpty() && (letter != QKeySequence("Alt+C") || one_in(4))) // closing ends the visit too early
            letters.append(letter);
    }
    if (!letters.isEmpty())
        press(front, any_of(letters)[0]);
}

// None has a slash, so that none names a file outside the working folder.
QString hands::word_for(const QWidget *field)
{
    // clang-format off
    static const QStringList odd{
        "", " ", "0", "-3", "0.000001", "99999999", "1,000", "1。5", "95%", "--", "'", "\"", "%", "_",
        "新名称", "小麦", "粮", "A-102", "6901234567001", "2024-02-29", "<b>", QString(90, u'长')};
    // clang-format on
    const auto *list = qobject_cast<const QComboBox *>(field);
    if (one_in(4))
        return any_of(odd);
    if (list && list->count() > 0)
        return list->itemText(below(list->count())).left(one_in(4) ? 1 : -1);
    return QString::number(below(2000) / (one_in(2) ? 1.0 : 100.0));
}

void hands::type_a_word(QWidget &front)
{
    QWidget *field = QApplication::focusWidget();
    if (!field || field->window() != &front)
        return;
    QInputMethodEvent typed;
    typed.setCommitString(word_for(field));
    trace(front, "type " + typed.commitString());
    const QPointer<QWidget> still_there = &front;
    QApplication::sendEvent(field, &typed);
    if (still_there && front.isVisible() && !one_in(3))
        press(front, Qt::Key_Return);
}

void hands::click(QWidget &front)
{
    const QWidget *target = any_of(widgets_in_sight(front));
    // The first rows of a grid are those that exist.
    const QPoint inside(below(target->width() + 1), below(std::min(target->height(), one_in(2) ? 90 : 900) + 1));
    const QPoint at = target->mapTo(&front, inside);
    if (!front.rect().contains(at))
        return;
    const bool twice = one_in(3);
    trace(front, QString("%1 %2 at %3, %4")
                     .arg(twice ? "double click" : "click", target->metaObject()->className())
                     .arg(at.x())
                     .arg(at.y()));
    QTest::mouseMove(front.windowHandle(), at);
    if (twice)
        QTest::mouseDClick(front.windowHandle(), Qt::LeftButton, {}, at);
    else
        QTest::mouseClick(front.windowHandle(), Qt::LeftButton, {}, at);
}
