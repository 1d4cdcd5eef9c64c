/*
 * Holds a sheet's cells and settings until the workbook is written, then turns them into records.
 * Callers fetch cells by row and column and fill them. A place outside the sheet leaves a text in
 * failure, for which the workbook later refuses the whole file. of_close() puts columns, page
 * setup and protection into inv_head, and rows, cells, pictures, margins and view into inv_data.
 * On the way, formats and texts go to the workbook's shared tables, and the cell records hold
 * their numbers.
 */
#include "xls/workbook/worksheet.h"

#include "runtime/value/format.h"
#include "xls/workbook/record.h"
#include "xls/workbook/workbook.h"
#include <cmath>

n_xls_worksheet::n_xls_worksheet(n_xls_workbook &workbook, const QString &name, int index)
    : inv_workbook(workbook), is_name(name), iui_index(index), default_format(workbook.of_shared({})),
      beyond(default_format)
{
}

void n_xls_worksheet::fail_beyond() { failure = "报表不能大于65536行256列,生成文件失败!"; }

n_xls_cell &n_xls_worksheet::of_get_cell(int row, int column)
{
    if (row < 1 || row > rows || column < 1 || column > columns) {
        fail_beyond();
        // The caller still gets a cell to write to. It is reset at each such call and belongs to
        // no row, so it never reaches the file.
        return beyond = n_xls_cell(default_format);
    }
    if (inv_rows.size() < size_t(row))
        inv_rows.resize(size_t(row));
    auto &in_row = inv_rows[size_t(row) - 1];
    if (in_row.empty() && row > 1)
        in_row.reserve(inv_rows[size_t(row) - 2].size()); // most rows are as long as the one above
    // Fills the gap up to the column: in a row of two cells, asking for column 5 adds three, of
    // which the first two stay unused. References given out earlier hold, as a deque doesn't move
    // its elements when it grows at the end.
    while (in_row.size() < size_t(column)) {
        in_row.push_back(u32(inv_cells.size()));
        inv_cells.emplace_back(default_format);
    }
    n_xls_cell &cell = inv_cells[in_row[size_t(column) - 1]];
    // Asking for a discarded or covered cell brings it back.
    cell.ib_covered = false;
    cell.ib_used = true;
    return cell;
}

n_xls_cell *n_xls_worksheet::of_find_cell(int row, int column)
{
    if (row < 1 || size_t(row) > inv_rows.size() || column < 1)
        return nullptr;
    const auto &in_row = inv_rows[size_t(row) - 1];
    // Cells that only fill the row are found too; of_store_cell() tells them apart by ib_used.
    n_xls_cell *cell = size_t(column) <= in_row.size() ? &inv_cells[in_row[size_t(column) - 1]] : nullptr;
    return cell && !cell->ib_covered ? cell : nullptr;
}

void n_xls_worksheet::of_discard_cell(int row, int column)
{
    if (n_xls_cell *cell = of_find_cell(row, column))
        cell->ib_covered = true;
}

void n_xls_worksheet::of_merge_range(int first_row, int first_column, int last_row, int last_column)
{
    if (first_row < 1 || first_column < 1 || last_row > rows || last_column > columns)
        return fail_beyond();
    ids_mergecells.push_back({first_row - 1, last_row - 1, first_column - 1, last_column - 1});
}

// The number that stands for a value in the file; null where it is written as a text. Below day 61
// programs disagree on the calendar, and none shows a day before 1900.
static std::optional<double> number_of(const value &v, xls_kind kind)
{
    const auto part_of_day = [](QTime time) { return QTime(0, 0).secsTo(time) / 86400.0; };
    switch (kind) {
    case xls_kind::text:
        break;
    case xls_kind::number: {
        bool is_number = true;
        // Text that isn't wholly a number is kept as text, and so are infinity and NaN.
        const double real = v.is_number() ? v.real() : v.text().toDouble(&is_number);
        if (is_number && std::isfinite(real))
            return real;
        break;
    }
    case xls_kind::time:
        if (const QTime time = QTime::fromString(v.text(), Qt::ISODate); time.isValid())
            return part_of_day(time);
        [[fallthrough]]; // a moment of which only the time is shown
    case xls_kind::day:
    case xls_kind::moment:
        const QDateTime moment = v.moment();
        // Day 61 is 1 March 1900. 1 January 2000 is 36526, and at 18:00 a moment is 36526.75.
        // Earlier days and invalid dates end in null and are written as text.
        const qint64 day = QDate(1899, 12, 30).daysTo(moment.date());
        if (moment.isValid() && day >= 61)
            return double(day) + (kind == xls_kind::day ? 0 : part_of_day(moment.time()));
    }
    return {};
}

