/*
 * Merges all header bands of a design into one, stacked from top to bottom. Each level is appended
 * below the height reached so far; in a grid, title levels then hand their colour to their
 * objects, and at the end the headings are stretched to close the gaps. With fewer than two
 * headers nothing changes, so a second call has no effect.
 */
#include "runtime/datawindow/header_levels.h"

#include <algorithm>

static void append_level(band &header, const band &level)
{
    for (object each : level.objects) {
        // Uses the height before this level is added: after a level of 80, objects at 0 move to
        // 80.
        each.place.translate(0, header.height);
        header.objects.push_back(each);
    }
    header.height += level.height;
}

// The title spans all columns; each heading reaches up to the one above it, or to the table's top.
static void fit_to_grid(band &header)
{
    int right = 0;
    for (const object &each : header.objects)
        right = std::max(right, each.place.right());
    for (object &each : header.objects) {
        if (each.is_title()) {
            each.place.setLeft(0);
            each.place.setRight(right);
        }
        if (each.place.top() < header.title_height || each.kind == object_kind::line)
            continue;
        int top = header.title_height;
        // Looks for the lowest object above that spans this one's centre. bottom() is the last
        // unit inside a rectangle, so one ending at 159 puts the top at 160. setTop leaves the
        // bottom edge where it was.
        for (const object &other : header.objects)
            if (other.place.bottom() < each.place.top() && other.place.left() < each.place.center().x()
                && other.place.right() > each.place.center().x())
                top = std::max(top, other.place.bottom() + 1);
        each.place.setTop(top);
    }
}

// A header's colour begins below its title, so the title's objects take over the colour of their level.
static void end_title(band &header)
{
    header.title_height = header.height;
    // Clearing the colour keeps it from spreading to the levels below, which set their own
    // afterwards.
    const auto [constant, by_row] = std::exchange(header.background, {Qt::transparent, {}});
    for (object &each : header.objects) {
        if (each.background.alpha())
            continue;
        each.background = constant;
        if (!by_row.isEmpty())
            each.traits_by_row.emplace(each.traits_by_row.begin(), trait::background, by_row);
    }
}

void stack_headers(design &whole)
{
    const auto is_header = [](const band &each) { return each.kind == band_kind::header; };
    std::vector<band> levels;
    std::ranges::copy_if(whole.bands, std::back_inserter(levels), is_header);
    if (levels.size() < 2)
        return;
    const bool is_grid = whole.style == presentation::grid;
    // The bands own, A, B become A, B, own.
    if (is_grid) // its own headings were there first, and stand lowest
        std::rotate(levels.begin(), levels.begin() + 1, levels.end());
    band header{band_kind::header, 0, 0, {}};
    header.has_levels = is_grid;
    for (const band &level : levels) {
        append_level(header, level);
        // Must come before end_title, which hands this colour on. A level without a colour leaves
        // the previous one in place.
        if (level.background.constant.alpha() || !level.background.by_row.isEmpty())
            header.background = level.background;
        if (is_grid && std::ranges::any_of(level.objects, &object::is_title))
            end_title(header);
    }
    // Waits for all levels, since the right edge and the headings above are known only then.
    if (is_grid)
        fit_to_grid(header);
    std::erase_if(whole.bands, is_header);
    whole.bands.insert(whole.bands.begin(), header);
}
