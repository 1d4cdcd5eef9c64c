#include "xls/export/sheet_writer.h"

#include "runtime/datawindow/painter.h"
#include <QApplication>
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

int sheet_writer::write_band(sheet_report &report, const band *shown, const datastore &rows, int row, int above)
{
    sheet_band &placed = report.find(shown);
    placed.tops.resize(placed.heights.size() + 1);
    std::iota(placed.tops.begin(), placed.tops.end(), above);
    for (nested_report &each : placed.reports)
        if (rows.is_visible(*each.shown, row))
            write_nested(each, placed.tops, rows.nested(*each.shown, row));

    const bool stands_out = rows.shown().style == presentation::grid
                            && (shown->kind == band_kind::header || shown->kind == band_kind::summary);
    const QColor ground = stands_out ? screen_colours.heading : QColor(Qt::transparent);
    for (size_t line = 0; line < placed.heights.size(); ++line) {
        if (placed.heights[line] > 0)
            sheet.of_set_row_height(placed.tops[line], placed.heights[line]);
        for (int column = report.columns.first; stands_out && column <= report.columns.last; ++column)
            change_look(placed.tops[line] + 1, column,
                        [&](n_xls_format &look) { look.of_set_bg_color(index_of(ground)); });
    }
    for (sheet_object &each : placed.objects)
        write_object(each, placed.tops, rows, row, ground);
    for (const sheet_line &each : placed.lines)
        if (!placed.heights.empty()) // nothing but lines takes no row
            draw_line(each, placed.tops);
    return placed.tops.back() - above;
}

void sheet_writer::write_nested(nested_report &placed, std::vector<int> &tops, const datastore &rows)
{
    const int above = tops[size_t(placed.row) - 1], behind = above + write_report(placed.inside, rows, above, {});
    if (rows.shown().style == presentation::grid)
        draw_grid({above + 1, behind}, placed.inside.columns);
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
    if (!follows_text) {
        if (!placed.look || !shown.colour.by_row.isEmpty())
            placed.look = look_of(placed, rows, row, ground);
        cell.inv_format = placed.look;
    }
    const bool is_area = first_row < last_row || placed.columns.first < placed.columns.last;
    if (is_area && cell.iui_last_row == 0) {
        cell.iui_last_row = last_row;
        cell.iui_last_col = quint16(placed.columns.last);
        sheet.of_merge_range(first_row, placed.columns.first, last_row, placed.columns.last);
    }
    if (rows.repeats(shown, row))
        repeats.push_back({first_row, placed.columns});
    else if (follows_text || placed.room > 0 || (placed.indent > 0 && shown.format.isEmpty()))
        write_text(cell, placed, rows, row);
    else
        write_value(cell, placed, rows, row);
}

// A text stays one even where numbers are expected: 007 is no 7.
static xls_kind kind_of(const cell &held, const QString &format)
{
    const bool is_date = format.startsWith('y'), is_time = format.startsWith('h');
    if (held.is_text())
        return is_time                ? xls_kind::time
               : !is_date             ? xls_kind::text
               : format.contains('h') ? xls_kind::moment
                                      : xls_kind::day;
    return is_date || is_time ? xls_kind::text : xls_kind::number;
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
    cell.is_kind = kind_of(cell.is_value, shown.format);
}

// Blanks are wider in Excel than on the screen: one in five is left out.
static QString blanks(double width, const QFontMetricsF &font)
{
    const int count = int(width / units_across / font.horizontalAdvance(' '));
    return QString(std::max(0, count - (count + 4) / 5), ' ');
}

void sheet_writer::write_text(n_xls_cell &cell, const sheet_object &placed, const datastore &rows, int row)
{
    const QFontMetricsF font(font_of(*placed.shown, QApplication::font()));
    QString text = rows.display(*placed.shown, row);
    if (!text.isEmpty())
        text.prepend(blanks(placed.indent, font));
    text += blanks(placed.room - font.horizontalAdvance(text) * units_across, font);
    sheet.of_set_value(cell, cell.is_value.get().text() + text, xls_kind::text);
}

void sheet_writer::draw_line(const sheet_line &line, const std::vector<int> &tops)
{
    const int colour = index_of(line.shown->colour.constant);
    const int first_row = tops[size_t(line.rows.first) - 1] + 1, last_row = tops[size_t(line.rows.last)];
    for (int row = line.side == Qt::BottomEdge ? last_row : first_row;
         row <= (line.side == Qt::TopEdge ? first_row : last_row); ++row)
        for (int column = line.columns.first; column <= line.columns.last; ++column)
            change_look(row, column, [&](n_xls_format &look) {
                if (line.side == Qt::TopEdge)
                    look.of_set_top(1), look.of_set_top_color(colour);
                else if (line.side == Qt::BottomEdge)
                    look.of_set_bottom(1), look.of_set_bottom_color(colour);
                else if (line.side == Qt::LeftEdge)
                    look.of_set_left(1), look.of_set_left_color(colour);
                else
                    look.of_set_right(1), look.of_set_right_color(colour);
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
                changed.of_set_border(1);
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

const n_xls_format *sheet_writer::look_of(const sheet_object &placed, const datastore &rows, int row,
                                          const QColor &ground)
{
    const object &shown = *placed.shown;
    n_xls_format look;
    look.of_set_font(font_of(shown, QApplication::font()).family());
    look.of_set_size(qRound(shown.size));
    look.of_set_bold(shown.bold);
    look.of_set_color(index_of(rows.colour(shown.colour, row)));
    look.of_set_bg_color(index_of(ground));
    look.of_set_text_h_align(shown.align & Qt::AlignRight ? 3 : shown.align & Qt::AlignHCenter ? 2 : 1);
    look.of_set_text_v_align(shown.align & Qt::AlignTop ? 0 : shown.align & Qt::AlignBottom ? 2 : 1);
    look.of_set_text_wrap(shown.wrap || placed.rows.first < placed.rows.last);
    look.of_set_border(shown.boxed);
    look.of_set_num_format(shown.format);
    return workbook.of_shared(look);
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
