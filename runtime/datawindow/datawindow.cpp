#include "runtime/datawindow/datawindow.h"

#include <QKeyEvent>
#include <QRegularExpression>
#include <QScrollBar>
#include <QSettings>
#include <QTimer>

namespace {

const QColor selection(0xdc, 0xeb, 0xe0), stripe(0xfa, 0xfa, 0xf8);
constexpr int numbers_width = 30;
const QRegularExpression line_ends(R"([\r\n]+$)");

/// The strips beside and below the viewport, drawn by the datawindow that they belong to.
class margin : public QWidget {
public:
    margin(QWidget *parent, std::function<void(QPainter &)> draw) : QWidget(parent), draw(std::move(draw)) {}

protected:
    void paintEvent(QPaintEvent *) override
    {
        QPainter painter(this);
        draw(painter);
    }

private:
    std::function<void(QPainter &)> draw;
};

}

datawindow::datawindow(const definition &shown, QWidget *parent) : QAbstractScrollArea(parent), datastore(shown)
{
    numbers = new margin(this, [this](QPainter &painter) { paint_numbers(painter); });
    totals = new margin(this, [this](QPainter &painter) { paint_totals(painter); });
    line.setParent(viewport());
    choice.setParent(viewport());
    for (QWidget *each : {static_cast<QWidget *>(&line), static_cast<QWidget *>(&choice)}) {
        each->setObjectName("cell");
        each->setFocusPolicy(Qt::ClickFocus);
        each->hide();
        each->installEventFilter(this);
    }
    choice.lineEdit()->installEventFilter(this);
    viewport()->setMouseTracking(true);
    viewport()->setObjectName("rows");
    setFocusPolicy(Qt::StrongFocus);
    heading.setModel(&headings);
    heading.setHighlightSections(true);
    heading.setStretchLastSection(true);
    heading.setMinimumSectionSize(24);
    connect(&heading, &QHeaderView::sectionResized, this, [this] { data_changed(); });
    connect(&choice, &QComboBox::activated, this, &datawindow::accept_text);
    build_heading();
}

datawindow::~datawindow()
{
    editor = nullptr; // it loses the focus on its way out
    if (!is_grid())
        return;
    QVariantList dragged;
    for (const int width : widths())
        dragged.append(width);
    if (!dragged.isEmpty())
        dragged.last() = 0; // takes what is left, each time anew
    QSettings().setValue("columns/" + shown().name, dragged);
}

void datawindow::use(const definition &shown)
{
    row = cell = -1;
    datastore::use(shown);
    build_heading();
}

const std::vector<object> &datawindow::cells() const
{
    static const std::vector<object> none;
    const band *detail = shown().find_band(band_kind::detail);
    return detail ? detail->objects : none;
}

// Headings

void datawindow::build_heading()
{
    heading.setVisible(is_grid());
    numbers->setVisible(is_grid());
    totals->setVisible(is_grid() && shown().find_band(band_kind::summary));
    const QSignalBlocker quiet(&heading);
    headings.clear();
    const std::vector<object> &columns = columns_of(shown());
    headings.setRowCount(1);
    headings.setColumnCount(int(columns.size()));
    const QVariantList dragged = QSettings().value("columns/" + shown().name).toList();
    const std::vector<int> designed = datastore::widths();
    for (int at = 0; at < int(columns.size()); ++at) {
        const object *title = shown().find(columns[size_t(at)].name + "_t");
        headings.setHeaderData(at, Qt::Horizontal, title ? caption(*title) : QString());
        const int remembered = dragged.size() == int(columns.size()) ? dragged[at].toInt() : 0;
        heading.resizeSection(at, remembered > 0 ? remembered : designed[size_t(at)]);
    }
    data_changed();
}

std::vector<int> datawindow::widths() const
{
    std::vector<int> all = datastore::widths();
    for (size_t at = 0; at < all.size() && int(at) < heading.count(); ++at)
        if (!heading.isSectionHidden(int(at)))
            all[at] = heading.sectionSize(int(at));
    return all;
}

