#include "runtime/datawindow/pages.h"

static constexpr double per_millimetre = 96 / 25.4;

QSizeF turned(const paper &sheet) { return sheet.landscape ? sheet.millimetres.transposed() : sheet.millimetres; }

double pages::height_of_band(band_kind kind) const
{
    const band *found = rows.shown().find_band(kind);
    return found ? found->height / units_down : 0;
}

pages::pages(const datastore &rows, const paper &sheet)
    : rows(rows), places(rows), strips(rows), whole(turned(sheet) * per_millimetre),
      inner(QRectF({}, whole).marginsRemoved(sheet.margins * per_millimetre))
{
    if (places.width() > inner.width())
        shrink = inner.width() / places.width();
    const double room = inner.height() / shrink - height_of_band(band_kind::header) - height_of_band(band_kind::footer);
    const double summary = height_of_band(band_kind::summary);
    int first = 0;
    double used = 0;
    for (int at = 0; at < strips.count(); ++at) {
        const strip each = strips[at];
        const bool begins = each.shown->kind != band_kind::group_trailer && at > first && [&] {
            for (size_t level = 1; level <= rows.shown().groups.size(); ++level)
                if (rows.shown().groups[level - 1].new_page && each.row > 0 && strips[at - 1].row != each.row
                    && rows.group_begins(each.row, int(level)))
                    return true;
            return false;
        }();
        if (at > first && (begins || used + each.height > room)) {
            sheets.push_back({first, at, false});
            first = at;
            used = 0;
        }
        used += each.height;
    }
    if (used + summary > room && first < strips.count()) {
        // The totals never stand alone: the last row goes with them.
        const int kept = std::max(first + 1, strips.count() - 1);
        if (kept < strips.count()) {
            sheets.push_back({first, kept, false});
            first = kept;
        }
    }
    sheets.push_back({first, strips.count(), true});
}

void pages::draw(QPainter &painter, int page) const
{
    const sheet_rows &sheet = sheets[size_t(page)];
    painter.save();
    painter.translate(inner.topLeft());
    painter.scale(shrink, shrink);
    const band_painter draws(painter, rows, places, paper_colours, page + 1, count());
    const int sample = sheet.first < strips.count() ? strips[sheet.first].row : rows.row_count() - 1;
    double top = 0;
    const auto draw_one = [&](band_kind kind) {
        if (const band *shown = rows.shown().find_band(kind)) {
            draws.draw(*shown, sample, top, height_of_band(kind));
            top += height_of_band(kind);
        }
    };
    draw_one(band_kind::header);
    const double offset = sheet.first < strips.count() ? strips[sheet.first].top : 0;
    for (int at = sheet.first; at < sheet.behind; ++at) {
        const strip each = strips[at];
        draws.draw(*each.shown, each.row, top + each.top - offset, each.height);
    }
    if (sheet.behind > sheet.first)
        top += strips[sheet.behind - 1].top + strips[sheet.behind - 1].height - offset;
    if (sheet.summary)
        draw_one(band_kind::summary);
    top = inner.height() / shrink - height_of_band(band_kind::footer);
    draw_one(band_kind::footer);
    painter.restore();
}
