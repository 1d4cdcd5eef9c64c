#include "forms/bill_window.h"

#include "core/bills/f_amount_words.h"
#include "core/directories/names.h"
#include "core/session/session.h"
#include "forms/bill_hints.h"
#include "forms/choices.h"
#include "forms/f_save_text.h"
#include "forms/numbers.h"
#include "forms/pick.h"
#include "runtime/window/wait.h"
#include <QApplication>
#include <QScopeGuard>

register_bill::register_bill(const bill_kind &kind, void (*set_up)(bill_window &))
{
    register_kind(kind);
    for (const char *name : {kind.new_window, kind.edit_window})
        if (name)
            register_window_class(name, [&kind, set_up] {
                auto *made = new bill_window(kind);
                if (set_up)
                    set_up(*made);
                return made;
            });
}

bill_window::bill_window(const bill_kind &kind) : window(kind.title), kind(kind)
{
    for (const line_kind &each : kind.lines) {
        grids.push_back(std::make_unique<datawindow>(each.grid));
        grids.back()->waits = kind.fixed_number; // opened to add lines, as a list is
        connect_grid(grids.size() - 1);
    }
    lay_out();
    connect_header();
}

void bill_window::connect_header()
{
    const auto header_changed = [this] {
        unsaved |= !is_new();
        given_up = false;
    };
    party.keeps_name = true;
    // The same name typed again is going on with the bill too, but commits nothing.
    connect(party.lineEdit(), &QLineEdit::textEdited, this, [this] { given_up = false; });
    // Typed or chosen, it is the first entry, and he passes the date next.
    connect(party.lineEdit(), &QLineEdit::textEdited, this, &bill_window::propose_today);
    connect(&party, &QComboBox::activated, this, &bill_window::propose_today);
    connect(&party, &drop_down::entered, this, [this] { show_hint(column_hint(kind.lines.front(), "")); });
    connect(&party, &drop_down::committed, this, [this](const QString &, bool by_enter) { party_entered(by_enter); });
    for (drop_down *field : {&party, &operator_name, &handler, &account})
        connect(field, &drop_down::committed, this, header_changed);
    connect(&date, &uo_comctl_datetime::datetimechanged, this, header_changed);
    connect(&memo, &QLineEdit::textEdited, this, header_changed);
    connect(&paid, &QLineEdit::textEdited, this, header_changed);
    connect(&paid, &line_edit::entered, this, [this] { show_hint(kind.money->hint); });

    connect(&save_button, &QPushButton::clicked, this, [this] {
        if (save() == save_outcome::saved)
            close();
    });
    connect(&close_button, &QPushButton::clicked, this, &QWidget::close);
}

void bill_window::connect_grid(size_t grid)
{
    datawindow *shown = &lines(grid);
    shown->tab_ends_row = true;
    connect(qApp, &QApplication::focusChanged, shown, [this, grid, shown](QWidget *, QWidget *now) {
        if (shown->isAncestorOf(now))
            current_grid = grid;
        else if (now && now->window() == this)
            shown->waits = kind.fixed_number; // a deletion counts until he leaves the lines
    });
    connect(shown, &datawindow::item_changed, this,
            [this, grid](int row, const QString &column) { line_entered(grid, row, column); });
    connect(shown, &datawindow::item_retyped, this, [this, grid](int row, const QString &column) {
        line_retyped(line(grid, row), column);
        show_total();
    });
    connect(shown, &datawindow::enter_pressed, this, [this, grid](int row, const QString &column) {
        if (column == "spmc")
            find_product(grid, row);
    });
    connect(shown, &datawindow::end_passed, this, [this, grid](bool by_tab) {
        if (by_tab)
            append_line(grid);
    });
    const auto explain = [this, grid](int, const QString &column) {
        if (!column.isEmpty())
            show_hint(column_hint(kind.lines[grid], column));
    };
    connect(shown, &datawindow::pointed_at, this, explain);
    connect(shown, &datawindow::cell_entered, this, explain);
    connect(shown, &datawindow::row_entered, &tip, &QWidget::hide);
    connect(shown, &datawindow::clicked, this, [this, grid](int row) {
        current_grid = grid;
        show_tip(grid, row);
    });
    connect(shown, &datawindow::double_clicked, this,
            [this, grid](int row, const QString &column) { look_up(grid, row, column); });
}

