#include "runtime/window/drop_down.h"

#include "runtime/window/line_edit.h"
#include <QAbstractItemView>
#include <QCompleter>
#include <QKeyEvent>
#include <QLineEdit>

drop_down::drop_down(QWidget *parent) : QComboBox(parent)
{
    setModel(&items);
    setEditable(true);
    setInsertPolicy(NoInsert);
    completer()->setCompletionMode(QCompleter::PopupCompletion);
    completer()->setFilterMode(Qt::MatchContains);
    completer()->popup()->installEventFilter(this);
    setMinimumContentsLength(8);
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    connect(this, &QComboBox::activated, this, [this] { commit(false); });
}

void drop_down::set_items(const QStringList &texts)
{
    if (texts == items.stringList())
        return; // what is selected in the field stays selected
    const QString kept = text();
    const QSignalBlocker quiet(this);
    items.setStringList(texts);
    setEditText(kept);
}

void drop_down::set_text(const QString &text)
{
    last = text;
    if (text == currentText())
        return;
    const QSignalBlocker quiet(this);
    setCurrentIndex(findText(text, Qt::MatchExactly | Qt::MatchCaseSensitive));
    setEditText(text);
}

bool drop_down::accept_text()
{
    commit(false);
    return true;
}

void drop_down::commit(bool by_enter)
{
    if (text() == last)
        return;
    last = text();
    emit committed(last, by_enter);
}

void drop_down::focusInEvent(QFocusEvent *event)
{
    QComboBox::focusInEvent(event);
    if (is_operators_move(*event)) {
        lineEdit()->selectAll();
        emit entered();
    }
}

void drop_down::focusOutEvent(QFocusEvent *event)
{
    QComboBox::focusOutEvent(event);
    if (is_operators_move(*event))
        commit(false);
}

void drop_down::keyPressEvent(QKeyEvent *event)
{
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (enter) {
        commit(true);
        event->ignore(); // the window goes on to the next field
        return;
    }
    QComboBox::keyPressEvent(event);
}

bool drop_down::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != completer()->popup() || event->type() != QEvent::KeyPress)
        return QComboBox::eventFilter(watched, event);
    // With suggestions open, Enter and Tab mean what they mean without them.
    const int key = static_cast<QKeyEvent *>(event)->key();
    if (key != Qt::Key_Return && key != Qt::Key_Enter && key != Qt::Key_Tab && key != Qt::Key_Backtab)
        return false;
    completer()->popup()->hide();
    QCoreApplication::sendEvent(this, event);
    return true;
}
