/*
 * Shows a document as pages and lets the operator zoom, turn, set up, print or save them. The
 * pages are laid out from the rows and the setup, and the view holds a pointer to them, so a
 * changed setup leads to lay_out_pages() again. Buttons and keys act on the view, whose signals in
 * turn update the page label, the buttons and the zoom box. Printing and saving use the same pages
 * that are on screen.
 */
#include "print/w_print_preview.h"

#include "print/job.h"
#include "print/w_print_setup.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include <QApplication>
#include <QBoxLayout>
#include <QKeyEvent>
#include <QScreen>
#include <QScrollBar>
#include <QTimer>

zoom_box::zoom_box()
{
    setRange(page_view::least_zoom, page_view::most_zoom);
    setSuffix("%");
    setAccelerated(true);
    // Otherwise typing 150 would zoom to 15 on the way.
    setKeyboardTracking(false);
}

// Numbers outside the range count as unfinished, not as invalid, so that the 5 of 50 can be typed
// at all. The suffix is taken off first, as the text may come with or without it.
QValidator::State zoom_box::validate(QString &text, int &) const
{
    bool whole = false;
    const int typed = QString(text).remove('%').trimmed().toInt(&whole);
    return whole && typed >= minimum() && typed <= maximum() ? QValidator::Acceptable : QValidator::Intermediate;
}

void zoom_box::focusInEvent(QFocusEvent *event)
{
    QSpinBox::focusInEvent(event);
    QTimer::singleShot(0, this, &QSpinBox::selectAll); // a click places its cursor first
}

void zoom_box::keyPressEvent(QKeyEvent *event)
{
    // The window pages and zooms with these keys.
    if (event->key() == Qt::Key_PageUp || event->key() == Qt::Key_PageDown || event->key() == Qt::Key_Plus
        || event->key() == Qt::Key_Minus)
        return event->ignore();
    QSpinBox::keyPressEvent(event);
    if (is_enter(*event))
        event->accept(); // or the window would print
}

// The signals are connected before the first pages are laid out, because the label and the page
// buttons get their first state from page_changed(). The handler reads the page count, so the
// pages must exist before the view announces anything.
w_print_preview::w_print_preview(const document &shown, const print_setup &setup)
    : QDialog(QApplication::activeWindow()), shown(shown), setup(setup)
{
    setWindowTitle(QString("打印预览窗口『%1』").arg(shown.title));
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    // On a large screen this gives 1109 × 940 pixels; on a small one, 94% of the space available.
    resize(screen()->availableSize().boundedTo({1180, 1000}) * 0.94);
    lay_out();
    connect_controls();
    lay_out_pages();
    dw_print.setFocus();
}

void w_print_preview::lay_out()
{
    cb_print.setProperty("main", true);
    cb_print.setDefault(true);
    cb_excel.hide();
    cb_rule.setCheckable(true);
    cb_rule.setToolTip("显示或隐藏厘米标尺");
    auto *actions = new QHBoxLayout;
    for (QPushButton *each : {&cb_print, &cb_option, &cb_pdf, &cb_excel})
        actions->addWidget(each);
    actions->addStretch();
    for (QWidget *each : std::initializer_list<QWidget *>{&cb_prior, &st_page, &cb_next})
        actions->addWidget(each);
    actions->addStretch();
    for (QWidget *each : std::initializer_list<QWidget *>{&sle_scale, &cb_rule, &cb_fit, &cb_close})
        actions->addWidget(each);
    auto *all = new QVBoxLayout(this);
    all->addLayout(actions);
    all->addWidget(&dw_print, 1);
}

