#include "core/figures/stock.h"

#include "core/figures/lots.h"

number stock_of(const QString &spmc)
{
    return SQLCA.get("SELECT sum(sl) FROM stock_on_hand WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

number least_stock_of(const QString &spmc)
{
    return SQLCA.get("SELECT kcslmin FROM product WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

// "+rq" keeps SQLite from walking all lines by date.
std::vector<record> places_with_stock(const QString &spmc, const value &end)
{
    return SQLCA.all(R"(
        SELECT spmc, ifnull(mdmc, '') AS mdmc, ifnull(splb, '') AS splb, ifnull(spbh, '') AS spbh,
               ifnull(spys, '') AS spys, ifnull(ggxh, '') AS ggxh, round(sum(stock), 6) AS sl
        FROM stock_move WHERE spmc = ? AND +rq < ? AND cac_name = :cac_name
        GROUP BY 2, 3, 4, 5, 6 HAVING sl > 0 ORDER BY mdmc COLLATE pinyin)",
                     spmc, end);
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