static QString text_of(const value &v, const n_xls_cell &cell)
{
    // A reader applies date formats to numbers only, so a date that got no number is formatted
    // here.
    const bool is_date = cell.is_kind != xls_kind::text && cell.is_kind != xls_kind::number;
    return with_plain_line_ends(is_date ? formatted(v, cell.inv_format->is_num_format) : v.text());
}

u16 n_xls_worksheet::xf_of(const n_xls_format *format)
{
    if (!format)
        return default_xfs;
    // 0 means not looked up yet. Comparing pointers is enough because the workbook shares one
    // format among cells that look alike.
    u16 &xf = xfs[format];
    if (xf == 0)
        xf = u16(inv_workbook.of_add_format(*format) + default_xfs - 1);
    return xf;
}

void n_xls_worksheet::of_store_cell(int row, int column, n_xls_cell &cell)
{
    // An end of 0, or one before the cell, becomes the cell's own row; one past the sheet stops at
    // its edge.
    const int last_row = std::clamp(cell.iui_last_row, row, rows);
    const int last_column = std::clamp(int(cell.iui_last_col), column, columns);
    const bool is_area = last_row > row || last_column > column;
    // The area's far sides are those of its far corner.
    if (const n_xls_cell *corner = is_area ? of_find_cell(last_row, last_column) : nullptr; corner && corner->ib_used) {
        // Works on a copy, since other cells may share the format. The corner has to be read
        // before the loop below discards it.
        n_xls_format framed = *cell.inv_format;
        framed.ii_right = corner->inv_format->ii_right;
        framed.ii_right_color = corner->inv_format->ii_right_color;
        framed.ii_bottom = corner->inv_format->ii_bottom;
        framed.ii_bottom_color = corner->inv_format->ii_bottom_color;
        cell.inv_format = inv_workbook.of_shared(framed);
    }

    const u16 xf = xf_of(cell.inv_format), row0 = u16(row - 1), column0 = u16(column - 1);
    const value v = cell.is_value.get();
    if (const auto number = number_of(v, cell.is_kind)) {
        add_record(inv_data, record_id::number_cell, row0, column0, xf, *number);
    } else if (const QString text = text_of(v, cell); text.isEmpty()) {
        add_record(inv_data, record_id::blank_cell, row0, column0, xf);
    } else {
        // Only noted here: the record is still written, and write_file() then refuses the file.
        if (text.size() > 32767)
            failure = QString("第%1行第%2列的文字超过32767个字,生成文件失败!").arg(row).arg(column);
        add_record(inv_data, record_id::text_cell, row0, column0, xf, inv_workbook.of_add_string(text));
    }

    // The rest of the area gets blanks in the same format, even where a row has no cells: an area
    // from B2 to C3 adds C2, B3 and C3. Discarding them keeps of_store_cells(), which reaches them
    // later, from writing them twice. The merge itself comes from of_merge_range().
    for (int r = row; r <= last_row; ++r)
        for (int c = column; c <= last_column; ++c) {
            if (r == row && c == column)
                continue;
            of_discard_cell(r, c);
            add_record(inv_data, record_id::blank_cell, u16(r - 1), u16(c - 1), xf);
        }
}

void n_xls_worksheet::of_store_cells()
{
    for (int row = 1; row <= int(inv_rows.size()); ++row) {
        int column = 0;
        for (const u32 at : inv_rows[size_t(row) - 1]) {
            ++column;
            // Tested at this point and not in advance, because a cell above or to the left may
            // have covered this one during the same pass.
            if (!inv_cells[at].ib_covered)
                of_store_cell(row, column, inv_cells[at]);
        }
    }
}

quint16 n_xls_worksheet::of_row_height_twips(double points)
{
    const double whole = std::trunc(points);
    // Rounds to quarter points, then counts twentieths: 12.8 becomes 12.75 and so 255, 12.9
    // becomes 13 and so 260.
    return u16((whole + std::floor((points - whole) * 4 + 0.5) / 4) * 20);
}