void w_print_preview::connect_controls()
{
    connect(&cb_print, &QPushButton::clicked, this, &w_print_preview::print);
    connect(&cb_option, &QPushButton::clicked, this, &w_print_preview::choose_setup);
    // The current page goes along for the case that the setup asks for the page shown.
    connect(&cb_pdf, &QPushButton::clicked, this, [this] { save_pdf(*sheets, setup, shown.title, dw_print.page()); });
    connect(&cb_prior, &QPushButton::clicked, &dw_print, [this] { dw_print.turn(-1); });
    connect(&cb_next, &QPushButton::clicked, &dw_print, [this] { dw_print.turn(1); });
    connect(&cb_rule, &QPushButton::toggled, &dw_print, &page_view::set_rulers);
    connect(&cb_fit, &QPushButton::clicked, &dw_print, &page_view::fit);
    connect(&cb_close, &QPushButton::clicked, this, &QDialog::reject);
    connect(&sle_scale, &QSpinBox::valueChanged, &dw_print, &page_view::set_zoom);
    // This signal also comes when the focus leaves the box. If the box still has it, Enter ended
    // the input, and the focus moves on so that the window's keys work again.
    connect(&sle_scale, &QSpinBox::editingFinished, this, [this] {
        if (sle_scale.hasFocus())
            cb_rule.setFocus();
    });
    connect(&dw_print, &page_view::zoom_changed, this, [this] {
        // Without the blocker, the box would send the new value back to set_zoom() and have
        // everything laid out a second time.
        const QSignalBlocker quiet(&sle_scale);
        sle_scale.setValue(dw_print.zoom());
    });
    connect(&dw_print, &page_view::page_changed, this, [this] {
        st_page.setText(QString("第%1页（共%2页）").arg(dw_print.page()).arg(sheets->count()));
        cb_prior.setEnabled(dw_print.page() > 1);
        cb_next.setEnabled(dw_print.page() < sheets->count());
    });
}

// emplace() destroys the former pages, so the view must get the new ones before it paints or
// scrolls again. It stays on its page number as far as the new layout has that many.
void w_print_preview::lay_out_pages()
{
    sheets.emplace(shown.rows, setup.sheet, shown.around);
    dw_print.set_pages(&*sheets);
}

// Closes the window after a successful job. With sheets fed by hand it stays open, as it does
// after a failure, so that the operator can go on from here.
void w_print_preview::print()
{
    if (print_pages(*sheets, setup, shown.title, dw_print.page()) && !setup.pages.one_by_one)
        accept();
}

// Cancelling leaves the setup and pages untouched. Once confirmed, the setup is stored for its
// paper, and setup_changed() lets others keep it under their own key. The pages come last, since
// paper, margins or direction can change how many there are.
void w_print_preview::choose_setup()
{
    w_print_setup dialog(setup, sheets->count());
    if (run_dialog(dialog) != QDialog::Accepted)
        return;
    setup = dialog.chosen();
    setup.remember();
    emit setup_changed(setup);
    lay_out_pages();
}

void w_print_preview::keyPressEvent(QKeyEvent *event)
{
    const bool with_control = event->modifiers() & Qt::ControlModifier;
    switch (event->key()) {
    case Qt::Key_PageUp:
    case Qt::Key_PageDown: {
        // A page that is larger than the window is read in steps.
        const int step = event->key() == Qt::Key_PageDown ? 1 : -1;
        QScrollBar &bar = *dw_print.verticalScrollBar();
        // A step is nine tenths of the viewport: at a height of 600 it moves 540 and leaves 60 in
        // sight to read on from.
        dw_print.shows_whole_page() ? dw_print.turn(step) : bar.setValue(bar.value() + step * bar.pageStep() * 9 / 10);
        break;
    }
    case Qt::Key_Home:
        dw_print.go_to(1);
        break;
    case Qt::Key_End:
        dw_print.go_to(sheets->count());
        break;
    case Qt::Key_Plus:
    // On many keyboards plus is Shift with this key, so it works without Shift too.
    case Qt::Key_Equal:
        // set_zoom() keeps the result between 10 and 400 and ends the fitting to the window.
        dw_print.set_zoom(dw_print.zoom() + 10);
        break;
    case Qt::Key_Minus:
        dw_print.set_zoom(dw_print.zoom() - 10);
        break;
    case Qt::Key_P:
        if (with_control)
            cb_print.click();
        break;
    default:
        QDialog::keyPressEvent(event);
    }
}
