#include "forms/cash_kinds.h"

using enum message_icon;

constexpr cash_notice income_open{"结余金额已计入应收帐款!", exclamation};
constexpr cash_notice income_surplus{"结余金额已冲减应收帐款!", exclamation, "提示"};
constexpr cash_notice expense_open{"结余金额已计入应付帐款!", information};
constexpr cash_notice expense_surplus{"结余金额已冲减应付帐款!", information, "提示"};

// clang-format off
constexpr std::array<cash_kind, 5> receipt_kinds{{
    {"营业收入", income_open, income_surplus},
    {"收回欠款", {"收款已冲减应收帐款!", exclamation}},
    {"预收货款", {"收款已冲减应收帐款!", exclamation}},
    {"借入款项", {"借款已计入应付帐款!", exclamation}},
    {"其他收入", income_open, income_surplus}}};

constexpr std::array<cash_kind, 5> payment_kinds{{
    {"营业费用", expense_open, expense_surplus},
    {"支付欠款", {"已冲减应付帐款!", exclamation}},
    {"预付货款", {"已冲减应付帐款!", information}},
    {"借出款项", {"借款已计入应收帐款!", exclamation}},
    {"其他费用", expense_open, expense_surplus}}};
// clang-format on

const cash_kind &cash_kind_of(const QString &types)
{
    for (const auto *side : {&receipt_kinds, &payment_kinds})
        for (const cash_kind &kind : *side)
            if (types == kind.types)
                return kind;
    throw std::out_of_range(("no cash kind " + types).toStdString());
}

void tell_what_was_posted(const bill_header &bill)
{
    const cash_kind &kind = cash_kind_of(bill.types);
    if (bill.total == bill.settled && (kind.surplus_notice || bill.settled == 0))
        return;
    const cash_notice notice = bill.total < bill.settled ? kind.surplus_notice.value_or(kind.notice) : kind.notice;
    message_box(notice.title, notice.text, notice.icon);
}