quint16 n_xls_worksheet::of_col_width_units(double characters)
{
    // 8 characters give 8.72 * 256, cut to 2232, and 8.5 give 2360. Below one character nothing is
    // added and the part is scaled by 1.8: 0.5 gives 230.
    const double whole = std::trunc(characters), part = characters - whole;
    // 0.72 is added in decimal: 8.72 is not 8 + 0.72 in binary.
    return u16(u32(whole > 0 ? (whole * 100 + 72) / 100 * 256 + part * 256 : part * 256 * 1.8));
}

void n_xls_worksheet::of_set_row(int row, std::optional<double> height, const n_xls_format *format,
                                 std::optional<bool> hidden)
{
    if (row < 0 || row >= rows)
        return fail_beyond();
    keep(row_settings[row], height, format, hidden);
}

void n_xls_worksheet::of_set_column_range(int first, int last, std::optional<double> width, const n_xls_format *format,
                                          std::optional<bool> hidden)
{
    // One end outside refuses the whole range, so the columns inside the sheet stay unchanged too.
    if (first < 0 || last >= columns)
        return fail_beyond();
    for (int column = first; column <= last; ++column)
        keep(column_settings[column], width, format, hidden);
}

void n_xls_worksheet::of_set_column(int column, double width) { of_set_column_range(column, column, width); }

void n_xls_worksheet::of_set_column_format(int column, const n_xls_format &format)
{
    of_set_column_range(column, column, {}, &format);
}

void n_xls_worksheet::of_set_column_hidden(int column, bool hidden)
{
    of_set_column_range(column, column, {}, nullptr, hidden);
}

double n_xls_worksheet::row_points(int row) const
{
    const auto found = row_settings.find(row);
    return found == row_settings.end() ? default_height : found->second.shown_size(default_height);
}

double n_xls_worksheet::column_pixels(int column) const
{
    const auto found = column_settings.find(column);
    const double characters = found == column_settings.end() ? default_width : found->second.shown_size(default_width);
    // The default width of 8 makes 2232 units, about 61 pixels. A hidden column gives 0.
    return of_col_width_units(characters) * 7 / 256.0;
}

// One record for each row and column: readers don't agree on which of two holds.
void n_xls_worksheet::of_store_rows()
{
    for (const auto &[row, set] : row_settings) {
        // A hidden row keeps its height in the record and is hidden by 0x0020 alone, so it can
        // return at that height. With a format as well, the options are 0x01E0.
        const u16 options = u16(0x0140 | (set.format ? 0x0080 : 0) | (set.hidden ? 0x0020 : 0));
        add_record(inv_data, record_id::row, u16(row), u16(0), u16(0),
                   of_row_height_twips(set.size.value_or(default_height)), u16(0), u16(0), options, xf_of(set.format));
    }
}

void n_xls_worksheet::of_store_columns()
{
    if (!column_settings.empty() || !bitmaps.empty()) // their anchors count on this width
        add_record(inv_head, record_id::default_column_width, u16(default_width));
    for (const auto &[column, set] : column_settings)
        add_record(inv_head, record_id::column, u16(column), u16(column),
                   of_col_width_units(set.size.value_or(default_width)), xf_of(set.format), u16(set.hidden), u8(0));
}

void n_xls_worksheet::keep(settings &last, std::optional<double> size, const n_xls_format *format,
                           std::optional<bool> hidden)
{
    if (size)
        last.size = size;
    // Shared at once, so the caller's own format may go away after the call.
    if (format)
        last.format = inv_workbook.of_shared(*format);
    if (hidden)
        last.hidden = *hidden;
}

static void add_breaks(QByteArray &to, u16 id, const std::set<int> &breaks, u16 last)
{
    // Excel refuses a sheet with more.
    constexpr qsizetype most = 1026, size = 6;
    QByteArray places;
    // The set gives places in order and once each, so beyond 1026 the last ones are dropped. 1026
    // times 6 is 6156 bytes, which fits one record.
    for (int at : breaks)
        if (at > 0 && places.size() < most * size)
            add_bytes(places, u16(at), u16(0), last);
    if (!places.isEmpty())
        add_record(to, id, u16(places.size() / size), places);
}

