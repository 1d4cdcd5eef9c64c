/*
 * Builds the pixel edges of grid columns from their widths and finds the columns that an object
 * covers. A form has no such columns: its places are divided by the units per pixel and stretched
 * across by the factor that widen collects. Heights are never widened.
 */
#include "runtime/datawindow/ruler.h"
#include <algorithm>

std::vector<int> datastore::widths() const
{
    std::vector<int> designed;
    for (const object &column : columns_of(shown()))
        designed.push_back(qRound(column.place.width() / units_across));
    return designed;
}

const std::vector<object> &columns_of(const design &shown)
{
    static const std::vector<object> none;
    const band *detail = shown.find_band(band_kind::detail);
    return shown.style == presentation::grid && detail ? detail->objects : none;
}

// The qualified name calls datastore's own widths, the designed ones, even where a derived class
// overrides it.
ruler::ruler(const datastore &rows) : ruler(rows, rows.datastore::widths()) {}

ruler::ruler(const datastore &rows, const std::vector<int> &widths)
{
    double x = 0;
    size_t at = 0;
    for (const object &shown : columns_of(rows.shown())) {
        // Widths of 50, 30 (hidden) and 40 give the edges 0-50, 50-50 and 50-90.
        const double left = std::exchange(x, rows.is_visible(shown) ? x + widths[at] : x);
        columns.push_back({shown.place.left(), shown.place.right(), left, x});
        ++at;
    }
    if (rows.shown().style == presentation::form)
        for (const band &each : rows.shown().bands)
            for (const object &entry : each.objects)
                form_width = std::max(form_width, entry.place.right() / units_across);
}

void ruler::widen(double factor)
{
    form_width *= factor;
    form_factor *= factor;
    for (column &each : columns) {
        each.left *= factor;
        each.right *= factor;
    }
}

QRectF ruler::across_columns(const QRect &units) const
{
    const double top = units.y() / units_down, height = units.height() / units_down;
    if (columns.empty())
        return {units.x() / units_across * form_factor, top, units.width() / units_across * form_factor, height};
    // With columns at units 0-99 and 100-199, an object from 50 to 120 covers both, one from 120
    // to 180 the second.
    const auto first =
        std::find_if(columns.begin(), columns.end(), [&](const column &c) { return c.last_unit >= units.left(); });
    const auto last =
        std::find_if(columns.rbegin(), columns.rend(), [&](const column &c) { return c.first_unit <= units.right(); });
    if (first == columns.end() || last == columns.rend())
        return {};
    return {first->left, top, last->right - first->left, height};
}