void bill_window::show_hint(const QString &text)
{
    if (!text.isEmpty())
        hint.setText(text);
}

// Beginning and opening

void bill_window::fill_lists()
{
    if (kind.party)
        party.set_items(names::parties_of_kind(kind.party->list));
    account.set_items(names::accounts());
    const QStringList operators = names::operators();
    operator_name.set_items(operators);
    handler.set_items(operators);
    for (const auto &grid : grids)
        grid->refresh_lists();
}

void bill_window::load(const QString &bh)
{
    unsaved = false;
    if (const QString refusal = kind.refusal ? kind.refusal() : QString(); !refusal.isEmpty()) {
        message_box("", refusal, message_icon::exclamation);
        close();
        return;
    }
    // Where a kind has one window for new bills and one for saved ones, each keeps to its task: they need other rights.
    const bool edits = class_name() == kind.edit_window, begins = class_name() == kind.new_window;
    date.of_setdatetime(QDateTime::currentDateTime());
    show_header({.itemmc = kind.money ? usual_account() : "",
                 .empname = gstr_login.operator_name,
                 .ywy = gstr_login.operator_name});
    const bool is_new_bill = !kind.fixed_number && begins && (!edits || bh.isEmpty());
    if (!(is_new_bill ? begin_bill() : open_bill(kind.fixed_number ? kind.fixed_number : bh)))
        close();
}

// Whoever has given it up means a new bill. What he types next would be booked to the party before.
void bill_window::reopen(const QString &)
{
    if (!given_up || !take_typed())
        return;
    if (given_up && !has_entered_lines()) // what he was typing may have shown that he has gone on
        begin_bill();
}

void bill_window::show_header(const bill_header &bill)
{
    is_bh = bill.bh;
    revision = bill.revision;
    saved_at = is_new() ? QDateTime() : bill.rq;
    bill_number.setText(kind.fixed_number ? "" : "单据编号： " + bill.bh);
    if (bill.rq.isValid())
        date.of_setdatetime(bill.rq);
    date.ue_checknow(); // or Enter in the field would announce this date as a change
    party.set_text(bill.khmc);
    account.set_text(bill.itemmc);
    memo.setText(bill.demo);
    operator_name.set_text(bill.empname);
    handler.set_text(bill.ywy);
    paid.set_value(abs(bill.settled));
    show_total();
    show_hint(column_hint(kind.lines.front(), ""));
    current_grid = 0;
    unsaved = given_up = false;
}

// Account and persons stay as they were on the bill before, and so does a date that was chosen.
bool bill_window::begin_bill()
{
    const QString bh = next_free_number();
    if (bh.isEmpty())
        return false;
    for (const auto &grid : grids)
        grid->reset();
    date.follow_today();
    show_header({.bh = bh, .itemmc = account.text(), .empname = operator_name.text(), .ywy = handler.text()});
    fill_lists();
    (kind.party ? static_cast<QWidget &>(party) : date).setFocus(Qt::TabFocusReason);
    emit bill_begun();
    return true;
}

bool bill_window::open_bill(const QString &bh)
{
    std::optional<bill_header> bill = load_bill(kind, bh, stores());
    if (!bill) {
        message_box("提示", QString("没有编号为 %1 的%2。").arg(bh, kind.title));
        return false;
    }
    if (kind.editor == editor_role::as_operator)
        bill->empname = gstr_login.operator_name;
    if (kind.editor == editor_role::as_handler)
        bill->ywy = gstr_login.operator_name;
    show_header(*bill);
    fill_lists();
    return true;
}

