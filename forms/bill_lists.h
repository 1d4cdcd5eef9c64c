#pragma once
// What the lists of bills of one kind have in common.
#include "forms/report.h"

inline constexpr char bill_list_hint[] = "提示：单击单据显示商品明细，双击单据或按回车键修改单据。";
inline constexpr char unasked_delete_hint[] = "提示：双击单据或按回车键修改单据；‘删除’不再询问，立即删除选中单据。";

/// Bills above, the lines of the current one below; they are changed, deleted and printed from here.
report kind_list(const char *title, const definition &bills, const definition &lines,
                 const std::vector<chooser> &choosers = {});

/// Purchase amounts tell the costs, and are hidden with them.
enum class amounts { open, costs };

/// The bills of a period, of the party :khmc or of all: date, number, party, total, settled amount, persons, memo.
/// A sign of -1 shows the amounts that a kind stores negative as its window does.
definition_builder bills_of_kind(const char *name, const QString &types, const char *party, const char *settled,
                                 amounts secret = amounts::open, int sign = 1);

/// The lines of the bill :bh, from the name to the quantity; the caller adds prices and amounts. The query has
/// all columns of a line, and the given ones ("je AS ysje"), which override those of the same name. With a flag it
/// has only the lines that carry it.
definition_builder lines_of_bill(const char *name, const QString &more_columns = {}, const char *flag = nullptr);
