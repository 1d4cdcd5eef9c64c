#pragma once
// Two months of a small mill, with bills of nearly every kind: books whose figures were worked out by hand.
// For tests and tools alike.
#include <QDate>
#include <QString>

namespace story {

struct days {
    QDate first, last;
};
inline const days october{{2026, 10, 1}, {2026, 10, 31}}, november{{2026, 11, 1}, {2026, 11, 30}},
    all_days{{2026, 9, 1}, november.last};

/// Enters all of it into the chosen account set, which has no bills yet. From then on today() is its last day.
void enter();
/// Adds adjustments, production, an order and a quotation on its last day, so that every list has rows. The
/// figures that were worked out hold no longer.
void enter_other_kinds();

/// The bill number of an entry, counted from 1: "20261005-0006" for 6.
QString bill(int entry);

}