// A saved bill keeps its time for as long as it keeps its day. The time orders the lots: a corrected purchase must
// not overtake a later price adjustment, nor the opening stock the first purchases.
QDateTime bill_window::moment() const
{
    if (saved_at.date() == date.date())
        return saved_at;
    return kind.moment_on ? kind.moment_on(date.date()) : date.moment();
}

// Lines

bill_line bill_window::line(size_t grid, int row)
{
    return {kind.lines.at(grid), lines(grid), row, party.text(), is_bh, moment()};
}

line_grids bill_window::stores() const
{
    line_grids all;
    for (const auto &grid : grids)
        all.push_back(grid.get());
    return all;
}

bool bill_window::has_entered_lines()
{
    for (size_t grid = 0; grid < grids.size(); ++grid)
        for (int row = 0; row < lines(grid).row_count(); ++row)
            if (!is_untouched(line(grid, row)) || !lines(grid).get(row, "spmc").is_blank())
                return true;
    return false;
}

void bill_window::append_line(size_t grid)
{
    if (!take_typed() || (kind.party && !party_given(kind.party->refusal_at_line)))
        return;
    const int row = add_line(kind.lines[grid], lines(grid));
    if (!is_new()) // the saved line's cost is that of its own day
        renew_cost(line(grid, row));
    lines_changed();
    lines(grid).go_to(row, "spmc");
    lines(grid).setFocus(Qt::TabFocusReason);
    show_hint(column_hint(kind.lines[grid], ""));
}

void bill_window::delete_line()
{
    datawindow &grid = lines(current_grid);
    if (grid.current_row() < 0)
        return;
    grid.waits = true; // what is typed next is meant for none of the lines that are left
    kind.lines[current_grid].remove(line(current_grid, grid.current_row()));
    lines_changed();
    grid.setFocus(Qt::OtherFocusReason); // first, or pinyin without a chosen word would come into the line that is left
    if (const int row = grid.current_row(); row >= 0 && is_untouched(line(current_grid, row))) // another one too many
        grid.go_to(row, "spmc");
}

void bill_window::propose_today()
{
    if (!saved_at.isValid() && !unsaved)
        date.follow_today();
}

void bill_window::lines_changed()
{
    propose_today();
    unsaved = true;
    show_total();
}

void bill_window::line_entered(size_t grid, int row, const QString &column)
{
    const bool known = line_changed(line(grid, row), column);
    if (column == "splb")
        offer_products_of(lines(grid), lines(grid).text(row, column));
    lines_changed();
    if (!known)
        tip.hide();
    else if (column == "spmc" || column == "spbh")
        show_tip(grid, row);
}

void bill_window::take_choice(size_t grid, int row, const QString &column, const value &chosen)
{
    if (chosen.is_null())
        return;
    lines(grid).set(row, column, chosen);
    line_entered(grid, row, column);
}

void bill_window::find_product(size_t grid, int row)
{
    if (!lines(grid).is_unsaved(row, "spmc")) // its product may have left the catalogue since
        return;
    // Null means that no name was ever typed: no list opens. A name that was emptied offers all products.
    const value typed = lines(grid).get(row, "spmc");
    if (!typed.is_null() && !product_exists(typed.text()))
        take_choice(grid, row, "spmc", pick_product(typed.text()));
}

void bill_window::look_up(size_t grid, int row, const QString &column)
{
    for (const cell_look_up &list : kind.lines[grid].look_ups)
        if (row >= 0 && column == list.column)
            take_choice(grid, row, list.into ? list.into : list.column, list.pick(lines(grid).text(row, "spmc")));
}

void bill_window::show_tip(size_t grid, int row)
{
    if (!kind.lines[grid].tip || row < 0)
        return;
    if (lines(grid).text(row, "spmc").isEmpty())
        tip.hide();
    else
        tip.tell(kind.lines[grid].tip(line(grid, row)));
}

void bill_window::show_total()
{
    const number sum = total_of(kind, stores());
    total.setText(formatted(kind.sign() < 0 ? abs(sum) : sum, amount_format));
}

// The party

