#include "runtime/window/drop_down.h"

#include "runtime/window/keys.h"
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>

std::optional<QString> listed_text(const QStringList &listed, const QString &typed)
{
    if (typed.isEmpty() || listed.contains(typed))
        return typed;
    const QStringList matching = listed.filter(typed.trimmed(), Qt::CaseInsensitive);
    return matching.size() == 1 ? std::optional(matching.first()) : std::nullopt;
}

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
    for (QObject *each : std::initializer_list<QObject *>{this, lineEdit(), matching.viewport()})
        each->installEventFilter(this);
}

void drop_down::choose(const QString &name)
{
    hidePopup();
    const int index = findText(name);
    if (index < 0)
        return;
    setCurrentIndex(index);
    input().setModified(false); // its blanks belong to it
    emit activated(index);
}

void drop_down::suggest(const QString &typed)
{
    choosing = whole = false;
    changed = true;
    const QStringList found = typed.isEmpty() ? QStringList() : items.stringList().filter(typed, Qt::CaseInsensitive);
    matching.offer(found == QStringList(typed) ? QStringList() : found);
}

// Qt's own list would take the keyboard and look there for what is typed, and Enter would take the nearest name.
void drop_down::showPopup()
{
    const bool was_open = whole && matching.isVisible();
    close_list();
    show_name(text());
    if (was_open)
        return;
    whole = true;
    choosing = false;
    opened_over = text();
    matching.offer(items.stringList(), text().isEmpty() ? itemText(0) : text());
}

void drop_down::hidePopup()
{
    whole = false;
    matching.hide();
}

void drop_down::show_name(const QString &name)
{
    if (name != text())
        setEditText(name);
    const bool half_typed = name != last && findText(name) < 0;
    if (name != last) // or he may have typed the same again, which counts
        input().setModified(half_typed);
    if (!half_typed) // or he goes on with it
        input().offer();
}

// Escape gives back the name before, also after a click beside the list, which only hides it. Whichever other way he
// leaves the list, he takes the marked line: by Enter or a blank, by Tab, Alt with a letter or a click elsewhere.
void drop_down::close_list(bool by_escape)
{
    if (is_moved() && !by_escape)
        return choose(text());
    if (whole && by_escape)
        show_name(opened_over);
    hidePopup();
}

bool drop_down::use_list(const QKeyEvent &key)
{
    const bool arrow = key.key() == Qt::Key_Up || key.key() == Qt::Key_Down;
    if (arrow && key.modifiers() & Qt::AltModifier) {
        showPopup();
        return true;
    }
    const bool escapes = key.key() == Qt::Key_Escape;
    if (!matching.isVisible() && !(escapes && is_moved())) {
        close_list();
        return false;
    }
    // An empty field's list opens with its first line marked.
    const QString shown = text().isEmpty() ? matching.currentIndex().data().toString() : text();
    const int page = suggestions::most_rows - 1, all = items.rowCount();
    const QHash<int, int> steps{{Qt::Key_Up, -1},        {Qt::Key_Down, 1},        {Qt::Key_Home, -all},
                                {Qt::Key_PageUp, -page}, {Qt::Key_PageDown, page}, {Qt::Key_End, all}};
    if (whole && steps.contains(key.key())) {
        show_name(matching.step(steps[key.key()]));
    } else if (arrow) {
        setEditText(matching.step(steps[key.key()]));
    } else if (escapes) {
        close_list(true);
    } else if (whole && (key.key() == Qt::Key_Space || (is_enter(key) && findText(shown) >= 0))) {
        choose(shown);
    } else {
        return false;
    }
    return true;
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
    last = opened_over = text;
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
    if (!commit(false))
        return false;
    input().text_accepted();
    return true;
}

bool drop_down::commit(bool by_enter)
{
    close_list();
    std::optional<QString> entered = name();
    if (closed && (hasFocus() || entered != last))
        withdraw_refusal(*this);
    if (closed && entered != last) // which may be listed no longer
        entered = entered->isEmpty() ? last : listed_text(items.stringList(), *entered);
    if (!entered) {
        refuse(input(), not_listed(name()));
        return false;
    }
    if (*entered != text())
        setEditText(*entered);
    if (text() == last)
        return true;
    changed = true;
    last = text();
    emit committed(last, by_enter);
    return true;
}

// Whoever opens the list and holds the button down takes the line where he lets it go. A click that slips is no drag.
bool drop_down::eventFilter(QObject *watched, QEvent *event)
{
    const auto *mouse = dynamic_cast<QMouseEvent *>(event);
    if (!mouse)
        return QComboBox::eventFilter(watched, event);
    const QPoint at = mouse->globalPosition().toPoint(), place = matching.viewport()->mapFromGlobal(at);
    if (event->type() == QEvent::MouseButtonPress) {
        pressed_at = at;
        if (closed && watched == lineEdit())
            showPopup();
    }
    const bool drags =
        (at - pressed_at).manhattanLength() > QApplication::startDragDistance() && (closed || watched != lineEdit());
    if ((drags || watched == matching.viewport()) && matching.isVisible()
        && matching.viewport()->rect().contains(place)) {
        if (event->type() == QEvent::MouseButtonRelease)
            choose(matching.indexAt(place).data().toString());
        else if (whole && mouse->buttons()) // one that only lies over the list chooses nothing
            matching.setCurrentIndex(matching.indexAt(place));
    }
    return QComboBox::eventFilter(watched, event);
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

bool drop_down::focusNextPrevChild(bool next)
{
    return (closed && !commit(false)) || QComboBox::focusNextPrevChild(next);
}

void drop_down::keyPressEvent(QKeyEvent *event)
{
    if (use_list(*event))
        return;
    if (is_enter(*event)) {
        if (commit(true))
            event->ignore(); // the window goes on to the next field
        return;
    }
    if (closed && event->key() == Qt::Key_Escape && text() != last) {
        withdraw_refusal(*this);
        return show_name(last);
    }
    const bool types = input().isModified() && !text().isEmpty();
    if (closed && !types)
        switch (event->key()) { // as in a list without a text field
        case Qt::Key_Space:
            return showPopup();
        case Qt::Key_Home:
            return choose(itemText(0));
        case Qt::Key_End:
            return choose(itemText(count() - 1));
        }
    const bool arrow = event->key() == Qt::Key_Down || event->key() == Qt::Key_Up;
    const bool page = event->key() == Qt::Key_PageDown || event->key() == Qt::Key_PageUp;
    choosing |= (arrow || page) && text().isEmpty();
    if ((arrow || page) && (closed ? types : keeps_name && !choosing))
        event->accept(); // it was meant for the lines or the list before, and would put another name here
    else
        QComboBox::keyPressEvent(event);
}
