#include "forms/saved_bills.h"

#include "core/bills/numbers.h"
#include "core/bills/save_bill.h"
#include "runtime/database/transaction.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"

namespace {

struct saved_kind {
    QStringList types;
    permission own;
    const char *called;                // in the question before a delete
    const char *edit_window = nullptr; // of a bill without lines; the others' kinds name theirs
};

constexpr bool titled = true;
constexpr permission bill_edit{right::bill_edit, "单据修改操作"}, cash_query{right::cash_query, "收支单据查询", titled};
constexpr char print_selected[] = "是否打印选中单据 %1 ？", print_current[] = "是否按当前选定的单据打印?";

// clang-format off
const saved_kind saved_kinds[] = {
    {{"进货"},     {right::purchase, "采购进货操作"},         "进货单"},
    {{"销售"},     {right::sales, "商品销售操作"},            "销售单"},
    {{"库存退货"}, {right::supplier_return, "库存退货操作"},  "退货单"},
    {{"销售退货"}, {right::customer_return, "顾客退货操作"},  "退货单"},
    {{"代储入库"}, {right::deposit_in, "代储入库操作"},       "代储入库单"},
    {{"代储收购"}, {right::deposit_buyback, "代储收购操作"},  "代储收购单"},
    {{"兑换粮食"}, {right::grain_exchange, "兑换粮食操作"},   "兑换单据"},
    {{"库存调拨"}, {right::transfer, "库存调拨操作"},         "调拨单"},
    {{"库存调价"}, {right::price_adjustment, "库存调价操作"}, "调价单"},
    {{"库存损益"}, {right::stock_gain_loss, "库存损益操作"},  "损益单"},
    {{"生产加工"}, {right::production, "生产加工操作"},       "生产加工单"},
    {{"采购订单"}, {right::purchase_order, "采购订单操作"},   "采购订单"},
    {{"报价单"},   {right::quotation, "报价单操作"},          "报价单"},
    {{"存款取款"}, {right::account_transfer, "账户转存操作", titled}, "单据", "w_account_inout"},
    {{"营业收入", "其他收入", "借入款项", "收回欠款", "预收货款"},
                   {right::cash_income, "现金收入操作", titled}, "单据",    "w_finance_income"},
    {{"营业费用", "其他费用", "借出款项", "支付欠款", "预付货款"},
                   {right::cash_outlay, "现金支出操作", titled}, "单据",    "w_finance_outlay"},
};

// Opening balances stand in the statements, but are changed in their own grids.
const QMap<QString, QString> edited_elsewhere{
    {"期初应收款", "修改期初应收款请选择菜单 ‘系统设置’ — ‘期初建账’ — ‘期初应收款’"},
    {"期初应付款", "修改期初应付款请选择菜单 ‘系统设置’ — ‘期初建账’ —‘期初应付款’"}};
// clang-format on

const saved_kind *kind_named(const QString &types)
{
    for (const saved_kind &kind : saved_kinds)
        if (kind.types.contains(types))
            return &kind;
    return nullptr;
}

/// The `types` of a stored bill; "" after a message if it was deleted since the list was read. Without a number, the
/// list's only kind, if it has one.
QString stored_kind(const list_rules &list, const QString &bh)
{
    if (bh.isEmpty())
        return list.only_kind;
    const QString types = types_of_bill(bh);
    if (types.isEmpty())
        message_box("提示", "单据 " + bh + " 已不存在。");
    return types;
}

/// Names the first right that the operator lacks.
bool all_granted(std::vector<permission> all, const permission &of_kind, bool always_titled)
{
    all.push_back(of_kind);
    return std::ranges::all_of(all, [always_titled](permission each) {
        each.titled |= always_titled;
        return is_granted(each, message_icon::exclamation);
    });
}

}

// clang-format off
const list_rules rules::kind_list{.to_edit = {bill_edit}, .to_delete = {bill_edit},
    .refused_on_delete_as = {{"进货", "进货管理操作"}, {"代储入库", "代储入库作"}}, .print_question = print_selected};
const list_rules rules::journal{.to_edit = {bill_edit}, .print_question = print_current};
const list_rules rules::journal_selection{.to_edit = {bill_edit}, .titles_question_of = "进货",
    .print_question = print_current};
const list_rules rules::cash_list{.to_edit = {cash_query, bill_edit}, .to_delete = {cash_query},
    .titles_edit_refusals = true, .refused_on_delete_as = {{"销售退货", "商品退货操作"}},
    .titles_question_of = "进货", .print_question = print_selected};
const list_rules rules::transfers{.only_kind = "库存调拨", .print_question = print_selected};
const list_rules rules::quotations{.titles_edit_refusals = true, .only_kind = "报价单",
    .asks_to_delete = false, .deleted_notice = "删除成功!"};
const list_rules rules::orders{.titles_edit_refusals = true, .only_kind = "采购订单",
    .asks_to_delete = false, .deleted_notice = "删除成功!"};
const list_rules rules::account_transfers{.titles_edit_refusals = true, .only_kind = "存款取款",
    .asks_to_delete = false, .print_question = print_selected};
const list_rules rules::statement{.titles_edit_refusals = true, .deletes = false};
const list_rules rules::line_history{.edits = false, .deletes = false, .print_question = print_selected};
// clang-format on

window *edit_saved_bill(const list_rules &list, const QString &bh)
{
    const QString types = stored_kind(list, bh);
    if (edited_elsewhere.contains(types))
        message_box("提示", edited_elsewhere[types]);
    const saved_kind *kind = kind_named(types);
    if (!kind || !all_granted(list.to_edit, {kind->own.needed, kind->own.function}, list.titles_edit_refusals)
        || bh.isEmpty())
        return nullptr;
    const bill_kind *with_lines = find_kind(types, bh);
    return open_window(with_lines ? with_lines->edit_window : kind->edit_window, bh);
}

bool delete_saved_bill(const list_rules &list, const QString &bh)
{
    const QString types = stored_kind(list, bh);
    const saved_kind *kind = kind_named(types);
    if (!kind || !list.deletes)
        return types.isEmpty() && !bh.isEmpty(); // somebody else has deleted it
    permission own = kind->own;
    own.function = list.refused_on_delete_as.value(types, own.function);
    if (!all_granted(list.to_delete, own, false) || bh.isEmpty())
        return false;
    const QString question = QString("您确定要删除%1 %2 ？").arg(kind->called, bh);
    const char *title = own.titled || types == list.titles_question_of ? "提示" : "";
    if (list.asks_to_delete && !ask(title, question, message_icon::exclamation))
        return false;
    try {
        delete_bill(bh);
    } catch (const database_error &error) {
        message_box("错误信息", "删除失败!", message_icon::stop, error.text());
        return false;
    }
    if (list.deleted_notice)
        message_box("", list.deleted_notice);
    return true;
}

void print_saved_bill(const list_rules &list, const QString &bh, const QString &window_class)
{
    if (!bh.isEmpty() && ask("", QString(list.print_question).replace("%1", bh), message_icon::exclamation))
        open_dialog("w_printchoose", window_class);
}
