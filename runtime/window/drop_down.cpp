#include "runtime/window/drop_down.h"

#include "runtime/window/keys.h"
#include <QKeyEvent>
#include <QLineEdit>

drop_down::drop_down(QWidget *parent) : QComboBox(parent)
{
    setModel(&items);
    setLineEdit(new line_edit);
    setInsertPolicy(NoInsert);
    setCompleter(nullptr);
    matching.setParent(lineEdit(), matching.windowFlags()); // style sheets pass over a frame right in a combo box
    setMinimumContentsLength(8);
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    connect(this, &QComboBox::activated, this, [this] {
        commit(false);
        if (hasFocus()) // Qt finds a typed name in the list only when the focus leaves
            input().offer();
    });
    connect(lineEdit(), &QLineEdit::textEdited, this, &drop_down::suggest);
    connect(&matching, &QListView::clicked, this, [this](const QModelIndex &chosen) {
        matching.hide();
        setCurrentIndex(findText(chosen.data().toString()));
        emit activated(currentIndex());
    });
}

void drop_down::suggest(const QString &typed)
{
    choosing = false;
    changed = true;
    const QStringList found = typed.isEmpty() ? QStringList() : items.stringList().filter(typed, Qt::CaseInsensitive);
    matching.offer(found == QStringList(typed) ? QStringList() : found);
}

void drop_down::showPopup()
{
    matching.hide();
    view()->setMinimumWidth(width_for(items.stringList(), *view()));
    QComboBox::showPopup();
}

void drop_down::hidePopup()
{
    const bool was_open = view()->isVisible();
    QComboBox::hidePopup();
    choosing &= !was_open;
    if (was_open && !input().isModified()) // or he goes on with what he has begun to type
        input().offer();
}

void drop_down::set_items(const QStringList &texts)
{
    if (texts == items.stringList())
        return; // what is selected in the field stays selected
    const QString kept = text();
    const bool typed = lineEdit()->isModified();
    const QSignalBlocker quiet(this);
    items.setStringList(texts);
    setCurrentIndex(int(texts.indexOf(kept))); // or Down in an empty field would skip the first
    setEditText(kept);
    lineEdit()->setModified(typed);
}

void drop_down::set_text(const QString &text)
{
    last = text;
    choosing &= hasFocus(); // whoever walks the list with the arrow keys goes on, though each name opens something
    if (text == currentText())
        return;
    matching.hide();
    const QSignalBlocker quiet(this);
    setCurrentIndex(findText(text, Qt::MatchExactly | Qt::MatchCaseSensitive));
    setEditText(text);
}

// A listed name keeps its blanks where it was chosen, or where no other looks the same.
QString drop_down::name() const
{
    const QStringList listed = items.stringList();
    const QString bare = typed_over(last, text());
    return !lineEdit()->isModified() || (listed.contains(text()) && !listed.contains(bare)) ? text() : bare;
}

bool drop_down::accept_text()
{
    commit(false);
    input().text_accepted();
    return true;
}

void drop_down::commit(bool by_enter)
{
    matching.hide();
    if (const QString entered = name(); entered != text())
        setEditText(entered);
    if (text() == last)
        return;
    changed = true;
    last = text();
    emit committed(last, by_enter);
}

void drop_down::focusInEvent(QFocusEvent *event)
{
    QComboBox::focusInEvent(event);
    if (is_operators_move(*event)) {
        input().setModified(false);
        input().offer();
        changed = choosing = false;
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
    if (is_enter(*event)) {
        commit(true);
        event->ignore(); // the window goes on to the next field
        return;
    }
    const bool arrow = event->key() == Qt::Key_Down || event->key() == Qt::Key_Up;
    const bool page = event->key() == Qt::Key_PageDown || event->key() == Qt::Key_PageUp;
    const bool opens_list = event->modifiers() & Qt::AltModifier;
    choosing |= text().isEmpty();
    if (matching.isVisible() && arrow && !opens_list)
        setEditText(matching.step(event->key() == Qt::Key_Down ? 1 : -1));
    else if (keeps_name && (arrow || page) && !opens_list && !choosing)
        event->accept(); // it was meant for the lines or the list before, and would put another name here
    else if (matching.isVisible() && event->key() == Qt::Key_Escape)
        matching.hide();
    else
        QComboBox::keyPressEvent(event);
}
