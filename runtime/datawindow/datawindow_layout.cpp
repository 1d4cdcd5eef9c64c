// Where headings, rows and totals of a datawindow stand, and how they are painted.
#include "runtime/datawindow/datawindow.h"

#include <QPaintEvent>
#include <QScrollBar>
#include <QSettings>

static const QColor selection(0xdc, 0xeb, 0xe0), stripe(0xfa, 0xfa, 0xf8);
static constexpr int numbers_width = 30;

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
    dragged = QSettings().value("columns/" + shown().name).toList();
    if (dragged.size() != int(columns.size()))
        dragged = QVariantList(int(columns.size()), 0);
    const std::vector<int> designed = datastore::widths();
    for (int at = 0; at < int(columns.size()); ++at)
        heading.resizeSection(at, dragged[at].toInt() > 0 ? dragged[at].toInt() : designed[size_t(at)]);
    write_headings();
    data_changed();
}

void datawindow::column_dragged(int column, int width)
{
    dragged[column] = width;
    is_dragging = true;
    lay_out();
}

int datawindow::wanted_width(int column) const
{
    const object &shown_there = columns_of(shown())[size_t(column)];
    if (!is_visible(shown_there))
        return 0;
    const int width = dragged.value(column).toInt();
    return std::max(heading.minimumSectionSize(), width > 0 ? width : qRound(shown_there.place.width() / units_across));
}

// The last column in sight takes the room that the others leave. A number would then stand far from its row, so in
// that case all columns share the room, except those whose width the operator has set.
void datawindow::size_columns(int room)
{
    std::vector<int> sizes = widths();
    std::vector<size_t> sharing;
    std::optional<size_t> last;
    int shared_width = 0;
    for (size_t at = 0; at < sizes.size(); ++at) {
        if (wanted_width(int(at)) == 0)
            continue;
        room -= sizes[at];
        last = at;
        if (dragged.value(qsizetype(at)).toInt() == 0) {
            sharing.push_back(at);
            shared_width += sizes[at];
        }
    }
    if (last && room > 0) {
        int rest = room;
        if (columns_of(shown())[*last].takes_numbers())
            for (const size_t at : sharing) {
                const int share = room * sizes[at] / shared_width;
                sizes[at] += share;
                rest -= share;
            }
        sizes[*last] += rest;
    }
    const QSignalBlocker quiet(&heading);
    for (int at = 0; at < heading.count(); ++at) {
        heading.setSectionHidden(at, wanted_width(at) == 0);
        if (!heading.isSectionHidden(at))
            heading.resizeSection(at, sizes[size_t(at)]);
    }
}

std::vector<int> datawindow::widths() const
{
    std::vector<int> all = datastore::widths();
    for (size_t at = 0; at < all.size(); ++at)
        if (const int wanted = wanted_width(int(at)); wanted > 0)
            all[at] = wanted;
    return all;
}

ruler datawindow::places() const
{
    std::vector<int> sizes = datastore::widths();
    for (size_t at = 0; at < sizes.size() && int(at) < heading.count(); ++at)
        if (!heading.isSectionHidden(int(at)))
            sizes[at] = heading.sectionSize(int(at));
    return ruler(*this, sizes);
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
    return QSize(int(width), int(height)).boundedTo({1324, 600});
}

const flow &datawindow::laid_out() const { return cached_flow ? *cached_flow : cached_flow.emplace(*this); }

QRectF datawindow::place_of(int at_row, int at_cell) const
{
    const flow &strips = laid_out();
    const strip around = strips[strips.of_row(at_row)];
    QRectF place = places().across_columns(cells()[size_t(at_cell)].place);
    if (is_grid())
        place.setHeight(around.height);
    return place.translated(-horizontalScrollBar()->value(), around.top - verticalScrollBar()->value());
}

datawindow::hit datawindow::hit_at(QPoint at) const
{
    const flow &strips = laid_out();
    const int index = strips.first_below(at.y() + verticalScrollBar()->value());
    if (index >= strips.count() || strips[index].shown->kind != band_kind::detail)
        return {};
    hit found{strips[index].row, -1};
    for (int each = 0; each < int(cells().size()); ++each)
        if (is_visible(cells()[size_t(each)], found.row) && place_of(found.row, each).contains(at))
            found.cell = each;
    return found;
}

