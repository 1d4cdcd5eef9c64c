// The account transfer: money from one account into another.
#include "core/bills/account_transfer.h"
#include "core/bills/save_bill.h"
#include "core/session/session.h"
#include "forms/numbers.h"
#include "forms/record_form.h"

static bool number_transfer(record_form &form)
{
    if (!form.is_new())
        return true;
    const QString bh = next_free_number();
    form.set("bh", bh);
    form.set("rq", QDateTime::currentDateTime());
    form.set("empname", gstr_login.operator_name);
    return !bh.isEmpty();
}

// Only changed columns are written, so two operators' changes would otherwise mix into a transfer that neither saw.
static void refuse_if_changed_elsewhere(const record_form &form)
{
    datastore stored(account_transfer_row);
    const QString bh = form.get("bh").text();
    stored.retrieve(bh);
    for (const char *column : {"rq", "account_out", "account_in", "money_je", "empname"})
        if (stored.get(0, column) != form.as_loaded(column))
            throw changed_since_opened(bh);
}

static save_outcome save_transfer(record_form &form)
{
    if (!form.is_unsaved())
        return save_outcome::refused;
    form.set("money_je", round(form.get("money_je").num().or_zero(), 2));
    const auto write = [&form] {
        refuse_if_changed_elsewhere(form);
        save_account_transfer(form.record);
    };
    return form.is_complete() && form.store(write) ? save_outcome::saved : save_outcome::refused;
}

// clang-format off
static const form_kind transfer{
    .title = "账户转存", .row = account_transfer_row,
    .fields = {
        {"account_out", "付款帐户(&F)", field_style::open_list, names::accounts},
        {"account_in", "收款帐户(&K)", field_style::open_list, names::accounts,
         "提示：新收款帐户名称直接填写，保存后更新下拉选项表。"},
        {"money_je", "转存金额(&J)", field_style::number},
        {"rq", "日期(&R)", field_style::date},
        {"empname", "操作员", field_style::open_list, names::operators}},
    .hint = "提示：存款、取款及各帐户之间的资金转存，金额从付款帐户转入收款帐户。",
    .unsaved_title = "提示",
    .defaults = {{"money_je", 0}, {"types", "存款取款"}},
    .prepare = number_transfer, .save = save_transfer};
// clang-format on

static const register_form registered("w_account_inout", transfer);
