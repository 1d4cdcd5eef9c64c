// The current cell of a datawindow: its editor, what is typed there, and how the cursor moves on.
#include "runtime/datawindow/datawindow.h"

#include "runtime/value/typed_number.h"
#include <QScrollBar>

bool datawindow::is_editable(int in_row, int index) const
{
    const object &shown = cells()[size_t(index)];
    return shown.kind == object_kind::column && shown.edit != edit_style::none && is_visible(shown, in_row)
           && (shown.locked.isEmpty() || !expression::is_true(evaluate(shown.locked, in_row)));
}

int datawindow::first_editable(int in_row) const
{
    int passed = -1;
    for (int at = 0; at < int(cells().size()); ++at) {
        if (!is_editable(in_row, at))
            continue;
        if (!is_passed_over(in_row, at))
            return at;
        passed = at;
    }
    return passed;
}

int datawindow::cell_to_begin() const
{
    const int first = first_editable(row);
    if (!waits)
        return cell_before < 0 ? first : -1; // or the keys lead back, see pass_focus_on()
    if (first < 0)
        return first;
    // In an empty row that the operator added, nothing can be typed over.
    const bool added = status(row) == row_status::fresh || status(row) == row_status::filled;
    return added && get(row, cells()[size_t(first)].name).is_blank() ? first : -1;
}

bool datawindow::asks_for_cell()
{
    if (!waits || cell >= 0)
        return false;
    const QString way_in = row < 0 || first_editable(row) < 0 ? "" : "请先用上下键或鼠标进入要修改的一格；";
    say_why(line, way_in + "要添加内容，请先增加一行。");
    return true;
}

QString datawindow::current_column() const { return name_at({row, cell}); }

QWidget *datawindow::editor_for(int index)
{
    if (row < 0 || index < 0 || !is_editable(row, index))
        return nullptr;
    switch (cells()[size_t(index)].edit) {
    case edit_style::text:
        return &line;
    case edit_style::list:
        return &choice;
    default:
        return nullptr; // a check mark has no text to edit
    }
}

line_edit &datawindow::input() { return editor == &line ? line : choice.input(); }

void datawindow::load_editor()
{
    QWidget *wanted = editor_for(cell);
    const bool focused = editor && editor->hasFocus();
    if (editor && editor != wanted) {
        QWidget *left = std::exchange(editor, nullptr);
        if (focused)
            setFocus(Qt::OtherFocusReason); // or hiding it would send the focus out
        left->hide();
    }
    if (!wanted)
        return;
    const object &field = cells()[size_t(cell)];
    const bool typing = editor == wanted && loaded_row == &at(row, 0) && input().text() != loaded;
    editor = wanted;
    if (!typing) {
        const value held = get(row, field.name);
        const QString text = field.takes_dates() ? formatted(held, field.format) : held.text();
        const bool replaces = input().text() != text;
        if (editor == &line) {
            line.holds = field.takes_numbers() ? line_edit::content::number : line_edit::content::text;
            line.setAlignment(field.align | Qt::AlignVCenter);
            if (replaces)
                line.setText(text);
        } else {
            choice.set_items(offered(field.name));
            choice.set_text(text);
        }
        if (replaces)
            input().offer();
        if (loaded_row != &at(row, 0))
            input().setModified(false); // what was typed belonged to the row before
        loaded = text;
        loaded_row = &at(row, 0);
    }
    editor->setGeometry(place_of(row, cell).toRect().adjusted(0, 0, -1, -1));
    editor->show();
    if ((focused || hasFocus()) && !editor->hasFocus())
        editor->setFocus(Qt::OtherFocusReason);
}

// Returns nullopt for a text that the cell can't take.
static std::optional<value> value_for(const object &field, const QString &typed)
{
    if (!field.takes_numbers() && !field.takes_dates())
        return typed.isEmpty() && !field.format.isEmpty() ? value() : value(typed);
    if (typed.trimmed().isEmpty())
        return value();
    const value read = field.takes_numbers() ? value(typed_number(typed)) : value(parse_moment(typed));
    return read.is_null() ? std::nullopt : std::optional(read);
}

static QString refusal_of(const object &field, const QString &typed)
{
    if (field.closed)
        return not_listed(typed);
    return field.takes_numbers() ? no_number(typed) : no_date(typed);
}

