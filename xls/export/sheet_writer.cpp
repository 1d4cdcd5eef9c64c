#include "xls/export/sheet_writer.h"

#include "runtime/datawindow/painter.h"
#include "runtime/datawindow/paper_text.h"
#include <QApplication>
#include <QRegularExpression>
#include <numeric>

int sheet_writer::write_report(sheet_report &report, const datastore &rows, int above, const groups &wanted)
{
    const int start = above, last = rows.row_count() - 1;
    const auto add = [&](const band *shown, int row) {
        if (shown)
            above += write_band(report, shown, rows, row, above);
    };
    add(rows.shown().find_band(band_kind::header), std::min(0, last));
    const flow strips(rows);
    for (int at = 0; at < strips.count() && above <= n_xls_worksheet::rows; ++at) {
        const strip each = strips[at];
        if (wanted.pages && strips.begins_page(at))
            sheet.of_set_hpagebreaks(above);
        const bool heads = each.shown->kind == band_kind::group_header && each.row > 0;
        const bool closes = each.shown->kind == band_kind::group_trailer && each.row < last;
        if ((wanted.headings || !heads) && (wanted.totals || !closes))
            add(each.shown, each.row);
    }
    add(rows.shown().find_band(band_kind::summary), last);
    return above - start;
}

int sheet_writer::write_title(const QStringList &lines, int columns)
{
    int row = 0;
    for (const QString &line : lines) {
        appearance look;
        if (row == 0) {
            look.size = 15;
            look.bold = true;
            look.align = Qt::AlignHCenter;
        }
        sheet.of_set_row_height(row++, 2 * look.size);
        n_xls_cell &cell = sheet.of_get_cell(row, 1);
        sheet.of_set_value(cell, line, xls_kind::text);
        cell.inv_format = workbook.of_shared(format_of(look));
        merge(cell, {row, row}, {1, columns});
    }
    return row;
}

static QColor ground_of(const band &shown, const datastore &rows, int row)
{
    const QColor own = rows.background(shown, row);
    const bool stands_out = rows.shown().style == presentation::grid
                            && (shown.kind == band_kind::header || shown.kind == band_kind::summary);
    return stands_out && !own.alpha() ? screen_colours.heading : own;
}

int sheet_writer::write_band(sheet_report &report, const band *shown, const datastore &rows, int row, int above)
{
    sheet_band &placed = report.find(shown);
    placed.tops.resize(placed.heights.size() + 1);
    std::iota(placed.tops.begin(), placed.tops.end(), above);
    for (nested_report &each : placed.reports)
        if (rows.is_visible(*each.shown, row))
            write_nested(each, placed.tops, rows.nested(*each.shown, row));

    const QColor ground = ground_of(*shown, rows, row);
    fill_band(placed, report.columns, ground);
    for (sheet_object &each : placed.objects)
        if (const std::optional<int> own_row = rows.row_shown(*each.shown, row))
            write_object(each, placed.tops, rows, *own_row,
                         each.rows.first > placed.title_rows ? ground : QColor(Qt::transparent));
    for (const sheet_line &each : placed.lines)
        if (!placed.heights.empty() && rows.is_visible(*each.shown, row)) // a band that has only lines takes no row
            draw_line(each, placed.tops);
    return placed.tops.back() - above;
}

void sheet_writer::fill_band(const sheet_band &placed, const span &columns, const QColor &ground)
{
    for (size_t line = 0; line < placed.heights.size(); ++line) {
        if (placed.heights[line] > 0)
            sheet.of_set_row_height(placed.tops[line], placed.heights[line]);
        if (!ground.alpha() || int(line) < placed.title_rows || placed.heights[line] == 0)
            continue;
        for (int column = columns.first; column <= columns.last; ++column)
            change_look(placed.tops[line] + 1, column,
                        [&](n_xls_format &look) { look.of_set_bg_color(index_of(ground)); });
    }
}

void sheet_writer::write_nested(nested_report &placed, std::vector<int> &tops, const datastore &rows)
{
    const int above = tops[size_t(placed.row) - 1], behind = above + write_report(placed.inside, rows, above, {});
    if (rows.shown().style == presentation::grid)
        draw_grid({above + placed.inside.title_rows() + 1, behind}, placed.inside.columns);
    // What stands below gives way.
    const int further = std::max(0, behind - tops[size_t(placed.row)]);
    std::for_each(tops.begin() + placed.row, tops.end(), [further](int &top) { top += further; });
}

