// Filter, sort and find: which rows of a datastore are in view, and in what order.
#include "runtime/datawindow/datastore.h"
#include "runtime/value/collation.h"
#include <algorithm>
#include <numeric>

namespace {
/// Made once for each row, so that comparing is cheap.
struct sort_key {
    bool null;
    double number;
    // Set only for text values. The collator's key is costly to make but quick to compare.
    std::optional<QCollatorSortKey> text;
};

struct sort_column {
    // The result of a comparison is multiplied by this, so -1 reverses the order, nulls included.
    int direction; // -1 is descending
    std::vector<sort_key> keys;
};

// Null comes first.
int compare(const sort_key &a, const sort_key &b)
{
    // Gives -1 if only a is null, 1 if only b is, and 0 for two nulls.
    if (a.null || b.null)
        return int(b.null) - int(a.null);
    if (a.text && b.text)
        return a.text->compare(*b.text);
    // Also reached when a text meets a number; the text then counts as 0.
    return a.number < b.number ? -1 : a.number > b.number ? 1 : 0;
}

// For one part of an order, such as "spmc D".
sort_column sort_column_of(const QString &part, const datastore &rows)
{
    const QStringList words = part.simplified().split(' ');
    const expression by(words[0], rows);
    // value(1) is empty when no direction is given, which means ascending.
    sort_column column{words.value(1).startsWith('d', Qt::CaseInsensitive) ? -1 : 1, {}};
    column.keys.reserve(size_t(rows.row_count()));
    for (int at = 0; at < rows.row_count(); ++at) {
        const value v = by.evaluate({rows, at});
        column.keys.push_back({v.is_null(), v.is_number() ? v.real() : 0, {}});
        if (v.is_text())
            column.keys.back().text = pinyin().sortKey(v.text());
    }
    return column;
}
}

void datastore::filter(const QString &text)
{
    filter_text = text;
    // Starts again from `all`, so filters replace one another and don't add up.
    view.clear();
    for (row &each : all)
        if (each.status != row_status::removed)
            view.push_back(&each);
    if (!text.isEmpty()) {
        const expression condition(text, *this);
        // Collected apart, because the condition is evaluated by position in `view`, which must
        // hold still until the loop ends.
        std::vector<row *> kept;
        for (int at = 0; at < row_count(); ++at)
            if (condition.holds({*this, at}))
                kept.push_back(view[size_t(at)]);
        view = std::move(kept);
    }
    // The view was rebuilt in the order of arrival, so the chosen sort has to be applied again.
    if (!sort_order.isEmpty())
        sort(sort_order);
    forget_results();
    data_changed();
}

void datastore::sort(const QString &order)
{
    sort_order = order;
    std::vector<sort_column> columns;
    for (const QString &part : order.split(',', Qt::SkipEmptyParts))
        columns.push_back(sort_column_of(part, *this));
    // Positions are sorted instead of rows, because the keys are stored by the position a row had
    // before.
    std::vector<size_t> positions(view.size());
    std::iota(positions.begin(), positions.end(), size_t(0));
    // Stable, so rows that tie in the listed columns keep their present order.
    std::stable_sort(positions.begin(), positions.end(), [&](size_t a, size_t b) {
        // The first column that differs decides. For "rq A, spmc D", two rows with equal rq and
        // spmc keys b and a compare as 1, times -1 is below 0, so b goes first.
        for (const auto &[direction, keys] : columns)
            if (const int difference = compare(keys[a], keys[b]))
                return difference * direction < 0;
        return false;
    });
    std::vector<row *> sorted;
    sorted.reserve(view.size());
    for (const size_t position : positions)
        sorted.push_back(view[position]);
    view = std::move(sorted);
    forget_results();
    data_changed();
}

int datastore::find_row(const QString &text, int from) const
{
    const expression condition(text, *this);
    // Searches the view only, so filtered rows aren't found. To go on after a hit, pass its number
    // plus 1.
    for (int at = from; at < row_count(); ++at)
        if (condition.holds({*this, at}))
            return at;
    return -1;
}
