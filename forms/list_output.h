#pragma once
// Printing and exporting the rows of any grid: the preview, which leads to paper and PDF, and the Excel workbook.
#include "print/papers.h"
#include "runtime/datawindow/datawindow.h"

inline constexpr char nothing_found_text[] = "没有符合条件的查询结果";

/// Rows as the list has filtered and sorted them. The title stands above them, and below it what they
/// cover, such as "2026-12-01 至 2026-12-31".
void preview_list(const datastore &shown, const QString &title, const QString &period = {}, bool may_export = true);

/// The paper of a list, as the operator left it.
print_setup setup_of_list(const datastore &shown);

/// Asks for a file and writes the list there, below these lines; the title proposes its name.
void export_to_excel(const datastore &shown, const QString &title, const QStringList &above = {});
/// The same with all that stands above the list on paper: title, what it covers, company, operator and day.
void export_with_heading(const datastore &shown, const QString &title, const QString &period);
/// The same for a grid on the screen: the cell that is being typed in counts too.
inline void export_to_excel(datawindow &shown, const QString &title)
{
    shown.accept_text();
    export_to_excel(static_cast<const datastore &>(shown), title);
}
