#pragma once
// Draws the bands of a definition with their rows. Screen, preview, printer and PDF all use it; they
// differ in the places of the columns and in the colours.
#include "runtime/datawindow/datastore.h"
#include <QPainter>

/// Where things stand, in pixels of 1/96 inch. In a grid every object takes the place of the columns it
/// spans, as wide as they are now; a hidden column has no width.
class ruler {
public:
    /// Columns as the definition measures them.
    explicit ruler(const datastore &rows);
    /// Columns as wide as the operator dragged them.
    ruler(const datastore &rows, const std::vector<int> &widths);

    QRectF across_columns(const QRect &units) const;
    double width() const { return columns.empty() ? form_width : columns.back().right; }
    void widen(double factor);     // everything stands further apart, nothing grows taller
    int column_at(double x) const; // -1 behind the last
    double left(int column) const { return columns[size_t(column)].left; }
    double right(int column) const { return columns[size_t(column)].right; }

private:
    struct column {
        int first_unit, last_unit;
        double left, right;
    };
    std::vector<column> columns; // empty on a form: its objects stand where they stand
    double form_width = 0, form_factor = 1;
};

/// The objects that make the columns of a grid, hidden ones included.
const std::vector<object> &columns_of(const design &shown);

struct colours {
    QColor line, heading_line, heading; // transparent where there are none
    bool on_paper = false;              // all black, and no text is cut off
};
extern const colours screen_colours, paper_colours;

/// What a text is written in; the rest is the font of its surroundings.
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
    int first_row; // of the page: says again what the row before it said
};

/// A band as it stands among the others when rows are laid out below each other.
struct strip {
    const band *shown;
    int row;
    double top, height;
};

/// Group headers, rows and group trailers from top to bottom. Headings, totals and page footers are not in it.
class flow {
public:
    explicit flow(const datastore &rows, const ruler *on_paper = nullptr);
    int count() const { return uniform > 0 ? rows.row_count() : int(strips.size()); }
    strip operator[](int index) const;
    bool begins_page(int index) const; // a group that wants a page of its own
    int first_below(double y) const;   // the strip that covers y, or count()
    int of_row(int row) const;
    double height() const;

private:
    const datastore &rows;
    const band *detail;
    double uniform = 0; // height of each row where there is nothing but rows
    std::vector<strip> strips;
};

/// Grows with nested reports. On paper, whose columns are given, a table's rows are as tall as their texts.
double height_of(const band &shown, const datastore &rows, int row, const ruler *on_paper = nullptr);
