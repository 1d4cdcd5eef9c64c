#include "forms/record_form.h"

#include "core/session/session.h"
#include "forms/f_save_text.h"
#include "runtime/window/controls.h"
#include "runtime/window/date_picker.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/keys.h"
#include "runtime/window/number_field.h"
#include <QGridLayout>

// Fields

static QWidget *make_field(field_style style)
{
    switch (style) {
    case field_style::text:
        return new QLineEdit;
    case field_style::number:
        return new number_field;
    case field_style::date:
        return new uo_comctl_datetime;
    case field_style::open_list:
    case field_style::closed_list: {
        auto *list = new drop_down;
        list->closed = style == field_style::closed_list;
        return list;
    }
    }
    return nullptr;
}

static void write_field(QWidget *field, const value &held)
{
    if (auto *list = qobject_cast<drop_down *>(field))
        list->set_text(held.text());
    else if (auto *date = qobject_cast<uo_comctl_datetime *>(field))
        date->of_setdatetime(held.moment());
    else if (auto *amount = qobject_cast<number_field *>(field))
        amount->set_value(held.num());
    else if (auto *line = qobject_cast<QLineEdit *>(field))
        line->setText(held.text());
}

static value read_field(QWidget *field)
{
    if (auto *list = qobject_cast<drop_down *>(field))
        return list->text();
    if (auto *date = qobject_cast<uo_comctl_datetime *>(field))
        return date->of_getdatetime();
    if (auto *amount = qobject_cast<number_field *>(field))
        return amount->value();
    return static_cast<QLineEdit *>(field)->text();
}

// The window

record_form::record_form(const form_kind &kind) : window(kind.title), record(kind.row), hint(kind.hint), kind(kind)
{
    lay_out();
}

void record_form::lay_out()
{
    title.setObjectName("title");
    bill_number.setObjectName("quiet");
    auto *all = new QVBoxLayout(this);
    all->setSpacing(12);
    all->addLayout(button_row({&title}, {&bill_number}));

    auto *places = new QGridLayout;
    places->setSpacing(10);
    all->addLayout(places);
    int place = 0;
    for (const form_field &described : kind.fields) {
        if (described.cost && gstr_user.may(right::hide_cost_prices))
            continue;
        QWidget *made = make_field(described.style);
        made->installEventFilter(this);
        watch(*made);
        fields.push_back({described, made, {}});
        QLabel *name = label_of(made, described.label);
        name->setObjectName("quiet");
        place += described.wide ? place % 2 : 0;
        places->addWidget(name, place / 2, place % 2 * 2, Qt::AlignRight);
        places->addWidget(made, place / 2, place % 2 * 2 + 1, 1, described.wide ? 3 : 1);
        place += described.wide ? 2 : 1;
    }
    for (const auto &[column, width] : {std::pair{1, 290}, {3, 210}}) { // long names stand on the left
        places->setColumnMinimumWidth(column, width);
        places->setColumnStretch(column, width);
    }

    hint.setMinimumHeight(36);
    all->addWidget(&hint);
    all->addStretch();
    const auto save_and_close = [this] {
        if (save() == save_outcome::saved)
            close();
    };
    all->addLayout(button_row({}, {main_button("保存(&S)", save_and_close), button("关闭(&C)", [this] { close(); })}));
}

void record_form::watch(QWidget &field)
{
    if (auto *list = qobject_cast<drop_down *>(&field))
        connect(list, &QComboBox::activated, this, &record_form::first_entry);
    if (auto *line = line_of(&field))
        connect(line, &QLineEdit::textEdited, this, &record_form::first_entry);
}

void record_form::first_entry()
{
    if (!std::exchange(awaits_entry, false))
        return;
    for (const placed_field &each : fields)
        if (auto *day = qobject_cast<uo_comctl_datetime *>(each.widget))
            day->follow_today();
}

void record_form::load(const QString &key)
{
    fresh = key.isEmpty();
    if (!fresh)
        record.retrieve(key);
    if (!(fresh ? begin() : show_record()))
        close();
}

// Whoever has given it up begins again: what he types takes the place of what stands there.
void record_form::reopen(const QString &)
{
    if (!given_up || !take_fields() || !given_up) // what he was typing may have shown that he has gone on
        return;
    QWidget *first = fields.front().widget;
    first->setFocus(Qt::TabFocusReason);
    line_of(first)->selectAll(); // as focus alone doesn't while another window is active
    if (record.column("bh") >= 0 && given_up_name.isEmpty())
        given_up_name = read_field(first).text();
}

