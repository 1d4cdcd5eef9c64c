#include "core/figures/stock.h"

#include "runtime/database/transaction.h"

number stock_of(const QString &spmc)
{
    return SQLCA.get("SELECT sum(sl) FROM stock_on_hand WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

number least_stock_of(const QString &spmc)
{
    return SQLCA.get("SELECT kcslmin FROM product WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

number value_of_stock(const QString &spmc, const number &quantity)
{
    cursor lots = SQLCA.open("SELECT sl, spjj FROM bill_line WHERE spmc = ? AND cac_name = :cac_name "
                             "AND (stock > 0 OR types IN ('进货', '库存退货')) ORDER BY rq DESC, id DESC",
                             {spmc});
    number total = 0, left = quantity;
    while (left > 0 && lots.next()) {
        const number size = lots.get(0).num().or_zero(), price = lots.get(1).num().or_zero();
        total += (left < size ? left : size) * price;
        left -= size;
    }
    return total;
}

number f_cbj_info(const QString &spmc)
{
    const number stock = stock_of(spmc);
    if (stock > 0)
        return value_of_stock(spmc, stock) / stock;
    return SQLCA.get("SELECT spjj FROM product WHERE spmc = ? AND cac_name = :cac_name", spmc).num().or_zero();
}

number f_cbj_ydjqpj(const QString &spmc, const number &quantity, const number &price)
{
    const number stock = stock_of(spmc);
    const number before = stock > 0 ? stock : number(0);
    return ((value_of_stock(spmc, before) + quantity * price) / (before + quantity)).or_zero();
}
