// Initialisation: empties the chosen account set, with or without its basic data.
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "forms/permission.h"
#include "runtime/database/transaction.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/wait.h"
#include "runtime/window/window.h"

class w_system : public window {
public:
    w_system();

private:
    void initialise();
};

static const register_window<w_system> registered("w_system");

w_system::w_system() : window("初始化数据库")
{
    QLabel *title = title_label(windowTitle());
    auto *st_1 = new QLabel(QString("将清除帐套“%1”的全部单据、期初数据、账户转存、备忘录和维修记录。\n"
                                    "客户资料、商品目录等基本资料可以选择保留；操作员、权限和帐套信息不变。")
                                .arg(gs_cac_name));
    st_1->setTextFormat(Qt::PlainText);
    auto *st_2 = new hint_line("提示：清除的数据不能恢复，请先进行数据备份！");
    QPushButton *cb_1 = button("关闭(&C)", [this] { close(); });
    QPushButton *cb_2 = button("开始初始化(&I)", [this] { initialise(); });

    auto *all = new QVBoxLayout(this);
    all->setSpacing(12);
    for (QLabel *line : {title, st_1, static_cast<QLabel *>(st_2)})
        all->addWidget(line);
    all->addLayout(button_row({cb_2}, {cb_1}));
    all->setSizeConstraint(QLayout::SetFixedSize);
    cb_1->setFocus();
}

static bool run_stage(void (*stage)())
{
    try {
        const w_tipsabc wait;
        stage();
        return true;
    } catch (const database_error &error) {
        message_box("错误", "初始化失败!", message_icon::stop, error.text());
        return false;
    }
}

void w_system::initialise()
{
    // The right may have been taken away since the window was opened.
    if (!is_granted({right::system_maintenance, "系统维护"}, message_icon::none))
        return;
    if (!ask("", "初始化操作将会清除帐套中所有数据，是否继续?", message_icon::exclamation))
        return;
    if (!close_other_windows(*this))
        return;
    bring_to_front(*this);
    if (!run_stage(clear_books))
        return;
    if (ask("提示", "初始化全部数据选 [ 是 ]；仅保留基本资料（客户资料、商品目录等）选 [ 否 ]。",
            message_icon::exclamation)
        && !run_stage(clear_basic_data))
        return;
    message_box("初始化成功", "请关闭软件重新登录！");
    close();
}
