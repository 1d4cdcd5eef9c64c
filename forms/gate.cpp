#include "forms/gate.h"

#include "core/session/session.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"

void enter(const entrance &to, const QString &parameter)
{
    if (to.needed != right::none && !gstr_user.may(to.needed))
        return message_box(to.titled ? "提示" : "", QString("您没有%1权限!").arg(to.function), message_icon::none);
    if (to.needs_set && gs_cac_name.isEmpty())
        return message_box("提示", "请先确定帐套信息!", message_icon::none);
    open_window(to.window, parameter);
}
