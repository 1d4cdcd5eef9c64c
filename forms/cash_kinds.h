#pragma once
// The ten kinds of receipts and payments. What each posts stands in the table bill_kinds.
#include "core/bills/save_bill.h"
#include "runtime/window/dialogs.h"

/// Tells the operator where the amount went.
struct cash_notice {
    const char *text;
    message_icon icon;
    const char *title = "";
};

struct cash_kind {
    const char *types;
    cash_notice notice;
    /// Set for the kinds that post only a difference: `notice` then tells of an amount left open.
    std::optional<cash_notice> surplus_notice = {};
};

/// The first of each is the kind of a new bill.
extern const std::array<cash_kind, 5> receipt_kinds, payment_kinds;

const cash_kind &cash_kind_of(const QString &types);

/// Shows the notice of a saved receipt or payment, if it has one.
void tell_what_was_posted(const bill_header &bill);
