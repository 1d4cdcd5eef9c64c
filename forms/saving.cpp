#include "forms/saving.h"

#include "runtime/database/transaction.h"

std::optional<save_outcome> save_called_off()
{
    const answer reply = ask_before_closing("", "是否确认保存单据?", message_icon::exclamation);
    if (reply == answer::yes)
        return std::nullopt;
    return reply == answer::no ? save_outcome::declined : save_outcome::refused;
}

bool try_commit(const std::function<void()> &writes, const QString &failure_title, message_icon icon)
{
    const auto as_one_unit = [&] {
        unit_of_work unit;
        writes();
        unit.commit();
    };
    return saves(as_one_unit, failure_title, icon);
}

bool may_close_unsaved(const QString &title, const QString &question, const std::function<save_outcome()> &save)
{
    const answer reply = ask_before_closing(title, question, message_icon::exclamation);
    if (reply != answer::yes)
        return reply == answer::no;
    const save_outcome result = save();
    return result == save_outcome::saved || result == save_outcome::declined;
}
