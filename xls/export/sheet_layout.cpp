#include "xls/export/sheet_layout.h"

#include "runtime/datawindow/painter.h"
#include <limits>

static constexpr double infinity = std::numeric_limits<double>::infinity();
static constexpr double slight = 50; // gaps up to this many layout units are not worth keeping

static bool is_title(const sheet_object &each) { return each.shown && each.shown->is_title(); }

sheet_band &sheet_report::find(const band *shown)
{
    return *std::find_if(bands.begin(), bands.end(), [shown](const sheet_band &each) { return each.shown == shown; });
}

int sheet_report::title_rows() const { return bands.empty() ? 0 : bands.front().title_rows; }

int sheet_report::row_of(const QString &name) const
{
    for (const sheet_band &band : bands)
        for (const sheet_object &each : band.objects)
            if (!name.isEmpty() && each.shown->name == name && !band.tops.empty())
                return band.tops[size_t(each.rows.first) - 1] + 1;
    return 0;
}

// Everything that is shown, nested reports with what stands in them.
static sheet_report collect(const datastore &rows, double left, const QString &ignored_tag)
{
    sheet_report report;
    const ruler screen(rows);
    for (const band &each : rows.shown().bands) {
        sheet_band &added = report.bands.emplace_back(sheet_band{&each});
        for (const object &entry : each.objects) {
            const bool is_line = entry.kind == object_kind::line;
            // What stands over hidden columns only is hidden with them.
            const bool shows = rows.is_visible(entry) && (is_line || screen.across_columns(entry.place).width() > 0);
            const bool is_ignored =
                entry.kind == object_kind::picture || (is_line && !ignored_tag.isEmpty() && entry.tag == ignored_tag);
            if (!shows || is_ignored || each.height <= 10 || entry.place.y() > each.height)
                continue;
            const QRectF place = QRectF(entry.place).normalized().translated(left, 0);
            if (is_line)
                added.lines.push_back({&entry, place});
            else
                added.objects.push_back(
                    {&entry, place, entry.kind == object_kind::column ? rows.column(entry.name) : -1});
            if (entry.kind == object_kind::report)
                added.reports.push_back({&entry, collect(datastore(entry.text), place.left(), ignored_tag)});
        }
    }
    return report;
}

sheet_layout::sheet_layout(const datastore &rows, const options &wanted)
    : report(collect(rows, 0, wanted.ignored_tag)), wanted(wanted)
{
    const std::vector<int> widths = rows.widths();
    size_t at = 0;
    for (const object &each : columns_of(rows.shown())) {
        if (rows.is_visible(each))
            columns.push_back({double(each.place.x()), QRectF(each.place).right(), widths[at] * units_across});
        ++at;
    }
    if (columns.empty())
        find_columns();
    arrange(report);
}

static void collect_edges(const sheet_report &report, std::vector<QRectF> &objects, std::vector<QRectF> &lines)
{
    for (const sheet_band &band : report.bands) {
        for (const sheet_object &each : band.objects)
            if (!is_title(each) && each.shown->kind != object_kind::report && band.shown->kind != band_kind::footer)
                objects.push_back(each.place);
        for (const sheet_line &each : band.lines)
            if (!each.runs_across())
                lines.push_back(each.place);
        for (const nested_report &each : band.reports)
            collect_edges(each.inside, objects, lines);
    }
}

// A column begins wherever an object does. Within a ruled table only its vertical lines count.
void sheet_layout::find_columns()
{
    std::vector<QRectF> objects, lines;
    collect_edges(report, objects, lines);
    const auto by_left = [](const QRectF &a, const QRectF &b) { return a.left() < b.left(); };
    std::stable_sort(objects.begin(), objects.end(), by_left);
    std::stable_sort(lines.begin(), lines.end(), by_left);
    is_ruled = wanted.by_lines && std::any_of(lines.begin(), lines.end(), [&](const QRectF &each) {
                   return each.left() > lines.front().left() + slight && each.right() < lines.back().right() - slight;
               });
    const double table_left = is_ruled ? lines.front().left() : infinity,
                 table_right = is_ruled ? lines.back().right() : infinity;
    for (const QRectF &each : objects)
        if (each.left() < table_left)
            open_column(each);
    for (const QRectF &each : lines)
        open_column(each);
    for (const QRectF &each : objects)
        if (each.left() > table_right)
            open_column(each);
    if (columns.size() > 1 && columns.back().right == columns.back().left)
        columns.pop_back(); // the line that closes a table
    if (columns.empty())
        columns.push_back({});
    for (column &each : columns)
        each.width = each.right - each.left;
}

