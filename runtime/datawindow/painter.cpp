/*
 * Paints one band at a time: its background, then its objects, then the lines of a grid that has
 * them, so that no fill hides a line. The caller gives the upper edge and the height, the ruler
 * the places across. An object is drawn by its kind as a line, picture, text or nested report; a
 * report sets up a second band_painter on the same QPainter and runs the same path again. Rows,
 * ruler and colours are held by reference and must outlive the painter.
 */
#include "runtime/datawindow/painter.h"

#include "runtime/datawindow/paper_text.h"
#include <algorithm>

const colours screen_colours{QColor(0xe3, 0xe7, 0xe2), QColor(0xc3, 0xcb, 0xc5), QColor(0xe9, 0xee, 0xe9)};
const colours paper_colours{Qt::black, Qt::black, Qt::transparent, true};

// Width 0 is Qt's cosmetic pen, one device pixel at any scale; 0.6 grows and shrinks with the
// painter's scale.
QPen band_painter::pen(const QColor &colour) const { return QPen(colour, used.on_paper ? 0.6 : 0); }

void band_painter::draw(const band &shown, int row, double top, double height) const
{
    const bool in_grid = rows.shown().style == presentation::grid;
    const QRectF below_title(QPointF(0, top + shown.title_height / units_down), QPointF(places.width(), top + height));
    draw_background(shown, row, below_title);
    for (const object &each : shown.objects) {
        // An object without a row of its own here is skipped; otherwise its visibility and content
        // go by that row, not by the band's.
        const std::optional<int> own_row = rows.row_shown(each, row);
        if (!own_row || !rows.is_visible(each, *own_row))
            continue;
        QRectF place = places.across_columns(each.place).translated(0, top);
        // In a grid a row taller than designed stretches its objects to the new lower edge, and an
        // object reaching below the band ends there. Levels stand above one another, so growth
        // must not stretch them. Lines are left alone, since a level one would become slanted.
        const bool grown = height > shown.height / units_down && !shown.has_levels;
        if (in_grid && each.kind != object_kind::line && (grown || place.bottom() > top + height))
            place.setBottom(top + height);
        // A hidden column has no width and drops out here, but an upright line has none either and
        // must stay.
        if (place.width() > 0 || each.kind == object_kind::line)
            draw(each, *own_row, place);
    }
    if (in_grid && rows.shown().has_lines && shown.kind != band_kind::footer)
        draw_grid_lines(shown, below_title);
}

void band_painter::draw_background(const band &shown, int row, const QRectF &place) const
{
    const QColor own = rows.background(shown, row);
    if (own.alpha()) {
        painter.save();
        if (!used.on_paper && shown.kind == band_kind::detail)
            painter.setCompositionMode(QPainter::CompositionMode_Multiply); // the current row stays marked
        painter.fillRect(place, own);
        painter.restore();
    } else if (rows.shown().style == presentation::grid && shown.kind == band_kind::header && used.heading.alpha()) {
        painter.fillRect(place, used.heading);
    }
}

static bool may_have_background(const band &shown)
{
    // Asks whether some row could have a fill, not whether this one has: a needless yes costs one
    // more line, a wrong no would lose one.
    return shown.background.constant.alpha() || !shown.background.by_row.isEmpty()
           || std::ranges::any_of(shown.objects, [](const object &each) {
                  return each.background.alpha() || !each.traits_by_row.empty();
              });
}

void band_painter::draw_grid_lines(const band &shown, const QRectF &place) const
{
    const bool heading = shown.kind == band_kind::header;
    painter.setPen(pen(heading ? used.heading_line : used.line));
    painter.drawLine(place.bottomLeft(), place.bottomRight());
    painter.drawLine(place.topLeft(), place.bottomLeft());
    painter.drawLine(place.topRight(), place.bottomRight());
    if (heading || (used.on_paper && may_have_background(shown))) // a background covers the line of the row above
        painter.drawLine(place.topLeft(), place.topRight());
    if (shown.has_levels) {
        // Each visible object below the title gets a box. Its place counts from the band's top,
        // but the area begins under the title: with a title of 100 units an object at 150 stands
        // 50 units down.
        for (const object &each : shown.objects)
            if (each.place.top() >= shown.title_height && rows.is_visible(each))
                painter.drawRect(
                    places.across_columns(each.place.translated(0, -shown.title_height)).translated(0, place.top()));
    } else if (shown.kind != band_kind::group_header && shown.kind != band_kind::group_trailer) {
        // A hidden column ends where its left neighbour does, so its line falls on that one's.
        for (int column = 0; column < int(columns_of(rows.shown()).size()); ++column)
            painter.drawLine(QPointF(places.right(column), place.top()), QPointF(places.right(column), place.bottom()));
    }
}

void band_painter::draw_line(const object &shown, const QRectF &place) const
{
    QPen drawn = pen(used.on_paper ? Qt::black : shown.colour);
    drawn.setStyle(shown.pen_style);
    if (shown.pen_style == Qt::SolidLine && shown.pen_width > down(1)) // a sheet has broken lines only thin
        drawn.setWidth(qRound(shown.pen_width / units_down));
    painter.setPen(drawn);
    painter.drawLine(place.topLeft(), place.bottomRight());
}

