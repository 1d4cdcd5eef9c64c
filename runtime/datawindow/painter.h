#pragma once
// Draws the bands of a definition with their rows. Screen, preview, printer and PDF all use it; they
// differ in the places of the columns and in the colours.
#include "runtime/datawindow/flow.h"
#include <QPainter>

struct colours {
    QColor line, heading_line, heading; // transparent where there are none
    bool on_paper = false;              // all black, and no text is cut off
};
extern const colours screen_colours, paper_colours;

/// The font of a text. What the appearance leaves open is taken from `around`.
QFont font_of(const appearance &look, QFont around);

class band_painter {
public:
    band_painter(QPainter &painter, const datastore &rows, const ruler &places, const colours &used, int page = 1,
                 int pages = 1, int first_row = 0)
        : painter(painter), rows(rows), places(places), used(used), page(page), pages(pages), first_row(first_row)
    {
    }

    /// Draws a band whose upper edge is at `top`; headings and totals belong to a row too, or to -1.
    void draw(const band &shown, int row, double top, double height) const;
    void draw(const object &shown, int row, const QRectF &place) const;

    QPen pen(const QColor &colour) const; // for lines; on paper as wide as a printer can show

private:
    void draw_background(const band &shown, int row, const QRectF &place) const;
    void draw_grid_lines(const band &shown, const QRectF &place) const;
    void draw_line(const object &shown, const QRectF &place) const;
    void draw_text(const object &shown, int row, const QRectF &place) const;
    void draw_report(const object &shown, int row, const QRectF &place) const;

    QPainter &painter;
    const datastore &rows;
    const ruler &places;
    const colours &used;
    int page, pages;
    int first_row; // of the page; its sparse cells are written even if they repeat the row before
};
