#include "xls/export/sheet_writer.h"

#include "runtime/datawindow/painter.h"
#include <QApplication>

int sheet_writer::write(sheet_report &report, const datastore &rows, int above, const groups &wanted)
{
    const int start = above, last = rows.row_count() - 1;
    const auto add = [&](const band *shown, int row) {
        if (shown)
            above += write(report, shown, rows, row, above);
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

int sheet_writer::write(sheet_report &report, const band *shown, const datastore &rows, int row, int above)
{
    sheet_band &placed = report.find(shown);
    placed.above = above;
    const int nested = write_nested(placed, rows, row, above);
    const int own = int(placed.heights.size());

    const bool stands_out = rows.shown().style == presentation::grid && (shown->kind == band_kind::header || shown->kind == band_kind::summary);
    const QColor ground = stands_out ? screen_colours.heading : QColor(Qt::transparent);
    for (int line = 1; line <= own; ++line) {
        sheet.of_set_row_height(above + line - 1, placed.heights[size_t(line) - 1]);
        for (int column = report.columns.first; stands_out && column <= report.columns.last; ++column)
            change_look(above + line, column, [&](n_xls_format &look) { look.of_set_bg_color(index_of(ground)); });
    }
    for (sheet_object &each : placed.objects)
        write(each, rows, row, above, ground);
    for (const sheet_line &each : placed.lines)
        draw(each, above);
    return std::max(own, nested);
}

// Nested reports stand under the objects above them, and under each other where they do so on the report.
int sheet_writer::write_nested(sheet_band &placed, const datastore &rows, int row, int above)
{
    int used = 0;
    double bottom = 0;
    for (nested_report &each : placed.reports) {
        const datastore &inside = rows.nested(*each.shown, row);
        const int start = each.place.top() >= bottom ? std::max(used, each.rows_above) : each.rows_above;
        const int end = start + write(each.inside, inside, above + start, {});
        if (inside.shown().style == presentation::grid)
            draw_grid({above + start + 1, above + end}, each.inside.columns);
        used = std::max(used, end);
        bottom = each.place.bottom();
    }
    return used;
}

void sheet_writer::write(sheet_object &placed, const datastore &rows, int row, int above, const QColor &ground)
{
    const object &shown = *placed.shown;
    if (!shown.visible.by_row.isEmpty() && !rows.is_visible(shown, row))
        return;
    n_xls_cell &cell = sheet.of_get_cell(above + placed.rows.first, placed.columns.first);
    const bool follows_text = !cell.is_value.is_null();
    if (!follows_text) {
        if (!placed.look || !shown.colour.by_row.isEmpty() || !shown.ground.by_row.isEmpty())
            placed.look = look_of(placed, rows, row, ground);
        cell.inv_format = placed.look;
    }
    const bool is_area = placed.rows.first < placed.rows.last || placed.columns.first < placed.columns.last;
    if (is_area && cell.iui_last_row == 0) {
        cell.iui_last_row = above + placed.rows.last;
        cell.iui_last_col = quint16(placed.columns.last);
        sheet.of_merge_range(above + placed.rows.first, placed.columns.first, cell.iui_last_row, placed.columns.last);
    }
    if (rows.repeats(shown, row))
        repeats.push_back({above + placed.rows.first, placed.columns});
    else if (follows_text || placed.room > 0 || (placed.indent > 0 && shown.format.isEmpty()))
        write_text(cell, placed, rows, row);
    else
        write_value(cell, placed, rows, row);
}

// A text stays one even where numbers are expected: 007 is no 7.
static xls_kind kind_of(const cell &held, const QString &format)
{
    const bool is_date = format.startsWith('y') || format.startsWith('h');
    if (held.is_text())
        return !is_date ? xls_kind::text : format.contains('h') ? xls_kind::moment : xls_kind::day;
    return is_date ? xls_kind::text : xls_kind::number;
}

void sheet_writer::write_value(n_xls_cell &cell, const sheet_object &placed, const datastore &rows, int row)
{
    const object &shown = *placed.shown;
    if (shown.kind == object_kind::computed)
        sheet.of_set_value(cell, rows.evaluate(shown.text, row), {});
    else if (placed.data_column < 0 || shown.edit == edit_style::check)
        sheet.of_set_value(cell, rows.display(shown, row), {});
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

void sheet_writer::draw(const sheet_line &line, int above)
{
    const int colour = index_of(line.shown->colour.constant);
    for (int row = line.rows.first; row <= line.rows.last; ++row)
        for (int column = line.columns.first; column <= line.columns.last; ++column)
            change_look(above + row, column, [&](n_xls_format &look) {
                switch (line.side) {
                case Qt::TopEdge:
                    look.of_set_top(1), look.of_set_top_color(colour);
                    break;
                case Qt::BottomEdge:
                    look.of_set_bottom(1), look.of_set_bottom_color(colour);
                    break;
                case Qt::LeftEdge:
                    look.of_set_left(1), look.of_set_left_color(colour);
                    break;
                case Qt::RightEdge:
                    look.of_set_right(1), look.of_set_right_color(colour);
                    break;
                }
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

const n_xls_format *sheet_writer::look_of(const sheet_object &placed, const datastore &rows, int row, const QColor &ground)
{
    const object &shown = *placed.shown;
    const QColor own_ground = rows.colour(shown.ground, row);
    n_xls_format look;
    look.of_set_font(font_of(shown, QApplication::font()).family());
    look.of_set_size(qRound(shown.size));
    look.of_set_bold(shown.bold);
    look.of_set_italic(shown.italic);
    look.of_set_color(index_of(rows.colour(shown.colour, row)));
    look.of_set_bg_color(index_of(own_ground.alpha() ? own_ground : ground));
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
