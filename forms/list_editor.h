#pragma once
// The family of windows in which a list is kept by hand: a grid whose rows are added, changed and deleted, and
// then saved together. A member states its texts in a list_kind and overrides the steps in which it differs.
#include "forms/saving.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/window.h"
#include <QPushButton>

struct list_kind {
    const char *title;
    const definition &rows;
    const char *hint = "";
    bool confirms_save = false; // asks before each save
    bool closes_after_save = false;
    const char *save_caption = "保存(&S)";
    const char *failure_title = "错误信息";
    const char *unsaved_title = "";
    const char *unsaved_question = unsaved_changes_question;
};

class list_editor : public window {
public:
    void load(const QString &) override { read(); }
    bool may_close() override;

protected:
    explicit list_editor(const list_kind &kind);

    /// What a member has beside the family's controls.
    struct extras {
        QLayout *above = nullptr;
        QList<QWidget *> actions; // buttons to the right of add and delete
        QList<QWidget *> outputs; // print and export, on the right as in reports
        QWidget *body = nullptr;  // takes the grid's place in the window; it must contain the grid
    };
    /// Each member's constructor calls it once. The grid has the focus.
    void lay_out(const extras &own);

    virtual void read() { rows.retrieve(); }
    /// Appends a row and puts the cursor into its first column.
    virtual void add();
    virtual void fill_new_row(int) {}
    virtual void remove();

    // The steps of a save, in their order. The filter is lifted while they run.
    virtual bool is_complete();   // false once the operator has read what is missing
    virtual void before_save() {} // this and after_save() run inside the unit of work
    virtual void after_save() {}

    save_outcome save();
    /// Runs the writes as one unit of work; false after the window's failure message.
    bool commits(const std::function<void()> &writes);

    void drop_rows_without(const QString &column);
    void number_rows(); // idbh, from 1
    void show_hint(QString text);
    void show_done(const QString &done); // beside the buttons, with the time of day

    const list_kind kind;
    datawindow rows;
    hint_line hint;
    QPushButton *save_button = nullptr, *close_button = nullptr; // once it is laid out

private:
    QLabel last_done;
};