void band_painter::draw(const object &shown, int row, const QRectF &place) const
{
    switch (shown.kind) {
    case object_kind::line:
        return draw_line(shown, place);
    case object_kind::picture: {
        const QPixmap picture(rows.caption(shown));
        if (picture.isNull())
            return;
        // The picture stays undistorted and centred: 200 x 100 in a place of 100 x 100 becomes 100
        // x 50, with 25 free above and below.
        const QSizeF size = QSizeF(picture.size()).scaled(place.size(), Qt::KeepAspectRatio);
        painter.drawPixmap(QRectF(place.center() - QPointF(size.width(), size.height()) / 2, size), picture,
                           picture.rect());
        return;
    }
    case object_kind::report:
        return draw_report(shown, row, place);
    default:
        draw_text(shown, row, place);
    }
}

QFont font_of(const appearance &look, QFont around)
{
    if (!look.face.isEmpty())
        around.setFamilies({look.face});
    // Sizes are points of 1/72 inch, pixels are 1/96 inch: 9 points become 12 pixels.
    around.setPixelSize(qRound(look.size * 96 / 72));
    around.setWeight(look.bold ? QFont::Bold : QFont::Normal);
    around.setItalic(look.italic);
    return around;
}

// An amount that is too wide for its column gets smaller before it loses digits.
static void shrink_to_fit(QPainter &painter, const QString &text, int width)
{
    constexpr int smallest_pixels = 10;
    QFont font = painter.font();
    // The smaller font stays in the painter for the caller's drawing; draw_text puts the old one
    // back.
    while (font.pixelSize() > smallest_pixels && painter.fontMetrics().horizontalAdvance(text) >= width) {
        font.setPixelSize(font.pixelSize() - 1);
        painter.setFont(font);
    }
}

// A text with too many lines shows its beginning: in a grid as one line, on a form from the top.
static void draw_on_screen(QPainter &painter, QString text, const QRectF &place, Qt::Alignment align, bool wraps,
                           bool in_grid)
{
    const bool too_tall = wraps && painter.boundingRect(place, Qt::TextWordWrap, text).height() > place.height();
    // Centred, a text that is too tall would lose its beginning as well as its end. A grid goes on
    // to the single line below instead.
    if (too_tall && !in_grid)
        align = (align & Qt::AlignHorizontal_Mask) | Qt::AlignTop;
    else if (!(align & Qt::AlignVertical_Mask))
        align |= Qt::AlignVCenter;
    if (wraps && !(too_tall && in_grid))
        return painter.drawText(place, int(align) | Qt::TextWordWrap, text);
    text.replace('\n', ' ');
    const int width = int(place.width()) + 1;
    // Shrinking comes before shortening, so that an amount loses digits to dots only if it is
    // still too wide in the smallest font.
    if (in_grid && align & Qt::AlignRight)
        shrink_to_fit(painter, text, width);
    if (in_grid)
        text = painter.fontMetrics().elidedText(text, Qt::ElideRight, width);
    painter.drawText(place, int(align) | Qt::TextSingleLine, text);
}

void band_painter::draw_text(const object &shown, int row, const QRectF &place) const
{
    const appearance look = rows.look(shown, row);
    if (look.background.alpha())
        painter.fillRect(place, look.background);
    if (shown.boxed) {
        painter.setPen(pen(used.heading_line));
        painter.drawRect(place);
    }
    // Background and box are drawn by now, so a repeated value still leaves a complete, empty
    // cell. The page's first row is not asked and shows its value.
    if (row > first_row && rows.repeats(shown, row))
        return;
    const QFont font = font_of(look, painter.font());
    const QRectF inner = rows.shown().style == presentation::grid || shown.boxed
                             ? place.adjusted(cell_padding, 0, -cell_padding, 0)
                             : place;
    const QString text = rows.display(shown, row, page, pages);
    if (used.on_paper) {
        painter.setPen(look.colour == Qt::white ? Qt::white : Qt::black); // white stands on a dark background
        draw_on_paper(painter, text, font, inner, look.align, breaks_on_paper(rows.shown(), shown));
        return;
    }
    // font_of takes a missing face from the painter's font, so a font left behind would spread to
    // the next text.
    const QFont before = painter.font();
    painter.setFont(font);
    painter.setPen(look.colour);
    draw_on_screen(painter, text, inner, look.align, shown.wrap, rows.shown().style == presentation::grid);
    painter.setFont(before);
}

void band_painter::draw_report(const object &shown, int row, const QRectF &place) const
{
    const datastore &nested = rows.nested(shown, row);
    const ruler inner(nested);
    const band_painter draws(painter, nested, inner, used, page, pages);
    painter.save();
    painter.translate(place.topLeft());
    // From here the nested report counts from its own upper edge: header, rows and summary follow
    // one another, and a band it lacks takes no height.
    double top = 0;
    const auto draw_one = [&](band_kind kind) {
        if (const band *each = nested.shown().find_band(kind)) {
            draws.draw(*each, nested.row_count() ? 0 : -1, top, each->height / units_down);
            top += each->height / units_down;
        }
    };
    draw_one(band_kind::header);
    const flow strips(nested, used.on_paper ? &inner : nullptr);
    for (int at = 0; at < strips.count(); ++at)
        draws.draw(*strips[at].shown, strips[at].row, top + strips[at].top, strips[at].height);
    top += strips.height();
    draw_one(band_kind::summary);
    painter.restore();
}
