#pragma once
// Turns the layout units of a definition into pixels.
#include "runtime/datawindow/datastore.h"

inline constexpr double cell_padding = 4; // left and right of a cell's text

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
    void widen(double factor); // everything stands further apart, nothing grows taller
    double right(int column) const { return columns[size_t(column)].right; }

private:
    struct column {
        int first_unit, last_unit;
        double left, right;
    };
    std::vector<column> columns; // empty on a form, whose objects keep their own places
    double form_width = 0, form_factor = 1;
};

/// The objects that make the columns of a grid, hidden ones included.
const std::vector<object> &columns_of(const design &shown);
