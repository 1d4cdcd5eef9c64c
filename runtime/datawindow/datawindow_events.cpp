// What keys, mouse and focus do in a datawindow.
#include "runtime/datawindow/datawindow.h"

#include "runtime/window/keys.h"
#include "runtime/window/number_field.h"
#include <QKeyEvent>
#include <QScrollBar>
#include <QSettings>
#include <QWindow>

bool datawindow::toggle_check_mark()
{
    if (cell < 0 || row < 0 || !is_editable(row, cell) || cells()[size_t(cell)].edit != edit_style::check)
        return false;
    set(row, current_column(), text(row, current_column()) == "Y" ? "N" : "Y");
    emit item_changed(row, current_column());
    return true;
}

bool datawindow::move_in_list(int key)
{
    if (editor)
        return false;
    QScrollBar *across = horizontalScrollBar();
    if (key == Qt::Key_Home || key == Qt::Key_End)
        move_to(key == Qt::Key_Home ? 0 : row_count() - 1, cell);
    else
        across->setValue(across->value() + (key == Qt::Key_Left ? -1 : 1) * across->pageStep() / 4);
    return true;
}

bool datawindow::handle_key(QKeyEvent *event)
{
    if (editor == &choice && choice.use_list(*event))
        return true;
    switch (event->key()) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        if (event->key() == Qt::Key_Backtab || !tab_ends_row || (cell >= 0 && row < row_count() - 1))
            move_on(event->key() == Qt::Key_Tab ? 1 : -1, true);
        else if (accept_text())
            emit end_passed(true);
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter: {
        const bool typed = editor && (input().text() != loaded || input().isModified());
        if (!accept_text())
            return true;
        const int from_row = row, from_cell = cell;
        emit enter_pressed(row, current_column());
        if (row == from_row && cell == from_cell && isVisible() && !asks_for_cell()) // nobody moved the cursor
            move_on(1, false);
        left_by_enter = typed ? hit{from_row, from_cell} : hit{};
        return true;
    }
    case Qt::Key_Up:
    case Qt::Key_Down:
        move_rows(event->key() == Qt::Key_Up ? -1 : 1);
        return true;
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        move_rows((event->key() == Qt::Key_PageUp ? -1 : 1) * std::max(1, viewport()->height() / 28 - 1));
        return true;
    case Qt::Key_Home:
    case Qt::Key_End:
    case Qt::Key_Left:
    case Qt::Key_Right:
        return move_in_list(event->key());
    case Qt::Key_Escape:
        if (!editor)
            return false;
        if (input().text() == loaded && !input().isModified()) {
            if (left_by_enter.row < 0)
                return false;
            move_to(left_by_enter.row, left_by_enter.cell);
            return true;
        }
        input().setText(loaded); // back to what stood there
        input().offer();
        left_by_enter = {};
        withdraw_refusal(*this);
        return true;
    case Qt::Key_Space:
        return toggle_check_mark();
    default:
        return is_typing(*event) && asks_for_cell();
    }
}

bool datawindow::event(QEvent *event)
{
    // Tab belongs to the cells, not to the window's fields.
    if (event->type() == QEvent::KeyPress) {
        auto *key = static_cast<QKeyEvent *>(event);
        if ((key->key() == Qt::Key_Tab || key->key() == Qt::Key_Backtab) && handle_key(key))
            return true;
    }
    const bool handled = QAbstractScrollArea::event(event);
    // Not in focusInEvent(): after that Qt gives the input method this widget's place, and its candidates would
    // cover the first row.
    if (event->type() == QEvent::FocusIn)
        pass_focus_on(static_cast<QFocusEvent *>(event)->reason());
    return handled;
}

void datawindow::keyPressEvent(QKeyEvent *event)
{
    const bool needs_row = tab_ends_row && (is_enter(*event) || is_typing(*event));
    if (row >= 0 ? handle_key(event) : needs_row && asks_for_cell())
        return;
    event->ignore();
}

void datawindow::showEvent(QShowEvent *event)
{
    QAbstractScrollArea::showEvent(event);
    if (QWindow *whole = window()->windowHandle())
        whole->installEventFilter(this); // it gets a press before the focus moves
}

static QPoint place_of_press(const QEvent *event, const QWidget &within)
{
    return within.mapFromGlobal(static_cast<const QMouseEvent *>(event)->globalPosition()).toPoint();
}

// Whoever presses a scroll bar or a heading only looks, and types on in the cell, the amount or the memo where he was.
// From a date or a list the focus comes here: arrow keys that are meant for the rows would choose another one there.
void datawindow::keep_cursor(const QEvent *press)
{
    const QPoint at = place_of_press(press, *viewport());
    const bool on_rows = at.y() >= 0 && at.y() < viewport()->height() && at.x() < viewport()->width();
    QWidget *typing = window()->focusWidget();
    QLineEdit *text = line_of(typing);
    const bool keeps = !on_rows && text && (isAncestorOf(text) || (text == typing && text->objectName() != "cell"));
    setFocusPolicy(keeps ? Qt::TabFocus : Qt::StrongFocus);
    if (!keeps || !rect().contains(place_of_press(press, *this)))
        return;
    // A number counts in the total that he looks at. A name may be half typed.
    if (auto *amount = qobject_cast<number_field *>(text)) {
        amount->accept_text();
    } else if (text == &line && line.holds == line_edit::content::number) {
        const bool typed = line.isModified();
        accept_text();
        line.setModified(typed); // Enter still leaves it as one that Escape leads back to
    }
    if (auto *field = qobject_cast<line_edit *>(text))
        field->note_look_away();
    emit clicked(-1, {});
}