void n_xls_worksheet::store_page_setup()
{
    add_record(inv_head, record_id::print_headers, u16(ib_print_headers));
    add_record(inv_head, record_id::print_gridlines, u16(ib_print_gridlines));
    add_record(inv_head, record_id::gridlines_changed, u16(!ib_print_gridlines));
    add_record(inv_head, record_id::sheet_options, u16(ib_fit_page ? 0x05C1 : 0x04C1));
    add_breaks(inv_head, record_id::horizontal_breaks, iui_hbreaks, columns - 1);
    add_breaks(inv_head, record_id::vertical_breaks, iui_vbreaks, rows - 1);
    // add_record() writes each value as wide as its type, so the types of these members fix the
    // layout: an int in place of a quint16 would shift what follows.
    add_record(inv_head, record_id::page_setup, iui_paper_size, ii_print_scale, u16(1), iui_fit_width, iui_fit_height,
               u16(ii_orientation * 2), u16(600), u16(600), idbl_header_margin, idbl_footer_margin, u16(1));
}

void n_xls_worksheet::store_margins()
{
    add_record(inv_data, record_id::bottom_margin, idbl_margin_bottom);
    add_record(inv_data, record_id::top_margin, idbl_margin_top);
    add_record(inv_data, record_id::right_margin, idbl_margin_right);
    add_record(inv_data, record_id::left_margin, idbl_margin_left);
    add_record(inv_data, record_id::centre_down, iui_vcenter);
    add_record(inv_data, record_id::centre_across, iui_hcenter);
    add_record(inv_data, record_id::page_footer, u16(iblb_footer.size()), u8(1), iblb_footer);
    add_record(inv_data, record_id::page_header, u16(iblb_header.size()), u8(1), iblb_header);
}

void n_xls_worksheet::store_panes_and_selection()
{
    u16 active_pane = 3;
    if (inv_panes) {
        const u16 x = u16(inv_panes->idbl_col_split), y = u16(inv_panes->idbl_row_split);
        // Splits in both directions give 0, a column split alone 1, a row split alone 2, and none
        // 3.
        active_pane = u16((x ? 0 : 2) + (y ? 0 : 1));
        add_record(inv_data, record_id::panes, x, y, u16(inv_panes->iui_top_row), u16(inv_panes->iui_left_col),
                   active_pane);
    }
    // The selection may start at any corner: from row 5 to row 1, the cell in row 5 stays active
    // while the range is written as 1 to 5.
    const auto [first_row, last_row] = std::minmax(selection.first_row, selection.last_row);
    const auto [first_column, last_column] = std::minmax(selection.first_column, selection.last_column);
    add_record(inv_data, record_id::selection, u8(active_pane), u16(selection.first_row), u16(selection.first_column),
               u16(0), u16(1), u16(first_row), u16(last_row), u8(first_column), u8(last_column));
}

// May run only once for a sheet, as it appends to the buffers without clearing them. The workbook
// destroys the sheets after writing.
void n_xls_worksheet::of_close()
{
    QByteArray &head = inv_head, &data = inv_data;
    add_beginning(head, part_of_file::sheet);
    of_store_columns();
    store_page_setup();
    if (ib_protect) {
        add_record(head, record_id::protect, u16(1));
        add_record(head, record_id::password, of_password_hash(is_password));
    }
    add_record(head, record_id::dimensions, u32(0), u32(0), u16(0), u16(columns), u16(0));

    of_store_rows();
    of_store_cells();
    of_store_bitmaps();
    store_margins();
    const int shown = (ib_screen_gridlines ? 0x0002 : 0) | (ib_frozen ? 0x0008 : 0) | (ib_selected ? 0x0200 : 0);
    add_record(data, record_id::sheet_window, u16(0x04B4 | shown), u16(0), u16(0), u16(64), u16(0), u16(0), u16(0),
               u32(0));
    // The zoom is written as a fraction, 75 as 75/100. Full size needs no record.
    if (ii_zoom != 100)
        add_record(data, record_id::zoom, ii_zoom, u16(100));
    for (const range &r : ids_mergecells)
        add_record(data, record_id::merged_cells, u16(1), u16(r.first_row), u16(r.last_row), u16(r.first_column),
                   u16(r.last_column));

    store_panes_and_selection();
    add_record(data, record_id::end_of_part);
}
