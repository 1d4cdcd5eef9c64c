#include "finance/w_main_choose.h"

#include "core/session/session.h"
#include "finance/backup.h"
#include "finance/uo_choose.h"
#include "runtime/window/window.h"
#include <QVBoxLayout>

w_main_choose::w_main_choose()
{
    window::frame->setWindowTitle(window::frame->windowTitle() + '_' + gs_cac_name);
    auto *uo_1 = new uo_choose;
    auto *rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->addWidget(uo_1);
    setFocusProxy(uo_1);
}

bool w_main_choose::may_close()
{
    return offer_backup("如果您刚刚重新安装完软件还没有恢复备份数据，请不要进行备份操作！！\r是否开始备份？");
}
