#pragma once
// What is asked before a name changes.
#include "core/directories/names.h"
#include "runtime/window/dialogs.h"
#include <optional>

/// Asks whether the bills take the new name too. Escape answers null: nothing is renamed.
inline std::optional<rename_reach> ask_rename_reach(const QString &title, const QString &question,
                                                    answer preselected = answer::no)
{
    const answer given = ask_before_closing(title, question, message_icon::exclamation, preselected);
    if (given == answer::cancel)
        return std::nullopt;
    return given == answer::yes ? rename_reach::everywhere : rename_reach::directory_only;
}
