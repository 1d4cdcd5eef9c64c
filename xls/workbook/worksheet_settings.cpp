// How a sheet is shown, printed and protected.
#include "runtime/value/format.h"
#include "xls/workbook/record.h"
#include "xls/workbook/workbook.h"

static int set_percent(quint16 &field, int percent, const char *name)
{
    if (percent < 10 || percent > 400)
        return refuse("Error", QString(name) + " outside range: 10-400");
    field = quint16(percent);
    return 1;
}

int n_xls_worksheet::of_set_zoom(int percent) { return set_percent(ii_zoom, percent, "Zoom factor"); }

int n_xls_worksheet::of_set_print_scale(int percent)
{
    const int result = set_percent(ii_print_scale, percent, "Print scale scale");
    ib_fit_page = ib_fit_page && result == -1;
    return result;
}

void n_xls_worksheet::of_fit_to_pages(int across, int down)
{
    ib_fit_page = true;
    iui_fit_width = u16(across);
    iui_fit_height = u16(down);
}

static int set_page_text(QString &field, double &margin, const QString &text, double new_margin, const char *name)
{
    if (text.size() >= 255)
        return refuse("Error", QString(name) + " string must be less than 255 characters");
    field = text;
    margin = new_margin;
    return 1;
}

int n_xls_worksheet::of_set_header(const QString &text, double margin)
{
    return set_page_text(iblb_header, idbl_header_margin, text, margin, "Header");
}

int n_xls_worksheet::of_set_footer(const QString &text, double margin)
{
    return set_page_text(iblb_footer, idbl_footer_margin, text, margin, "Footer");
}

void n_xls_worksheet::of_activate()
{
    of_select();
    inv_workbook.active_sheet = u16(iui_index - 1);
}

void n_xls_worksheet::of_set_first_sheet() { inv_workbook.first_sheet = u16(iui_index - 1); }

void n_xls_worksheet::of_hide_gridlines(int option)
{
    ib_print_gridlines = option == 0;
    ib_screen_gridlines = option == 0 || option == 1;
}

void n_xls_worksheet::of_freeze_panes(int row_count, int column_count, std::optional<int> top_row,
                                      std::optional<int> left_column)
{
    ib_frozen = true;
    inv_panes = {double(row_count), double(column_count), top_row.value_or(row_count),
                 left_column.value_or(column_count)};
}

void n_xls_worksheet::of_thaw_panes(double height, double width, int top_row, int left_column)
{
    ib_frozen = false;
    inv_panes = {20 * height + 255, 113.879 * width + 390, top_row, left_column};
}

u16 n_xls_worksheet::of_password_hash(const QString &password)
{
    const QByteArray bytes = to_gbk(password);
    u32 hash = 0;
    for (int i = 0; i < bytes.size(); ++i) {
        const u32 turned = u32(uchar(bytes[i])) << (i + 1) % 15;
        hash ^= (turned & 0x7FFF) | turned >> 15;
    }
    return bytes.isEmpty() ? 0 : u16(hash ^ u32(bytes.size()) ^ 0xCE4B);
}