QSize datawindow::sizeHint() const
{
    double width = 2 * frameWidth() + (is_grid() ? numbers_width + 16 : 8), height = 12 * 28 + 64;
    if (is_grid()) {
        width += ruler(*this).width();
    } else {
        height = 16;
        for (const band &each : shown().bands)
            height += each.height / units_down;
        for (const object &each : cells())
            width = std::max(width, (each.place.right() / units_across) + 16);
    }
    return QSize(int(width), int(height)).boundedTo({1300, 600});
}

// Layout and painting

// Sorting or another filter puts a row elsewhere: the cursor stays with it.
void datawindow::follow_row()
{
    const auto is_followed = [this](int each) { return each >= 0 && each < row_count() && &at(each, 0) == followed; };
    if (is_followed(row))
        return;
    int found = 0;
    while (found < row_count() && !is_followed(found))
        ++found;
    follow(found < row_count() ? found : row);
}

void datawindow::follow(int to_row)
{
    row = std::clamp(to_row, std::min(0, row_count() - 1), row_count() - 1);
    const void *cells = row < 0 ? nullptr : &at(row, 0);
    if (std::exchange(followed, cells) == cells)
        return;
    told_of_row = false;
    loaded_row = nullptr; // what was typed went with its row
}

void datawindow::tell_of_row()
{
    if (!std::exchange(told_of_row, true))
        emit row_entered(row);
}

void datawindow::data_changed()
{
    follow_row();
    // Rows are filled cell by cell: one look at the end is enough.
    if (std::exchange(layout_pending, true))
        return;
    QTimer::singleShot(0, this, [this] {
        layout_pending = false;
        lay_out();
        tell_of_row();
    });
}

void datawindow::lay_out()
{
    const int top = is_grid() ? 33 : 0, left = is_grid() ? numbers_width : 0;
    const int bottom = !totals->isHidden() ? 32 : 0;
    setViewportMargins(left, top, 0, bottom);
    const std::vector<object> &columns = columns_of(shown());
    {
        const QSignalBlocker quiet(&heading);
        for (int at = 0; at < int(columns.size()); ++at)
            heading.setSectionHidden(at, !is_visible(columns[size_t(at)]));
    }
    const QRect inner = viewport()->geometry();
    heading.setGeometry(inner.left(), inner.top() - top, inner.width(), top);
    numbers->setGeometry(inner.left() - left, inner.top() - top, left, inner.height() + top + bottom);
    totals->setGeometry(inner.left(), inner.bottom() + 1, inner.width(), bottom);

    const flow strips(*this);
    const double width = is_grid() ? heading.length() : 0;
    verticalScrollBar()->setSingleStep(28);
    verticalScrollBar()->setPageStep(inner.height());
    verticalScrollBar()->setRange(0, std::max(0, int(strips.height()) - inner.height()));
    horizontalScrollBar()->setPageStep(inner.width());
    horizontalScrollBar()->setRange(0, std::max(0, int(width) - inner.width()));
    heading.setOffset(horizontalScrollBar()->value());
    if (cell < 0 && row >= 0)
        for (int at = 0; at < int(cells().size()) && cell < 0; ++at)
            if (is_editable(row, at))
                cell = at;
    load_editor();
    viewport()->update();
    numbers->update();
    totals->update();
}

void datawindow::resizeEvent(QResizeEvent *event)
{
    QAbstractScrollArea::resizeEvent(event);
    lay_out();
}

void datawindow::scrollContentsBy(int, int)
{
    heading.setOffset(horizontalScrollBar()->value());
    load_editor();
    viewport()->update();
    numbers->update();
    totals->update();
}

