#pragma once
// The one window in which bills of stock are entered and edited. Kinds differ by their record only.
#include "core/bills/bill_kind.h"
#include "print/bill.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/date_picker.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/line_edit.h"
#include "runtime/window/window.h"
#include <QPushButton>

class bill_window : public window, public prints_bill {
    Q_OBJECT
public:
    explicit bill_window(const bill_kind &kind);

    void load(const QString &bh) override; // "" begins a new bill
    bool may_close() override;
    void printa4() override { print_bill(is_bh); }

    // Named as on all bills; both persons by role, whatever kind.
    drop_down ddlb_1; // party
    uo_comctl_datetime uo_1;
    drop_down ddlb_4;         // money account
    QLineEdit sle_2;          // memo
    drop_down ddlb_2, ddlb_3; // operator, handler
    datawindow dw_1;
    hint_line st_2;
    QLabel st_4, st_10;                       // number, total
    line_edit sle_1;                          // received or paid
    QPushButton cb_1, cb_2, cb_5, cb_3, cb_4; // add, delete, history; save, close

private:
    enum class outcome { saved, next_bill, declined, refused };

    void lay_out();
    void connect_fields();
    bool begin_bill(); // false: the day has no number left for it
    void open_bill(const QString &bh);
    void fill_lists();
    void take_line();
    void drop_line();
    void line_entered(int row, const QString &column);
    void find_product(int row, const QString &column);
    void party_entered(bool by_enter);
    void cell_double_clicked(int row, const QString &column);
    void show_total();
    void settle();
    outcome save();
    bool write();
    void tell_difference();
    bool party_given(const QString &refusal, message_icon icon);

    const bill_kind &kind;
    QString is_bh;
    bool is_new = true;
    bool unsaved = false;
};
