#include "forms/bill_window.h"

#include "core/bills/bill_lines.h"
#include "core/bills/f_amount_words.h"
#include "core/bills/numbers.h"
#include "core/bills/save_bill.h"
#include "core/session/session.h"
#include "forms/f_save_text.h"
#include "forms/hints.h"
#include "forms/pick.h"
#include "forms/uo_grid_tooltip.h"
#include "runtime/window/controls.h"
#include "runtime/window/wait.h"
#include <QGridLayout>

bill_window::bill_window(const bill_kind &kind) : window(kind.title), dw_1(kind.grid), kind(kind)
{
    lay_out();
    connect_fields();
}

// Layout

static QLabel *label(const QString &text, QWidget *of)
{
    QLabel *made = label_of(of, text);
    made->setObjectName("quiet");
    made->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return made;
}

void bill_window::lay_out()
{
    auto *title = new QLabel(kind.title);
    title->setObjectName("title");
    st_4.setObjectName("quiet");
    auto *top = new QHBoxLayout;
    top->addWidget(title);
    top->addStretch();
    top->addWidget(&st_4);

    auto *fields = new QGridLayout;
    fields->setHorizontalSpacing(10);
    const std::tuple<int, int, const char *, QWidget *> places[] = {
        {0, 0, kind.is_customer() ? "客户名称(&K)" : "供货商(&K)", &ddlb_1},
        {0, 2, "日期(&R)", &uo_1},
        {0, 4, "资金帐户(&Z)", &ddlb_4},
        {1, 0, "备注(&B)", &sle_2},
        {1, 2, "操作员", &ddlb_2},
        {1, 4, "经办人", &ddlb_3}};
    for (const auto &[row, column, text, field] : places) {
        fields->addWidget(label(text, field), row, column);
        fields->addWidget(field, row, column + 1);
    }
    fields->setColumnStretch(1, 3);
    fields->setColumnStretch(3, 2);
    fields->setColumnStretch(5, 2);

    st_10.setObjectName("total");
    st_2.setText(general_hint);
    st_2.setMinimumHeight(36);
    sle_1.setAlignment(Qt::AlignRight);
    sle_1.setFixedWidth(110);
    cb_3.setProperty("main", true);
    const std::pair<QPushButton *, const char *> captions[] = {{&cb_1, "增加一行(&A)"},
                                                               {&cb_2, "删除一行(&D)"},
                                                               {&cb_5, "客户往来(&H)"},
                                                               {&cb_3, "保存(&S)"},
                                                               {&cb_4, "关闭(&C)"}};
    for (const auto &[button, caption] : captions)
        button->setText(caption);
    auto *actions = new QHBoxLayout;
    actions->setSpacing(12);
    actions->addWidget(&cb_1);
    actions->addWidget(&cb_2);
    if (kind.is_customer())
        actions->addWidget(&cb_5);
    actions->addStretch();
    actions->addWidget(label("合计", nullptr));
    actions->addWidget(&st_10);
    actions->addSpacing(16);
    actions->addWidget(label(QString(kind.settled) + "(&P)", &sle_1));
    actions->addWidget(&sle_1);
    actions->addSpacing(16);
    actions->addWidget(&cb_3);
    actions->addWidget(&cb_4);

    auto *all = new QVBoxLayout(this);
    all->setContentsMargins(18, 14, 18, 14);
    all->setSpacing(12);
    all->addLayout(top);
    all->addLayout(fields);
    all->addWidget(&dw_1, 1);
    all->addWidget(&st_2);
    all->addLayout(actions);

    // In the order in which a bill is written: lines, money, save.
    QWidget *order[] = {&ddlb_1, &uo_1, &ddlb_4, &sle_2, &ddlb_2, &ddlb_3, &dw_1, &sle_1, &cb_3, &cb_4, &cb_1, &cb_2};
    for (size_t at = 1; at < std::size(order); ++at)
        setTabOrder(order[at - 1], order[at]);
}

