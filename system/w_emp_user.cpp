// The operators of an account set, and what each of them may do there.
#include "core/schema/schema.h"
#include "core/session/operators.h"
#include "core/session/session.h"
#include "forms/f_save_text.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include "system/right_boxes.h"
#include <QTabWidget>

namespace {

// The set's own operators, then those of other sets, who have their number and password already.
// clang-format off
const definition names = grid("w_emp_user.names", R"(
        SELECT empname FROM operators WHERE empname <> '' GROUP BY empname
        ORDER BY max(cac_name = :cac_name) DESC, empname COLLATE pinyin)")
    .column("empname", "姓名");

// Only the stored administrator is fixed: a row that was given his name by mistake can be put right.
const definition entries = grid("w_emp_user.dw_1", R"(
        SELECT id, empid, empname, idbh, empname = '系统管理员' AS fixed FROM operators
        WHERE cac_name = :cac_name ORDER BY id)")
    .column("empid", "编号").editable().locked("fixed").width(120)
    .column("empname", "姓名").list("w_emp_user.names").locked("fixed").width(240)
    .updates("operators");
// clang-format on

class w_emp_user : public window {
public:
    w_emp_user();
    void load(const QString &) override { show_operators(); }
    bool may_close() override;

private:
    QWidget *list_page();
    QWidget *rights_page();

    void show_operators();
    void look_up_number(int row, const QString &column);
    void add();
    void remove();
    bool save();

    void choose();
    void show_rights();
    bool leaves_rights(); // asks about changed ones
    bool is_chosen();
    void set_all(bool on);
    bool save_rights();

    QTabWidget tab_1;
    datawindow dw_1{entries};
    QComboBox ddlb_1;
    QString chosen;                       // whose rights the boxes show
    right_boxes *boxes = new right_boxes; // owned by the page of rights
};

const register_window<w_emp_user> registered("w_emp_user");

w_emp_user::w_emp_user() : window("操作员设置")
{
    auto *layout = new QVBoxLayout(this);
    tab_1.addTab(list_page(), "操作员(&1)");
    tab_1.addTab(rights_page(), "操作权限(&2)");
    layout->addWidget(title_label(windowTitle()));
    layout->addWidget(&tab_1);
    dw_1.setFocus();
}

// The list

QWidget *w_emp_user::list_page()
{
    auto *page = new QWidget;
    auto *layout = new QVBoxLayout(page);
    layout->addWidget(&dw_1, 1);
    layout->addWidget(new hint_line(
        "提示：填写编号和姓名后保存，再到“操作权限”页设置权限。新操作员的口令为空，首次登录后请设置口令。"));
    layout->addLayout(
        button_row({new adding_button([this] { add(); }), new deleting_button([this] { remove(); })},
                   {main_button("保存(&S)", [this] { save(); }), button("关闭(&C)", [this] { close(); })}));
    dw_1.waits = true;
    connect(&dw_1, &datawindow::item_changed, this, &w_emp_user::look_up_number);
    connect(&dw_1, &datawindow::enter_pressed, this, &w_emp_user::look_up_number);
    return page;
}

void w_emp_user::look_up_number(int row, const QString &column)
{
    const QString number = column == "empname" ? number_of_operator(dw_1.text(row, column)) : QString();
    if (!number.isEmpty() && number != dw_1.text(row, "empid"))
        dw_1.set(row, "empid", number);
}

void w_emp_user::show_operators()
{
    dw_1.retrieve();
    dw_1.refresh_lists();
    ddlb_1.clear();
    for (int row = 0; row < dw_1.row_count(); ++row)
        if (!dw_1.text(row, "empname").isEmpty())
            ddlb_1.addItem(dw_1.text(row, "empname"));
    ddlb_1.setCurrentIndex(-1);
    chosen.clear();
    boxes->show({}, false);
}

void w_emp_user::add()
{
    const int row = dw_1.add_row();
    dw_1.set(row, "idbh", 100); // may use the set
    dw_1.setFocus();
    dw_1.go_to(row, "empid");
}

void w_emp_user::remove()
{
    const int row = dw_1.current_row();
    if (dw_1.text(row, "empid") == "0000" && dw_1.num(row, "fixed") == 1)
        return message_box("", "系统管理员不能被删除!", message_icon::exclamation);
    dw_1.delete_row(row);
    dw_1.setFocus(); // or Enter would delete the next one
}

bool w_emp_user::save()
{
    if (!take_typed() || !leaves_rights() || f_save_text(class_name(), dw_1) != "yes"
        || !saves([this] { save_operators(dw_1); }))
        return false;
    show_operators();
    message_box("", "接下来请设置操作员权限。");
    tab_1.setCurrentIndex(1);
    ddlb_1.setFocus();
    return true;
}

bool w_emp_user::may_close()
{
    if (!leaves_rights())
        return false;
    const answer given = dw_1.changes() ? ask_before_closing("", "是否保存正在编辑的操作员信息?") : answer::no;
    return given == answer::no || (given == answer::yes && save());
}

// The rights

QWidget *w_emp_user::rights_page()
{
    auto *page = new QWidget;
    auto *layout = new QVBoxLayout(page);
    ddlb_1.setMinimumWidth(220);
    layout->addLayout(
        button_row({label_of(&ddlb_1, "操作员(&U)"), &ddlb_1, button("全部选中(&A)", [this] { set_all(true); }),
                    button("全部清除(&N)", [this] { set_all(false); })},
                   {}));

    layout->addLayout(boxes);
    layout->addStretch();

    layout->addLayout(button_row(
        {}, {main_button("保存权限(&S)", [this] { save_rights(); }), button("关闭(&C)", [this] { close(); })}));
    connect(&ddlb_1, &QComboBox::activated, this, &w_emp_user::choose);
    return page;
}

void w_emp_user::choose()
{
    const QString name = ddlb_1.currentText();
    if (!leaves_rights())
        return ddlb_1.setCurrentText(chosen);
    chosen = name;
    show_rights();
}

void w_emp_user::show_rights()
{
    if (chosen == administrator)
        boxes->show(administrator_rights(), false);
    else
        boxes->show(load_rights(chosen, gs_cac_name), true);
}

bool w_emp_user::leaves_rights()
{
    if (!boxes->is_changed())
        return true;
    const answer given = ask_before_closing("", QString("“%1”的权限已修改，是否保存?").arg(chosen));
    if (given == answer::no)
        show_rights();
    return given == answer::no || (given == answer::yes && save_rights());
}

bool w_emp_user::is_chosen()
{
    if (!chosen.isEmpty() && chosen != administrator)
        return true;
    message_box("", "请先选择操作员!");
    return false;
}

void w_emp_user::set_all(bool on)
{
    if (is_chosen())
        boxes->set_all(on);
}

bool w_emp_user::save_rights()
{
    const auto store = [this] {
        unit_of_work unit;
        store_rights(chosen, gs_cac_name, boxes->applied_to(load_rights(chosen, gs_cac_name)));
        unit.commit();
    };
    if (!is_chosen() || !saves(store))
        return false;
    show_rights();
    message_box("", "操作员权限设置成功！本次权限设置再次登录软件时生效!");
    return true;
}

}
