#include "forms/bill_hints.h"

#include <QHash>

QString column_hint(const line_kind &kind, const QString &column)
{
    for (const auto &[name, hint] : kind.hints)
        if (column == name)
            return hint;
    static const QHash<QString, QString> hints{
        {"", general_hint},
        {"spjj", "提示：此栏填写商品进货价格，可以通过用户操作权限设置是否允许查询成本价。"},
        {"splb", "提示：选择分类可以筛选商品名称，新分类名称直接填写保存后更新下拉选项表。"},
        {"spmc", "提示：建议商品名称由 品名+规格或货号 组成，规格、进货价、销售价有差异的同名商品应区分开商品名称。\n"
                 "输入商品名称关键字可快速查询，新商品名称直接填写，保存后更新下拉选项表。"},
        {"spbh", "提示：如果使用货号开单功能，请保持货号唯一，一个货号只对应一个商品名称。"},
        {"ggdw", "提示：此栏填写计量单位，新计量单位直接填写保存后更新下拉选项表。"},
        {"spys", "提示：此栏填写外观颜色，新颜色名称直接填写。"},
        {"mdmc", "提示：此栏填写仓库，新仓库名称直接填写保存后更新下拉选项表。"},
        {"ggxh", "提示：此栏填写规格，新规格名称直接填写。"},
        {"xscb", "提示：双击成本价栏选择进货价格，可以通过用户操作权限设置是否允许查询成本价。"},
        {"spsj", "提示：双击单价栏选择销售价格，可以在商品目录预先设置销售价格。"},
    };
    return hints.value(column);
}
