#pragma once
// Writes what a DataWindow shows into the cells of a sheet.
#include "xls/export/sheet_layout.h"
#include "xls/workbook/colors.h"
#include "xls/workbook/workbook.h"

class sheet_writer {
public:
    sheet_writer(n_xls_workbook &workbook, n_xls_worksheet &sheet) : workbook(workbook), sheet(sheet), colours(workbook)
    {
    }

    struct groups {
        bool headings = true; // each group has its own, not only the first
        bool totals = true;   // each group has its own, not only the last
        bool pages = false;   // those that want a new page get one
    };

    /// Headings, groups, rows and totals, below so many rows of the sheet. Answers how many they take. The sheet
    /// takes texts from the rows as they lie there: these must outlive it, unchanged.
    int write_report(sheet_report &report, const datastore &rows, int above, const groups &wanted);
    /// Lines at the sheet's top, each across all columns: a title, and notes below it. Answers how many.
    int write_title(const QStringList &lines, int columns);
    /// One band as it stands for a row.
    int write_band(sheet_report &report, const band *shown, const datastore &rows, int row, int above);

    /// Thin lines around the cells of a table. What repeats the row above it is one cell with that.
    void draw_grid(const span &rows, const span &columns);

private:
    // `tops` are those of the band.
    void write_nested(nested_report &placed, std::vector<int> &tops, const datastore &rows);
    void fill_band(const sheet_band &placed, const span &columns, const QColor &ground);
    void write_object(sheet_object &placed, const std::vector<int> &tops, const datastore &rows, int row,
                      const QColor &ground);
    void write_value(n_xls_cell &cell, const sheet_object &placed, const datastore &rows, int row);
    void write_text(n_xls_cell &cell, const sheet_object &placed, const datastore &rows, int row);
    void give_look(n_xls_cell &cell, sheet_object &placed, const datastore &rows, int row, const QColor &ground);
    void make_room(n_xls_cell &cell, const sheet_object &placed, const span &sheet_rows, bool breaks);
    void merge(n_xls_cell &cell, const span &rows, const span &columns);
    void draw_line(const sheet_line &line, const std::vector<int> &tops);

    n_xls_format format_of(const appearance &look);
    int index_of(const QColor &colour);
    void change_look(int row, int column, const std::function<void(n_xls_format &)> &change);

    n_xls_workbook &workbook;
    n_xls_worksheet &sheet;
    n_xls_colors colours;
    std::vector<std::pair<int, span>> repeats; // rows and columns of cells left empty
};
