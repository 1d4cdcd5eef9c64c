// What the money accounts held, and what was owed either way, on the day when the books were opened.
#include "core/bills/f_amount_words.h"
#include "core/directories/names.h"
#include "core/session/session.h"
#include "forms/list_editor.h"
#include "forms/list_output.h"
#include "forms/pick.h"
#include "runtime/window/controls.h"
#include "runtime/window/date_picker.h"
#include <QApplication>
#include <QKeyEvent>

namespace {

list_kind opening_list(const char *title, const definition &rows, const char *hint)
{
    return {.title = title,
            .rows = rows,
            .hint = hint,
            .confirms_save = true,
            .closes_after_save = true,
            .unsaved_question = unsaved_bill_question};
}

/// All rows carry the one opening date: a row without a date would fall out of every period.
class opening_editor : public list_editor {
protected:
    explicit opening_editor(const list_kind &kind);

    void lay_out(const QList<QWidget *> &outputs = {});
    void read() override;
    void fill_new_row(int row) override;
    /// Sets what follows from a stored row, and lists its name.
    virtual void complete(datastore &stored, int row) = 0;

    uo_comctl_datetime opening_date;

private:
    void after_save() override;
    void keyPressEvent(QKeyEvent *event) override;
    void date_rows();

    QDate day_read;
};

opening_editor::opening_editor(const list_kind &kind) : list_editor(kind)
{
    opening_date.setMinimumWidth(130);
    connect(&opening_date, &uo_comctl_datetime::datetimechanged, this,
            &opening_editor::date_rows); // so that closing asks
    connect(&rows, &datawindow::item_changed, this, [this](int row, const QString &column) {
        if (column == "account_rec" || column == "ready_money") // whole cents, as they are shown and paid
            rows.set(row, column, round(rows.num(row, column), 2));
    });
    connect(&rows, &datawindow::end_passed, this, [this](bool by_tab) {
        if (by_tab)
            add();
    });
}

void opening_editor::lay_out(const QList<QWidget *> &outputs)
{
    QLayout *date = button_row({label_of(&opening_date, "期初日期(&R)"), &opening_date}, {});
    list_editor::lay_out({.above = date, .outputs = outputs});
    rows.ends_at(*save_button);
}

// One Enter too many has left an amount at 0: the number that follows is meant for it.
void opening_editor::keyPressEvent(QKeyEvent *event)
{
    const QString column = rows.current_column(), typed = event->text().left(1);
    const bool left_at_0 = save_button->hasFocus() && !column.isEmpty() && rows.text(rows.current_row(), column) == "0";
    if (!left_at_0 || typed.isEmpty() || !QString("-.0123456789").contains(typed))
        return list_editor::keyPressEvent(event);
    rows.setFocus(Qt::TabFocusReason);
    QApplication::sendEvent(QApplication::focusWidget(), event);
}

void opening_editor::read()
{
    list_editor::read();
    if (const QDateTime stored = rows.get(0, "rq").moment(); stored.isValid())
        opening_date.of_setdatetime(stored);
    const QSignalBlocker no_change(opening_date); // otherwise the first Enter in the field would report one
    opening_date.ue_checknow();
    day_read = opening_date.date();
}

void opening_editor::fill_new_row(int row)
{
    if (row == 0)
        opening_date.follow_today();
    rows.set(row, "rq", opening_date.moment());
    rows.set(row, "ready_money", 0);
    rows.set(row, "empname", gstr_login.operator_name);
    rows.set(row, "ywy", gstr_login.operator_name);
}

// Works on the rows as they are stored by now: the grid's may have been changed or renamed since it read them.
void opening_editor::after_save()
{
    datastore stored(kind.rows);
    stored.retrieve();
    const QDateTime first = stored.get(0, "rq").moment();
    const QDateTime opened = opening_date.date() == day_read && first.isValid() ? first : opening_date.moment();
    for (int row = 0; row < stored.row_count(); ++row) {
        stored.set(row, "rq", opened);
        complete(stored, row);
    }
    stored.save();
}

void opening_editor::date_rows()
{
    const QDateTime opened = opening_date.moment();
    for (int row = 0; row < rows.row_count(); ++row)
        rows.set(row, "rq", opened);
}

// Money accounts

// clang-format off
const definition opening_cash = grid("w_finance_income_setvalue.dw_1", R"(
        SELECT id, itemmc AS bank, account_rec, ready_money, money_char, types, khmc, bh, ywy, empname, rq
        FROM money_journal WHERE bh = '期初现金' AND cac_name = :cac_name ORDER BY +id)")
    .column("bank", "帐户名称").list("dw_itemmode_temp", "itemmc").width(280)
    .column("account_rec", "期初金额", amount_format).editable().width(140).total()
    .column("empname", "操作员").width(140)
    .updates("money_journal");
// clang-format on

constexpr char cash_hint[] = "提示：每个帐户增加一行，填写建账时的余额。新帐户名称直接填写，保存后更新下拉选项表。";

class w_finance_income_setvalue : public opening_editor {
public:
    w_finance_income_setvalue() : opening_editor(opening_list("期初资金", opening_cash, cash_hint)) { lay_out(); }

private:
    void fill_new_row(int row) override
    {
        opening_editor::fill_new_row(row);
        rows.set(row, "bh", "期初现金");
        rows.set(row, "types", "建账金额");
        rows.set(row, "khmc", "建账金额");
        rows.set(row, "account_rec", 0);
    }