// What was typed for one name would be booked to the next.
void record_form::leave_name()
{
    const QString before = std::exchange(given_up_name, {}), name = read_field(fields.front().widget).text();
    if (before.isEmpty() || name.isEmpty() || name == before)
        return;
    QWidget *reached = focusWidget();
    const value number = get("bh");
    if (!begin())
        set("bh", number); // which is still free
    set(fields.front().described.column, name);
    reached->setFocus(Qt::TabFocusReason);
    if (QLineEdit *line = line_of(reached)) // also where the focus was there already
        line->selectAll();
}

bool record_form::begin()
{
    fresh = true;
    forget_parameter();
    record.reset();
    record.add_row();
    for (const auto &[column, first] : kind.defaults)
        record.set(0, column, first);
    return show_record();
}

bool record_form::show_record()
{
    const bool has_row = record.row_count() > 0;
    title.setText(!fresh && kind.edit_title ? kind.edit_title : kind.title);
    setWindowTitle(title.text());
    loaded.clear();
    for (int column = 0; column < record.column_count(); ++column)
        loaded.push_back(fresh ? value() : record.get(0, column));
    for (placed_field &each : fields) {
        if (auto *list = qobject_cast<drop_down *>(each.widget))
            list->set_items(each.described.choices());
        show_value(each);
        each.widget->setEnabled(has_row);
    }
    unsaved = false;
    awaits_entry = fresh;
    if (has_row && kind.prepare && !kind.prepare(*this)) {
        unsaved = false;
        return false;
    }
    touched = given_up = false;
    given_up_name.clear();
    if (record.column("bh") >= 0)
        bill_number.setText("单据编号： " + get("bh").text());
    fields.front().widget->setFocus(Qt::TabFocusReason);
    if (!has_row)
        hint.setText("提示：该记录已不存在。");
    return true;
}

// Values

void record_form::show_value(placed_field &field)
{
    write_field(field.widget, get(field.described.column));
    field.shown = read_field(field.widget);
}

void record_form::set(const QString &column, const value &to)
{
    touched |= get(column) != to;
    record.set(0, column, to);
    unsaved = true;
    for (placed_field &each : fields)
        if (column == each.described.column)
            show_value(each);
}

value record_form::as_loaded(const QString &column) const { return loaded.at(size_t(record.column(column))); }

QWidget &record_form::field(const QString &column) const
{
    for (const placed_field &each : fields)
        if (column == each.described.column)
            return *each.widget;
    throw std::out_of_range((kind.row.name + " has no field " + column).toStdString());
}

bool record_form::take_fields()
{
    if (!take_typed())
        return false;
    for (placed_field &each : fields) {
        const value typed = read_field(each.widget);
        if (typed == each.shown)
            continue;
        const bool is_plain = qobject_cast<QLineEdit *>(each.widget) && typed.is_text();
        record.set(0, each.described.column, is_plain ? value(typed.text().trimmed()) : typed);
        each.shown = typed;
        unsaved = touched = true;
        given_up = false;
    }
    return true;
}

void record_form::keyPressEvent(QKeyEvent *event)
{
    if (is_enter(*event)) {
        const auto current = std::ranges::find(fields, focusWidget(), &placed_field::widget);
        if (current != fields.end() && current->described.at_enter && take_fields())
            current->described.at_enter(*this);
    }
    window::keyPressEvent(event);
}

bool record_form::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::FocusIn) {
        if (watched != fields.front().widget)
            leave_name();
        for (const placed_field &each : fields)
            if (each.widget == watched)
                hint.setText(each.described.hint ? each.described.hint : kind.hint);
    }
    return window::eventFilter(watched, event);
}

// Saving and closing

bool record_form::is_complete() { return f_save_text(class_name(), record) == "yes"; }

bool record_form::store(const std::function<void()> &write, const QString &failure_title)
{
    if (!try_commit(write, failure_title, message_icon::information))
        return false;
    unsaved = false;
    emit stored();
    return true;
}

save_outcome record_form::save()
{
    if (!record.row_count() || !take_fields())
        return save_outcome::refused;
    leave_name();
    return kind.save(*this);
}

void record_form::renamed(const QStringList &columns, const QString &from, const QString &to)
{
    if (columns.contains(fields.front().described.column) && given_up_name == from)
        given_up_name = to;
    for (placed_field &each : fields) {
        auto *list = qobject_cast<drop_down *>(each.widget);
        if (!list)
            continue;
        // Where the field shows what is stored, that has the new name already. Most forms write only what was typed; a
        // cash bill writes its whole header, but not over the rename, which has raised its revision.
        if (columns.contains(each.described.column) && list->name() == from
            && as_loaded(each.described.column).text() != from)
            list->set_text(to);
        list->set_items(each.described.choices());
    }
}

bool record_form::may_close()
{
    take_fields();
    given_up |= closes_by_escape && fresh;
    const bool escapes = closes_by_escape && !touched; // nothing that the operator typed is lost
    return !unsaved || escapes
           || may_close_unsaved(kind.unsaved_title, kind.unsaved_question, [this] { return save(); });
}
