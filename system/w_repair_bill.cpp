// Repair tickets: taken in and quoted in the list, settled with a receipt when the item is collected.
#include "core/bills/cash_bills.h"
#include "core/directories/names.h"
#include "forms/cash_kinds.h"
#include "forms/choices.h"
#include "forms/list_editor.h"
#include "forms/numbers.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include "runtime/window/number_field.h"
#include <QApplication>
#include <QCheckBox>
#include <QFormLayout>

namespace {

constexpr char settled[] = "not isnull(bh)";

// clang-format off
const definition tickets = grid("w_repair_bill.dw_1", R"(
        SELECT r.id, r.khmc, tel, item, fault, quote, r.rq, bh, ready_money, NULL AS listed_tel
        FROM repair r LEFT JOIN bill b ON b.id = r.bill_id
        WHERE (:all OR bill_id IS NULL) AND r.cac_name = :cac_name ORDER BY r.rq, r.id)")
    .column("khmc", "客户名称").list("dw_clientml_flag").list_arguments({"客户"}).locked(settled).width(230)
    .column("tel", "电话").editable().locked(settled).width(110)
    .column("item", "维修物品").editable().locked(settled).width(140)
    .column("fault", "故障").editable().locked(settled).width(190)
    .column("quote", "报价", amount_format).editable().locked(settled).width(84).total()
    .column("rq", "日期", date_format).editable().locked(settled).width(92)
    .column("ready_money", "实收金额", amount_format).width(84).total()
    .column("bh", "收款单编号").width(120)
    .updates("repair");

const list_kind repairs{
    .title = "维修业务", .rows = tickets,
    .hint = "提示：用【增加】登记维修并填写报价，取机时用【结算】收款。已结算的记录在删除其收款单之前不能修改。"};
// clang-format on

/// Asks what the customer pays, and into which account.
class w_repair_settle : public QDialog {
public:
    w_repair_settle(const QString &ticket, const number &quote);

    number_field paid;
    drop_down account;

private:
    void keyPressEvent(QKeyEvent *event) override;
    void confirm();
    hint_line hint{"提示：实收金额小于报价时，差额部分计入应收款。"};
};

w_repair_settle::w_repair_settle(const QString &ticket, const number &quote) : QDialog(QApplication::activeWindow())
{
    setWindowTitle("维修结算");
    paid.set_value(round(quote, 2));
    paid.selectAll();
    account.set_items(names::accounts());
    account.set_text(usual_account());
    auto *named = new QLabel(ticket);
    named->setTextFormat(Qt::PlainText);

    auto *all = new QFormLayout(this);
    all->setSpacing(10);
    all->setLabelAlignment(Qt::AlignRight);
    all->addRow("维修", named);
    all->addRow("报价", new QLabel(formatted(quote, amount_format)));
    all->addRow("实收金额(&P)", &paid);
    all->addRow("资金帐户(&Z)", &account);
    all->addRow(&hint);
    all->addRow(
        button_row({}, {main_button("保存(&S)", [this] { confirm(); }), button("取消(&C)", [this] { reject(); })}));
    hint.setWordWrap(false);
    all->setSizeConstraint(QLayout::SetFixedSize);
}

// Enter walks the fields, as in all windows; a dialog would save at once.
void w_repair_settle::keyPressEvent(QKeyEvent *event)
{
    if (is_enter(*event))
        focusNextChild();
    else
        QDialog::keyPressEvent(event);
}

void w_repair_settle::confirm()
{
    if (!take_typed(*this))
        return;
    if (!account.text().isEmpty())
        return accept();
    message_box("提示", "帐户不能空缺!");
    account.setFocus();
}

class w_repair_bill : public list_editor {
public:
    w_repair_bill();

private:
    void read() override;
    void fill_new_row(int row) override { rows.set(row, "rq", QDateTime::currentDateTime()); }
    void remove() override;
    void changeEvent(QEvent *event) override;

    bool is_outdated() const;
    bool is_open_ticket(int row); // says so when it is settled
    void switch_list();
    void fill_in_telephone(int row, const QString &column);
    void settle();

    QCheckBox cbx_all{"包括已结算的记录(&Q)"};
};

const register_window<w_repair_bill> registered("w_repair_bill");

w_repair_bill::w_repair_bill() : list_editor(repairs)
{
    lay_out({.above = button_row({&cbx_all}, {}), .actions = {button("结算(&J)", [this] { settle(); })}});
    connect(&cbx_all, &QCheckBox::clicked, this, &w_repair_bill::switch_list);
    connect(&rows, &datawindow::item_changed, this, &w_repair_bill::fill_in_telephone);
}

// The selected ticket stays selected.
void w_repair_bill::read()
{
    const value id = rows.get(rows.current_row(), "id");
    rows.retrieve(int(cbx_all.isChecked()));
    if (!id.is_null())
        rows.go_to(std::max(0, rows.find_row("id = " + id.text())));
}

void w_repair_bill::switch_list()
{
    if (take_typed() && may_close())
        read();
    else
        cbx_all.toggle();
    rows.setFocus();
}

// Receipts are changed and deleted in other windows, so the list is checked whenever the operator comes back to it.
void w_repair_bill::changeEvent(QEvent *event)
{
    list_editor::changeEvent(event);
    if (event->type() != QEvent::ActivationChange || !isActiveWindow() || !is_outdated())
        return;
    if (take_typed() && !rows.changes())
        read();
}

bool w_repair_bill::is_outdated() const
{
    datastore stored(tickets);
    if (stored.retrieve(int(cbx_all.isChecked())) != rows.row_count())
        return true;
    for (int row = 0; row < stored.row_count(); ++row)
        for (const char *column : {"id", "khmc", "bh", "ready_money"})
            if (stored.get(row, column) != rows.get(row, column))
                return true;
    return false;
}

// A number that came with the customer before is replaced; one that was typed stays.
void w_repair_bill::fill_in_telephone(int row, const QString &column)
{
    const value tel = rows.get(row, "tel");
    if (column != "khmc" || (!tel.is_blank() && tel != rows.get(row, "listed_tel")))
        return;
    const value listed = telephone_of(rows.text(row, column));
    rows.set(row, "tel", listed);
    rows.set(row, "listed_tel", listed);
}

bool w_repair_bill::is_open_ticket(int row)
{
    const value bh = rows.get(row, "bh");
    if (!bh.is_null())
        message_box("提示", QString("该记录已结算，收款单编号 %1。").arg(bh.text()));
    return row >= 0 && bh.is_null();
}

void w_repair_bill::remove()
{
    if (is_open_ticket(rows.current_row()))
        list_editor::remove();
}

void w_repair_bill::settle()
{
    if (!take_typed() || !is_open_ticket(rows.current_row()))
        return;
    const int row = rows.current_row();
    if (rows.get(row, "quote").is_null())
        return message_box("提示", "请先填写报价!");
    if (save() != save_outcome::saved)
        return;
    const value id = rows.get(row, "id"); // the list may be read again once the dialog is gone
    w_repair_settle asked(rows.text(row, "khmc") + "  " + rows.text(row, "item"), rows.num(row, "quote"));
    if (run_dialog(asked) != QDialog::Accepted)
        return read(); // no cell is current then, or an amount that is typed on would replace what stands there
    const QString bh = next_free_number();
    bill_header receipt;
    const auto book = [&] { receipt = settle_repair(id, bh, asked.paid.value().or_zero(), asked.account.text()); };
    if (bh.isEmpty() || !commits(book))
        return;
    read();
    show_hint(QString("已结算，收款单编号 %1。").arg(bh));
    tell_what_was_posted(receipt);
}

}
