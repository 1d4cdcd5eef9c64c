#include "core/bills/grids.h"

definition_builder line_grid(const char *name, const char *quantity, const char *amount, const char *flag)
{
    const QString sql =
        QString("SELECT id, bh, idbh, types, rq, flag, flag2, spmc, spbh, sptm, splb, ggxh, spys, ggdw, "
                "mdmc, mdmc2, spjj, spsj, xscb, sl AS %1, je AS %2, zk, zkje, sl_js, spdemo, "
                "'' AS untouched, '' AS typed, '' AS looked_up, '' AS news, '' AS worked_out "
                "FROM bill_line WHERE bh = :bh AND cac_name = :cac_name %3 ORDER BY idbh")
            .arg(quantity, amount, flag ? QString("AND flag = '%1'").arg(flag) : "");
    return grid(name, sql).updates("bill_line");
}

namespace {

struct usual_column {
    QStringList names;
    const char *heading;
    int width;
    const char *format = "";
    const char *list = nullptr;
    bool total = false;
    bool cost = false;
};

const usual_column &usual(const char *name)
{
    // clang-format off
    static const usual_column all[] = {
        {{"spmc"}, "商品名称", 224, "", "dw_ware_stock_spmc"},
        {{"xssl", "jhsl", "dbsl", "tzsl"}, "数量", 78, quantity_format, nullptr, true},
        {{"spsj"}, "单价", 72, price_format},
        {{"spjj"}, "进货价", 72, price_format, nullptr, false, true},
        {{"xscb"}, "成本价", 72, price_format, nullptr, false, true},
        {{"xsje"}, "金额", 88, amount_format},
        {{"ysje", "dbje", "tzje"}, "金额", 88, amount_format, nullptr, false, true},
        {{"zk"}, "折扣", 50, "0.###"},
        {{"zkje"}, "折后金额", 88, amount_format, nullptr, true},
        {{"ggdw"}, "单位", 56, "", "dw_ggdw"},
        {{"mdmc", "mdmc2"}, "仓库", 76, "", "dw_mdmc"},
        {{"splb"}, "分类", 70, "", "dw_splb"},
        {{"spbh"}, "货号", 64},
        {{"ggxh"}, "规格", 56},
        {{"spys"}, "颜色", 50},
        {{"sptm"}, "条形码", 106},
        {{"sl_js"}, "件数", 56, quantity_format},
        {{"spdemo"}, "备注", 74},
    };
    // clang-format on
    for (const usual_column &each : all)
        if (each.names.contains(name))
            return each;
    throw std::out_of_range(std::string("bills have no column ") + name);
}

}

definition_builder with_columns(definition_builder grid, std::initializer_list<line_column> columns)
{
    for (const auto &[name, heading] : columns) {
        const usual_column &column = usual(name);
        grid.column(name, heading ? heading : column.heading, column.format).width(column.width);
        if (column.list)
            grid.list(column.list, column.names.first());
        else
            grid.editable();
        if (column.cost)
            grid.cost();
        if (column.total)
            grid.total();
    }
    return grid;
}
