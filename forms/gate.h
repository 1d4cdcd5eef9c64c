#pragma once
#include "core/session/rights.h"
#include <QString>
#include <optional>

/// A way from a menu or the navigation panel into a window, and what the operator needs to take it.
struct entrance {
    right needed = right::none;
    const char *function = ""; // as refusals name it: 您没有…权限!
    const char *window = "";
    bool needs_set = true;
    bool titled = false; // the refusal's box is titled 提示
};

/// Null for a window that neither menu nor panel leads to.
std::optional<entrance> entrance_to(const char *window);

/// Opens the window where the right and the account set allow it, and says what is missing otherwise.
void enter(const entrance &to, const QString &parameter = {});
