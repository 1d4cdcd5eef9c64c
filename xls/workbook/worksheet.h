#pragma once
// One sheet of a workbook: its cells, rows, columns and how it is shown and printed.
#include "runtime/datawindow/rows.h"
#include "xls/workbook/format.h"
#include <QHash>
#include <QRect>
#include <cmath>
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <vector>

class n_xls_workbook;

/// The type in which a cell's value is written: "S", "N", "DT", "D" and "T" of a report's columns.
enum class xls_kind : quint8 { text, number, moment, day, time };

class n_xls_cell {
public:
    explicit n_xls_cell(const n_xls_format *format) : inv_format(format) {}

    cell is_value;
    const n_xls_format *inv_format; // one that the workbook shares
    int iui_last_row = 0;           // of the area that the cell begins; 0 is the cell alone
    quint16 iui_last_col = 0;
    xls_kind is_kind = xls_kind::text;
    bool ib_covered : 1 = false; // by another cell's area, or discarded
    bool ib_used : 1 = false;    // not only there to fill the row
};

class n_xls_worksheet {
public:
    static constexpr int rows = 65536, columns = 256;

    n_xls_worksheet(n_xls_workbook &workbook, const QString &name, int index);

    const QString &of_get_name() const { return is_name; }

    // Cells and their areas. Rows and columns count from 1 here, from 0 everywhere below.
    n_xls_cell &of_get_cell(int row, int column);
    void of_set_value(n_xls_cell &cell, const value &v, xls_kind kind)
    {
        values.set(cell.is_value, v);
        cell.is_kind = kind;
    }
    n_xls_cell *of_find_cell(int row, int column);
    void of_discard_cell(int row, int column);
    void of_merge_range(int first_row, int first_column, int last_row, int last_column);

    // What is left out keeps the value that the row or column got last. Heights are points, widths characters.
    void of_set_row(int row, std::optional<double> height, const n_xls_format *format = nullptr,
                    std::optional<bool> hidden = {});
    void of_set_row_height(int row, double height) { of_set_row(row, height); }
    void of_set_row_format(int row, const n_xls_format &format) { of_set_row(row, {}, &format); }
    void of_set_row_hidden(int row, bool hidden) { of_set_row(row, {}, nullptr, hidden); }
    void of_set_column_range(int first, int last, std::optional<double> width, const n_xls_format *format = nullptr,
                             std::optional<bool> hidden = {});
    void of_set_column(int column, double width);
    void of_set_column_format(int column, const n_xls_format &format);
    void of_set_column_hidden(int column, bool hidden);
    double row_points(int row) const; // as it is shown: 0 for a hidden one
    double column_pixels(int column) const;

    /// A picture from an uncompressed 24-bit bitmap file, x and y pixels from a cell's upper left corner.
    /// 1, or -1 for a file that was refused.
    int of_insert_bitmap(int row, int column, const QString &path, int x = 0, int y = 0, double scale_x = 1,
                         double scale_y = 1);

    // Pages. Margins are inches.
    void of_set_hpagebreaks(int row) { iui_hbreaks.insert(row); }
    void of_set_vpagebreaks(int column) { iui_vbreaks.insert(column); }
    void of_set_paper(int code = 0) { iui_paper_size = quint16(code); }
    void of_set_orientation(int portrait) { ii_orientation = quint16(portrait); }
    void of_set_landscape() { of_set_orientation(0); }
    int of_set_print_scale(int percent);
    void of_fit_to_pages(int across, int down);
    void of_set_margin_left(double inches) { idbl_margin_left = inches; }
    void of_set_margin_right(double inches) { idbl_margin_right = inches; }
    void of_set_margin_top(double inches) { idbl_margin_top = inches; }
    void of_set_margin_bottom(double inches) { idbl_margin_bottom = inches; }
    void of_set_margins_lr(double inches) { idbl_margin_left = idbl_margin_right = inches; }
    void of_set_margins_tb(double inches) { idbl_margin_top = idbl_margin_bottom = inches; }
    void of_set_margins(double inches) { of_set_margins_lr(inches), of_set_margins_tb(inches); }
    int of_set_header(const QString &text, double margin = 0.5);
    int of_set_footer(const QString &text, double margin = 0.5);
    void of_center_horizontally(bool on = true) { iui_hcenter = on; }
    void of_center_vertically(bool on = true) { iui_vcenter = on; }
    void of_set_print_area(int first_row, int first_column, int last_row, int last_column)
    {
        print_area = {first_row, last_row, first_column, last_column};
    }
    void of_repeat_rows(int first, int last) { title_rows = {first, last}; }
    void of_repeat_columns(int first, int last) { title_columns = {first, last}; }
    void of_print_row_col_headers(bool on) { ib_print_headers = on; }