void sheet_layout::open_column(const QRectF &place)
{
    if (!columns.empty()) {
        if (place.left() - columns.back().left <= wanted.across)
            return;
        columns.back().right = place.left();
    }
    columns.push_back({place.left(), place.right(), 0});
}

// The last column that begins at or left of x, counted from 1.
int sheet_layout::column_at(double x) const
{
    const auto behind = std::find_if(columns.begin(), columns.end(), [x](const column &each) { return each.left > x; });
    return std::max(1, int(behind - columns.begin()));
}

span sheet_layout::columns_under(const QRectF &place) const
{
    int first = column_at(place.left());
    if (first < int(columns.size()) && place.left() >= columns[size_t(first) - 1].right)
        ++first; // it begins over a hidden column
    return {first, std::max(first, column_at(place.right() - wanted.across))};
}

void sheet_layout::arrange(sheet_report &placed) const
{
    placed.columns = {int(columns.size()), 1};
    for (sheet_band &band : placed.bands) {
        arrange(band);
        for (const sheet_object &each : band.objects)
            placed.columns.include(each.columns);
        for (nested_report &each : band.reports)
            arrange(each.inside);
    }
}

int row_of_heading(const sheet_band &headings, const QString &name)
{
    int first = 0;
    for (const sheet_object &each : headings.objects) {
        if (!name.isEmpty() && each.shown->name == name)
            return each.rows.first;
        if (each.shown->name.endsWith("_t") && (first == 0 || each.rows.first < first))
            first = each.rows.first;
    }
    return first;
}

// Each reaches up and down to the next, the outer ones to the first and last row.
static void close_headings(std::vector<sheet_object> &headings, int first_row)
{
    int last_row = 0;
    for (const sheet_object &each : headings)
        last_row = std::max(last_row, each.rows.last);
    for (sheet_object &each : headings) {
        if (each.rows.first < first_row)
            continue;
        int above = first_row - 1, below = last_row + 1;
        for (const sheet_object &other : headings) {
            if (!other.columns.meets(each.columns))
                continue;
            if (other.rows.last < each.rows.first)
                above = std::max(above, other.rows.last);
            if (other.rows.first > each.rows.last)
                below = std::min(below, other.rows.first);
        }
        each.rows = {above + 1, below - 1};
    }
}

template<class T>
static void sort_by_top(std::vector<T> &placed)
{
    std::stable_sort(placed.begin(), placed.end(),
                     [](const T &a, const T &b) { return a.place.top() < b.place.top(); });
}

// A nested report brings its own rows, so the row that it stands in gets no height.
static void find_rows_of_reports(sheet_band &placed)
{
    for (nested_report &each : placed.reports) {
        each.row = std::ranges::find(placed.objects, each.shown, &sheet_object::shown)->rows.first;
        placed.heights[size_t(each.row) - 1] = 0;
    }
    std::ranges::stable_sort(placed.reports, {}, &nested_report::row);
}

void sheet_layout::arrange(sheet_band &placed) const
{
    std::vector<sheet_object> &objects = placed.objects;
    sort_by_top(placed.lines);
    add_strips(placed);
    for (sheet_object &each : objects)
        each.columns = is_title(each) ? span{1, int(columns.size())} : columns_under(each.place);
    if (is_ruled)
        fit_into_boxes(placed);
    sort_by_top(objects);
    find_rows(objects);
    for (const sheet_object &each : objects)
        if (each.place.top() < placed.shown->title_height)
            placed.title_rows = std::max(placed.title_rows, each.rows.last);
    find_borders(placed);
    find_heights(placed);

    find_rows_of_reports(placed);
    std::erase_if(objects,
                  [](const sheet_object &each) { return !each.shown || each.shown->kind == object_kind::report; });
    if (wanted.closes_headings && placed.shown->kind == band_kind::header)
        close_headings(objects, row_of_heading(placed, wanted.first_heading));
    std::stable_sort(objects.begin(), objects.end(), [](const sheet_object &a, const sheet_object &b) {
        return std::tuple(a.place.left(), a.rows.first) < std::tuple(b.place.left(), b.rows.first);
    });
    separate_neighbours(objects);
}

