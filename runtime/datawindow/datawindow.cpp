// The construction of a datawindow, and how it keeps its cursor on a row while the rows change.
#include "runtime/datawindow/datawindow.h"

#include <QTimer>

namespace {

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
    numbers->installEventFilter(this);
    totals = new margin(this, [this](QPainter &painter) { paint_totals(painter); });
    levels = new margin(&heading, [this](QPainter &painter) { paint_levels(painter); });
    levels->setAttribute(Qt::WA_TransparentForMouseEvents); // columns are still dragged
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
    heading.setMinimumSectionSize(24);
    heading.viewport()->installEventFilter(this);
    connect(&heading, &QHeaderView::sectionResized, this,
            [this](int column, int, int width) { column_dragged(column, width); });
    connect(&choice, &QComboBox::activated, this, &datawindow::accept_text);
    build_heading();
}

datawindow::~datawindow()
{
    editor = nullptr; // it loses the focus on its way out
}

void datawindow::ends_at(QWidget &save)
{
    save_button = &save;
    save.installEventFilter(this);
}

void datawindow::use(const definition &shown)
{
    row = cell = cell_before = -1;
    datastore::use(shown);
    build_heading();
}

const std::vector<object> &datawindow::cells() const
{
    static const std::vector<object> none;
    const band *detail = shown().find_band(band_kind::detail);
    return detail ? detail->objects : none;
}

int datawindow::row_with(const void *cells) const
{
    int found = row_count() - 1;
    while (found >= 0 && &at(found, 0) != cells)
        --found;
    return found;
}

// Sorting or another filter puts a row elsewhere: the cursor stays with it.
void datawindow::follow_row()
{
    if (row >= 0 && row < row_count() && &at(row, 0) == followed)
        return;
    row_moved = true;
    const int found = row_with(followed);
    const bool is_gone = found < 0; // the row was deleted, or others were read
    if (is_gone && !waits)
        cell_before = -1;
    else if (is_gone && cell >= 0)
        cell_before = std::exchange(cell, -1);
    set_current_row(is_gone ? row : found);
}

void datawindow::set_current_row(int to_row)
{
    row = std::clamp(to_row, std::min(0, row_count() - 1), row_count() - 1);
    const void *cells = row < 0 ? nullptr : &at(row, 0);
    if (std::exchange(followed, cells) == cells)
        return;
    row_announced = false;
    loaded_row = nullptr; // the editor's text belongs to the row before
}

void datawindow::announce_row()
{
    if (!std::exchange(row_announced, true))
        emit row_entered(row);
}

void datawindow::data_changed()
{
    cached_flow.reset();
    if (!row_count()) {
        aimed_row = nullptr; // others may take its memory
        left_by_enter = {};
    }
    follow_row();
    // Rows are filled cell by cell, so the layout waits for the event loop and runs once.
    if (std::exchange(layout_pending, true))
        return;
    QTimer::singleShot(0, this, [this] {
        layout_pending = false;
        lay_out();
        if (row_moved)
            scroll_to_row();
        announce_row();
    });
}
