#pragma once
// The family of windows in which a list is kept by hand: a grid whose rows are added, changed and deleted, and
// then saved together. A member states its texts in a list_kind and overrides the steps in which it differs.
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/window.h"
#include <QPushButton>

struct list_kind {
    const char *title;
    const definition &rows;
    const char *hint = "";
    const char *confirmation = nullptr; // asked before each save
    bool closes_after_save = false;
    const char *save_caption = "保存(&S)";
    const char *failure_title = "错误信息";
    const char *unsaved_title = "";
    const char *unsaved_question = "您所修改的信息尚未保存数据，是否保存?";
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
        QList<QWidget *> actions; // behind add and delete
        QWidget *body = nullptr;  // stands in the grid's place and holds it
    };
    /// Each member's constructor calls it once. The grid has the focus.
    void lay_out(const extras &own);

    virtual void read() { rows.retrieve(); }
    /// Appends a row and puts the cursor into its first column.
    virtual void add();
    virtual void fill_new_row(int) {}
    virtual void remove();

    // The steps of a save, in their order. No filter hides rows from them.
    virtual bool is_complete();   // false once the operator has read what is missing
    virtual void before_save() {} // inside the unit of work, as is the next
    virtual void after_save() {}

    enum class outcome { saved, declined, refused };
    outcome save();
    /// Runs the writes as one unit of work; false after the window's failure message.
    bool commits(const std::function<void()> &writes);

    void drop_rows_without(const QString &column);
    void number_rows(); // idbh, from 1
    void say(QString text);
    void report(const QString &done); // beside the buttons, with the time of day

    const list_kind kind;
    datawindow rows;
    hint_line hint;

private:
    QLabel last_done;
};