// An empty strip between two lines is a row too.
void sheet_layout::add_strips(sheet_band &placed) const
{
    const sheet_line *upper = nullptr;
    for (const sheet_line &lower : placed.lines) {
        if (!lower.runs_across())
            continue;
        const double top = upper ? upper->place.top() : infinity, bottom = lower.place.top();
        const bool is_empty = std::none_of(placed.objects.begin(), placed.objects.end(), [&](const sheet_object &each) {
            return each.place.top() > top - wanted.down && each.place.bottom() < bottom + wanted.down;
        });
        if (bottom - top > slight && is_empty)
            placed.objects.push_back({nullptr, QRectF(lower.place.left(), top, 0, bottom - top)});
        upper = &lower;
    }
}

// Texts one below the other may touch, and overlap by a quarter.
bool sheet_layout::is_below(const QRectF &lower, const QRectF &upper) const
{
    return lower.top() > upper.bottom() - std::min(wanted.down, upper.height() / 4);
}

// An object stands a row below those above it, and reaches down to the last row that begins beside it.
void sheet_layout::find_rows(std::vector<sheet_object> &objects) const
{
    for (auto each = objects.begin(); each != objects.end(); ++each)
        for (auto above = objects.begin(); above != each; ++above)
            if (is_below(each->place, above->place))
                each->rows.first = std::max(each->rows.first, above->rows.first + 1);
    for (sheet_object &each : objects) {
        int beside = each.rows.first, below = std::numeric_limits<int>::max();
        for (const sheet_object &other : objects)
            if (is_below(other.place, each.place))
                below = std::min(below, other.rows.first);
            else
                beside = std::max(beside, other.rows.first);
        each.rows.last = std::max(each.rows.first, std::min(beside, below - 1));
    }
}

namespace {

/// The lines around an object.
struct box {
    const sheet_line *left = nullptr, *right = nullptr, *top = nullptr, *bottom = nullptr;
    bool operator==(const box &) const = default;
    bool has_sides() const { return left && right; }
};

}

static box box_of(const QRectF &place, const std::vector<sheet_line> &lines, const sheet_layout::options &slack)
{
    box found;
    for (const sheet_line &each : lines) {
        const QRectF &line = each.place;
        if (each.runs_across() && line.left() < place.right() && line.right() > place.left()) {
            if (line.top() <= place.top() + slack.down && (!found.top || line.top() > found.top->place.top()))
                found.top = &each;
            if (line.top() >= place.bottom() - slack.down && (!found.bottom || line.top() < found.bottom->place.top()))
                found.bottom = &each;
        } else if (!each.runs_across() && line.top() <= place.top() + slack.down
                   && line.bottom() >= place.bottom() - slack.down) {
            if (line.left() < place.left() + slack.across && (!found.left || line.left() > found.left->place.left()))
                found.left = &each;
            if (line.left() > place.right() - slack.across && (!found.right || line.left() < found.right->place.left()))
                found.right = &each;
        }
    }
    return found;
}

// In a ruled table an object fills its box, which ends at the lines around it or where those beside it end.
// Two in one box keep their own places.
void sheet_layout::fit_into_boxes(sheet_band &placed) const
{
    std::vector<box> boxes;
    for (const sheet_object &each : placed.objects)
        boxes.push_back(each.shown ? box_of(each.place, placed.lines, wanted) : box());
    for (size_t at = 0; at < boxes.size(); ++at) {
        const box &around = boxes[at];
        if (!around.has_sides() || std::count(boxes.begin(), boxes.end(), around) > 1)
            continue;
        sheet_object &each = placed.objects[at];
        each.columns.first = column_at(around.left->place.left() + wanted.across);
        each.columns.last = std::max(each.columns.first, column_at(around.right->place.left() - wanted.across));
        const QRectF &left = around.left->place, &right = around.right->place;
        each.place.setTop(std::max({left.top(), right.top(), around.top ? around.top->place.top() : -infinity}));
        each.place.setBottom(
            std::min({left.bottom(), right.bottom(), around.bottom ? around.bottom->place.top() : infinity}));
    }
}

