// The operators of an account set, and what each of them may do there.
#include "core/schema/schema.h"
#include "core/session/operators.h"
#include "core/session/session.h"
#include "forms/f_save_text.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QCheckBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QKeyEvent>
#include <QTabWidget>
#include <QWheelEvent>
#include <array>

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

struct flag {
    right field;
    const char *caption;
};

struct flag_group {
    const char *caption;
    int row, column, columns; // its place on the page
    std::vector<flag> flags;
};

const flag_group groups[] = {
    {"单据",
     0,
     0,
     7,
     {{right::purchase, "采购进货"},
      {right::supplier_return, "库存退货"},
      {right::sales, "商品销售"},
      {right::customer_return, "顾客退货"},
      {right::purchase_order, "采购订单"},
      {right::quotation, "报价单"},
      {right::bill_edit, "单据修改"},
      {right::cash_income, "现金收入"},
      {right::cash_outlay, "现金支出"},
      {right::account_transfer, "账户转存"},
      {right::transfer, "库存调拨"},
      {right::price_adjustment, "库存调价"},
      {right::stock_gain_loss, "库存损益"},
      {right::production, "生产加工"},
      {right::deposit_in, "代储入库"},
      {right::deposit_buyback, "代储收购"},
      {right::grain_exchange, "兑换粮食"},
      {right::repair, "维修业务"}}},
    {"查询报表",
     1,
     0,
     7,
     {{right::purchase_report, "进货明细表"},
      {right::sales_report, "销售明细表"},
      {right::return_report, "退货明细表"},
      {right::purchase_order_report, "采购订单明细表"},
      {right::quotation_report, "报价单明细表"},
      {right::production_report, "生产加工明细表"},
      {right::cash_query, "现金收支查询"},
      {right::transfer_report, "库存调拨明细表"},
      {right::price_adjustment_report, "库存调价明细表"},
      {right::gain_loss_report, "库存损益明细表"},
      {right::deposit_report, "代储明细表"},
      {right::buyback_report, "代储收购明细表"},
      {right::exchange_report, "兑换粮食明细表"},
      {right::account_transfer_report, "账户转存明细表"},
      {right::receivables, "应收款查询"},
      {right::payables, "应付款查询"},
      {right::account_funds_report, "帐户资金汇总表"},
      {right::stock_list, "库存一览表"},
      {right::stock_summary, "库存汇总查询"},
      {right::sales_analysis, "销售统计分析"},
      {right::goods_sales_summary, "货品销售汇总"},
      {right::goods_in_out_summary, "商品进销汇总表"},
      {right::customer_summary, "客户进销汇总表"},
      {right::daily_sales_report, "销售日报表"},
      {right::daily_business_report, "营业日报表"},
      {right::monthly_report, "营业月报表"},
      {right::business_summary, "营业汇总一览表"}}},
    {"基础资料",
     2,
     0,
     4,
     {{right::opening_balances, "期初建账"},
      {right::catalogue, "商品目录"},
      {right::barcodes, "条形码"},
      {right::customers, "客户资料"}}},
    {"系统",
     2,
     4,
     3,
     {{right::system_maintenance, "系统维护"},
      {right::operator_setup, "操作员设置"},
      {right::account_set_info, "帐套信息及删除帐套"}}},
    {"选项（不是权限）",
     3,
     0,
     7,
     {{right::hide_cost_prices, "隐藏进货价和成本"},
      {right::print_sales_note_line, "销售单不打印客户信息"},
      {right::spare_flag_48, "备用"}}},
};

/// One right. Up and Down go to the mark above or below it, Left and Right to its neighbours.
class right_mark : public QCheckBox {
public:
    using QCheckBox::QCheckBox;

private:
    void keyPressEvent(QKeyEvent *event) override
    {
        const int step = event->key() == Qt::Key_Down ? 8 : event->key() == Qt::Key_Up ? -8 : 0;
        if (!step)
            return QCheckBox::keyPressEvent(event);
        for (QPoint at = mapTo(window(), rect().center()); window()->rect().contains(at); at.ry() += step) {
            auto *mark = dynamic_cast<right_mark *>(window()->childAt(at));
            if (mark && mark != this)
                return mark->setFocus(Qt::TabFocusReason);
        }
    }
};

/// Stays as it is when the wheel turns over it: another operator would drop what was ticked.
class operator_list : public QComboBox {
    void wheelEvent(QWheelEvent *event) override { event->ignore(); }
};

class w_emp_user : public window {
public:
    w_emp_user();
    void load(const QString &) override { show_operators(); }
    bool may_close() override;

private:
    QWidget *list_page();
    QWidget *rights_page();
    QGroupBox *box_of(const flag_group &group);