void sheet_writer::write_object(sheet_object &placed, const std::vector<int> &tops, const datastore &rows, int row,
                                const QColor &ground)
{
    const object &shown = *placed.shown;
    if (!shown.visible.by_row.isEmpty() && !rows.is_visible(shown, row))
        return;
    const int first_row = tops[size_t(placed.rows.first) - 1] + 1, last_row = tops[size_t(placed.rows.last) - 1] + 1;
    n_xls_cell &cell = sheet.of_get_cell(first_row, placed.columns.first);
    const bool follows_text = !cell.is_value.is_null();
    merge(cell, {first_row, last_row}, placed.columns);
    const bool as_text = follows_text || placed.room > 0 || (placed.indent > 0 && shown.format.isEmpty());
    if (rows.repeats(shown, row))
        repeats.push_back({first_row, placed.columns});
    else if (as_text)
        write_text(cell, placed, rows, row);
    else
        write_value(cell, placed, rows, row);
    if (!follows_text)
        give_look(cell, placed, rows, row, ground);
    // A text stays one even where numbers are expected: 007 is no 7.
    if (!as_text)
        cell.is_kind = cell.is_value.is_text()              ? placed.last.kind
                       : placed.last.kind == xls_kind::text ? xls_kind::number
                                                            : xls_kind::text;
    if (cell.is_value.is_text())
        make_room(cell, placed, {first_row, last_row}, breaks_on_paper(rows.shown(), shown));
}

void sheet_writer::merge(n_xls_cell &cell, const span &rows, const span &columns)
{
    if (cell.iui_last_row > 0 || (rows.first == rows.last && columns.first == columns.last))
        return;
    cell.iui_last_row = rows.last;
    cell.iui_last_col = quint16(columns.last);
    sheet.of_merge_range(rows.first, columns.first, rows.last, columns.last);
}

void sheet_writer::write_value(n_xls_cell &cell, const sheet_object &placed, const datastore &rows, int row)
{
    const object &shown = *placed.shown;
    if (shown.kind == object_kind::computed)
        sheet.of_set_value(cell, rows.evaluate(shown.text, row), xls_kind::text);
    else if (placed.data_column < 0 || shown.edit == edit_style::check)
        sheet.of_set_value(cell, rows.display(shown, row), xls_kind::text);
    else if (row >= 0 && row < rows.row_count())
        cell.is_value = rows.at(row, placed.data_column);
}

static xls_kind kind_of_texts(const QString &format)
{
    switch (kind_of_format(format)) {
    case format_kind::day:
        return xls_kind::day;
    case format_kind::moment:
        return xls_kind::moment;
    case format_kind::time:
        return xls_kind::time;
    default:
        return xls_kind::text;
    }
}

// With "0.###" Excel shows 40 as "40.": a number that shows no decimals gets the format without them.
static QString without_lone_point(const QString &format, const value &held)
{
    if (format == QLatin1String(quantity_format)) { // long lists are full of these, and formatting is slow
        constexpr double nudge = 1 + 1e-15; // 4.0005 * 1000 is just below the half that screen and Excel round up
        return std::fmod(std::round(held.real() * 1000 * nudge), 1000) == 0 ? whole_format : format;
    }
    if (!format.contains(u".#"))
        return format;
    static const QRegularExpression optional_places(R"(\.#+)");
    const QString whole = QString(format).remove(optional_places);
    return formatted(held, whole) == formatted(held, format) ? whole : format;
}

void sheet_writer::give_look(n_xls_cell &cell, sheet_object &placed, const datastore &rows, int row,
                             const QColor &ground)
{
    const object &shown = *placed.shown;
    const bool follows_value = shown.format.contains(u".#") || shown.format.contains('[');
    if (!placed.last.look || placed.last.ground != ground || !shown.traits_by_row.empty() || follows_value) {
        appearance look = rows.look(shown, row);
        const value held = cell.is_value.get();
        look.format = of_excel_format(look.format, held);
        if (held.is_number())
            look.format = without_lone_point(look.format, held);
        if (!look.background.alpha())
            look.background = ground;
        n_xls_format format = format_of(look);
        format.of_set_text_wrap(shown.wrap || placed.rows.first < placed.rows.last);
        format.of_set_border(shown.boxed);
        placed.last = {workbook.of_shared(format), ground, kind_of_texts(look.format)};
    }
    cell.inv_format = placed.last.look;
}

// A row of the sheet grows until all lines of a text are seen.
void sheet_writer::make_room(n_xls_cell &cell, const sheet_object &placed, const span &sheet_rows, bool breaks)
{
    const QByteArrayView bytes = cell.is_value.bytes();
    if (!breaks && !bytes.contains('\n') && !bytes.contains('\r'))
        return;
    const QString text = with_plain_line_ends(cell.is_value.get().text());
    double width = -8; // a cell's padding
    for (int column = placed.columns.first; column <= placed.columns.last; ++column)
        width += sheet.column_pixels(column - 1);
    constexpr double air = 1.15, tallest = 409; // Excel sets its lines further apart than paper does
    const double font_pixels = cell.inv_format->ii_size * 96 / 72.0;
    const double height = height_on_paper(text, font_pixels, width);
    if (height < 2 * font_pixels)
        return; // one line
    change_look(sheet_rows.first, placed.columns.first, [](n_xls_format &look) { look.of_set_text_wrap(true); });
    double points = height * air * 72 / 96;
    for (int row = sheet_rows.first; row < sheet_rows.last; ++row)
        points -= sheet.row_points(row - 1);
    if (points > sheet.row_points(sheet_rows.last - 1))
        sheet.of_set_row_height(sheet_rows.last - 1, std::min(points, tallest));
}

