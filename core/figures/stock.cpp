#include "core/figures/stock.h"

number stock_of(const QString &spmc)
{
    return SQLCA.get("SELECT sum(sl) FROM stock_on_hand WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

number least_stock_of(const QString &spmc)
{
    return SQLCA.get("SELECT kcslmin FROM product WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

// "+rq" keeps SQLite from walking all lines by date.
static std::vector<stocked_place> places_before(const QString &spmc, const cut_off &end)
{
    const char *query = R"(
        SELECT ifnull(mdmc, '') AS mdmc, ifnull(splb, ''), ifnull(spbh, ''), ifnull(spys, ''), ifnull(ggxh, ''),
               round(sum(stock), 6)
        FROM stock_move
        WHERE spmc = ? AND (+rq < :end OR +rq = :end AND id < ?) AND bh IS NOT ? AND cac_name = :cac_name
        GROUP BY 1, 2, 3, 4, 5 ORDER BY mdmc COLLATE pinyin, 1, 2, 3, 4, 5)";
    std::vector<stocked_place> places;
    for (const record &row : SQLCA.all(query, spmc, end.moment(), end.id, end.without))
        places.push_back({{spmc, row[0], row[1], row[2], row[3], row[4]}, row[5].num()});
    return places;
}

static void cover(stocked_place &overdrawn, stocked_place &holder)
{
    if (overdrawn.sl >= 0 || holder.sl <= 0)
        return;
    const number taken = std::min(-overdrawn.sl, holder.sl);
    overdrawn.sl += taken;
    holder.sl -= taken;
}

std::vector<stocked_place> places_with_stock(const QString &spmc, const cut_off &end)
{
    std::vector<stocked_place> places = places_before(spmc, end);
    for (const bool from_anywhere : {false, true})
        for (stocked_place &overdrawn : places)
            for (stocked_place &holder : places)
                if (from_anywhere || holder.key.mdmc == overdrawn.key.mdmc)
                    cover(overdrawn, holder);
    std::erase_if(places, [](const stocked_place &place) { return place.sl <= 0; });
    return places;
}

static number catalogue_price(const QString &spmc)
{
    return SQLCA.get("SELECT spjj FROM product WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

number f_cbj_info(const QString &spmc)
{
    const number stock = stock_of(spmc);
    return stock > 0 ? lot_value(stock, {spmc}) / stock : catalogue_price(spmc);
}

number f_cbj_jh(const QString &spmc)
{
    number left = stock_of(spmc);
    if (left <= 0)
        return 0;
    lot_walk lots({spmc});
    while (const std::optional<lot> newest = lots.next()) {
        left -= newest->size;
        if (left <= 0)
            return left < 0 || lots.next() ? newest->price : catalogue_price(spmc);
    }
    return catalogue_price(spmc);
}

number f_cbj_ydjqpj(const QString &spmc, const number &quantity, const number &price)
{
    const number stock = stock_of(spmc);
    const number before = stock > 0 ? stock : number(0);
    return ((lot_value(before, {spmc}) + quantity * price) / (before + quantity)).or_zero();
}