bool bill_window::party_given(const char *refusal, message_icon icon)
{
    if (!refusal || !party.text().isEmpty())
        return true;
    message_box("", refusal, icon);
    party.setFocus(Qt::TabFocusReason);
    return false;
}

void bill_window::party_entered(bool by_enter)
{
    tip.hide(); // a deposit that it tells is that of the party before
    const bool left_out = party.text().isEmpty() && !kind.party->refusal_at_line;
    if (by_enter && !left_out && !party_exists(party.text()))
        if (const value chosen = pick_client(party.text()); !chosen.is_null())
            party.set_text(chosen.text());
    if (kind.party_entered)
        memo.setText(kind.party_entered(memo.text(), party.text()));
}

// Saving

// Only the first grid must have lines.
bool bill_window::is_complete()
{
    for (size_t grid = 0; grid < grids.size(); ++grid)
        if ((grid == 0 || lines(grid).row_count()) && f_save_text(class_name(), lines(grid), party.text()) != "yes")
            return false;
    return true;
}

bill_header bill_window::header() const
{
    const number sum = total_of(kind, stores());
    return {.bh = is_bh,
            .rq = moment(),
            .khmc = party.text(),
            .total = sum,
            .settled = settled_as(kind, sum, paid.value().or_zero()),
            .itemmc = account.text(),
            .empname = operator_name.text(),
            .ywy = handler.text(),
            .demo = memo.text(),
            .money_char = f_amount_words(sum),
            .revision = revision};
}

save_outcome bill_window::save()
{
    if (!take_typed() || (kind.party && !party_given(kind.party->refusal_at_save, message_icon::information)))
        return save_outcome::refused;
    if (kind.money && account.text().trimmed().isEmpty()) // no money goes to an account without a name
        account.set_text(usual_account());
    if (!confirms_save())
        return save_outcome::refused;
    const bill_header bill = header();
    if (!is_complete() || !write(bill))
        return save_outcome::refused;
    unsaved = false;
    tell_difference(bill);
    if (const char *question = is_new() ? kind.print_question : kind.reprint_question; question && ask("", question))
        open_dialog("w_printchoose", class_name());
    if (!is_new() || !kind.next_question || !ask("", kind.next_question, message_icon::exclamation))
        return save_outcome::saved;
    return begin_bill() ? save_outcome::next_record : save_outcome::saved;
}

bool bill_window::write(const bill_header &bill)
{
    const auto save_while_waiting = [&] {
        const w_tipsabc wait("正在保存,请稍候.....");
        const QScopeGuard before_any_message([this] { show_total(); }); // a refused save may renew the lines
        save_bill(kind, bill, stores());
    };
    return saves(save_while_waiting, "错误信息", failure_icon);
}

void bill_window::tell_difference(const bill_header &bill)
{
    const number open = (bill.total - bill.settled) * kind.sign();
    if (!kind.money || open == 0)
        return;
    if (const char *notice = open > 0 ? kind.money->open_notice : kind.money->surplus_notice)
        message_box(kind.money->notice_title, notice, message_icon::exclamation);
}

void bill_window::renamed(const QStringList &columns, const QString &from, const QString &to)
{
    for (const auto &[column, field] : {std::pair{"khmc", &party}, {"itemmc", &account}})
        if (columns.contains(column) && field->name() == from)
            field->set_text(to);
    for (const auto &grid : grids) {
        grid->accept_text();
        for (const QString &column : columns)
            for (int row = 0; grid->column(column) >= 0 && row < grid->row_count(); ++row)
                if (column != "spmc" && grid->text(row, column) == from) // a product is looked up again by its id
                    grid->set(row, column, to);
    }
    fill_lists();
}

bool bill_window::may_close()
{
    // Escape takes back the customer that was just named, not the bill.
    given_up = closes_by_escape && is_new() && !party.text().isEmpty();
    return !(unsaved || given_up) || may_close_unsaved(unsaved_title, unsaved_bill_question, [this] { return save(); });
}