void bill_window::connect_fields()
{
    const auto say = [this](const QString &hint) {
        if (!hint.isEmpty())
            st_2.setText(hint);
    };
    const auto header_changed = [this] { unsaved |= !is_new; };
    connect(&ddlb_1, &drop_down::entered, this, [say] { say(general_hint); });
    connect(&ddlb_1, &drop_down::committed, this, [this](const QString &, bool by_enter) { party_entered(by_enter); });
    for (drop_down *field : {&ddlb_1, &ddlb_2, &ddlb_3, &ddlb_4})
        connect(field, &drop_down::committed, this, header_changed);
    connect(&uo_1, &uo_comctl_datetime::datetimechanged, this, header_changed);
    connect(&sle_2, &QLineEdit::textEdited, this, header_changed);
    connect(&sle_1, &QLineEdit::textEdited, this, header_changed);
    connect(&sle_1, &line_edit::entered, this, &bill_window::settle);

    const bool chooses_price = kind.sign < 0;
    connect(&dw_1, &datawindow::item_changed, this, &bill_window::line_entered);
    connect(&dw_1, &datawindow::enter_pressed, this, &bill_window::find_product);
    connect(&dw_1, &datawindow::end_passed, this, [this](bool by_tab) {
        if (by_tab)
            take_line();
    });
    connect(&dw_1, &datawindow::pointed_at, this,
            [say, chooses_price](int, const QString &column) { say(column_hint(column, chooses_price)); });
    connect(&dw_1, &datawindow::cell_entered, this,
            [say, chooses_price](int, const QString &column) { say(column_hint(column, chooses_price)); });
    uo_grid_tooltip::attach(dw_1);
    connect(&dw_1, &datawindow::double_clicked, this, &bill_window::cell_double_clicked);

    connect(&cb_1, &QPushButton::clicked, this, &bill_window::take_line);
    connect(&cb_2, &QPushButton::clicked, this, &bill_window::drop_line);
    connect(&cb_5, &QPushButton::clicked, this, [this] {
        if (party_given("先选择客户名称!", message_icon::exclamation))
            show_client_history(ddlb_1.text());
    });
    connect(&cb_3, &QPushButton::clicked, this, [this] {
        if (save() == outcome::saved)
            close();
    });
    connect(&cb_4, &QPushButton::clicked, this, &QWidget::close);
}

// Beginning and opening

static QStringList names(const char *definition_name, const char *column, const std::vector<value> &arguments = {})
{
    datastore rows(definition_name);
    QStringList all;
    for (int row = 0, count = rows.retrieve_with(arguments); row < count; ++row)
        all.append(rows.text(row, column));
    return all;
}

void bill_window::fill_lists()
{
    ddlb_1.set_items(names("dw_clientml_flag", "khmc", {kind.party}));
    ddlb_4.set_items(names("dw_itemmode_temp", "itemmc"));
    const QStringList operators = names("dw_emp_zt", "empname");
    ddlb_2.set_items(operators);
    ddlb_3.set_items(operators);
}

void bill_window::load(const QString &bh)
{
    fill_lists();
    is_new = bh.isEmpty();
    if (is_new) {
        ddlb_2.set_text(gstr_login.operator_name);
        ddlb_3.set_text(gstr_login.operator_name);
        ddlb_4.set_text("现金");
        if (!begin_bill())
            close();
    } else {
        open_bill(bh);
    }
}

bool bill_window::begin_bill()
{
    is_bh = f_fph();
    if (is_bh != "full" && bill_exists(is_bh)) {
        message_box("", "检测到新增单据编号已经存在！！\r请不要修改电脑日期来录入单据！", message_icon::exclamation);
        is_bh = "full";
    }
    st_4.setText("单据编号： " + is_bh);
    ddlb_1.set_text("");
    sle_2.clear();
    sle_1.setText("0");
    st_10.setText("0.00");
    dw_1.reset();
    dw_1.refresh_lists();
    unsaved = false;
    ddlb_1.setFocus(Qt::TabFocusReason);
    return is_bh != "full";
}

void bill_window::open_bill(const QString &bh)
{
    const auto bill = SQLCA.first("SELECT rq, khmc, ready_money, itemmc, empname, ywy, demo FROM bill "
                                  "WHERE bh = ? AND cac_name = :cac_name",
                                  bh);
    if (!bill) {
        message_box("提示", "单据 " + bh + " 已不存在。");
        unsaved = false;
        close();
        return;
    }
    is_bh = bh;
    st_4.setText("单据编号： " + bh);
    dw_1.retrieve(bh);
    uo_1.of_setdatetime((*bill)["rq"].moment());
    ddlb_1.set_text((*bill)["khmc"].text());
    ddlb_4.set_text((*bill)["itemmc"].text());
    sle_2.setText((*bill)["demo"].text());
    ddlb_2.set_text(kind.editor_is_operator ? gstr_login.operator_name : (*bill)["empname"].text());
    ddlb_3.set_text(kind.is_customer() ? gstr_login.operator_name : (*bill)["ywy"].text());
    show_total();
    sle_1.setText(abs((*bill)["ready_money"].num().or_zero()).text());
    unsaved = false;
}

// Lines

bool bill_window::party_given(const QString &refusal, message_icon icon)
{
    if (!ddlb_1.text().isEmpty())
        return true;
    message_box("", refusal, icon);
    ddlb_1.setFocus(Qt::TabFocusReason);
    return false;
}

void bill_window::take_line()
{
    if (!party_given(kind.party_missing, message_icon::exclamation))
        return;
    dw_1.accept_text();
    const int row = add_line(kind, dw_1);
    unsaved = true;
    show_total();
    dw_1.go_to(row, "spmc");
    dw_1.setFocus(Qt::TabFocusReason);
    st_2.setText(general_hint);
}

