/*
 * Declares the dialog that edits a print_setup: it is built from the current setup, and once it is
 * accepted chosen() gives the new one.
 */
#pragma once
#include "print/papers.h"
#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QDialog>
#include <QDoubleSpinBox>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

/// Printer, paper and pages.
class w_print_setup : public QDialog {
    Q_OBJECT
public:
    w_print_setup(const print_setup &now, int page_count);
    print_setup chosen() const;

    // The group boxes are parents of the fields below and have to stay declared before them:
    // members are destroyed in reverse order, and a parent destroyed first would delete its
    // children itself.
    QGroupBox gb_1{"打印机"}, gb_2{"纸张"}, gb_3{"页码范围"};
    QComboBox ddlb_printername, ddlb_paper, ddlb_sides;
    QLabel st_device, st_port;
    QDoubleSpinBox em_width, em_height, em_left, em_top, em_right, em_bottom; // centimetres
    QRadioButton rb_t{"纵向(&T)"}, rb_l{"横向(&L)"}, rb_all{"全部(&A)"}, rb_current{"当前页(&U)"}, rb_range{"页码(&G)"};
    QLineEdit sle_range;
    QSpinBox em_copies;
    QCheckBox cbx_normal{"一次打印全部(&N)"};
    QPushButton cb_1{"确定(&O)"}, cb_2{"取消(&C)"}, cb_advance{"高级(&V)…"};

private:
    void lay_out();
    void offer(const print_setup &now);
    void show_paper(const print_setup &known);
    void choose_printer(const QString &name);
    void show_printer();
    void show_print_dialog();
    void confirm();

    const int page_count;
    // Once true it stays true, and a change of paper no longer changes the printer.
    bool printer_is_picked = false;
    QButtonGroup directions, ranges;
};
