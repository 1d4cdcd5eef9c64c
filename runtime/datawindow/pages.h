#pragma once
// Rows as pages. Preview, printer and PDF draw the same ones.
#include "runtime/datawindow/painter.h"

class pages {
public:
    /// A form can stand around a table: its header above the rows and its footer at the foot of every page,
    /// its summary behind the last row. The rows must outlive the pages.
    pages(const datastore &rows, const paper &sheet, const datastore *around = nullptr);

    int count() const { return int(sheets.size()); }
    /// Draws a page (counted from 0) in pixels of 1/96 inch; the painter's scale makes it fit its device.
    void draw(QPainter &painter, int page) const;
    QSizeF size() const { return whole; } // of the paper, in the same pixels

private:
    /// A datastore fitted to the paper's width: its columns are widened if there is room, else all of it is scaled
    /// down.
    struct layer {
        layer(const datastore &rows, double width);
        int any_row() const { return std::min(0, rows.row_count() - 1); }
        double height(band_kind kind) const; // 0 without such a band

        const datastore &rows;
        double numbers; // width of the row numbers beside a table
        ruler places;
        double scale = 1;
    };
    struct sheet_rows {
        int first, behind; // strips
    };
    double height_of_row(const strip &each) const { return std::min(each.height * table.scale, tallest); }
    void draw_band(QPainter &painter, const layer &from, const band &shown, int row, double top, double height,
                   int page) const;

    QSizeF whole;
    QRectF inner;
    layer table;
    std::optional<layer> form;
    flow strips;
    double tallest; // the limit for one row; texts that need more are drawn smaller
    std::vector<sheet_rows> sheets;
};

/// A paper's size as it lies in the printer.
QSizeF turned(const paper &sheet);
