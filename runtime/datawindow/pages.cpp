/*
 * Divides a datastore's rows into sheets of paper and paints one sheet at a time. The constructor
 * fits the table to the width between the margins, measures the strips with those columns and
 * stores for each sheet a half-open range of strips. Drawing repeats headers and footers on every
 * sheet and adds the totals on the last. An optional surrounding form is a second layer with its
 * own scale, and its bands enclose those of the table.
 */
#include "runtime/datawindow/pages.h"

// Pixels at 96 to the inch: 210 mm are about 794.
static constexpr double per_millimetre = 96 / 25.4;

QSizeF turned(const paper &sheet) { return sheet.landscape ? sheet.millimetres.transposed() : sheet.millimetres; }

pages::layer::layer(const datastore &rows, double width)
    : rows(rows), numbers(rows.shown().style == presentation::grid && rows.shown().has_lines ? 36 : 0), places(rows)
{
    const double natural = places.width() + numbers;
    const double zoom = std::clamp(rows.shown().zoom, 10, 400) / 100.0;
    // The zoom may shrink a table but not push it over the edge: a natural width of 1000 on 750
    // gives 0.75 even at 200 %, while 50 % gives 0.5. Only an unzoomed table that fits has its
    // columns widened to fill the sheet.
    if (natural > width || zoom != 1)
        scale = std::min(zoom, width / natural);
    else if (places.width() > 0)
        places.widen((width - numbers) / places.width());
}

double pages::layer::height(band_kind kind) const
{
    const band *found = rows.shown().find_band(kind);
    return found ? height_of(*found, rows, any_row(), &places) * scale : 0;
}

pages::pages(const datastore &rows, const paper &sheet, const datastore *around)
    : whole(turned(sheet) * per_millimetre), inner(QRectF({}, whole).marginsRemoved(sheet.margins * per_millimetre)),
      table(rows, inner.width()), strips(rows, &table.places)
{
    // Must precede the heights below, which add the form's bands to the table's.
    if (around)
        form.emplace(*around, inner.width());
    const auto height = [&](band_kind kind) { return table.height(kind) + (form ? form->height(kind) : 0); };
    const double room = inner.height() - height(band_kind::header) - height(band_kind::footer);
    const double beside_totals = room - height(band_kind::summary);
    // For a grid this is the room on a sheet that also carries the totals.
    tallest = rows.shown().style == presentation::grid && beside_totals > 0 ? beside_totals : whole.height();
    int first = 0;
    double used = 0;
    for (int at = 0; at < strips.count(); ++at) {
        const strip each = strips[at];
        // A strip taller than the room still gets a sheet, because the first one on a sheet is
        // never moved on. With room for 100 and strips of 40, the third would reach 120 and starts
        // a new sheet.
        if (at > first && (strips.begins_page(at) || used + height_of_row(each) > room)) {
            sheets.push_back({first, at});
            first = at;
            used = 0;
        }
        used += height_of_row(each);
    }
    // The totals never stand alone: the last row goes with them.
    if (used + height(band_kind::summary) > room && first + 1 < strips.count()) {
        sheets.push_back({first, strips.count() - 1});
        first = strips.count() - 1;
    }
    // Also stored when there are no strips, so an empty table still has one sheet with its header
    // and totals.
    sheets.push_back({first, strips.count()});
}

static object number_cell(object_kind kind, const char *text)
{
    object cell;
    cell.kind = kind;
    cell.text = text;
    cell.align = Qt::AlignHCenter;
    return cell;
}

static bool has_total_label(const band &totals, const datastore &rows, int row)
{
    return std::any_of(totals.objects.begin(), totals.objects.end(), [&](const object &each) {
        return rows.is_visible(each, row) && rows.display(each, row).endsWith("合计");
    });
}

// The column 序号, left of a table.
static void draw_row_number(QPainter &painter, const band_painter &draws, const band &shown, const datastore &rows,
                            int row, const QRectF &place)
{
    // Built once and shared by all calls. The number is a computed field, so getrow() supplies the
    // row counted from 1.
    static const object heading = number_cell(object_kind::text, "序号"),
                        total = number_cell(object_kind::text, "合计"),
                        number = number_cell(object_kind::computed, "getrow()");
    if (shown.kind == band_kind::header)
        draws.draw(heading, row, place);
    else if (shown.kind == band_kind::detail)
        draws.draw(number, row, place);
    else if (shown.kind == band_kind::summary && !has_total_label(shown, rows, row))
        draws.draw(total, row, place);
    // Each band draws its left and bottom lines; only the header needs a top one, as the others
    // have the band above.
    painter.setPen(draws.pen(paper_colours.line));
    painter.drawLine(place.topLeft(), place.bottomLeft());
    painter.drawLine(place.bottomLeft(), place.bottomRight());
    if (shown.kind == band_kind::header)
        painter.drawLine(place.topLeft(), place.topRight());
}

void pages::draw_band(QPainter &painter, const layer &from, const band &shown, int row, double top, double height,
                      int page) const
{
    painter.save();
    painter.translate(0, top);
    painter.scale(from.scale, from.scale);
    // Moves the origin to the left edge of the table, so the number column lies at negative x.
    // This comes after scaling, since its width is in the layer's own units.
    painter.translate(from.numbers, 0);
    // Undoes the scale the painter will apply: 30 on paper at 0.75 is 40 here.
    height /= from.scale;
    const sheet_rows &sheet = sheets[size_t(page)];
    // A sheet without strips has no first row to read, so 0 stands in.
    const int first_row = sheet.first < strips.count() ? strips[sheet.first].row : 0;
    const band_painter draws(painter, from.rows, from.places, paper_colours, page + 1, count(), first_row);
    draws.draw(shown, row, 0, height);
    if (from.numbers > 0)
        draw_row_number(painter, draws, shown, from.rows, row,
                        QRectF(QPointF(-from.numbers, shown.title_height / units_down), QPointF(0, height)));
    painter.restore();
}

void pages::draw(QPainter &painter, int page) const
{
    const sheet_rows &sheet = sheets[size_t(page)];
    painter.save();
    painter.translate(inner.topLeft());
    double top = 0;
    const auto draw_one = [&](const layer &from, band_kind kind, int row) {
        const double height = from.height(kind);
        if (const band *shown = from.rows.shown().find_band(kind))
            draw_band(painter, from, *shown, row, top, height, page);
        top += height;
    };
    const int last_row = table.rows.row_count() - 1;
    if (form)
        draw_one(*form, band_kind::header, form->any_row());
    // Given the sheet's first row, so header fields that follow the row match the rows below them.
    draw_one(table, band_kind::header, sheet.first < strips.count() ? strips[sheet.first].row : last_row);
    for (int at = sheet.first; at < sheet.behind; ++at) {
        const strip each = strips[at];
        draw_band(painter, table, *each.shown, each.row, top, height_of_row(each), page);
        // Advances by the same height the constructor used to divide the sheets, so the rows stay
        // within the room counted for them.
        top += height_of_row(each);
    }
    if (page + 1 == count()) {
        draw_one(table, band_kind::summary, last_row);
        if (form)
            draw_one(*form, band_kind::summary, form->any_row());
    }
    // Footers are placed from the bottom edge up, however far the rows reached.
    top = inner.height() - table.height(band_kind::footer) - (form ? form->height(band_kind::footer) : 0);
    draw_one(table, band_kind::footer, last_row);
    if (form)
        draw_one(*form, band_kind::footer, form->any_row());
    painter.restore();
}
