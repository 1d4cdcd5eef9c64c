// What was sold in a period, net of returns: each product under its category, its customers or its warehouses.
#include "forms/report_window.h"

// clang-format off
static definition_builder sold_by(const char *name, const QString &column, const char *heading, int width,
                                  const QString &joined = {})
{
    return grid(name, QString(R"(
            SELECT %1, spmc, sum(sl) AS xssl, sum(zkje) AS xsje, round(sum(zkje) / sum(sl), 4) AS spsj
            FROM sold_line l %2
            WHERE l.cac_name = :cac_name AND l.rq >= :first AND l.rq < :end GROUP BY %1, spmc)").arg(column, joined))
        .grouped({column})
        .column(column, heading).width(width).sparse()
        .column("spmc", "商品名称").width(260)
        .column("xssl", "销售数量", quantity_format).width(104).subtotal().total()
        .column("spsj", "平均单价", price_format)
        .column("xsje", "销售金额", amount_format).width(116).subtotal().total();
}

static const definition by_category = sold_by("sales_summary.category", "splb", "分类", 130);
static const definition by_warehouse = sold_by("sales_summary.warehouse", "mdmc", "仓库", 130);
static const definition by_customer = sold_by("sales_summary.customer", "khmc", "往来单位", 230,
                                              "CROSS JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh");

static const register_report summary("w_ware_sales_khmc", {
    .title = "货品销售汇总表",
    .pages = {{.name = "按分类查询", .rows = &by_category, .order = "splb A, spmc A"},
              {.name = "按往来单位查询", .rows = &by_customer, .order = "khmc A, spmc A"},
              {.name = "按仓位查询", .rows = &by_warehouse, .order = "mdmc A, spmc A"}},
    .view_chosen = query_at_once, .hint = "提示：数量和金额已扣除顾客退货，金额为折后金额。", .wait = counting});
// clang-format on
