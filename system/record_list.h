#pragma once
// What the catalogue and the parties directory share: a list whose rows are added and renamed in a form of their
// own. The form saves its row at once; the list then reads that row again and keeps the unsaved changes of the others.
#include "core/directories/names.h"
#include "forms/list_editor.h"
#include "forms/record_form.h"

struct record_kind {
    directory names;
    const char *name_column;
    const char *kind_column = nullptr; // where set, a name may occur once for each value of this column
    const char *form;                  // its class name; its parameter is the row's id
    value (*pick)(const QString &typed);
    const char *name_caption, *title; // as messages call a name and the directory
};

/// Asks whether the bills are to take what was changed, if anything. Null after Escape: nothing is saved.
std::optional<rename_reach> ask_reach_of(const QStringList &changed, const record_kind &records);

class record_list : public list_editor {
protected:
    record_list(const list_kind &kind, const record_kind &records);

    QList<QWidget *> record_actions(); // change and search
    virtual void show_all() {}         // of a list that can be narrowed
    bool is_complete() override;

private:
    void add() override { open_form({}); }
    void edit();
    record_form *open_form(const QString &id);
    void take_in(const record_form &form);
    bool stands_twice(int row) const;
    void search();
    void go_to_first(const QString &condition);

    const record_kind &records;
};

/// The `prepare` of such a form: makes it modal, so that the list can't change meanwhile.
bool make_modal(record_form &form);

/// Its `save`: refuses an empty or taken name, and asks once how far a rename and what is `also_changed` reach.
/// `write` stores the row, after the rename and in the same unit of work.
save_outcome save_record(record_form &form, const record_kind &records, const QStringList &also_changed,
                         const std::function<void(rename_reach)> &write);
