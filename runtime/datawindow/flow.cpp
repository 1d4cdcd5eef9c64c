/*
 * Works out how tall each band is and stacks the bands of all rows into strips with a row, a top
 * and a height. Where all rows are equally tall no strips are stored, and positions follow from
 * one height by multiplication and division. Otherwise the constructor lists the strips in order,
 * and lookups search them by halves, relying on tops and rows that never decrease. Nested reports
 * are measured by building a flow of their own, so the calls recurse through the levels of
 * nesting.
 */
#include "runtime/datawindow/flow.h"
#include "runtime/datawindow/paper_text.h"
#include <algorithm>

static constexpr double air_on_paper = 5; // above and below the text of a cell

// Takes the tallest text of the band plus the air. One object placed below the top edge is enough
// to fall back to the designed height.
static double height_of_texts(const band &shown, const datastore &rows, int row, const ruler &columns)
{
    double height = 0;
    for (const object &each : shown.objects) {
        if (each.place.top() > 0)
            return shown.height / units_down; // more than one line by design
        const double width = columns.across_columns(each.place).width() - 2 * cell_padding;
        const int own_row = rows.row_shown(each, row).value_or(row);
        // A cell that doesn't break, has no width left or repeats is measured as an empty text, so
        // its content can't make the row taller.
        const bool breaks = width > 0 && !rows.repeats(each, own_row) && breaks_on_paper(rows.shown(), each);
        // Points to pixels at 96 to the inch: size 9 gives 12.
        const double font_pixels = rows.look(each, own_row).size * 96 / 72;
        height =
            std::max(height, height_on_paper(breaks ? rows.display(each, own_row) : QString(), font_pixels, width));
    }
    return height + air_on_paper;
}

double height_of(const band &shown, const datastore &rows, int row, const ruler *on_paper)
{
    const bool by_texts = on_paper && rows.shown().style == presentation::grid && !shown.objects.empty();
    double height = by_texts ? height_of_texts(shown, rows, row, *on_paper) : shown.height / units_down;
    for (const object &each : shown.objects) {
        if (each.kind != object_kind::report)
            continue;
        const datastore &nested = rows.nested(each, row);
        const ruler columns(nested);
        // Measured on paper only if the outer band is. The flow covers groups and rows alone, so
        // header and summary are added after it.
        double inner = flow(nested, on_paper ? &columns : nullptr).height();
        for (const band_kind kind : {band_kind::header, band_kind::summary})
            if (const band *fixed = nested.shown().find_band(kind))
                inner += fixed->height / units_down;
        height = std::max(height, each.place.top() / units_down + inner);
    }
    return height;
}

flow::flow(const datastore &rows, const ruler *on_paper) : rows(rows), detail(rows.shown().find_band(band_kind::detail))
{
    const design &shown = rows.shown();
    if (!detail)
        return;
    const bool nested = std::any_of(detail->objects.begin(), detail->objects.end(),
                                    [](const object &each) { return each.kind == object_kind::report; });
    // Groups, nested reports, paper or several rows side by side can each make strips differ, so
    // one shared height needs all four ruled out.
    if (shown.groups.empty() && !nested && !on_paper && detail->rows == 1) {
        uniform = detail->height / units_down;
        return;
    }
    double y = 0;
    const auto add = [&](const band *each, int row) {
        if (!each)
            return;
        const double height = height_of(*each, rows, row, on_paper);
        strips.push_back({each, row, y, height});
        y += height;
    };
    const int levels = int(shown.groups.size());
    for (int row = 0; row < rows.row_count(); ++row) {
        for (int level = 1; level <= levels; ++level)
            if (rows.group_begins(row, level))
                add(shown.find_band(band_kind::group_header, level), row);
        add(detail, row);
        // With three rows side by side and seven rows in one group, strips start at rows 0, 3 and
        // 6. A new group ends the line early.
        const int behind = std::min(row + detail->rows, rows.row_count());
        while (row + 1 < behind && !rows.group_begins(row + 1, levels))
            ++row; // stands beside the one before
        // Trailers close from the innermost level outwards, the reverse of the headers, and carry
        // the last row of their group.
        for (int level = levels; level >= 1; --level)
            if (row + 1 == rows.row_count() || rows.group_begins(row + 1, level))
                add(shown.find_band(band_kind::group_trailer, level), row);
    }
}

strip flow::operator[](int index) const
{
    return uniform > 0 ? strip{detail, index, index * uniform, uniform} : strips[size_t(index)];
}

bool flow::begins_page(int index) const
{
    const std::vector<group> &groups = rows.shown().groups;
    if (uniform > 0 || index == 0 || strips[size_t(index)].shown->kind == band_kind::group_trailer)
        return false;
    const int row = strips[size_t(index)].row;
    // A row's header and detail strips share its number, so comparing with the strip before lets
    // only the first of them begin the page.
    for (int level = 1; level <= int(groups.size()); ++level)
        if (groups[size_t(level) - 1].new_page && strips[size_t(index) - 1].row != row && rows.group_begins(row, level))
            return true;
    return false;
}

double flow::height() const
{
    if (uniform > 0)
        return uniform * rows.row_count();
    return strips.empty() ? 0 : strips.back().top + strips.back().height;
}

int flow::first_below(double y) const
{
    if (uniform > 0)
        return std::min(int(std::max(0.0, y) / uniform), rows.row_count());
    // A strip ends just before its bottom edge: with heights of 20, y = 40 belongs to strip 2, as
    // in the uniform case.
    const auto found = std::partition_point(strips.begin(), strips.end(),
                                            [y](const strip &each) { return each.top + each.height <= y; });
    return int(found - strips.begin());
}

int flow::of_row(int row) const
{
    if (uniform > 0)
        return row;
    const auto behind =
        std::partition_point(strips.begin(), strips.end(), [row](const strip &each) { return each.row <= row; });
    // Goes back from the last strip at or before the row to a detail strip, past headers and
    // trailers. A row standing beside another finds the strip they share; with none found the
    // result is -1.
    const auto found = std::find_if(std::make_reverse_iterator(behind), strips.rend(),
                                    [&](const strip &each) { return each.shown == detail; });
    return int(strips.rend() - found) - 1;
}
