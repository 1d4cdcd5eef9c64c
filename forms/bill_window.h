#pragma once
// The one window in which bills with lines are entered and edited. Kinds differ by their record, and by what
// their set-up function adds.
#include "core/bills/save_bill.h"
#include "forms/renames.h"
#include "forms/saving.h"
#include "forms/uo_grid_tooltip.h"
#include "print/bill.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/controls.h"
#include "runtime/window/date_picker.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/number_field.h"
#include "runtime/window/window.h"
#include <QBoxLayout>
#include <QPushButton>

class bill_window : public window, public prints_bill, public follows_renames {
    Q_OBJECT
public:
    explicit bill_window(const bill_kind &kind);

    void load(const QString &bh) override; // "" begins a new bill
    void reopen(const QString &bh) override;
    bool may_close() override;
    void renamed(const QStringList &columns, const QString &from, const QString &to) override;
    QSize sizeHint() const override;
    void printa4() override { print_bill(is_bh); }

    datawindow &lines(size_t grid = 0) { return *grids.at(grid); }
    bill_line line(size_t grid, int row);

    // For a kind's set-up function.
    QPushButton *add_action(const QString &caption, std::function<void()> action); // beside add and delete
    void lines_changed(); // to be called after changing lines directly
    void show_tip(size_t grid, int row);
    /// Refuses with the message unless a party is named; a null message refuses nothing.
    bool party_given(const char *refusal, message_icon icon = message_icon::exclamation);
    message_icon failure_icon = message_icon::stop;
    QString unsaved_title;

    const bill_kind &kind;
    // Fields that the kind lacks are not laid out and stay empty.
    drop_down party;
    uo_comctl_datetime date;
    drop_down account;
    QLineEdit memo;
    drop_down operator_name, handler;
    hint_line hint;
    uo_grid_tooltip tip;
    QLabel bill_number, total;
    number_field paid;
    adding_button add_button{[this] { append_line(current_grid); }, "增加一行(&A)"};
    deleting_button delete_button{[this] { delete_line(); }, "删除一行(&D)"};
    QPushButton save_button{"保存(&S)"}, close_button{"关闭(&C)"};

signals:
    void bill_begun(); // the first new bill, and each next one

private:
    void lay_out();
    QLayout *header_fields();
    QLayout *bottom_row();
    void connect_header();
    void connect_grid(size_t grid);
    void show_hint(const QString &text); // "" leaves the hint as it is

    bool begin_bill();    // false: there is no number for it
    void propose_today(); // unless the bill has been begun
    bool open_bill(const QString &bh);
    void show_header(const bill_header &bill);
    void fill_lists();
    QDateTime moment() const;

    bool has_entered_lines(); // or repeated ones
    void append_line(size_t grid);
    void delete_line();
    void line_entered(size_t grid, int row, const QString &column);
    void take_choice(size_t grid, int row, const QString &column, const value &chosen);
    void find_product(size_t grid, int row);
    void look_up(size_t grid, int row, const QString &column);
    void show_total();
    void party_entered(bool by_enter);

    line_grids stores() const;
    bill_header header() const;
    bool is_complete();
    save_outcome save();
    bool write(const bill_header &bill);
    void tell_difference(const bill_header &bill);
    bool is_new() const { return revision == 0; }

    std::vector<std::unique_ptr<datawindow>> grids;
    size_t current_grid = 0; // the one that the add and delete buttons act on
    QHBoxLayout *actions = nullptr;
    QString is_bh; // the bill's number
    int revision = 0;
    QDateTime saved_at; // invalid on a new bill
    bool unsaved = false;
    bool given_up = false; // by Escape, which left it open for its party's sake
};

/// Makes a kind known and registers its windows: static const register_bill registered(kind, set_up);
struct register_bill {
    register_bill(const bill_kind &kind, void (*set_up)(bill_window &) = nullptr);
};
