#include "system/record_list.h"

#include "runtime/window/controls.h"
#include "runtime/window/wait.h"
#include "system/rename_question.h"

// The list

record_list::record_list(const list_kind &kind, const record_kind &records) : list_editor(kind), records(records)
{
    // Queued: the form opens once the grid is done with the click.
    connect(&rows, &datawindow::double_clicked, this, &record_list::edit, Qt::QueuedConnection);
}

QList<QWidget *> record_list::record_actions()
{
    return {button("修改(&M)", [this] { edit(); }), button("查询(&Q)", [this] { search(); })};
}

record_form *record_list::open_form(const QString &id)
{
    auto *form = take_typed() ? qobject_cast<record_form *>(open_window(records.form, id)) : nullptr;
    if (!form)
        return nullptr;
    form->disconnect(this);
    connect(form, &record_form::stored, this, [this, form] { take_in(*form); });
    connect(form, &QObject::destroyed, this, [this] { activateWindow(); });
    return form;
}

void record_list::edit()
{
    const int row = rows.current_row();
    record_form *form = row < 0 ? nullptr : open_form(rows.text(row, "id"));
    if (!form || !form->record.row_count() || rows.status(row) == row_status::unchanged)
        return;
    for (const object &cell : columns_of(rows.shown())) // what was typed into the grid goes along
        if (cell.edit != edit_style::none && form->get(cell.name) != rows.get(row, cell.name))
            form->set(cell.name, rows.get(row, cell.name));
}

void record_list::take_in(const record_form &form)
{
    const value name = form.get(records.name_column);
    rows.reselect(form.get("id"));
    if (!form.is_new() && name != form.as_loaded(records.name_column)) // entries of other kinds were renamed too
        for (const value &id : entries_named(records.names, name.text()))
            rows.reselect(id);
    rows.refresh_lists();
    go_to_first("id = " + form.get("id").text());
}

void record_list::search()
{
    if (const value name = take_typed() ? records.pick("") : value(); !name.is_null())
        go_to_first(records.name_column + (" = " + quoted(name.text())));
}

void record_list::go_to_first(const QString &condition)
{
    if (rows.find_row(condition) < 0)
        show_all();
    rows.setFocus();
    if (const int row = rows.find_row(condition); row >= 0)
        rows.go_to(row);
}

// The form

bool make_modal(record_form &form)
{
    form.setWindowModality(Qt::ApplicationModal);
    return true;
}

save_outcome save_record(record_form &form, const record_kind &records, void (*after)())
{
    const QString name = form.get(records.name_column).text(), old_name = form.as_loaded(records.name_column).text();
    const QString kind = records.kind_column ? form.get(records.kind_column).text() : QString();
    const QString old_kind = records.kind_column ? form.as_loaded(records.kind_column).text() : QString();
    const bool renamed = !old_name.isEmpty() && name != old_name;

    // A rename must not join two parties' accounts, whatever their kinds.
    const bool taken = (name != old_name || kind != old_kind)
                       && !entries_named(records.names, name, renamed ? QString() : kind).empty();
    if (taken)
        message_box("提示", QString(records.taken).arg(name), message_icon::exclamation);
    if (taken || !form.is_complete()) {
        auto &field = dynamic_cast<QLineEdit &>(form.field(records.name_column));
        field.setFocus();
        field.selectAll();
        return save_outcome::refused;
    }

    // Where the old name stands twice, the other entry keeps it and its bills.
    std::optional<rename_reach> reach;
    if (renamed && entries_named(records.names, old_name, old_kind).size() == 1) {
        reach = ask_rename_reach("", records.rename_question);
        if (!reach)
            return save_outcome::refused;
    }
    const bool saved = form.store([&] {
        if (reach) {
            const w_tipsabc wait;
            rename_entry(records.names, old_name, name, *reach);
        }
        form.record.save();
        if (after)
            after();
    });
    return saved ? save_outcome::saved : save_outcome::refused;
}
