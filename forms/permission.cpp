#include "forms/permission.h"

#include "core/session/session.h"

bool is_granted(const permission &wanted, message_icon icon)
{
    if (wanted.needed == right::none || gstr_user.may(wanted.needed))
        return true;
    message_box(wanted.titled ? "提示" : "", QString("您没有%1权限!").arg(wanted.function), icon);
    return false;
}
