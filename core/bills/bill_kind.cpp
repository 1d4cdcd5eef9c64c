#include "core/bills/bill_kind.h"

static std::vector<const bill_kind *> &all_kinds()
{
    static std::vector<const bill_kind *> all;
    return all;
}

void register_kind(const bill_kind &kind) { all_kinds().push_back(&kind); }
const std::vector<const bill_kind *> &registered_kinds() { return all_kinds(); }

const bill_kind *find_kind(const QString &types, const QString &bh)
{
    const bill_kind *usual = nullptr;
    for (const bill_kind *kind : all_kinds()) {
        if (types != kind->types)
            continue;
        if (!kind->claims)
            usual = kind;
        else if (!bh.isEmpty() && kind->claims(bh))
            return kind;
    }
    return usual;
}

number total_of(const bill_kind &kind, const line_grids &grids)
{
    const datastore &lines = *grids.back();
    if (!lines.row_count())
        return 0;
    return round(lines.evaluate(kind.total.expression, 0).num().or_zero(), kind.total.places);
}
