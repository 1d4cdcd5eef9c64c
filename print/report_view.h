#pragma once
// What a list shows: in the preview, on paper, as PDF or as a workbook.
#include "print/papers.h"

/// Rows as the list has filtered and sorted them. The title stands above them, and below it what they
/// cover, such as "2026-12-01 至 2026-12-31".
void view_report(const datastore &shown, const QString &title, const QString &period = {});

/// The paper of a list, as the operator left it.
print_setup setup_of(const datastore &shown);

/// Writes a list into a workbook. Set by who can; the report's window offers it then.
extern std::function<void(const datastore &shown, const QString &title)> export_workbook;
