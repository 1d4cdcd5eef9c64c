#pragma once
// Exports what a DataWindow shows to an Excel 97-2003 workbook. Lists do it through export_to_excel() in forms/.
#include "runtime/datawindow/datastore.h"
#include "xls/export/sheet_layout.h"

class n_xls_worksheet;
class n_xls_workbook;

class n_cst_dw2excel {
public:
    /// Asks before it replaces a file, and tells how it went. 1 when the file is written, else -1: an older
    /// one is then as it was.
    int of_export(const datastore &shown, const QString &path);

    /// Lines around all cells of the table, as grids always have them. It begins and ends with the rows of the
    /// named objects, otherwise with the headings and the totals.
    void of_set_table_grid(bool on, const QString &first_object, const QString &last_object)
    {
        ib_table_grid = on, is_table_first_object = first_object, is_table_last_object = last_object;
    }
    void of_set_table_grid_flag(bool on) { ib_table_grid = on; }
    /// Headings from the named object's row on, or from the first column's, meet without empty cells between.
    void of_set_header_start(bool on, const QString &object)
    {
        places.closes_headings = on, places.first_heading = on ? object.trimmed().toLower() : QString();
    }
    /// Headings that stay in view and are printed on each page: 0 none, 1 also those of the groups, which then
    /// stand only above the first row, else those of the page.
    void of_set_header_repeat(int mode) { ii_header_repeat = mode; }
    /// "" shows no window while the export runs.
    void of_settipwindow(const QString &text) { is_tip_text = text; }
    /// Offers to open the file when it is written.
    void of_set_open_excel(bool on) { ib_open_excel = on; }
    void of_set_paper(const paper &wanted) { sheet_paper = wanted; }
    /// Lines above the table, each across all its columns: the title, then such as party and period. Empty ones
    /// are left out.
    void of_set_title(const QStringList &lines) { title = lines, title.removeAll(QString()); }
    void of_set_group_breaks(bool on) { ib_group_breaks = on; }
    void of_set_use_lines(bool on) { places.by_lines = on; }
    /// Lines with this tag leave no trace on the sheet.
    void of_set_ignore_line_tag(const QString &tag) { places.ignored_tag = tag.trimmed(); }
    /// Layout units by which objects may miss a common edge. 0 leaves a tolerance as it is.
    void of_set_tolerance(int down, int across)
    {
        places.down = down > 0 ? down : places.down;
        places.across = across > 0 ? across : places.across;
    }

private:
    void write(n_xls_workbook &workbook, const datastore &shown, sheet_layout &layout) const;
    span table_rows(const sheet_report &report, int rows) const;
    void keep_headings(n_xls_worksheet &sheet, const sheet_report &report) const;

    sheet_layout::options places;
    paper sheet_paper;
    QStringList title;
    bool ib_table_grid = false, ib_open_excel = false, ib_group_breaks = true;
    QString is_table_first_object, is_table_last_object;
    QString is_tip_text = "正在生成Excel文件,请稍候.....";
    int ii_header_repeat = 0;
};
