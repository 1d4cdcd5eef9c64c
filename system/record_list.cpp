#include "system/record_list.h"

#include "core/directories/catalogue.h"
#include "forms/renames.h"
#include "runtime/window/controls.h"
#include "runtime/window/wait.h"
#include "system/rename_question.h"

std::optional<rename_reach> ask_reach_of(const QStringList &changed, const record_kind &records)
{
    if (changed.isEmpty())
        return rename_reach::directory_only;
    const QString question = "%1被修改，是否更新全部单据中的%1?\r选‘是’更新所有单据；选‘否’仅更新%2。";
    // For attributes alone, a No by a hasty Enter would split the stock.
    return ask_rename_reach("", question.arg(changed.join("、"), records.title),
                            changed.contains(records.name_caption) ? answer::no : answer::yes);
}

static void refuse_taken_name(const record_kind &records, const QString &name)
{
    message_box("提示", QString("%1“%2”已经存在!").arg(records.name_caption, name), message_icon::exclamation);
}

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
    if (!form || !form->record.row_count())
        return;
    for (const object &cell : columns_of(rows.shown())) // what was typed into the grid goes along
        if (cell.edit != edit_style::none && rows.is_unsaved(row, cell.name)
            && form->get(cell.name) != rows.get(row, cell.name))
            form->set(cell.name, rows.get(row, cell.name));
}

void record_list::take_in(const record_form &form)
{
    const value name = form.get(records.name_column);
    rows.reselect(form.get("id"));
    if (!form.is_new() && name != form.as_loaded(records.name_column)) // entries of other kinds were renamed too
        for (const value &id : entries_named(records.names, name.text()))
            rows.reselect(id, true);
    rows.refresh_lists();
    go_to_first("id = " + form.get("id").text());
}

bool record_list::is_complete()
{
    if (!list_editor::is_complete())
        return false;
    for (int row = 0; records.kind_column && row < rows.row_count(); ++row) {
        if (!rows.is_unsaved(row, records.kind_column)) // older books have entries without a kind, and twins
            continue;
        if (rows.get(row, records.kind_column).is_blank())
            message_box("提示", QString("第%1行类别不能空缺!").arg(row + 1));
        else if (stands_twice(row))
            refuse_taken_name(records, rows.text(row, records.name_column));
        else
            continue;
        rows.setFocus();
        rows.go_to(row, records.kind_column);
        return false;
    }
    return true;
}

// With this kind: in another row, or in an entry that was stored since the list was read.
bool record_list::stands_twice(int row) const
{
    const QString name = rows.text(row, records.name_column), kind = rows.text(row, records.kind_column);
    const auto is_unseen = [this](const value &id) {
        return !rows.is_deleted(id) && rows.find_row("id = " + id.text()) < 0;
    };
    const QString twin =
        QString("%1 = %2 and %3 = %4 and id <> %5")
            .arg(records.name_column, quoted(name), records.kind_column, quoted(kind), rows.text(row, "id"));
    return rows.find_row(twin) >= 0 || std::ranges::any_of(entries_named(records.names, name, kind), is_unseen);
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

// Bills and recipes may bear a name that is not listed: it was deleted, or renamed without them. Going back to such
// a name has to stay possible, so the operator decides.
static bool may_merge(directory names, const QString &old_name, const QString &name)
{
    if (names == directory::product && has_recipe(old_name) && has_recipe(name)) {
        message_box("提示", QString("“%1”已有生产加工配料表，请改用其他名称!").arg(name), message_icon::exclamation);
        return false;
    }
    const QString warning = "“%1”已在单据或其他记录中使用。更新后，“%2”的记录将与它合并，不能再分开。是否继续?";
    return !is_in_use(names, name) || !is_in_use(names, old_name)
           || ask("提示", warning.arg(name, old_name), message_icon::exclamation);
}

save_outcome save_record(record_form &form, const record_kind &records, const QStringList &also_changed,
                         const std::function<void(rename_reach)> &write)
{
    // Another program may have renamed the entry since the form read it.
    const QString old_name = name_of(records.names, form.get("id")).text();
    const QString name =
        form.record.is_unsaved(0, records.name_column) ? form.get(records.name_column).text() : old_name;
    const QString kind = records.kind_column ? form.get(records.kind_column).text() : QString();
    const QString old_kind = records.kind_column ? form.as_loaded(records.kind_column).text() : QString();
    const bool renamed = !old_name.isEmpty() && name != old_name;
    // Where the old name stands twice, the other entry keeps it and its bills.
    const bool leaves_twin = renamed && entries_named(records.names, old_name, old_kind).size() > 1;
    const bool moves_name = renamed && !leaves_twin;

    const bool complete = form.is_complete();
    // A rename must not join two parties' accounts, whatever their kinds.
    const bool taken = complete && (name != old_name || kind != old_kind)
                       && !entries_named(records.names, name, renamed ? QString() : kind).empty();
    if (taken)
        refuse_taken_name(records, name);
    const auto back_to_name = [&] {
        auto &field = dynamic_cast<QLineEdit &>(form.field(records.name_column));
        field.setFocus();
        field.selectAll();
        return save_outcome::refused;
    };
    if (!complete || taken || (moves_name && !may_merge(records.names, old_name, name)))
        return back_to_name();

    QStringList changed = leaves_twin ? QStringList() : also_changed;
    if (moves_name)
        changed.prepend(records.name_caption);
    const std::optional<rename_reach> reach = ask_reach_of(changed, records);
    if (!reach)
        return moves_name ? back_to_name() : save_outcome::refused;
    const auto write_all = [&] {
        std::optional<w_tipsabc> wait;
        if (!changed.isEmpty())
            wait.emplace();
        if (moves_name)
            rename_entry(records.names, old_name, name, *reach);
        write(*reach);
    };
    if (!form.store(write_all))
        return save_outcome::refused;
    if (moves_name && reach == rename_reach::everywhere)
        rename_in_windows(records.names, old_name, name);
    return save_outcome::saved;
}
