#include "forms/gate.h"

#include "core/session/session.h"
#include "forms/permission.h"
#include "runtime/window/window.h"

void enter(const entrance &to, const QString &parameter)
{
    if (!is_granted({to.needed, to.function, to.titled}, message_icon::none))
        return;
    if (to.needs_set && gs_cac_name.isEmpty())
        return message_box("提示", "请先确定帐套信息!", message_icon::none);
    open_window(to.window, parameter);
}
