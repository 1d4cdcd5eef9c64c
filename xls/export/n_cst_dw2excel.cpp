#include "xls/export/n_cst_dw2excel.h"

#include "runtime/window/dialogs.h"
#include "runtime/window/wait.h"
#include "xls/export/sheet_writer.h"
#include <QDesktopServices>
#include <QDir>
#include <QPageSize>
#include <QUrl>

int n_cst_dw2excel::of_export(const datastore &shown, const QString &path)
{
    const QString name = QDir::toNativeSeparators(path);
    if (QFile::exists(path)
        && !ask("提示", "文件 " + name + " 已经存在,是否继续?", message_icon::question, answer::yes))
        return -1;
    if (path.isEmpty() || !QSaveFile(path).open(QIODevice::WriteOnly))
        return refuse("提示", "指定的文件路径不能写入数据,请检查!");
    n_xls_workbook workbook;
    if (workbook.of_open(path) != 1)
        return -1;
    QString failure;
    {
        std::optional<w_tipsabc> wait;
        if (!is_tip_text.trimmed().isEmpty())
            wait.emplace(is_tip_text);
        sheet_layout layout(shown, places);
        if (layout.columns.size() > n_xls_worksheet::columns) {
            failure = "报表的列数不能大于256列,生成文件失败!";
        } else {
            write(workbook, shown, layout);
            failure = workbook.write_file();
        }
    }
    if (!failure.isEmpty())
        return refuse("提示", failure);
    if (!ib_open_excel)
        message_box("提示", "报表已成功导出!文件路径为：" + name);
    else if (ask("提示", "\r\n报表已成功导出到< " + name + " >!\r\n你是否需要现在就打开这个Excel文件?\r\n\r\n")
             && !QDesktopServices::openUrl(QUrl::fromLocalFile(path)))
        message_box("提示", "不能运行Excel程序,请检查是否已安装Microsoft Excel软件!");
    return 1;
}

static void set_up_pages(n_xls_worksheet &sheet, const paper &wanted, int zoom, bool has_breaks)
{
    sheet.of_set_paper(QPageSize(wanted.millimetres, QPageSize::Millimeter).windowsId());
    sheet.of_set_orientation(!wanted.landscape);
    const QMarginsF inches = wanted.margins / 25.4;
    sheet.of_set_margin_left(inches.left());
    sheet.of_set_margin_right(inches.right());
    sheet.of_set_margin_top(inches.top());
    sheet.of_set_margin_bottom(inches.bottom());
    if (zoom != 100)
        sheet.of_set_print_scale(zoom);
    else if (!has_breaks)            // Excel would ignore them
        sheet.of_fit_to_pages(1, 0); // a table wider than the paper is printed smaller
}

void n_cst_dw2excel::write(n_xls_workbook &workbook, const datastore &shown, sheet_layout &layout) const
{
    n_xls_worksheet &sheet = *workbook.of_add_worksheet();
    constexpr double units_per_character = 30, widest = 255; // Excel has no wider columns
    for (size_t column = 0; column < layout.columns.size(); ++column)
        if (const double width = std::min(layout.columns[column].width / units_per_character, widest); width > 0)
            sheet.of_set_column(int(column), width);
    const design &report = shown.shown();
    const bool breaks = ib_group_breaks;
    const bool pages = breaks && std::ranges::any_of(report.groups, &group::new_page);
    sheet_writer writer(workbook, sheet);
    int rows = writer.write_title(title, int(layout.columns.size()));
    rows += writer.write_report(layout.report, shown, rows, {breaks && ii_header_repeat != 1, breaks, pages});
    const span table = table_rows(layout.report, rows);
    if ((ib_table_grid || report.style == presentation::grid) && table.first < table.last)
        writer.draw_grid(table, layout.report.columns);
    if (const band *footer = report.find_band(band_kind::footer))
        writer.write_band(layout.report, footer, shown, shown.row_count() - 1, rows);
    if (ii_header_repeat != 0)
        keep_headings(sheet, layout.report);
    set_up_pages(sheet, sheet_paper, report.zoom, pages);
}

span n_cst_dw2excel::table_rows(const sheet_report &report, int rows) const
{
    int first = report.row_of(is_table_first_object);
    for (const sheet_band &each : report.bands)
        if (first == 0 && each.shown->kind == band_kind::header) {
            const int heading =
                each.shown->has_levels ? each.title_rows + 1 : row_of_heading(each, places.first_heading);
            first = int(title.size()) + (heading > 0 ? heading : int(each.heights.size()) + 1);
        }
    const int last = report.row_of(is_table_last_object);
    return {std::max(int(title.size()) + 1, first), last > 0 ? last : rows};
}

void n_cst_dw2excel::keep_headings(n_xls_worksheet &sheet, const sheet_report &report) const
{
    int rows = int(title.size());
    for (const sheet_band &each : report.bands)
        if (each.shown->kind == band_kind::header
            || (ii_header_repeat == 1 && each.shown->kind == band_kind::group_header))
            rows += int(each.heights.size());
    if (rows == 0)
        return;
    sheet.of_repeat_rows(0, rows - 1);
    sheet.of_freeze_panes(rows, 0);
}
