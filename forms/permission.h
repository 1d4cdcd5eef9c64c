#pragma once
// The check of a right, with the message that refuses it.
#include "core/session/rights.h"
#include "runtime/window/dialogs.h"

struct permission {
    right needed;
    const char *function; // as a refusal names it: 您没有…权限!
    bool titled = false;  // the refusal's box is titled 提示
};

/// Tells the operator when he lacks the right. right::none is always granted.
bool is_granted(const permission &wanted, message_icon icon);