void datawindow::paintEvent(QPaintEvent *event)
{
    QPainter painter(viewport());
    painter.setFont(font());
    const int scrolled = verticalScrollBar()->value();
    painter.translate(-horizontalScrollBar()->value(), -scrolled);
    const ruler at = places();
    const band_painter draws(painter, *this, at, screen_colours);
    const flow strips(*this);
    const double bottom = scrolled + event->rect().bottom() + 1;
    const double width = is_grid() ? at.width() : viewport()->width();
    for (int index = strips.first_below(scrolled + event->rect().top());
         index < strips.count() && strips[index].top < bottom; ++index) {
        const strip each = strips[index];
        const bool rows = each.shown->kind == band_kind::detail;
        if (is_grid() && rows && each.row % 2)
            painter.fillRect(QRectF(0, each.top, width, each.height), stripe);
        if (is_grid() && rows && each.row == row) {
            const QRectF whole(0, each.top, width, each.height);
            const bool one_cell = cell >= 0 && is_editable(row, cell);
            painter.fillRect(
                one_cell ? place_of(row, cell).translated(horizontalScrollBar()->value(), scrolled) : whole, selection);
        }
        draws.draw(*each.shown, each.row, each.top, each.height);
    }
}

void datawindow::paint_numbers(QPainter &painter) const
{
    painter.fillRect(numbers->rect(), QColor(0xe9, 0xee, 0xe9));
    painter.setPen(QColor(0xc3, 0xcb, 0xc5));
    painter.drawLine(numbers->rect().topRight(), numbers->rect().bottomRight());
    const int head = viewport()->y() - numbers->y();
    painter.setClipRect(0, head, numbers_width, viewport()->height());
    const flow strips(*this);
    const int scrolled = verticalScrollBar()->value();
    for (int index = strips.first_below(scrolled);
         index < strips.count() && strips[index].top < scrolled + viewport()->height(); ++index) {
        const strip each = strips[index];
        if (each.shown->kind != band_kind::detail)
            continue;
        QFont font = painter.font();
        font.setBold(each.row == row);
        if (row_count() > 999)
            font.setPixelSize(row_count() > 99999 ? 8 : 10);
        painter.setFont(font);
        painter.setPen(QColor(0x23, 0x29, 0x2a));
        painter.drawText(QRectF(0, head + each.top - scrolled, numbers_width - 1, each.height), Qt::AlignCenter,
                         QString::number(each.row + 1));
    }
}

void datawindow::paint_totals(QPainter &painter) const
{
    const band *summary = shown().find_band(band_kind::summary);
    if (!summary)
        return;
    painter.fillRect(totals->rect(), QColor(0xe9, 0xee, 0xe9));
    painter.setPen(QColor(0xc3, 0xcb, 0xc5));
    painter.drawLine(totals->rect().topLeft(), totals->rect().topRight());
    painter.setFont(font());
    painter.translate(-horizontalScrollBar()->value(), 0);
    const ruler at = places();
    band_painter(painter, *this, at, screen_colours).draw(*summary, row_count() - 1, 1, totals->height() - 2);
}

// The current cell

bool datawindow::is_editable(int in_row, int index) const
{
    const object &shown = cells()[size_t(index)];
    return shown.kind == object_kind::column && shown.edit != edit_style::none && is_visible(shown, in_row)
           && (shown.locked.isEmpty() || !expression::is_true(evaluate(shown.locked, in_row)));
}

QString datawindow::current_column() const { return name_at({row, cell}); }

QRectF datawindow::place_of(int at_row, int at_cell) const
{
    const flow strips(*this);
    const strip around = strips[strips.of_row(at_row)];
    QRectF place = places().across_columns(cells()[size_t(at_cell)].place);
    if (is_grid())
        place.setHeight(around.height);
    return place.translated(-horizontalScrollBar()->value(), around.top - verticalScrollBar()->value());
}

datawindow::hit datawindow::hit_at(QPoint at) const
{
    const flow strips(*this);
    const int index = strips.first_below(at.y() + verticalScrollBar()->value());
    if (index >= strips.count() || strips[index].shown->kind != band_kind::detail)
        return {};
    hit found{strips[index].row, -1};
    for (int each = 0; each < int(cells().size()); ++each)
        if (is_visible(cells()[size_t(each)], found.row) && place_of(found.row, each).contains(at))
            found.cell = each;
    return found;
}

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

