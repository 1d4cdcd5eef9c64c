#pragma once
// What the lists of bills of one kind have in common.
#include "runtime/datawindow/definition.h"

inline constexpr char bill_list_hint[] = "提示：单击单据显示商品明细，双击单据或按回车键修改单据。";

/// Purchase amounts tell the costs, and are hidden with them.
enum class amounts { open, costs };

/// The bills of a period, of the party :khmc or of all: date, number, party, total, settled amount, persons, memo.
/// A sign of -1 shows the amounts that a kind stores negative as its window does.
definition_builder bills_of_kind(const char *name, const QString &types, const char *party, const char *settled,
                                 amounts secret = amounts::open, int sign = 1);

/// The lines of the bill :bh, from the name to the quantity; the caller adds prices and amounts. The query has
/// all columns of a line, and the given ones ("je AS ysje"). With a flag it has only the lines that carry it.
definition_builder lines_of_bill(const char *name, const QString &more_columns = {}, const char *flag = nullptr);
