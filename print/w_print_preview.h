#pragma once
#include "print/page_view.h"
#include "print/papers.h"
#include "runtime/window/uo_xpbutton.h"
#include <QDialog>
#include <QLabel>
#include <QPushButton>
#include <QSpinBox>

/// Rows to print, with the form that stands around them on every page.
struct document {
    QString title;
    const datastore &rows;
    const datastore *around = nullptr;
};

/// Takes whole percent. A value outside the limits is replaced by the previous one.
class zoom_box : public QSpinBox {
public:
    zoom_box();

protected:
    QValidator::State validate(QString &text, int &position) const override;
    void focusInEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
};

/// The pages of a document before they are printed.
class w_print_preview : public QDialog {
    Q_OBJECT
public:
    w_print_preview(const document &shown, const print_setup &setup);

    page_view dw_print;
    QLabel st_page;
    zoom_box sle_scale;
    QPushButton cb_print{"打印(&P)"}, cb_option{"打印设置(&S)"}, cb_pdf{"保存为 PDF(&F)"}, cb_prior{"上一页(&U)"},
        cb_next{"下一页(&N)"}, cb_excel{"导出 Excel(&E)"}, cb_fit{"整页(&W)"}, cb_close{"关闭(&C)"};
    uo_xpbutton cb_rule{"标尺(&R)", skin_style::toolbar, "Ruler!"};

signals:
    void setup_changed(const print_setup &setup);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void lay_out();
    void connect_controls();
    void lay_out_pages();
    void print();
    void choose_setup();

    const document shown;
    print_setup setup;
    std::optional<pages> sheets;
};
