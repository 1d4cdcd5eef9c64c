#pragma once
// Labelled fields over one stored row: cash bills, account transfers, a product, a party.
#include "forms/choices.h"
#include "forms/renames.h"
#include "forms/saving.h"
#include "runtime/datawindow/datastore.h"
#include "runtime/window/window.h"

class record_form;

enum class field_style { text, number, date, open_list, closed_list };

struct form_field {
    const char *column, *label;
    field_style style = field_style::text;
    name_source choices = {};
    const char *hint = nullptr; // null: the form's own
    bool wide = false;          // takes both columns of the form
    bool cost = false;          // left out where the operator may not see costs
    void (*at_enter)(record_form &) = nullptr;
};

struct form_kind {
    const char *title;
    const char *edit_title = nullptr; // for a stored row; null: the same title
    const definition &row;            // its one argument is the window's parameter
    std::vector<form_field> fields;   // in reading order, two a line; the first has the focus
    const char *hint = "";
    const char *unsaved_title = "";
    const char *unsaved_question = unsaved_bill_question;
    std::vector<std::pair<const char *, value>> defaults = {}; // of a new row; they count as no change

    /// Runs on a new row and on a loaded one; false closes the window.
    std::function<bool(record_form &)> prepare = {};
    /// Checks, asks and stores. All that was typed is in the row by then.
    std::function<save_outcome(record_form &)> save;
};

class record_form : public window, public follows_renames {
    Q_OBJECT
public:
    explicit record_form(const form_kind &kind);

    void load(const QString &key) override; // "" begins a new row
    void reopen(const QString &key) override;
    bool may_close() override;
    void renamed(const QStringList &columns, const QString &from, const QString &to) override;
    bool begin(); // a new row; false when the kind refuses it

    bool is_new() const { return fresh; }
    bool is_unsaved() const { return unsaved; }
    value get(const QString &column) const { return record.get(0, column); }
    void set(const QString &column, const value &to); // shows it too, and counts as a change
    value as_loaded(const QString &column) const;     // null on a new row
    QWidget &field(const QString &column) const;

    bool is_complete(); // by f_save_text, which names the gap
    /// Runs the write as one unit of work; false when it failed and the operator has read why.
    bool store(const std::function<void()> &write, const QString &failure_title = "错误");

    datastore record;
    hint_line hint;

signals:
    void stored(); // after the commit

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    bool take_fields(); // copies what was typed into the row; false if a field refuses its text

private:
    struct placed_field {
        const form_field &described;
        QWidget *widget;
        value shown; // what was last put into the widget; if it reads otherwise, the operator changed it
    };

    void lay_out();
    void watch(QWidget &field); // for the first entry
    void first_entry();
    void leave_name();  // in the first field
    bool show_record(); // false when the kind refuses it
    void show_value(placed_field &field);
    save_outcome save();

    const form_kind &kind;
    std::vector<placed_field> fields;
    std::vector<value> loaded;
    QLabel title, bill_number;
    bool fresh = true;
    bool awaits_entry = false; // a new row, whose days are those of its first entry
    bool unsaved = false;
    bool touched = false;  // since it was shown
    bool given_up = false; // a new row, by Escape, which left it open
    QString given_up_name; // the first field's, from when it is opened again after that until he goes on
};

/// static const register_form registered("w_client_edit", client_form);
template<class W = record_form>
struct register_form {
    register_form(const char *class_name, const form_kind &kind)
    {
        register_window_class(class_name, [&kind] { return new W(kind); });
    }
};