QString datawindow::editor_text() const
{
    QString typed = editor == &line ? line.text() : choice.text();
    return typed.remove(line_ends); // pasted from a workbook's cell
}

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
    const bool typing = editor == wanted && loaded_row == &at(row, 0) && editor_text() != loaded;
    editor = wanted;
    if (!typing) {
        const value held = get(row, field.name);
        const QString text = field.takes_dates() ? formatted(held, field.format) : held.text();
        if (editor == &line) {
            line.setAlignment(field.align | Qt::AlignVCenter);
            if (line.text() != text)
                line.setText(text);
        } else {
            QStringList items;
            const datastore &source = list(field.name);
            for (int each = 0; each < source.row_count(); ++each)
                items.append(source.text(each, field.list_column));
            choice.set_items(items);
            choice.set_text(text);
        }
        loaded = text;
        loaded_row = &at(row, 0);
    }
    editor->setGeometry(place_of(row, cell).toRect().adjusted(0, 0, -1, -1));
    editor->show();
    if ((focused || hasFocus()) && !editor->hasFocus())
        editor->setFocus(Qt::OtherFocusReason);
}

void datawindow::accept_text()
{
    if (!editor || row < 0 || loaded_row != &at(row, 0))
        return;
    const QString typed = editor_text();
    if (typed == loaded)
        return;
    loaded = typed; // one entered value runs its column's rule once
    const object &field = cells()[size_t(cell)];
    value entered = typed;
    if (typed.isEmpty() && !(field.format.isEmpty()))
        entered = {};
    else if (field.takes_numbers())
        entered = number::parse(typed);
    else if (field.takes_dates()) {
        entered = parse_moment(typed);
        if (entered.is_null()) // no date: what stood there stays
            return lay_out();
    }
    const int in_row = row;
    set(in_row, field.name, entered);
    emit item_changed(in_row, field.name);
    loaded_row = nullptr; // the rule may have written into this very cell
    load_editor();
}

void datawindow::go_to(int to_row, const QString &column)
{
    int to_cell = cell;
    for (int each = 0; each < int(cells().size()); ++each)
        if (cells()[size_t(each)].name == column)
            to_cell = each;
    move_to(to_row, to_cell);
}

void datawindow::move_to(int to_row, int to_cell)
{
    accept_text();
    const int from_row = row, from_cell = std::exchange(cell, to_cell);
    follow(to_row);
    if (row < 0)
        return lay_out();
    lay_out();
    if (is_grid() && cell >= 0)
        heading.selectionModel()->select(headings.index(0, cell),
                                         QItemSelectionModel::ClearAndSelect); // its heading stands out
    const flow strips(*this);
    const strip around = strips[strips.of_row(row)];
    QScrollBar *down = verticalScrollBar(), *right = horizontalScrollBar();
    down->setValue(
        std::clamp(down->value(), int(around.top + around.height) - viewport()->height() + 1, int(around.top)));
    if (cell >= 0) {
        const QRectF place = place_of(row, cell).translated(right->value(), 0);
        right->setValue(std::clamp(right->value(), int(place.right()) - viewport()->width() + 1, int(place.left())));
    }
    if (auto *field = qobject_cast<QLineEdit *>(editor))
        field->selectAll();
    else if (editor)
        choice.lineEdit()->selectAll();
    tell_of_row();
    if (row != from_row || cell != from_cell)
        emit cell_entered(row, current_column());
}

void datawindow::move_on(int step, bool by_tab)
{
    accept_text();
    const int count = int(cells().size());
    for (int to_row = row, to_cell = cell + step;
         to_row >= 0 && to_row<row_count(); to_row += step, to_cell = step> 0 ? 0 : count - 1)
        for (; to_cell >= 0 && to_cell < count; to_cell += step)
            if (is_editable(to_row, to_cell))
                return move_to(to_row, to_cell);
    const int rows_before = row_count();
    if (step > 0)
        emit end_passed(by_tab);
    if (row_count() != rows_before)
        return;
    setFocusPolicy(Qt::NoFocus); // the way back from the editor would end here
    focusNextPrevChild(step > 0);
    setFocusPolicy(Qt::StrongFocus);
}

void datawindow::move_rows(int step) { move_to(row + step, cell); }

// Events

