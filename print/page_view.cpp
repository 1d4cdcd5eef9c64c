/*
 * Shows pages in one scrolling column and keeps the current page, the zoom and the scroll bars in
 * step. Positions derive from pitch() and edge(), which depend on zoom and rulers, so a change of
 * either must pass through lay_out() before anything scrolls. While fitting is on, follow_room()
 * recomputes the zoom whenever the viewport, the pages or the rulers change. The current page is
 * set by go_to() or derived from the scroll position, and both ways announce it with
 * page_changed().
 */
#include "print/page_view.h"

#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QScrollBar>

static constexpr int gap = 12; // around each page
static constexpr int ruler_width = 20;

page_view::page_view(QWidget *parent) : QAbstractScrollArea(parent) { setFocusPolicy(Qt::StrongFocus); }

// The view keeps the pointer, so the pages must live as long as they are shown. go_to() comes last
// because it needs the new zoom, and brings the current page back into range if there are fewer
// pages now.
void page_view::set_pages(const pages *shown)
{
    sheets = shown;
    follow_room();
    go_to(current);
}

void page_view::set_zoom(int to)
{
    // The position is noted in pages before the zoom changes: at a pitch of 1000 the value 2500 is
    // 2.5 pages, which becomes 1250 at a pitch of 500.
    const double place = sheets ? verticalScrollBar()->value() / double(pitch()) : 0;
    fits = fixed_zoom;
    percent = std::clamp(to, least_zoom, most_zoom);
    lay_out();
    if (sheets)
        verticalScrollBar()->setValue(qRound(place * pitch()));
    emit zoom_changed();
}

void page_view::fit()
{
    fits = whole_page;
    follow_room();
}

void page_view::fit_width()
{
    fits = page_width;
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOn); // a bar that comes and goes would change the width again
    follow_room();
}

void page_view::follow_room()
{
    if (!sheets || fits == fixed_zoom)
        return lay_out();
    // Without this the first resize would turn the fitting into a fixed zoom.
    const QScopedValueRollback stays(fits); // set_zoom() ends the fitting
    const QSize room = viewport()->size() - QSize(edge() + gap, edge() + gap);
    const double across = room.width() / sheets->size().width(), down = room.height() / sheets->size().height();
    // With room for 600 × 600 and a page of 800 × 1000, the width gives 75% and the whole page
    // 60%. Cutting the fraction off keeps the page from outgrowing the room by a pixel.
    set_zoom(int(100 * (fits == page_width ? across : std::min(across, down))));
    go_to(current);
}

void page_view::set_rulers(bool on)
{
    rulers = on;
    follow_room();
}

void page_view::lay_out()
{
    if (!sheets)
        return;
    const QSize room = viewport()->size();
    verticalScrollBar()->setPageStep(room.height());
    verticalScrollBar()->setSingleStep(40);
    // The last page can stand at the top too, or paging would end before it.
    verticalScrollBar()->setRange(
        0, std::max((sheets->count() - 1) * pitch(), sheets->count() * pitch() + edge() - room.height()));
    horizontalScrollBar()->setPageStep(room.width());
    horizontalScrollBar()->setSingleStep(40);
    horizontalScrollBar()->setRange(0, std::max(0, page_size().width() + edge() + gap - room.width()));
    viewport()->update();
}

void page_view::go_to(int page)
{
    if (!sheets)
        return;
    current = std::clamp(page, 1, sheets->count());
    // scrollContentsBy() would announce the page as well, but isn't called when the scroll value
    // stays the same. So it is muted and the signal sent here, once in either case.
    const QScopedValueRollback scrolling(moving, true);
    verticalScrollBar()->setValue((current - 1) * pitch());
    emit page_changed();
}