// Lines become the borders of cells.
void sheet_layout::find_borders(sheet_band &placed) const
{
    for (sheet_line &line : placed.lines) {
        int above = 0, first = std::numeric_limits<int>::max();
        for (const sheet_object &each : placed.objects) {
            if (each.place.bottom() <= line.place.bottom() + wanted.down)
                above = std::max(above, each.rows.last);
            if (each.place.top() >= line.place.top() - wanted.down)
                first = std::min(first, each.rows.first);
        }
        if (line.runs_across()) {
            line.side = above ? Qt::BottomEdge : Qt::TopEdge;
            line.rows = {std::max(1, above), std::max(1, above)};
            line.columns.first = column_at(line.place.left() + wanted.across);
            line.columns.last = std::max(line.columns.first, column_at(line.place.right() - wanted.across));
            continue;
        }
        const int column = column_at(line.place.left() + wanted.across);
        line.side =
            line.place.left() + wanted.across > columns[size_t(column) - 1].right ? Qt::RightEdge : Qt::LeftEdge;
        line.columns = {column, column};
        line.rows = {std::min(first, std::max(1, above)), std::max(1, above)};
    }
}

void sheet_layout::find_heights(sheet_band &placed) const
{
    int rows = 0;
    for (const sheet_object &each : placed.objects)
        rows = std::max(rows, each.rows.last);
    if (rows == 0)
        return;
    std::vector<double> tops(size_t(rows) + 1, placed.shown->height);
    tops[0] = 0;
    for (const sheet_object &each : placed.objects)
        if (each.rows.first > 1)
            tops[size_t(each.rows.first) - 1] = std::min(tops[size_t(each.rows.first) - 1], each.place.top());
    for (const sheet_line &each : placed.lines)
        if (each.side == Qt::BottomEdge && each.rows.last < rows)
            tops[size_t(each.rows.last)] = each.place.top();
    constexpr double lowest = 60, tallest = 2000, units_per_point = 4.9; // Excel's rows end at 409 points
    for (size_t row = 0; row < size_t(rows); ++row)
        placed.heights.push_back(std::clamp(tops[row + 1] - tops[row], lowest, tallest) / units_per_point);
}

// Cells can't overlap as texts on a report do. Of two neighbours one gives way by a column, or both share a cell.
void sheet_layout::separate_neighbours(std::vector<sheet_object> &objects) const
{
    const auto gap = [](double distance) { return distance > slight ? distance : 0; };
    const auto left_of = [this](int column) { return columns[size_t(column) - 1].left; };
    for (size_t at = 0; at < objects.size(); ++at) {
        sheet_object &each = objects[at];
        const bool from_left = !(each.shown->align & (Qt::AlignRight | Qt::AlignHCenter));
        if (from_left && !is_title(each))
            each.indent = gap(each.place.left() - left_of(each.columns.first));
        for (size_t earlier = at; earlier-- > 0;) {
            sheet_object &before = objects[earlier];
            if (!before.rows.meets(each.rows) || !before.columns.meets(each.columns))
                continue;
            const int first = each.columns.first;
            if (first == before.columns.last && first < each.columns.last
                && left_of(first + 1) - each.place.left() < 2 * slight) {
                ++each.columns.first;
                each.indent = 0;
            } else if (before.columns.first < first && before.place.right() - left_of(first) < 2 * slight) {
                before.columns.last = first - 1;
            } else {
                each.rows = {before.rows.first, before.rows.first};
                each.columns = {before.columns.first, before.columns.first};
                each.indent = gap(each.place.left() - before.place.right());
                before.room = before.place.width();
                break;
            }
        }
    }
}
