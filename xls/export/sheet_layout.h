#pragma once
// Where a DataWindow's objects stand on a sheet. They lie at free places; a sheet has columns, shared by all
// bands, and rows, which each band has of its own. Distances are layout units.
#include "runtime/datawindow/datastore.h"
#include "xls/workbook/worksheet.h"

/// Rows or columns, from 1.
struct span {
    int first = 1, last = 1;
    bool meets(const span &other) const { return first <= other.last && last >= other.first; }
    void include(const span &other) { first = std::min(first, other.first), last = std::max(last, other.last); }
};

struct sheet_object {
    const object *shown; // null for an empty strip between two lines
    QRectF place;
    int data_column = -1; // whose cells it shows
    span rows{}, columns{};
    double indent = 0; // before its text: from the column's edge, or from the text in the same cell
    double room = 0;   // the width that its text is padded to when another follows in the same cell
    struct {
        const n_xls_format *look = nullptr;
        QColor ground;
        xls_kind kind = xls_kind::text; // the type in which its texts are written
    } last{};                           // of the cell written last
};

struct sheet_line {
    const object *shown;
    QRectF place;
    span rows{}, columns{};
    Qt::Edge side = Qt::LeftEdge; // of the cells that it borders

    bool runs_across() const { return place.width() > 20; }
};

struct nested_report;

struct sheet_band {
    const band *shown;
    std::vector<sheet_object> objects; // from left to right
    std::vector<sheet_line> lines;
    std::vector<nested_report> reports; // from top to bottom
    std::vector<double> heights;        // of its rows, in points; 0 where a nested report stands
    /// Where the band was written last: how many sheet rows lie above each of its rows, and above what follows it.
    std::vector<int> tops;
    int title_rows = 0; // of a grid's header: those above the table
};

struct sheet_report {
    std::vector<sheet_band> bands;
    span columns;

    sheet_band &find(const band *shown);
    int title_rows() const;
    int row_of(const QString &object) const; // of the sheet, where it was written last; 0 for an unknown one
};

struct nested_report {
    const object *shown;
    sheet_report inside;
    int row = 1; // of the band that it stands in
};

class sheet_layout {
public:
    struct options {
        double across = 30, down = 30; // places that differ by less count as the same
        bool by_lines = true;          // the lines of a ruled table make its cells
        bool closes_headings = false;  // headings are stretched over the empty cells above and below them
        QString first_heading{};       // the row from which on they are; "" means that of the first column's heading
        QString ignored_tag{};         // of lines that are left out
    };
    sheet_layout(const datastore &rows, const options &wanted);

    struct column {
        double left, right; // on the report
        double width;       // on the sheet
    };
    std::vector<column> columns;
    sheet_report report;

private:
    void find_columns();
    void open_column(const QRectF &place);
    int column_at(double x) const;
    span columns_under(const QRectF &place) const;

    void arrange(sheet_report &placed) const;
    void arrange(sheet_band &placed) const;
    bool is_below(const QRectF &lower, const QRectF &upper) const;
    void add_strips(sheet_band &placed) const;
    void find_rows(std::vector<sheet_object> &objects) const;
    void fit_into_boxes(sheet_band &placed) const;
    void find_borders(sheet_band &placed) const;
    void find_heights(sheet_band &placed) const;
    void separate_neighbours(std::vector<sheet_object> &objects) const;

    options wanted;
    bool is_ruled = false;
};

/// The first row with a column's heading, or that of the named one; 0 without either.
int row_of_heading(const sheet_band &headings, const QString &name = {});
