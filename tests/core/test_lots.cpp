// What the stock is worth.
#include "core/figures/lots.h"
#include "core/figures/stock.h"
#include "support/account_set.h"

namespace {

class lots : public account_set_test {
protected:
    struct line {
        const char *types;
        double sl, price; // as stored; the price of a sale or its return is its cost
        value mdmc = "一号库", mdmc2 = {};
    };

    /// One line a day, from the first of January on.
    static void book(const QString &spmc, const std::vector<line> &lines)
    {
        QDate day(2026, 1, 1);
        for (const line &each : lines) {
            const bool sold = QString(each.types).startsWith("销售");
            SQLCA.execute("INSERT INTO bill_line (cac_name, bh, types, rq, spmc, splb, sl, spjj, xscb, mdmc, mdmc2) "
                          "VALUES (:cac_name, '期初库存', ?, ?, ?, '原粮', ?, ?, ?, ?, ?)",
                          each.types, day, spmc, each.sl, sold ? 99 : each.price, sold ? each.price : 99, each.mdmc,
                          each.mdmc2);
            day = day.addDays(1);
        }
    }
};

TEST_F(lots, returns_keep_the_cost_within_the_prices_paid)
{
    // clang-format off
    const struct {
        std::vector<line> lines;
        int stock, worth;
    } cases[] = {
        {{{"进货", 1000, 1}, {"进货", 1000, 2}, {"库存退货", -1000, 1}}, 1000, 1000},
        {{{"进货", 1000, 1}, {"库存退货", -990, 1.1}}, 10, 10},
        {{{"进货", 100, 2}, {"进货", 50, 4}, {"进货", -60, 9}}, 90, 180},
        {{{"进货", 100, 2}, {"进货", 100, 4}, {"销售", 100, 3}, {"销售退货", -10, -3}}, 110, 430},
        {{{"进货", 100, 2}, {"进货", 100, 4}, {"销售", 100, 3}, {"销售", -10, 4}}, 110, 440},
        {{{"进货", 100, 2}, {"销售", 90, 2}, {"销售退货", -40, -2}}, 50, 100},
        {{{"进货", 100, 2}, {"库存调价", 100, 3, "一号库", "一号库"}}, 100, 300},
    };
    // clang-format on
    QString spmc;
    for (const auto &[lines, stock, worth] : cases) {
        book(spmc += "麦", lines);
        EXPECT_EQ(stock_of(spmc).integer(), stock) << worth;
        EXPECT_EQ(stored(f_cbj_info(spmc) * stock).real(), worth);
        EXPECT_EQ(SQLCA.get("SELECT lot_value(?, '9999', ?)", stock, spmc).real(), worth);
    }
}

TEST_F(lots, value_a_place_and_a_day)
{
    book("小麦", {{"进货", 100, 2}, {"进货", 100, 4}, {"库存调拨", 30, 3, "一号库", "二号库"}, {"销售", 50, 3}});
    const std::pair<const char *, double> cases[] = {
        {"150, '9999', '小麦'", 500},
        {"120, '9999', '小麦', '一号库'", 440},
        {"30, '9999', '小麦', '二号库', '原粮', '', '', ''", 90},
        {"30, '9999', '小麦', NULL, '成品'", 0},
        {"100, '2026-01-02', '小麦'", 200},
        {"300, '9999', '小麦'", 600},
        {"-5, '9999', '小麦'", -20},
    };
    for (const auto &[arguments, worth] : cases)
        EXPECT_EQ(SQLCA.get(QString("SELECT lot_value(%1)").arg(arguments)).real(), worth) << arguments;
    EXPECT_THROW(SQLCA.get("SELECT lot_value(1)"), database_error);
    EXPECT_EQ(f_cbj_jh("小麦"), 2);
    EXPECT_EQ(f_cbj_jh("没有"), 0);
}

}
