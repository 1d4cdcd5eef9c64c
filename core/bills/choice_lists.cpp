// The lists that the cells and fields of bills choose from. They are found by name.
#include "runtime/datawindow/definition.h"

// clang-format off
static const definition products = grid("dw_ware_stock_spmc", R"(
        SELECT DISTINCT spmc, splb FROM product WHERE cac_name = :cac_name AND spmc <> ''
        ORDER BY spmc COLLATE pinyin)")
    .column("spmc", "商品名称")
    .column("splb", "分类");

static const definition units = grid("dw_ggdw", R"(
        SELECT DISTINCT ggdw FROM unit WHERE cac_name = :cac_name ORDER BY id)")
    .column("ggdw", "单位");

static const definition warehouses = grid("dw_mdmc", R"(
        SELECT DISTINCT mdmc FROM warehouse WHERE cac_name = :cac_name ORDER BY id)")
    .column("mdmc", "仓库");

static const definition categories = grid("dw_splb", R"(
        SELECT DISTINCT splb FROM category WHERE cac_name = :cac_name ORDER BY id)")
    .column("splb", "分类");

static const definition operators = grid("dw_emp_zt", R"(
        SELECT empname FROM operators WHERE cac_name = :cac_name AND idbh = 100 AND empname <> '' ORDER BY id)")
    .column("empname", "操作员");

static const definition accounts = grid("dw_itemmode_temp", R"(
        SELECT DISTINCT itemmc FROM money_account WHERE cac_name = :cac_name ORDER BY id)")
    .column("itemmc", "帐户");

static const definition parties = grid("dw_clientml_flag", R"(
        SELECT DISTINCT khmc FROM party WHERE flag = :flag AND cac_name = :cac_name AND khmc <> ''
        ORDER BY khmc COLLATE pinyin)")
    .column("khmc", "单位名称");
// clang-format on

// clang-format off
static const definition all_parties = grid("dw_clientml", R"(
        SELECT DISTINCT khmc FROM party WHERE cac_name = :cac_name AND khmc <> '' ORDER BY khmc COLLATE pinyin)")
    .column("khmc", "单位名称");
static const definition colours = grid("dw_spys", R"(
        SELECT DISTINCT spys FROM colour WHERE cac_name = :cac_name ORDER BY id)")
    .column("spys", "颜色");
// clang-format on
