#pragma once
// The papers that lie in the printers, and how pages are put on them.
#include "runtime/datawindow/pages.h"

/// Which pages are printed.
struct page_choice {
    enum { all, shown, typed } which = all;
    QString range; // "1-3,5"
    enum { every, odd, even } sides = every;
    bool one_by_one = false; // asks before each page, for sheets that are fed by hand

    /// The chosen page numbers, from 1 and ascending. Empty if the document has none of them.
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

    /// A list or a format of bills keeps its own paper, direction and printer under a key. Null before it has any.
    static std::optional<print_setup> kept_for(const QString &key);
    void keep_for(const QString &key) const;
};

/// Names of the papers to choose from; the last one has any size.
const QStringList &paper_names();
inline constexpr char custom_paper[] = "自定义";
QString name_of_paper(QSizeF millimetres);

/// Whether a custom paper may have this many centimetres; the operator is told when not.
bool accepts_width(double centimetres);
bool accepts_height(double centimetres);

/// The formats of the print-format chooser, each named after the paper that it has at first.
const QStringList &bill_papers();
print_setup setup_of_format(const QString &format);
void keep_for_format(const QString &format, const print_setup &setup);
