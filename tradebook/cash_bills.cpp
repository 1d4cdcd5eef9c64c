// Receipts and payments: money that comes in or goes out without goods.
#include "core/bills/cash_bills.h"
#include "core/directories/names.h"
#include "core/session/session.h"
#include "forms/cash_kinds.h"
#include "forms/numbers.h"
#include "forms/pick.h"
#include "forms/record_form.h"
#include "print/bill.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/number_field.h"
#include <span>

namespace {

/// What differs between the two windows.
struct cash_side {
    const char *title;
    const definition &row;
    std::span<const cash_kind> kinds; // the first is that of a new bill
    const char *due, *paid;           // labels
    const char *hint, *kind_hint, *paid_hint;
    const char *print_question;
};

// clang-format off
// A bill of another class has no row here, so that it can't be turned into a cash bill.
definition_builder cash_row(const QString &window, const char *of_class)
{
    return form(window + ".dw_1", QString(R"(
        SELECT bh, b.types, khmc, account_rec, ready_money, itemmc, rq, demo, empname, ywy, revision
        FROM bill b JOIN bill_kinds k ON k.types = b.types
        WHERE bh = :bh AND cac_name = :cac_name AND class = '%1')").arg(of_class));
}

// In the table bill_kinds, the class of receipts is 是 and that of payments 否.
const definition receipt_row = cash_row("w_finance_income", "是"), payment_row = cash_row("w_finance_outlay", "否");

const cash_side receipts{
    .title = "收款单", .row = receipt_row, .kinds = receipt_kinds, .due = "应收金额(&Y)", .paid = "实收金额(&P)",
    .hint = "提示：新客户名称、新收支科目、新帐户直接填写，保存后更新下拉选项表。输入关键字可快速查询。",
    .kind_hint = "提示：用上、下方向键选择。收回欠款、预收货款冲减应收款，借入款项计入应付款。",
    .paid_hint = "提示：填写实际收款金额。营业收入、其他收入的实收金额小于应收金额时，差额部分计入应收款。",
    .print_question = "是否打印收款单?"};

const cash_side payments{
    .title = "付款单", .row = payment_row, .kinds = payment_kinds, .due = "应付金额(&Y)", .paid = "实付金额(&P)",
    .hint = "提示：新供货商、新收支科目、新帐户直接填写，保存后更新下拉选项表。输入关键字可快速查询。",
    .kind_hint = "提示：用上、下方向键选择。支付欠款、预付货款冲减应付款，借出款项计入应收款。",
    .paid_hint = "提示：填写实际付款金额。营业费用、其他费用的实付金额小于应付金额时，差额部分计入应付款。",
    .print_question = "是否打印付款单?"};
// clang-format on

// Typing

void find_party(record_form &bill)
{
    const QString typed = bill.get("khmc").text();
    if (const value chosen = party_exists(typed) ? value() : pick_client(typed); !chosen.is_null())
        bill.set("khmc", chosen);
}

number_field &paid_field(const record_form &bill) { return static_cast<number_field &>(bill.field("ready_money")); }

// What the operator typed stays, now or when he saved the bill: there it differs from the amount due. Where nothing is
// due any more, the bill is voided.
bool keeps_payment(const record_form &bill)
{
    const bool paid_in_part = !bill.is_new() && bill.get("account_rec").num() != 0
                              && bill.as_loaded("ready_money").num() != bill.as_loaded("account_rec").num();
    return !bill.get("ready_money").is_blank() && (paid_field(bill).is_typed() || paid_in_part);
}

void pay_what_is_due(record_form &bill)
{
    if (!keeps_payment(bill))
        bill.set("ready_money", bill.get("account_rec"));
}

// Most kinds book what is paid alone, whatever is due.
bool books_due(const record_form &bill) { return cash_kind_of(bill.get("types").text()).surplus_notice.has_value(); }

void owe_what_is_paid(record_form &bill)
{
    if (const number paid = bill.get("ready_money").num(); bill.get("account_rec").num() == 0 && !paid.is_null())
        bill.set("account_rec", paid);
}

bool prepare(record_form &bill)
{
    bill.set("ywy", gstr_login.operator_name); // whoever changes a saved bill becomes its handler too
    if (!bill.is_new())
        return true;
    bill.set("bh", next_free_number());
    bill.set("itemmc", usual_account());
    bill.set("rq", QDateTime::currentDateTime());
    bill.set("empname", gstr_login.operator_name);
    return !bill.get("bh").is_blank();
}

// Saving

bill_header header_of(const record_form &bill)
{
    return {.bh = bill.get("bh").text(),
            .types = bill.get("types").text(),
            .rq = bill.get("rq").moment(),
            .khmc = bill.get("khmc").text(),
            .total = bill.get("account_rec").num(),
            .settled = bill.get("ready_money").num(),
            .itemmc = bill.get("itemmc").text(),
            .empname = bill.get("empname").text(),
            .ywy = bill.get("ywy").text(),
            .demo = bill.get("demo").text(),
            .revision = bill.get("revision").integer()};
}

// An amount due that was left by Tab isn't paid yet. A saved bill may be voided: nothing due, nothing paid.
bool books_nothing(const record_form &bill)
{
    const auto is_zero = [&](const char *amount) { return round(bill.get(amount).num(), 2) == 0; };
    return is_zero("ready_money") && (is_zero("account_rec") ? bill.is_new() : !books_due(bill));
}

save_outcome save(const cash_side &side, record_form &bill)
{
    if (!confirms_save())
        return save_outcome::refused;
    owe_what_is_paid(bill);
    if (!bill.is_complete())
        return save_outcome::refused;
    if (books_nothing(bill)) {
        message_box("提示", "请填写金额!");
        bill.field("ready_money").setFocus(Qt::TabFocusReason);
        return save_outcome::refused;
    }
    bill_header saved;
    if (!bill.store([&] { saved = save_cash_bill(header_of(bill)); }, "错误信息"))
        return save_outcome::refused;
    tell_what_was_posted(saved);
    if (ask("", side.print_question))
        open_dialog("w_printchoose", bill.class_name());
    const bool goes_on = ask("", "是否继续录入新单据?", message_icon::exclamation) && bill.begin();
    return goes_on ? save_outcome::next_record : save_outcome::saved;
}

form_kind form_of(const cash_side &side)
{
    using enum field_style;
    QStringList kinds;
    for (const cash_kind &kind : side.kinds)
        kinds.append(kind.types);
    // clang-format off
    return {
        .title = side.title, .row = side.row,
        .fields = {
            {.column = "khmc", .label = "客户名称(&K)", .style = open_list,
             .choices = names::parties, .at_enter = find_party},
            {"types", "收支项目(&X)", closed_list, fixed_names(kinds), side.kind_hint},
            {.column = "account_rec", .label = side.due, .style = number, .hint = side.paid_hint,
             .at_enter = pay_what_is_due},
            {.column = "ready_money", .label = side.paid, .style = number, .hint = side.paid_hint,
             .at_enter = owe_what_is_paid},
            {"itemmc", "资金帐户(&Z)", open_list, names::accounts},
            {"rq", "日期(&R)", date},
            {.column = "demo", .label = "备注(&B)", .wide = true},
            {"empname", "操作员", open_list, names::operators},
            {"ywy", "经办人", open_list, names::operators}},
        .hint = side.hint,
        .defaults = {{"types", kinds.first()}, {"account_rec", 0}, {"ready_money", 0}},
        .prepare = prepare, .save = std::bind_front(save, side)};
    // clang-format on
}

class cash_window : public record_form, public prints_bill {
public:
    explicit cash_window(const form_kind &kind) : record_form(kind)
    {
        connect(static_cast<number_field *>(&field("account_rec")), &number_field::committed, this,
                &cash_window::pay_corrected_due);
        static_cast<drop_down &>(field("khmc")).keeps_name = true;
    }
    void printa4() override { print_bill(get("bh").text()); }

private:
    // What Enter filled in, or a saved bill had in full, is still paid in full. The same amount typed stays, unless
    // Enter in the amount due replaces it.
    void pay_corrected_due()
    {
        const number before = get("account_rec").num(), paid = paid_field(*this).value();
        const bool was_typed = paid_field(*this).is_typed();
        if (!take_fields() || paid.text() != before.text())
            return;
        paid_field(*this).count_as_proposed();
        if (!was_typed && before.text() != "0" && !books_due(*this))
            pay_what_is_due(*this);
    }
};

const form_kind receipt_form = form_of(receipts), payment_form = form_of(payments);
const register_form<cash_window> registered[] = {{"w_finance_income", receipt_form},
                                                 {"w_finance_outlay", payment_form}};

}