void page_view::scrollContentsBy(int, int)
{
    viewport()->update();
    if (moving || !sheets)
        return;
    // The page that fills the upper half.
    const int at = verticalScrollBar()->value() + std::min(pitch(), viewport()->height()) / 2;
    // With a pitch of 1000, a viewport 600 high and a scroll value of 750, the point looked at is
    // 1050, which lies on page 2.
    current = std::clamp(at / pitch() + 1, 1, sheets->count());
    emit page_changed();
}

void page_view::resizeEvent(QResizeEvent *event)
{
    QAbstractScrollArea::resizeEvent(event);
    follow_room();
}

void page_view::keyPressEvent(QKeyEvent *event)
{
    // The window turns pages, wherever its focus is.
    if (event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown)
        event->ignore();
    else
        QAbstractScrollArea::keyPressEvent(event);
}

int page_view::pitch() const { return page_size().height() + gap; }

int page_view::edge() const { return rulers ? ruler_width + gap : gap; }

// Centred while there is room on both sides, otherwise starting at edge() and moved by the
// horizontal bar. A page 600 wide in a viewport of 1000 starts at 200.
QPoint page_view::place_of(int page) const
{
    const int free = viewport()->width() - page_size().width();
    return {std::max(edge(), free / 2) - horizontalScrollBar()->value(),
            edge() + (page - 1) * pitch() - verticalScrollBar()->value()};
}

void page_view::paintEvent(QPaintEvent *)
{
    QPainter painter(viewport());
    if (!sheets)
        return;
    painter.setRenderHint(QPainter::Antialiasing);
    const QSize size = page_size();
    // Starts one page before the one the scroll value points to: edge() pushes the column down, so
    // the end of that page can still be in sight.
    for (int page = std::max(1, verticalScrollBar()->value() / pitch()); page <= sheets->count(); ++page) {
        const QRect place(place_of(page), size);
        if (place.top() > viewport()->height())
            break;
        painter.fillRect(place, Qt::white);
        painter.save();
        // Keeps drawing that runs over the paper's edge out of the gap and the neighbouring pages.
        painter.setClipRect(place);
        painter.translate(place.topLeft());
        painter.scale(percent / 100.0, percent / 100.0);
        sheets->draw(painter, page - 1);
        painter.restore();
    }
    // Painted last, to lie over pages that are scrolled beneath them.
    if (rulers)
        paint_rulers(painter);
}

// Centimetres from the edges of the page shown.
void page_view::paint_rulers(QPainter &painter) const
{
    // About 37.8 pixels at 100%. From 37% down it is less than 14, and just the multiples of 5 are
    // numbered.
    const double centimetre = 96 / 2.54 * percent / 100;
    const QPoint origin = place_of(current);
    const int every = centimetre >= 14 ? 1 : 5; // numbers that would touch are left out
    QFont font = painter.font();
    font.setPixelSize(10);
    painter.setFont(font);
    const auto paint = [&](bool across, const QRect &strip, int start, int length) {
        painter.fillRect(strip, screen_colours.heading);
        painter.setPen(QColor(0x5d, 0x6a, 0x66));
        for (int mark = 0; mark * centimetre <= length; ++mark) {
            const int at = start + qRound(mark * centimetre), tick = mark % 5 ? 3 : 6;
            if (across)
                painter.drawLine(at, ruler_width - tick, at, ruler_width);
            else
                painter.drawLine(ruler_width - tick, at, ruler_width, at);
            if (mark % every == 0)
                painter.drawText(across ? QRect(at - 20, 0, 40, 12) : QRect(0, at - 6, 14, 12), Qt::AlignCenter,
                                 QString::number(mark));
        }
    };
    paint(true, {0, 0, viewport()->width(), ruler_width}, origin.x(), page_size().width());
    paint(false, {0, ruler_width, ruler_width, viewport()->height()}, origin.y(), page_size().height());
    // Covers the corner, where marks of both rulers run in once the page is scrolled past them.
    painter.fillRect(0, 0, ruler_width, ruler_width, screen_colours.heading);
}