bool datawindow::eventFilter(QObject *watched, QEvent *event)
{
    if (watched->isWindowType()) {
        if (event->type() == QEvent::MouseButtonPress) {
            aimed = hit_at(place_of_press(event, *viewport()));
            aimed_row = aimed->row < 0 ? nullptr : &at(aimed->row, 0);
            if (focusPolicy() != Qt::NoFocus)
                keep_cursor(event);
        }
        return false;
    }
    // Widths are stored once the column's edge is let go: each write waits for the disk.
    if (event->type() == QEvent::MouseButtonRelease && std::exchange(is_dragging, false))
        QSettings().setValue("columns/" + shown().name, dragged);
    if (watched == numbers && event->type() == QEvent::MouseButtonPress) {
        const QPoint at = place_of_press(event, *viewport());
        const std::optional<hit> found = pressed_on(at);
        if (found && found->row >= 0 && at.y() >= 0 && at.y() < viewport()->height()) {
            select_row(found->row);
            emit clicked(found->row, {});
        }
        return false;
    }
    if (watched == save_button && event->type() == QEvent::KeyPress) {
        const int key = static_cast<QKeyEvent *>(event)->key();
        if (key == Qt::Key_Tab)
            emit end_passed(true);
        else if (key == Qt::Key_Escape && left_by_enter.row >= 0)
            setFocus(Qt::BacktabFocusReason);
        else
            return false;
        return true;
    }
    // Check the editor first: during destruction it is null, and `choice` may be gone.
    if (!editor || (watched != editor && watched != choice.lineEdit()))
        return QAbstractScrollArea::eventFilter(watched, event);
    switch (event->type()) {
    case QEvent::KeyPress:
        return watched == editor && handle_key(static_cast<QKeyEvent *>(event));
    // The editor covers the current cell, so it gets the clicks on that cell.
    case QEvent::MouseButtonPress:
        missed = watched == &choice;
        emit clicked(row, current_column());
        return false;
    case QEvent::MouseButtonDblClick:
        if (!missed && accept_text())
            emit double_clicked(row, current_column());
        return false;
    case QEvent::FocusOut: {
        if (watched == editor && is_operators_move(*static_cast<QFocusEvent *>(event)))
            accept_text();
        return false;
    }
    default:
        return false;
    }
}

void datawindow::pass_focus_on(Qt::FocusReason reason)
{
    load_editor();
    if (editor)
        editor->setFocus(reason);
    const bool walked_in = reason == Qt::TabFocusReason || reason == Qt::ShortcutFocusReason;
    const bool by_key = walked_in || reason == Qt::BacktabFocusReason;
    if (by_key && row >= 0 && cell < 0 && cell_before >= 0 && !waits)
        return move_rows(0);
    if (editor && by_key)
        move_to(row, cell);
    else if (editor && reason == Qt::MouseFocusReason) // a click on a heading, say; one on a cell goes there next
        input().offer();
    // Walking into a grid without rows is walking past its end.
    const bool takes_rows =
        std::any_of(cells().begin(), cells().end(), [](const object &each) { return each.edit != edit_style::none; });
    if (row_count() == 0 && takes_rows && walked_in)
        emit end_passed(true);
}

std::optional<datawindow::hit> datawindow::pressed_on(QPoint at)
{
    const std::optional<hit> aim = std::exchange(aimed, {});
    if (!aim) // the press was sent to this widget alone
        return hit_at(at);
    const int now = row_with(aimed_row);
    if (aim->row >= 0 && now < 0)
        return {};
    return hit{now, aim->cell};
}

void datawindow::mousePressEvent(QMouseEvent *event)
{
    if (!accept_text())
        return;
    const std::optional<hit> pressed = pressed_on(event->pos());
    missed = !pressed;
    if (missed)
        return;
    const hit found = *pressed;
    if (found.row >= 0)
        move_to(found.row, found.cell >= 0 ? found.cell : cell);
    else if (editor)
        input().offer();
    if (found.cell >= 0)
        toggle_check_mark();
    emit clicked(found.row, name_at(found));
}

void datawindow::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (missed || !accept_text())
        return;
    const hit found = hit_at(event->pos());
    emit double_clicked(found.row, name_at(found));
}

void datawindow::mouseMoveEvent(QMouseEvent *event)
{
    const hit found = hit_at(event->pos());
    emit pointed_at(found.row, name_at(found));
}