void bill_window::drop_line()
{
    if (dw_1.current_row() < 0)
        return;
    dw_1.delete_row(dw_1.current_row());
    unsaved = true;
    show_total();
    dw_1.setFocus(Qt::OtherFocusReason);
}

void bill_window::line_entered(int row, const QString &column)
{
    unsaved = true;
    if (column == "splb") {
        const QString category = dw_1.text(row, column);
        dw_1.list("spmc").filter(category.isEmpty() || category == "--" ? "" : "splb = " + quoted(category));
    }
    line_changed(kind, dw_1, row, column, ddlb_1.text());
    show_total();
}

void bill_window::find_product(int row, const QString &column)
{
    // A name that was emptied looks for all products, one never typed for none.
    const value typed = dw_1.get(row, "spmc");
    if (column != "spmc" || typed.is_null()
        || SQLCA.get("SELECT count(*) FROM product WHERE spmc = ? AND cac_name = :cac_name", typed).integer())
        return;
    if (const value chosen = pick_product(typed.text()); !chosen.is_null()) {
        dw_1.set(row, "spmc", chosen);
        line_entered(row, "spmc");
    }
}

void bill_window::cell_double_clicked(int row, const QString &column)
{
    const auto pick = column == "sptm"                                          ? pick_barcode
                      : column == "spsj"                                        ? pick_sale_price
                      : column == "xscb" || (column == "spjj" && kind.sign < 0) ? pick_purchase_price
                                                                                : nullptr;
    if (row < 0 || !pick)
        return;
    const value chosen = pick(dw_1.text(row, "spmc"));
    if (chosen.is_null())
        return;
    dw_1.set(row, column, chosen);
    line_entered(row, column);
}

void bill_window::show_total()
{
    const number total = total_of(kind, dw_1);
    st_10.setText((kind.sign < 0 ? abs(total) : total).text());
}

// Party and money

void bill_window::party_entered(bool by_enter)
{
    const bool known =
        SQLCA.get("SELECT count(*) FROM party WHERE khmc = ? AND cac_name = :cac_name", ddlb_1.text()).integer();
    if (by_enter && !known)
        if (const value chosen = pick_client(ddlb_1.text()); !chosen.is_null())
            ddlb_1.set_text(chosen.text());
    if (kind.notes_debt)
        sle_2.setText(with_debt_note(sle_2.text(), debt_note::before_bill, receivable_of(ddlb_1.text())));
    st_2.setText(general_hint);
}

void bill_window::settle()
{
    dw_1.accept_text();
    show_total();
    sle_1.setText("0");
    sle_1.selectAll();
    st_2.setText(kind.settled_hint);
}

// Saving

bill_window::outcome bill_window::save()
{
    if (!party_given(kind.missing_party_at_save(), message_icon::information))
        return outcome::refused;
    dw_1.accept_text();
    if (!ask("", "是否确认保存单据?", message_icon::exclamation))
        return outcome::declined;
    if (f_save_text(class_name(), dw_1, ddlb_1.text()) != "yes" || !write())
        return outcome::refused;
    unsaved = false;
    tell_difference();
    if (ask("", is_new ? kind.print_question : kind.reprint_question))
        open_dialog("w_printchoose", class_name());
    if (!is_new || !ask("", "是否继续录入新单据?", message_icon::exclamation))
        return outcome::saved;
    return begin_bill() ? outcome::next_bill : outcome::saved;
}

bool bill_window::write()
{
    const number total = total_of(kind, dw_1);
    const bill_header bill{
        .bh = is_bh,
        .rq = uo_1.moment(),
        .khmc = ddlb_1.text(),
        .total = total,
        .settled = settled_as(kind, total, number::parse(sle_1.text())),
        .itemmc = ddlb_4.text(),
        .empname = ddlb_2.text(),
        .ywy = ddlb_3.text(),
        .demo = sle_2.text(),
        .money_char = f_amount_words(total),
        .khattr = SQLCA.get("SELECT address FROM party WHERE khmc = ? AND cac_name = :cac_name", ddlb_1.text()).text()};
    try {
        const w_tipsabc wait("正在保存,请稍候.....");
        save_bill(kind, bill, dw_1, is_new);
        return true;
    } catch (const database_error &error) {
        message_box("错误信息", "保存失败!", kind.is_customer() ? message_icon::exclamation : message_icon::stop,
                    error.text());
        return false;
    }
}

void bill_window::tell_difference()
{
    const number total = total_of(kind, dw_1);
    const number open = (total - settled_as(kind, total, number::parse(sle_1.text()))) * kind.sign;
    if (open != 0)
        message_box(kind.notice_title, open > 0 ? kind.open_notice : kind.surplus_notice, message_icon::exclamation);
}

bool bill_window::may_close()
{
    dw_1.accept_text();
    if (!unsaved || !ask("", "正在编辑的单据尚未保存，是否保存?", message_icon::exclamation))
        return true;
    const outcome result = save();
    return result == outcome::saved || result == outcome::declined;
}
