#pragma once
// Windows in which names are being typed hear of a rename: saving would bring the old name back.
#include "core/directories/names.h"
#include "runtime/window/window.h"

class follows_renames {
public:
    /// These columns may hold the name.
    virtual void renamed(const QStringList &columns, const QString &from, const QString &to) = 0;

protected:
    ~follows_renames() = default;
};

/// Call it after a rename on all bills.
inline void rename_in_windows(directory of, const QString &from, const QString &to)
{
    for (window *each : open_windows())
        if (auto *follower = dynamic_cast<follows_renames *>(each))
            follower->renamed(columns_naming(of), from, to);
}
