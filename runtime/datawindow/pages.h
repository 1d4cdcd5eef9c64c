#pragma once
// Rows as pages. Preview, printer and PDF draw the same ones.
#include "runtime/datawindow/painter.h"

class pages {
public:
    /// Keeps to the definition's paper unless told otherwise. The rows must outlive the pages.
    explicit pages(const datastore &rows) : pages(rows, rows.shown().sheet) {}
    pages(const datastore &rows, const paper &sheet);

    int count() const { return int(sheets.size()); }
    /// Draws a page from 0 on, in pixels of 1/96 inch; the painter's scale makes it fit its device.
    void draw(QPainter &painter, int page) const;
    QSizeF size() const { return whole; }           // of the paper, in the same pixels

private:
    struct sheet_rows {
        int first, behind;                          // strips
        bool summary;
    };
    double height_of_band(band_kind kind) const;

    const datastore &rows;
    ruler places;
    flow strips;
    QSizeF whole;
    QRectF inner;
    double shrink = 1;                              // a table wider than the paper is drawn smaller
    std::vector<sheet_rows> sheets;
};

/// A paper's size as it lies in the printer.
QSizeF turned(const paper &sheet);
