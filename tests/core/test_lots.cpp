// What the stock is worth.
#include "core/figures/lots.h"
#include "core/figures/stock.h"
#include "support/account_set.h"
#include "support/random_books.h"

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
        {{{"进货", 100, 2}, {"库存调价", 100, 3, "一号库", "一号库"}, {"库存退货", -30, 3}}, 70, 210},
        // The sale that the adjustment found has been deleted.
        {{{"进货", 1000, 1.2}, {"进货", 1000, 1.4}, {"库存调价", 1000, 1.3, "一号库", "一号库"}}, 2000, 2500},
    };
    // clang-format on
    QString spmc;
    for (const auto &[lines, stock, worth] : cases) {
        book(spmc += "麦", lines);
        EXPECT_EQ(stock_of(spmc).integer(), stock) << worth;
        EXPECT_EQ(stored(f_cbj_info(spmc) * stock).real(), worth);
        EXPECT_EQ(SQLCA.get("SELECT lot_value(?, NULL, ?)", stock, spmc).real(), worth);
    }
}

TEST_F(lots, value_a_place_and_a_day)
{
    book("小麦", {{"进货", 100, 2}, {"进货", 100, 4}, {"库存调拨", 30, 3, "一号库", "二号库"}, {"销售", 50, 3}});
    const std::pair<const char *, double> cases[] = {
        {"150, NULL, '小麦'", 500},
        {"120, NULL, '小麦', '一号库'", 440},
        {"30, NULL, '小麦', '二号库', '原粮', '', '', ''", 90},
        {"30, NULL, '小麦', NULL, '成品'", 0},
        {"100, '2026-01-02', '小麦'", 200},
        {"300, NULL, '小麦'", 600},
        {"-5, NULL, '小麦'", -20},
    };
    for (const auto &[arguments, worth] : cases)
        EXPECT_EQ(SQLCA.get(QString("SELECT lot_value(%1)").arg(arguments)).real(), worth) << arguments;
    EXPECT_THROW(SQLCA.get("SELECT lot_value(1)"), database_error);
    EXPECT_EQ(f_cbj_jh("小麦"), 2);
    EXPECT_EQ(f_cbj_jh("没有"), 0);
}

TEST_F(lots, what_is_overdrawn_comes_off_its_own_warehouse_first)
{
    const auto places_after_selling = [](double sl) {
        SQLCA.execute("UPDATE bill_line SET sl = ?, splb = '成品' WHERE types = '销售' AND cac_name = :cac_name", sl);
        QStringList listed;
        for (const auto &[key, held] : places_with_stock("小麦", {}))
            listed.append(key.mdmc.text() + ' ' + held.text());
        return listed.join(", ");
    };
    book("小麦", {{"进货", 100, 2, "东库"}, {"进货", 100, 2, "西库"}, {"销售", 1, 2, "西库"}});
    EXPECT_EQ(places_after_selling(30), "东库 100, 西库 70");
    EXPECT_EQ(places_after_selling(130), "东库 70");
    EXPECT_EQ(places_after_selling(200), "");
    EXPECT_EQ(places_after_selling(250), "");
}

/// What each warehouse holds of a product before a point among the lines.
std::vector<record> held_before(const value &spmc, const cut_off &end)
{
    return SQLCA.all("SELECT mdmc, sum(stock) AS sl FROM stock_move "
                     "WHERE spmc = ? AND (rq, id) < (?, ?) AND cac_name = :cac_name GROUP BY mdmc",
                     spmc, end.rq, end.id);
}

/// Answers how many overdrawn warehouses the adjustment found.
int expect_true_to_the_stock(const bill_header &adjustment)
{
    int overdrawn = 0;
    number gained = 0;
    for (const record &lines : SQLCA.all("SELECT spmc, sum(sl) AS sl, spjj, min(id) AS first, max(id) + 1 AS next "
                                         "FROM bill_line WHERE bh = ? AND cac_name = :cac_name GROUP BY spmc",
                                         adjustment.bh)) {
        const cut_off before{adjustment.rq, lines["first"]}, after{adjustment.rq, lines["next"]};
        number stock = 0;
        for (const record &place : held_before(lines["spmc"], before)) {
            stock += place["sl"].num();
            overdrawn += place["sl"].num() < 0;
        }
        gained += lot_value(stock, {lines["spmc"]}, after) - lot_value(stock, {lines["spmc"]}, before);
        EXPECT_EQ(lines["sl"].real(), stock.real());
        EXPECT_EQ(lot_value(stock, {lines["spmc"]}, after).real(), (stock * lines["spjj"].num()).real());
    }
    EXPECT_NEAR(gained.real(), adjustment.total.real(), 0.0051);
    return overdrawn;
}

void expect_cost_within_the_prices_of_the_lots(const QString &spmc)
{
    const record prices = *SQLCA.first(R"(
        SELECT min(price), max(price) FROM (
            SELECT iif(types LIKE '销售%', abs(xscb), spjj) AS price FROM bill_line
            WHERE spmc = ? AND cac_name = :cac_name AND (stock > 0 OR types = '库存调价')))",
                                       spmc);
    if (stock_of(spmc) <= 0)
        return;
    EXPECT_GE(stored(f_cbj_info(spmc)).real(), prices[0].real());
    EXPECT_LE(stored(f_cbj_info(spmc)).real(), prices[1].real());
}

TEST_F(lots, an_adjustment_posts_what_the_stock_gains_in_any_order_of_bills)
{
    std::vector<const bill_kind *> kinds;
    for (const char *types : {"进货", "进货", "销售", "销售退货", "库存退货", "库存调拨", "库存调价", "库存调价"})
        kinds.push_back(find_kind(types));
    int overdrawn = 0;
    const auto check = [&](const any_bill *saved) {
        if (saved && saved->kind.types == QString("库存调价"))
            overdrawn += expect_true_to_the_stock(saved->header);
        for (const char *spmc : {"小麦", "玉米"})
            expect_cost_within_the_prices_of_the_lots(spmc);
    };
    for (unsigned seed = 1; seed <= 8; ++seed) {
        SCOPED_TRACE(seed);
        const unit_of_work undone;
        const random_books entered(seed, kinds, check);
    }
    EXPECT_GT(overdrawn, 20);
}

}
