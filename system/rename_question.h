#pragma once
// What is asked before a name changes, and who hears of it.
#include "core/directories/names.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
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

/// After a rename on all bills: those still being entered would bring the old name back.
inline void rename_in_windows(directory of, const QString &from, const QString &to)
{
    for (window *each : open_windows())
        each->renamed(columns_naming(of), from, to);
}
