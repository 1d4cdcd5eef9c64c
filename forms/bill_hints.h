#pragma once
// What the hint line of a bill window says.
#include "core/bills/bill_lines.h"

/// While the party or a new line is worked on.
inline constexpr char general_hint[] =
    "提示：新客户名称、新商品名称、新颜色名称、新仓库名称等信息在栏目中直接填写，保存后可以自动更新至选项列表。输入关键字可快速查询。";
/// The same on a bill without a party.
inline constexpr char goods_hint[] =
    "提示：新商品名称、新颜色名称、新仓库名称等信息在栏目中直接填写，保存后可以自动更新至选项列表。输入关键字可快速查询。";

/// The kind's own hint for a column, else the common one, else "".
/// The column "" gives the general hint.
QString column_hint(const line_kind &kind, const QString &column);
