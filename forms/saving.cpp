#include "forms/saving.h"

#include "runtime/database/transaction.h"

bool confirms_save() { return ask("", "是否确认保存单据?", message_icon::exclamation); }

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
    return save() == save_outcome::saved; // a No to the save's own question, after this Yes, is a slip
}
