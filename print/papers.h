#pragma once
// The papers that lie in the printers, and how pages are put on them.
#include "runtime/datawindow/pages.h"

/// Which pages are printed.
struct page_choice {
    enum { all, shown, typed } which = all;
    QString range; // "1-3,5"
    enum { every, odd, even } sides = every;
    bool one_by_one = false; // asks before each page, for sheets that are fed by hand

    /// Numbers from 1 on, ascending. None where nothing of the choice exists.
    QList<int> among(int count, int current) const;
};

/// A paper with its printer, as the operator left it.
struct print_setup {
    QString name; // of the paper
    paper sheet;
    QString printer; // "" while there is none
    int copies = 1;
    page_choice pages;

    explicit print_setup(const QString &paper_name);
    void remember() const; // size, margins and printer of this paper
};

/// Names of the papers to choose from; the last one has any size.
const QStringList &paper_names();
inline constexpr char custom_paper[] = "自定义";

/// Those that bills are printed on, in the order of the print-format chooser.
const QStringList &bill_papers();