    void show_operators();
    void look_up_number(int row, const QString &column);
    void add();
    void remove();
    bool save();

    void choose();
    void show_rights(const str_user &rights, bool changeable);
    bool is_chosen();
    void set_all(bool on);
    void save_rights();

    QTabWidget tab_1;
    datawindow dw_1{entries};
    operator_list ddlb_1;
    std::array<right_mark *, right_count> cbx{}; // by field
};

const register_window<w_emp_user> registered("w_emp_user");

w_emp_user::w_emp_user() : window("操作员设置")
{
    auto *layout = new QVBoxLayout(this);
    tab_1.addTab(list_page(), "操作员(&1)");
    tab_1.addTab(rights_page(), "操作权限(&2)");
    layout->addWidget(&tab_1);
    dw_1.setFocus();
}

// The list

QWidget *w_emp_user::list_page()
{
    auto *page = new QWidget;
    auto *layout = new QVBoxLayout(page);
    auto *top = new QHBoxLayout;
    top->setSpacing(12);
    dw_1.setMaximumWidth(520);
    top->addWidget(&dw_1, 2);
    top->addWidget(
        new hint_line(
            "提示：填写编号和姓名后保存，再到“操作权限”页设置权限。\n新操作员的口令为空，首次登录后请设置口令。"),
        1, Qt::AlignTop);
    layout->addLayout(top);
    layout->addLayout(
        button_row({button("增加(&A)", [this] { add(); }), button("删除(&D)", [this] { remove(); })},
                   {main_button("保存(&S)", [this] { save(); }), button("关闭(&C)", [this] { close(); })}));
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
    show_rights({}, false);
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
}

bool w_emp_user::save()
{
    dw_1.accept_text();
    if (f_save_text(class_name(), dw_1) != "yes" || !saves([this] { save_operators(dw_1); }))
        return false;
    show_operators();
    message_box("", "接下来请设置操作员权限。");
    tab_1.setCurrentIndex(1);
    ddlb_1.setFocus();
    return true;
}

bool w_emp_user::may_close()
{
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

    auto *boxes = new QGridLayout;
    for (const flag_group &group : groups)
        boxes->addWidget(box_of(group), group.row, group.column, 1, group.columns);
    layout->addLayout(boxes);
    layout->addStretch();

    layout->addLayout(button_row(
        {}, {main_button("保存权限(&S)", [this] { save_rights(); }), button("关闭(&C)", [this] { close(); })}));
    connect(&ddlb_1, &QComboBox::activated, this, &w_emp_user::choose);
    return page;
}

QGroupBox *w_emp_user::box_of(const flag_group &group)
{
    auto *box = new QGroupBox(group.caption);
    auto *layout = new QGridLayout(box);
    for (int column = 0; column < group.columns; ++column) {
        layout->setColumnMinimumWidth(column, 130);
        layout->setColumnStretch(column, 1);
    }
    int at = 0;
    for (const flag &each : group.flags) {
        right_mark *mark = cbx[size_t(each.field)] = new right_mark(each.caption);
        const int wide = is_option(each.field) ? 2 : 1;
        layout->addWidget(mark, at / group.columns, at % group.columns, 1, wide);
        at += wide;
    }
    return box;
}

void w_emp_user::choose()
{
    const QString name = ddlb_1.currentText();
    if (name == administrator)
        show_rights(administrator_rights(), false);
    else
        show_rights(load_rights(name, gs_cac_name), true);
}

void w_emp_user::show_rights(const str_user &rights, bool changeable)
{
    for (int field = 0; field < right_count; ++field) {
        cbx[size_t(field)]->setChecked(rights.may(right(field)));
        cbx[size_t(field)]->setEnabled(changeable);
    }
}

bool w_emp_user::is_chosen()
{
    const QString name = ddlb_1.currentText();
    if (!name.isEmpty() && name != administrator)
        return true;
    message_box("", "请先选择操作员!");
    return false;
}

void w_emp_user::set_all(bool on)
{
    if (!is_chosen())
        return;
    for (right_mark *mark : cbx)
        mark->setChecked(on);
}

void w_emp_user::save_rights()
{
    if (!is_chosen())
        return;
    str_user rights;
    for (size_t field = 0; field < right_count; ++field)
        rights.flags[field] = cbx[field]->isChecked() ? "Y" : "N";
    if (saves([&] { store_rights(ddlb_1.currentText(), gs_cac_name, rights); }))
        message_box("", "操作员权限设置成功！本次权限设置再次登录软件时生效!");
}

}