    // The sheet on the screen.
    void of_select() { ib_selected = true; }
    void of_activate();
    void of_set_first_sheet();
    int of_set_zoom(int percent);
    void of_hide_gridlines(int option); // 0 none, 1 those on paper, else all
    void of_freeze_panes(int rows, int columns, std::optional<int> top_row = {}, std::optional<int> left_column = {});
    void of_thaw_panes(double height, double width, int top_row = 0, int left_column = 0);
    void of_set_selection(int first_row, int first_column, int last_row, int last_column)
    {
        selection = {first_row, last_row, first_column, last_column};
    }
    void of_set_selection_cell(int row, int column) { of_set_selection(row, column, row, column); }
    /// Guards against accidental changes only. The file is not encrypted.
    void of_protect(const QString &password) { ib_protect = true, is_password = password; }

    static quint16 of_row_height_twips(double points);
    static quint16 of_col_width_units(double characters);
    static quint16 of_password_hash(const QString &password);

private:
    friend class n_xls_workbook;
    struct range {
        int first_row, last_row, first_column, last_column;
    };
    struct settings { // the last that a row or column got
        std::optional<double> size;
        const n_xls_format *format = nullptr;
        bool hidden = false;
        double shown_size(double unset) const { return hidden ? 0 : size.value_or(unset); }
    };
    struct n_xls_panes { // rows and columns where frozen, else twentieths of a point
        double idbl_row_split, idbl_col_split;
        int iui_top_row, iui_left_col;
    };
    struct bitmap {
        int row, column;
        QRect pixels; // from that cell's corner
        QByteArray data;
    };

    static constexpr int default_width = 8;
    static constexpr double default_height = 12.75;

    void of_close(); // fills the buffers
    void of_store_rows();
    void of_store_columns();
    void of_store_bitmaps();
    void store_page_setup();
    void store_margins(); // with page header and footer
    void store_panes_and_selection();
    void of_store_cells();
    void of_store_cell(int row, int column, n_xls_cell &cell);
    quint16 xf_of(const n_xls_format *shared);
    void keep(settings &last, std::optional<double> size, const n_xls_format *format, std::optional<bool> hidden);
    void fail_beyond();

    n_xls_workbook &inv_workbook;
    QString is_name;
    int iui_index;                 // from 1
    QByteArray inv_head, inv_data; // the sheet's records: these first, then those
    QString failure;               // why the sheet can't be written

    std::vector<std::vector<quint32>> inv_rows; // indexes into inv_cells, half the size of pointers
    std::deque<n_xls_cell> inv_cells;           // stay where they are while the sheet grows
    row_buffer values;
    const n_xls_format *default_format;
    n_xls_cell beyond; // stands in for cells outside of the sheet
    QHash<const n_xls_format *, quint16> xfs;
    std::map<int, settings> row_settings, column_settings;
    std::vector<bitmap> bitmaps;
    std::vector<range> ids_mergecells;

    std::set<int> iui_hbreaks, iui_vbreaks;
    quint16 iui_paper_size = 0, ii_orientation = 1, ii_print_scale = 100, iui_fit_width = 0, iui_fit_height = 0;
    quint16 iui_hcenter = 0, iui_vcenter = 0, ii_zoom = 100;
    bool ib_fit_page = false, ib_print_headers = false, ib_print_gridlines = false, ib_screen_gridlines = true;
    bool ib_selected = false, ib_frozen = false, ib_protect = false;
    double idbl_margin_left = 0.75, idbl_margin_right = 0.75, idbl_margin_top = 1, idbl_margin_bottom = 1;
    double idbl_header_margin = 0.5, idbl_footer_margin = 0.5;
    QString iblb_header, iblb_footer, is_password;
    std::optional<range> print_area;
    std::optional<std::pair<int, int>> title_rows, title_columns;
    std::optional<n_xls_panes> inv_panes;
    range selection = {0, 0, 0, 0};
};
