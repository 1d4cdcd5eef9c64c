// The line grids of the trade bills and the lists that their cells choose from.
#include "runtime/datawindow/definition.h"

// clang-format off
static const definition products = grid("dw_ware_stock_spmc", "SELECT DISTINCT spmc, splb FROM product WHERE cac_name = :cac_name AND spmc <> '' ORDER BY spmc COLLATE pinyin")
                                       .column("spmc", "商品名称").column("splb", "分类");
// clang-format on
static const definition units =
    grid("dw_ggdw", "SELECT DISTINCT ggdw FROM unit WHERE cac_name = :cac_name ORDER BY id").column("ggdw", "单位");
static const definition warehouses =
    grid("dw_mdmc", "SELECT DISTINCT mdmc FROM warehouse WHERE cac_name = :cac_name ORDER BY id")
        .column("mdmc", "仓库");
static const definition categories =
    grid("dw_splb", "SELECT DISTINCT splb FROM category WHERE cac_name = :cac_name ORDER BY id").column("splb", "分类");
static const definition operators =
    grid("dw_emp_zt",
         "SELECT empname FROM operators WHERE cac_name = :cac_name AND idbh = 100 AND empname <> '' ORDER BY id")
        .column("empname", "操作员");
static const definition accounts =
    grid("dw_itemmode_temp", "SELECT DISTINCT itemmc FROM money_account WHERE cac_name = :cac_name ORDER BY id")
        .column("itemmc", "帐户");
// clang-format off
static const definition parties = grid("dw_clientml_flag", "SELECT DISTINCT khmc FROM party WHERE flag = :flag AND cac_name = :cac_name AND khmc <> '' ORDER BY khmc COLLATE pinyin")
                                      .column("khmc", "单位名称");
// clang-format on

// Name, quantity and price come first: that is what an operator types. The rest follows the catalogue.
static definition_builder lines(const char *name, const char *quantity, const char *price, const char *price_title,
                                const char *amount, bool costs)
{
    const QString sql =
        QString(
            "SELECT id, spmc, spbh, ggxh, ggdw, sl AS %1, %2, je AS %3, zk, zkje, mdmc, spdemo, splb, spys, sptm, sl_js, xscb, "
            "bh, idbh, types, rq, '' AS typed FROM bill_line WHERE bh = :bh AND cac_name = :cac_name ORDER BY idbh")
            .arg(quantity, price, amount);
    definition_builder grid_lines = grid(name, sql);
    // clang-format off
    grid_lines.updates("bill_line")
        .column("spmc", "商品名称").list("dw_ware_stock_spmc").width(160)
        .column("spbh", "货号").editable().width(70)
        .column("ggxh", "规格").editable().width(60)
        .column("ggdw", "单位").list("dw_ggdw").width(56)
        .column(quantity, "数量", quantity_format).editable().width(78).total()
        .column(price, price_title, price_format).editable().width(72);
    // clang-format on
    if (costs)
        grid_lines.cost();
    grid_lines.column(amount, "金额", amount_format).editable().width(88);
    if (costs)
        grid_lines.cost();
    // clang-format off
    grid_lines.column("zk", "折扣", "0.###").editable().width(50)
        .column("zkje", "折后金额", amount_format).editable().width(92).total()
        .column("mdmc", "仓库").list("dw_mdmc").width(76)
        .column("spdemo", "备注").editable().width(88)
        .column("splb", "分类").list("dw_splb").width(70)
        .column("spys", "颜色").editable().width(56)
        .column("sptm", "条形码").editable().width(108)
        .column("sl_js", "件数", quantity_format).editable().width(60);
    // clang-format on
    return grid_lines;
}

// clang-format off
static const definition sale_lines = lines("sale_lines", "xssl", "spsj", "单价", "xsje", false)
                                         .column("xscb", "成本价", price_format).editable().width(72).cost();
// clang-format on
static const definition stock_lines = lines("stock_lines", "jhsl", "spjj", "进货价", "ysje", true);
