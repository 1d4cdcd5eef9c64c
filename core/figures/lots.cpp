#include "core/figures/lots.h"

#include "core/bills/sales.h"

QString lot_price() { return QString("iif(%1, abs(xscb), spjj)").arg(is_sale); }

static QString newest_first(const char *index, const char *condition)
{
    return QString(R"(
        SELECT iif(types IN ('库存调价', '库存调拨'), sl, stock), %1, iif(types = '库存调价', bh, NULL)
        FROM bill_line INDEXED BY %2
        WHERE spmc = :spmc AND %3
            AND (:splb IS NULL OR ifnull(splb, '') = :splb) AND (:spbh IS NULL OR ifnull(spbh, '') = :spbh)
            AND (:spys IS NULL OR ifnull(spys, '') = :spys) AND (:ggxh IS NULL OR ifnull(ggxh, '') = :ggxh)
            AND rq <= :end AND (rq < :end OR id < :id) AND bh IS NOT :without AND cac_name = :cac_name
        ORDER BY rq DESC, id DESC)")
        .arg(lot_price(), index, condition);
}

// The conditions on stock and types repeat those of the two partial indexes word for word.
static const QString lots_of_product = newest_first("bill_line_lots", R"(
    :mdmc IS NULL AND types <> '库存调拨' AND (stock > 0 OR types IN ('进货', '库存退货') OR types = '库存调价'))");
static const QString lots_of_warehouse = newest_first("bill_line_place_lots", R"(
    iif(types = '库存调拨', mdmc2, mdmc) = :mdmc
    AND (stock > 0 OR types IN ('进货', '库存退货') OR types IN ('库存调价', '库存调拨')))");

lot_walk::lot_walk(const stock_key &key, const cut_off &end)
    : rows(SQLCA.open(key.mdmc.is_null() ? lots_of_product : lots_of_warehouse,
                      {key.spmc, key.mdmc, key.splb, key.spbh, key.spys, key.ggxh, end.moment(), end.id, end.without}))
{
}

std::optional<lot> lot_walk::next()
{
    // A return to the supplier takes its quantity off the next older lots. Pricing it would give costs above all
    // prices paid, or below zero.
    number size = 0;
    while (rows.next()) {
        // The lines of one adjustment take nothing off each other.
        if (const value bh = rows.get(2); bh != adjustment) {
            size -= std::exchange(replaced, 0);
            adjustment = bh;
        }
        const number quantity = rows.get(0).num().or_zero();
        if (!adjustment.is_null())
            replaced += quantity;
        size += quantity;
        if (size > 0)
            return lot{size, rows.get(1).num().or_zero()};
    }
    return {};
}

number lot_value(const number &quantity, const stock_key &key, const cut_off &end)
{
    if (quantity.or_zero() == 0)
        return quantity;
    lot_walk lots(key, end);
    number total = 0, left = quantity;
    while (left != 0) {
        const std::optional<lot> newest = lots.next();
        if (!newest)
            break;
        const number taken = std::min(left, newest->size);
        total += taken * newest->price;
        left -= taken;
    }
    return total;
}

void define_lot_value()
{
    SQLCA.define("lot_value", [](std::vector<value> given) -> value {
        if (given.size() < 3 || given.size() > 8)
            throw database_error("wrong number of arguments to function lot_value()");
        given.resize(8);
        return stored(
            lot_value(given[0].num(), {given[2], given[3], given[4], given[5], given[6], given[7]}, {given[1]}));
    });
}