    void complete(datastore &stored, int row) override
    {
        const number amount = stored.num(row, "account_rec");
        stored.set(row, "ready_money", amount);
        stored.set(row, "money_char", f_amount_words(amount));
        list_name(directory::money_account, stored.text(row, "bank"));
    }
};

// Receivables and payables

struct debt_kind {
    const char *window, *types, *ledger, *party, *amount_heading, *hint;
};

// clang-format off
constexpr debt_kind receivables{"w_report_cred_temp", "期初应收款", "receivable", "客户", "应收款金额",
    "提示：每个客户增加一行，填写建账时对方的欠款。新名称直接填写；输入关键字后回车可快速查询。"};
constexpr debt_kind payables{"w_report_debt_temp", "期初应付款", "payable", "供货商", "应付款金额",
    "提示：每个供货商增加一行，填写建账时欠对方的金额。新名称直接填写；输入关键字后回车可快速查询。"};

definition_builder debt_grid(const debt_kind &debt)
{
    return grid(QString(debt.window) + ".dw_1", QString(R"(
            SELECT id, khmc, ready_money, types, bh, empname, ywy, rq
            FROM %1 WHERE bh = '%2' AND cac_name = :cac_name ORDER BY +id)").arg(debt.ledger, debt.types))
        .column("khmc", debt.party + QString("名称")).list("dw_clientml_flag").list_arguments({debt.party}).width(320)
        .column("ready_money", debt.amount_heading, amount_format).editable().width(140).total()
        .column("empname", "操作员").width(140)
        .updates(debt.ledger);
}
// clang-format on

const definition receivable_rows = debt_grid(receivables), payable_rows = debt_grid(payables);

template<const debt_kind &debt, const definition &debts>
class opening_debts : public opening_editor {
public:
    opening_debts() : opening_editor(opening_list(debt.types, debts, debt.hint))
    {
        lay_out({button("打印(&P)", [this] { print(); })});
        connect(&rows, &datawindow::enter_pressed, this, &opening_debts::find_party);
    }

private:
    void fill_new_row(int row) override
    {
        opening_editor::fill_new_row(row);
        rows.set(row, "bh", debt.types);
        rows.set(row, "types", debt.types);
    }

    void complete(datastore &stored, int row) override
    {
        list_name(directory::party, stored.text(row, "khmc"), debt.party);
    }

    void find_party(int row, const QString &column)
    {
        const QString typed = rows.text(row, "khmc");
        if (column != "khmc" || typed.isEmpty())
            return;
        if (const value chosen = pick_client(typed); !chosen.is_null() && chosen != value(typed))
            rows.set(row, "khmc", chosen);
    }

    void print()
    {
        if (take_typed())
            preview_list(rows, debt.types, "期初日期：" + opening_date.date().toString(Qt::ISODate));
    }
};

const register_window<w_finance_income_setvalue> cash_registered("w_finance_income_setvalue");
const register_window<opening_debts<receivables, receivable_rows>> receivables_registered(receivables.window);
const register_window<opening_debts<payables, payable_rows>> payables_registered(payables.window);

}
