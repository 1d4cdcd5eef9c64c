#pragma once
// How tall the bands of a datastore's rows are, and where each stands below the others.
#include "runtime/datawindow/ruler.h"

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
    double uniform = 0; // above 0 if all strips are rows of this height; `strips` is then empty
    std::vector<strip> strips;
};

/// A band grows with its nested reports. With the columns of a paper, a grid's rows are as tall as their texts.
double height_of(const band &shown, const datastore &rows, int row, const ruler *on_paper = nullptr);