bool datawindow::accept_text()
{
    if (!editor || row < 0 || loaded_row != &at(row, 0))
        return true;
    choice.hidePopup();
    const QString typed = editor == &line ? typed_over(loaded, line.text()) : choice.name();
    const bool edited = input().isModified();
    if (edited)
        left_by_enter = {};
    if (input().text() != typed)
        input().setText(typed);
    input().text_accepted();
    if (typed == loaded) {
        withdraw_refusal(*this);
        if (edited)
            emit item_retyped(row, current_column());
        return true;
    }
    const object &field = cells()[size_t(cell)];
    const std::optional<value> entered =
        field.closed ? listed_text(offered(field.name), typed) : value_for(field, typed);
    if (!entered) {
        refuse(input(), refusal_of(field, typed));
        return false;
    }
    withdraw_refusal(*this);
    loaded = typed; // one entered value runs its column's rule once
    emit item_changing(row, field.name);
    const int in_row = row;
    set(in_row, field.name, *entered);
    emit item_changed(in_row, field.name);
    loaded_row = nullptr; // the rule may have written into this very cell
    load_editor();
    return true;
}

void datawindow::go_to(int to_row, const QString &column)
{
    int to_cell = cell;
    for (int each = 0; each < int(cells().size()); ++each)
        if (cells()[size_t(each)].name == column)
            to_cell = each;
    move_to(to_row, to_cell);
}

// Of a cell that is larger than the room, its beginning is shown.
static void scroll_into_sight(QScrollBar &bar, double begin, double end, int room)
{
    bar.setValue(std::min(std::max(bar.value(), int(end) - room + 1), int(begin)));
}

void datawindow::scroll_to_row()
{
    row_moved = false;
    if (row < 0)
        return;
    const flow &strips = laid_out();
    const strip around = strips[strips.of_row(row)];
    const double top = row == 0 ? 0 : around.top; // the first row comes with the headings of its groups
    scroll_into_sight(*verticalScrollBar(), top, around.top + around.height, viewport()->height());
}

void datawindow::move_to(int to_row, int to_cell)
{
    if (!accept_text())
        return;
    withdraw_refusal(*this);
    left_by_enter = {};
    const int from_row = row, from_cell = std::exchange(cell, to_cell);
    set_current_row(to_row);
    if (row < 0)
        return lay_out();
    lay_out();
    if (is_grid() && cell >= 0) // highlights the column's heading
        heading.selectionModel()->select(headings.index(0, cell), QItemSelectionModel::ClearAndSelect);
    scroll_to_row();
    if (cell >= 0) {
        QScrollBar *right = horizontalScrollBar();
        const QRectF place = place_of(row, cell).translated(right->value(), 0);
        scroll_into_sight(*right, place.left(), place.right(), viewport()->width());
    }
    if (editor)
        input().offer();
    announce_row();
    if (row != from_row || cell != from_cell)
        emit cell_entered(row, current_column());
}

void datawindow::move_on(int step, bool by_tab)
{
    if (!accept_text())
        return;
    // Who is in no cell yet means a new row by Tab, where that adds one.
    if (by_tab && step > 0 && waits && cell < 0 && passes_end(by_tab))
        return;
    const int count = int(cells().size());
    const int first = step > 0 ? 0 : count - 1;
    for (int to_row = row, to_cell = cell + step; to_row >= 0 && to_row < row_count(); to_row += step, to_cell = first)
        for (; to_cell >= 0 && to_cell < count; to_cell += step)
            if (is_editable(to_row, to_cell) && (to_row == row || !is_passed_over(to_row, to_cell)))
                return move_to(to_row, to_cell);
    if (step < 0 || !passes_end(by_tab))
        leave(step > 0);
}

bool datawindow::passes_end(bool by_tab)
{
    const int rows_before = row_count();
    emit end_passed(by_tab);
    return row_count() != rows_before;
}

// Qt would go on from the editor, whose place in the order of the fields is not the grid's.
void datawindow::leave(bool forward)
{
    if (QWidget *next = field_beside(*this, forward))
        next->setFocus(forward ? Qt::TabFocusReason : Qt::BacktabFocusReason);
}

// No cell is current then, or the key that deletes would empty one.
void datawindow::select_row(int to_row)
{
    if (first_editable(to_row) >= 0) {
        waits = true;
        cell_before = cell >= 0 ? cell : cell_before;
    }
    move_to(to_row, -1);
}

void datawindow::move_rows(int step)
{
    // Without a current cell, first into the row that is shown as the current one.
    const bool comes_back = cell < 0 && cell_before >= 0 && is_editable(row, cell_before);
    const int to_row = comes_back ? row : std::clamp(row + step, 0, row_count() - 1);
    const int kept = comes_back ? cell_before : cell;
    move_to(to_row, kept < 0 || passes_over ? first_editable(to_row) : kept);
}