// What the scroll bars leave of the viewport. Each takes room that may call for the other, so both are decided at
// once: judged by the viewport as it is, they would switch each other on and off without end.
static QSize room_for(const QAbstractScrollArea &area, QSize contents)
{
    const QSize whole = area.maximumViewportSize();
    const QSize least =
        whole - QSize(area.verticalScrollBar()->sizeHint().width(), area.horizontalScrollBar()->sizeHint().height());
    const bool too_tall = contents.height() > whole.height(), too_wide = contents.width() > whole.width();
    const bool scrolls_down = too_tall || (too_wide && contents.height() > least.height());
    const bool scrolls_across = too_wide || (too_tall && contents.width() > least.width());
    return {scrolls_down ? least.width() : whole.width(), scrolls_across ? least.height() : whole.height()};
}

void datawindow::write_headings()
{
    const std::vector<object> &columns = columns_of(shown());
    for (int at = 0; at < int(columns.size()); ++at) {
        const object *title = shown().find(columns[size_t(at)].name + "_t");
        if (const QString text = title ? caption(*title) : ""; headings.headerData(at, Qt::Horizontal) != text)
            headings.setHeaderData(at, Qt::Horizontal, text);
    }
}

void datawindow::lay_out()
{
    const band *header = shown().find_band(band_kind::header);
    const int top = is_grid() ? qRound(header->height / units_down) + 1 : 0, left = is_grid() ? numbers_width : 0;
    const int bottom = !totals->isHidden() ? 32 : 0;
    if (const QMargins wanted(left, top, 0, bottom); viewportMargins() != wanted)
        setViewportMargins(wanted);
    write_headings();
    const QRect inner = viewport()->geometry();
    heading.setGeometry(inner.left(), inner.top() - top, inner.width(), top);
    levels->setVisible(is_grid() && header->has_levels);
    levels->setGeometry(heading.rect());
    numbers->setGeometry(inner.left() - left, inner.top() - top, left, inner.height() + top + bottom);
    totals->setGeometry(inner.left(), inner.bottom() + 1, inner.width(), bottom);

    const int height = int(laid_out().height());
    int width = 0;
    for (int at = 0; at < heading.count(); ++at)
        width += wanted_width(at);
    const QSize room = room_for(*this, {width, height});
    size_columns(room.width());
    verticalScrollBar()->setSingleStep(28);
    verticalScrollBar()->setPageStep(room.height());
    verticalScrollBar()->setRange(0, std::max(0, height - room.height()));
    horizontalScrollBar()->setSingleStep(28);
    horizontalScrollBar()->setPageStep(room.width());
    horizontalScrollBar()->setRange(0, std::max(0, width - room.width()));
    heading.setOffset(horizontalScrollBar()->value());
    if (cell < 0 && row >= 0)
        cell = cell_to_begin();
    load_editor();
    update_all_parts();
}

void datawindow::update_all_parts()
{
    for (QWidget *part : {viewport(), numbers, totals, levels})
        part->update();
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
    update_all_parts();
}

void datawindow::paintEvent(QPaintEvent *event)
{
    QPainter painter(viewport());
    painter.setFont(font());
    const int scrolled = verticalScrollBar()->value();
    painter.translate(-horizontalScrollBar()->value(), -scrolled);
    const ruler at = places();
    const band_painter draws(painter, *this, at, screen_colours);
    const flow &strips = laid_out();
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
    painter.fillRect(numbers->rect(), screen_colours.heading);
    painter.setPen(screen_colours.heading_line);
    painter.drawLine(numbers->rect().topRight(), numbers->rect().bottomRight());
    const int head = viewport()->y() - numbers->y();
    painter.setClipRect(0, head, numbers_width, viewport()->height());
    const flow &strips = laid_out();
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
        painter.setPen(appearance().colour);
        painter.drawText(QRectF(0, head + each.top - scrolled, numbers_width - 1, each.height), Qt::AlignCenter,
                         QString::number(each.row + 1));
    }
}

void datawindow::paint_levels(QPainter &painter) const
{
    painter.fillRect(levels->rect(), Qt::white);
    painter.setFont(font());
    painter.translate(-horizontalScrollBar()->value(), 0);
    const ruler at = places();
    band_painter(painter, *this, at, screen_colours)
        .draw(*shown().find_band(band_kind::header), std::min(0, row_count() - 1), 0, levels->height() - 1);
}

void datawindow::paint_totals(QPainter &painter) const
{
    const band *summary = shown().find_band(band_kind::summary);
    if (!summary)
        return;
    painter.fillRect(totals->rect(), screen_colours.heading);
    painter.setPen(screen_colours.heading_line);
    painter.drawLine(totals->rect().topLeft(), totals->rect().topRight());
    painter.setFont(font());
    painter.translate(-horizontalScrollBar()->value(), 0);
    const ruler at = places();
    band_painter(painter, *this, at, screen_colours).draw(*summary, row_count() - 1, 1, totals->height() - 2);
}