bool datawindow::change_mark()
{
    if (cell < 0 || row < 0 || !is_editable(row, cell) || cells()[size_t(cell)].edit != edit_style::check)
        return false;
    set(row, current_column(), text(row, current_column()) == "Y" ? "N" : "Y");
    emit item_changed(row, current_column());
    return true;
}

bool datawindow::handle_key(QKeyEvent *event)
{
    const bool picking = editor == &choice && choice.view()->isVisible();
    switch (event->key()) {
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        move_on(event->key() == Qt::Key_Tab ? 1 : -1, true);
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter: {
        accept_text();
        const int from_row = row, from_cell = cell;
        emit enter_pressed(row, current_column());
        if (row == from_row && cell == from_cell && isVisible()) // nobody moved the cursor
            move_on(1, false);
        return true;
    }
    case Qt::Key_Up:
    case Qt::Key_Down:
        if (picking || (editor == &choice && event->modifiers() & Qt::AltModifier))
            return false;
        move_rows(event->key() == Qt::Key_Up ? -1 : 1);
        return true;
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        move_rows((event->key() == Qt::Key_PageUp ? -1 : 1) * std::max(1, viewport()->height() / 28 - 1));
        return true;
    case Qt::Key_Escape:
        if (!editor || editor_text() == loaded)
            return false;
        loaded_row = nullptr; // back to what stood there
        load_editor();
        return true;
    case Qt::Key_Space:
        return change_mark();
    default:
        return false;
    }
}

bool datawindow::event(QEvent *event)
{
    // Tab belongs to the cells, not to the window's fields.
    if (event->type() == QEvent::KeyPress && row >= 0) {
        auto *key = static_cast<QKeyEvent *>(event);
        if ((key->key() == Qt::Key_Tab || key->key() == Qt::Key_Backtab) && handle_key(key))
            return true;
    }
    return QAbstractScrollArea::event(event);
}

void datawindow::keyPressEvent(QKeyEvent *event)
{
    if (row >= 0 && handle_key(event))
        return;
    event->ignore();
}

bool datawindow::eventFilter(QObject *watched, QEvent *event)
{
    // Once there is no editor, its list may be gone too.
    if (!editor || (watched != editor && watched != choice.lineEdit()))
        return QAbstractScrollArea::eventFilter(watched, event);
    switch (event->type()) {
    case QEvent::KeyPress:
        return watched == editor && handle_key(static_cast<QKeyEvent *>(event));
    // It lies over the current cell and takes the clicks that are meant for that.
    case QEvent::MouseButtonPress:
        emit clicked(row, current_column());
        return false;
    case QEvent::MouseButtonDblClick:
        accept_text();
        emit double_clicked(row, current_column());
        return false;
    case QEvent::FocusOut: {
        const auto reason = static_cast<QFocusEvent *>(event)->reason();
        if (watched == editor && reason != Qt::ActiveWindowFocusReason && reason != Qt::PopupFocusReason)
            accept_text();
        return false;
    }
    default:
        return false;
    }
}

void datawindow::focusInEvent(QFocusEvent *event)
{
    QAbstractScrollArea::focusInEvent(event);
    load_editor();
    if (editor)
        editor->setFocus(event->reason());
    // Walking into a grid without rows is walking past its end.
    const bool takes_rows =
        std::any_of(cells().begin(), cells().end(), [](const object &each) { return each.edit != edit_style::none; });
    if (row_count() == 0 && takes_rows && event->reason() == Qt::TabFocusReason)
        emit end_passed(true);
}

void datawindow::mousePressEvent(QMouseEvent *event)
{
    const hit found = hit_at(event->pos());
    if (found.row >= 0)
        move_to(found.row, found.cell >= 0 ? found.cell : cell);
    if (found.cell >= 0)
        change_mark();
    emit clicked(found.row, name_at(found));
}

void datawindow::mouseDoubleClickEvent(QMouseEvent *event)
{
    const hit found = hit_at(event->pos());
    emit double_clicked(found.row, name_at(found));
}

void datawindow::mouseMoveEvent(QMouseEvent *event)
{
    const hit found = hit_at(event->pos());
    emit pointed_at(found.row, name_at(found));
}