// Blanks are wider in Excel than on the screen: one in five is left out.
static QString blanks(double width, const QFontMetricsF &font)
{
    const int count = int(width / units_across / font.horizontalAdvance(' '));
    return QString(std::max(0, count - (count + 4) / 5), ' ');
}

void sheet_writer::write_text(n_xls_cell &cell, const sheet_object &placed, const datastore &rows, int row)
{
    const QFontMetricsF font(font_of(rows.look(*placed.shown, row), QApplication::font()));
    QString text = rows.display(*placed.shown, row);
    if (!text.isEmpty())
        text.prepend(blanks(placed.indent, font));
    text += blanks(placed.room - font.horizontalAdvance(text) * units_across, font);
    sheet.of_set_value(cell, cell.is_value.get().text() + text, xls_kind::text);
}

// Thick, medium or thin.
static int of_border_style(int pen_width) { return pen_width > 10 ? 5 : pen_width > 5 ? 2 : 1; }

void sheet_writer::draw_line(const sheet_line &line, const std::vector<int> &tops)
{
    const int colour = index_of(line.shown->colour);
    const Qt::PenStyle pen = line.shown->pen_style;
    const int style = pen == Qt::DashLine ? 3 : pen == Qt::DotLine ? 4 : of_border_style(line.shown->pen_width);
    const int first_row = tops[size_t(line.rows.first) - 1] + 1, last_row = tops[size_t(line.rows.last)];
    for (int row = line.side == Qt::BottomEdge ? last_row : first_row;
         row <= (line.side == Qt::TopEdge ? first_row : last_row); ++row)
        for (int column = line.columns.first; column <= line.columns.last; ++column)
            change_look(row, column, [&](n_xls_format &look) {
                if (line.side == Qt::TopEdge)
                    look.of_set_top(style), look.of_set_top_color(colour);
                else if (line.side == Qt::BottomEdge)
                    look.of_set_bottom(style), look.of_set_bottom_color(colour);
                else if (line.side == Qt::LeftEdge)
                    look.of_set_left(style), look.of_set_left_color(colour);
                else
                    look.of_set_right(style), look.of_set_right_color(colour);
            });
}

void sheet_writer::draw_grid(const span &rows, const span &columns)
{
    QHash<const n_xls_format *, const n_xls_format *> framed;
    for (int row = rows.first; row <= rows.last; ++row)
        for (int column = columns.first; column <= columns.last; ++column) {
            n_xls_cell &cell = sheet.of_get_cell(row, column);
            const n_xls_format *&look = framed[cell.inv_format];
            if (!look) {
                n_xls_format changed = *cell.inv_format;
                for (qint16 *side : {&changed.ii_left, &changed.ii_right, &changed.ii_top, &changed.ii_bottom})
                    *side = std::max<qint16>(*side, 1); // the report's own lines stay
                look = workbook.of_shared(changed);
            }
            cell.inv_format = look;
        }
    for (const auto &[row, across] : std::exchange(repeats, {}))
        for (int column = across.first; column <= across.last; ++column) {
            change_look(row - 1, column, [](n_xls_format &look) { look.of_set_bottom(0); });
            change_look(row, column, [](n_xls_format &look) { look.of_set_top(0); });
        }
}

n_xls_format sheet_writer::format_of(const appearance &look)
{
    n_xls_format format;
    format.of_set_font(look.face.isEmpty() ? QApplication::font().family() : look.face);
    format.of_set_size(qRound(look.size));
    format.of_set_bold(look.bold);
    format.of_set_italic(look.italic);
    format.of_set_color(index_of(look.colour));
    format.of_set_bg_color(index_of(look.background));
    format.of_set_text_h_align(look.align & Qt::AlignRight ? 3 : look.align & Qt::AlignHCenter ? 2 : 1);
    format.of_set_text_v_align(look.align & Qt::AlignTop ? 0 : look.align & Qt::AlignBottom ? 2 : 1);
    format.of_set_num_format(look.format);
    return format;
}

int sheet_writer::index_of(const QColor &colour)
{
    return colour.alpha() ? colours.of_rgb_to_palette(colour.red() | colour.green() << 8 | colour.blue() << 16) : -1;
}

void sheet_writer::change_look(int row, int column, const std::function<void(n_xls_format &)> &change)
{
    n_xls_cell &cell = sheet.of_get_cell(row, column);
    n_xls_format look = *cell.inv_format;
    change(look);
    cell.inv_format = workbook.of_shared(look);
}
