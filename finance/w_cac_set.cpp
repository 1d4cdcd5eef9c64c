#include "finance/w_cac_set.h"

#include "core/schema/schema.h"
#include "core/session/account_sets.h"
#include "core/session/session.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "runtime/window/typed_field.h"
#include "runtime/window/window.h"
#include <QFormLayout>
#include <QKeyEvent>
#include <QVBoxLayout>

// clang-format off
static const definition account_sets = grid("w_cac_set.dw_1", "SELECT cac_name, dwmc FROM account_sets ORDER BY idbh, cac_name")
    .column("cac_name", "帐套名称").width(220)
    .column("dwmc", "单位名称").width(300);
// clang-format on

static QPushButton *exit_button()
{
    return button("退出(&X)", [] { window::frame->close(); });
}

w_cac_set::w_cac_set() : dw_1(account_sets)
{
    auto *choosing = new QWidget;
    auto *rows = new QVBoxLayout(choosing);
    rows->addWidget(&dw_1);
    rows->addWidget(new hint_line("请选择要使用的帐套，然后进入系统。"));
    rows->addLayout(button_row({new deleting_button([this] { remove(); })},
                               {main_button("进入(&O)", [this] { choose(); }), exit_button()}));

    auto *creating = new QWidget;
    auto *fields = new QFormLayout;
    fields->addRow("帐套名称", &sle_2);
    fields->addRow("单位名称", &sle_1);
    rows = new QVBoxLayout(creating);
    rows->addLayout(fields);
    rows->addStretch();
    rows->addLayout(button_row({}, {main_button("创建(&N)", [this] { create(); }), exit_button()}));

    tab_1.addTab(choosing, "选择帐套(&1)");
    tab_1.addTab(creating, "新建帐套(&2)");
    tab_1.setFixedSize(620, 380);
    auto *middle = new QVBoxLayout(this);
    middle->addWidget(&tab_1, 0, Qt::AlignCenter);
    setFocusProxy(&dw_1);

    connect(&dw_1, &datawindow::enter_pressed, this, &w_cac_set::choose);
    connect(&dw_1, &datawindow::double_clicked, this, [this](int row) {
        if (row >= 0)
            choose();
    });
    connect(&tab_1, &QTabWidget::currentChanged, this,
            [this](int page) { page == 0 ? dw_1.setFocus() : sle_2.setFocus(); });
    dw_1.retrieve();
}

void w_cac_set::keyPressEvent(QKeyEvent *event)
{
    if (is_enter(*event) && sle_1.hasFocus())
        create();
    else
        QWidget::keyPressEvent(event);
}

QString w_cac_set::current_set() const { return dw_1.text(dw_1.current_row(), "cac_name"); }

void w_cac_set::enter_set(const QString &cac_name)
{
    gs_cac_name = cac_name;
    gstr_user = load_rights(gstr_login.operator_name, gs_cac_name);
    emit entered();
}

void w_cac_set::choose()
{
    const QString name = current_set();
    if (name.isEmpty())
        return;
    if (may_use_set(gstr_login.operator_name, name))
        return enter_set(name);
    message_box("提示", "您没有使用该帐套的权限!");
    // Enter in the list goes on to the next button, and that one deletes.
    QTimer::singleShot(0, &dw_1, [this] { dw_1.setFocus(); });
}

void w_cac_set::create()
{
    if (!take_typed(*this))
        return;
    const QString name = sle_2.text().trimmed();
    if (name.isEmpty())
        return message_box("", "请输入帐套信息！");
    if (account_set_exists(name))
        return message_box("", "已经存在同名帐套不能重复创建！");
    if (!ask("提示", "是否开始创建帐套?"))
        return;
    create_account_set(name, sle_1.text().trimmed());
    message_box("", "帐套创建成功！");
    enter_set(name);
}

void w_cac_set::remove()
{
    const QString name = current_set();
    if (name.isEmpty())
        return;
    if (!may_use_set(gstr_login.operator_name, name) && gstr_login.operator_name != administrator)
        return message_box("提示", "您没有该帐套使用权限!");
    if (!load_rights(gstr_login.operator_name, name).may(right::account_set_info))
        return message_box("提示", "您没有设置帐套操作权限!不能执行删除操作!");
    const bool agreed = ask("提示", QString("您要删除帐套 '%1' ，是否确认?").arg(name));
    const bool deleted = agreed && delete_account_set(name);
    if (agreed)
        dw_1.retrieve();
    if (deleted)
        message_box("提示", "帐套删除成功!");
    else if (agreed || dw_1.row_count() == 1)
        message_box("提示", "不能删除唯一的帐套!您可以选择执行初始化操作。");
}
