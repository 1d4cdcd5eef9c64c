#include "forms/list_editor.h"

#include "forms/f_save_text.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"

list_editor::list_editor(const list_kind &kind) : window(kind.title), kind(kind), rows(kind.rows)
{
    show_hint(kind.hint);
    rows.waits = true;
}

void list_editor::lay_out(const extras &own)
{
    const auto save_pressed = [this] {
        if (save() == save_outcome::saved && kind.closes_after_save)
            close();
    };
    const QList<QWidget *> actions =
        QList<QWidget *>{new adding_button([this] { add(); }), new deleting_button([this] { remove(); })} + own.actions;
    save_button = main_button(kind.save_caption, save_pressed);
    close_button = button("关闭(&C)", [this] { close(); });
    const QList<QWidget *> endings{save_button, close_button};

    auto *all = new QVBoxLayout(this);
    all->setSpacing(10);
    all->addWidget(title_label(kind.title));
    if (own.above)
        all->addLayout(own.above);
    all->addWidget(own.body ? own.body : &rows, 1);
    all->addWidget(&hint);
    last_done.setObjectName("quiet");
    all->addLayout(button_row(actions, QList<QWidget *>{&last_done} + own.outputs + endings));

    // Enter in the last cell leads to the save button, and never to the one that deletes.
    QWidget *before = actions.first()->previousInFocusChain();
    for (QWidget *each : endings + actions + own.outputs)
        setTabOrder(std::exchange(before, each), each);
    rows.setFocus();
}

void list_editor::show_hint(QString text) { hint.setText(text.replace('\r', '\n')); }

void list_editor::show_done(const QString &done)
{
    last_done.setText(QTime::currentTime().toString("HH:mm:ss ") + done);
}

// Rows

void list_editor::add()
{
    if (!take_typed())
        return;
    const int row = rows.add_row();
    fill_new_row(row);
    rows.setFocus();
    rows.go_to(row, columns_of(rows.shown()).front().name);
}

void list_editor::remove()
{
    rows.delete_row(rows.current_row());
    rows.setFocus();
    rows.go_to(rows.current_row());
}

void list_editor::drop_rows_without(const QString &column)
{
    for (int row = rows.row_count() - 1; row >= 0; --row)
        if (rows.get(row, column).is_blank())
            rows.delete_row(row);
}

void list_editor::number_rows()
{
    for (int row = 0; row < rows.row_count(); ++row)
        if (rows.get(row, "idbh") != value(row + 1)) // the others need not be written
            rows.set(row, "idbh", row + 1);
}

// Saving

bool list_editor::is_complete() { return f_save_text(class_name(), rows) == "yes"; }

bool list_editor::commits(const std::function<void()> &writes)
{
    return try_commit(writes, kind.failure_title, message_icon::stop);
}

save_outcome list_editor::save()
{
    if (!take_typed() || (kind.confirms_save && !confirms_save()))
        return save_outcome::refused;
    const QString filter = rows.current_filter();
    rows.filter("");
    if (!is_complete())
        return save_outcome::refused; // the filter stays lifted: the message names a row by its number
    const bool saved = commits([this] {
        before_save();
        rows.save();
        after_save();
    });
    rows.filter(filter);
    if (!saved)
        return save_outcome::refused;
    rows.refresh_lists();
    show_done("已保存");
    return save_outcome::saved;
}

bool list_editor::may_close()
{
    return !rows.changes() || may_close_unsaved(kind.unsaved_title, kind.unsaved_question, [this] { return save(); });
}
