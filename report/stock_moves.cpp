// What came into own stock and what went out: of one product line by line, and of all products over a period.
#include "core/figures/lots.h"
#include "core/session/session.h"
#include "forms/list_output.h"
#include "forms/report_window.h"
#include "runtime/window/dialogs.h"

// clang-format off

/// A transfer has two rows, going out and coming in. A price adjustment moves nothing and shows only its price.
/// Every row carries `worth`, the value of the stock that is left; `lot_keys` narrow the lots it is valued from.
static definition_builder moves_of_product(const char *name, const QString &condition, const QString &lot_keys)
{
    return grid(name, QString(R"(
        WITH moves AS MATERIALIZED (
            SELECT * FROM (
                SELECT id, side, rq, bh, types, spmc, splb, spbh, ggxh, spys, iif(side, mdmc2, mdmc) AS mdmc,
                       iif(types = '库存调价', NULL, iif(side, sl, stock)) AS sl, %3 AS price
                FROM bill_line INDEXED BY bill_line_prices CROSS JOIN (SELECT 0 AS side UNION ALL SELECT 1)
                WHERE cac_name = :cac_name AND spmc = :spmc AND (NOT side OR types = '库存调拨'))
            WHERE (sl <> 0 OR types = '库存调价') AND %1)
        SELECT *, iif(sl > 0, sl, NULL) AS jhsl, iif(sl < 0, NULL, price) AS spjj,
               iif(sl > 0, round(sl * price, 6), NULL) AS jhje, iif(sl < 0, -sl, NULL) AS xssl,
               (SELECT lot_value(max(sum(sl), 0), NULL, :spmc%2) FROM moves) AS worth
        FROM moves ORDER BY rq, id, side)").arg(condition, lot_keys, lot_price()))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124)
        .column("types", "单据类型").width(80)
        .column("spbh", "货号").width(80)
        .column("ggxh", "规格").width(64)
        .column("spys", "颜色").width(60)
        .column("mdmc", "仓库").width(90)
        .column("jhsl", "入库数量", quantity_format).width(96).total()
        .column("spjj", "进货价", price_format).width(76).cost()
        .column("jhje", "入库金额", amount_format).width(110).total().cost()
        .column("xssl", "出库数量", quantity_format).width(96).total()
        .column("sl", "库存增减", quantity_format).width(96).total();
}

static const definition moves_by_name = moves_of_product("moves_by_name", "true", "");
static const definition moves_of_place = moves_of_product("moves_of_place", R"(
    ifnull(mdmc, '') = :mdmc AND ifnull(splb, '') = :splb AND ifnull(spbh, '') = :spbh AND ifnull(spys, '') = :spys
    AND ifnull(ggxh, '') = :ggxh)", ", :mdmc, :splb, :spbh, :spys, :ggxh");
// clang-format on

namespace {

class w_stock_sales_spmc : public report_window {
public:
    using report_window::report_window;

    QString coverage() const override
    {
        if (gstr_user.may(right::hide_cost_prices))
            return report_window::coverage();
        return report_window::coverage() + "　库存金额：" + formatted(rows.num(0, "worth").or_zero(), amount_format);
    }
};

}

// clang-format off
static const register_report product_moves("w_stock_sales_spmc", {
    .title = "商品进出仓库明细", .days = period::none,
    .keys = {{"spmc", "商品名称"}, {"mdmc", "仓库"}, {"splb"}, {"spbh"}, {"spys"}, {"ggxh"}},
    .pages = {{.name = "名称", .rows = &moves_by_name, .button_order = "sl A, spmc A"},
              {.name = "明细", .rows = &moves_of_place, .button_order = "sl A, spmc A"}},
    .views = nullptr, .sort_caption = "按数量排序(&O)"}, subclass<w_stock_sales_spmc>);

// Counts back from today's stock, so it reads only the lines from the first day on. Transfers count only where a
// warehouse is chosen, price adjustments never. Stock below zero has the price of the newest lot.
static const definition stock_movement = grid("stock_movement", R"(
        WITH moves AS (
            SELECT spmc, splb, spbh, ggxh, sl AS closing, 0 AS moved FROM stock_on_hand
            WHERE cac_name = :cac_name AND :mdmc IN ('', mdmc) AND :splb IN ('', splb)
            UNION ALL
            SELECT ifnull(spmc, ''), ifnull(splb, ''), ifnull(spbh, ''), ifnull(ggxh, ''),
                   iif(rq < :end, 0, -stock), iif(rq < :end, stock, 0)
            FROM bill_line INDEXED BY bill_line_date
            WHERE cac_name = :cac_name AND rq >= min(:first, :end) AND stock <> 0 AND types <> '库存调价'
                AND :splb IN ('', splb) AND iif(:mdmc = '', types <> '库存调拨', mdmc = :mdmc)
            UNION ALL
            SELECT ifnull(spmc, ''), ifnull(splb, ''), ifnull(spbh, ''), ifnull(ggxh, ''),
                   iif(rq < :end, 0, -sl), iif(rq < :end, sl, 0)
            FROM bill_line INDEXED BY bill_line_date
            WHERE :mdmc <> '' AND cac_name = :cac_name AND rq >= min(:first, :end) AND types = '库存调拨'
                AND mdmc2 = :mdmc AND :splb IN ('', splb))
        SELECT *, round(qmsl - insl + outsl, 6) AS qcsl,
               lot_value(qmsl, :end, spmc, nullif(:mdmc, ''), splb, spbh, NULL, ggxh) AS qmje
        FROM (SELECT spmc, splb, spbh, ggxh, sum(closing) AS qmsl, sum(max(moved, 0)) AS insl,
                     sum(max(-moved, 0)) AS outsl
              FROM moves GROUP BY spmc, splb, spbh, ggxh))")
    .column("splb", "分类").width(84)
    .column("spmc", "商品名称").width(250)
    .column("spbh", "货号").width(80)
    .column("ggxh", "规格").width(64)
    .column("qcsl", "期初数量", quantity_format).width(104).total()
    .column("insl", "入库数量", quantity_format).width(104).total()
    .column("outsl", "出库数量", quantity_format).width(104).total()
    .column("qmsl", "期末数量", quantity_format).width(104).total()
    .column("qmje", "期末金额", amount_format).width(116).total().cost();

static void finish_movement(report_window &shown)
{
    if (shown.rows.row_count() == 0)
        message_box("", nothing_found_text);
    else if (ask("", hide_zero_stock_question))
        shown.narrow("qmsl <> 0");
}

static const register_report movement("w_stock_sales_group_count", {
    .title = "库存汇总查询",
    .choosers = {chooser_of::warehouses(), chooser_of::categories()},
    .pages = {{.rows = &stock_movement, .order = "splb A, spmc A", .after = finish_movement}},
    .wait = counting_stock});
// clang-format on
