#pragma once
// What the line grids of all bills are built from.
#include "runtime/datawindow/definition.h"

/// A grid over a bill's lines, without columns yet. Its rows have every column of bill_line, with quantity and
/// amount named as given. With a flag it holds only the lines that carry it.
definition_builder line_grid(const char *name, const char *quantity, const char *amount, const char *flag = nullptr);

struct line_column {
    line_column(const char *name, const char *heading = nullptr) : name(name), heading(heading) {}
    const char *name;
    const char *heading; // null: the usual one
};

/// Adds columns as they are on every bill: heading, format, list, width, total, and whether they are costs.
/// Name, quantity and price should come first, for that is what an operator types.
definition_builder with_columns(definition_builder grid, std::initializer_list<line_column> columns);
