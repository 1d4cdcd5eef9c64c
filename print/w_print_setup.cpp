/*
 * Shows a print setup in a dialog, lets the operator change it and builds a new setup from the
 * controls. The constructor places the controls, fills them and connects their signals last, so
 * filling sets off none of the handlers. Picking a paper reloads size and margins, and the printer
 * too until one has been picked. chosen() reads the controls afresh on each call and checks
 * nothing; confirm() does the checking. The controls show centimetres while the setup holds
 * millimetres, so values are divided or multiplied by 10 on the way.
 */
#include "print/w_print_setup.h"

#include "print/uo_printer.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include <QApplication>
#include <QGridLayout>
#include <QPrinterInfo>

// The label stands at column and the field at column + 1. A span of 3 from column 0 fills columns
// 1 to 3, in line with two pairs placed at columns 0 and 2.
static void add_field(QGridLayout &grid, int row, int column, const QString &name, QWidget &field, int span = 1)
{
    grid.addWidget(label_of(&field, name), row, column, Qt::AlignRight | Qt::AlignVCenter);
    grid.addWidget(&field, row, column + 1, 1, span);
}

w_print_setup::w_print_setup(const print_setup &now, int page_count)
    : QDialog(QApplication::activeWindow()), page_count(page_count)
{
    setWindowTitle("打印设置");
    lay_out();
    offer(now);
    connect(&ddlb_paper, &QComboBox::currentTextChanged, this,
            [this](const QString &name) { show_paper(print_setup(name)); });
    connect(&ddlb_printername, &QComboBox::currentTextChanged, this, &w_print_setup::show_printer);
    // activated is emitted for the operator's own choice and not for setCurrentIndex, so
    // choose_printer does not count as a pick.
    connect(&ddlb_printername, &QComboBox::activated, this, [this] { printer_is_picked = true; });
    // A change of choice signals twice, for the button released and for the one pressed, so the
    // handler reads rb_range itself. Leaving rb_range drops the typed range.
    connect(&ranges, &QButtonGroup::idToggled, this, [this] {
        sle_range.setEnabled(rb_range.isChecked());
        if (rb_range.isChecked())
            sle_range.setFocus();
        else
            sle_range.clear();
    });
    connect(&cb_advance, &QPushButton::clicked, this, &w_print_setup::show_print_dialog);
    connect(&cb_1, &QPushButton::clicked, this, &w_print_setup::confirm);
    connect(&cb_2, &QPushButton::clicked, this, &QDialog::reject);
}

void w_print_setup::lay_out()
{
    auto *printer = new QGridLayout(&gb_1);
    add_field(*printer, 0, 0, "名称(&P)", ddlb_printername, 3);
    printer->addWidget(&st_device, 1, 1, 1, 3);
    printer->addWidget(&st_port, 2, 1, 1, 3);
    add_field(*printer, 3, 0, "份数(&I)", em_copies);
    printer->setColumnStretch(3, 1);

    auto *sheet = new QGridLayout(&gb_2);
    add_field(*sheet, 0, 0, "大小(&S)", ddlb_paper, 3);
    add_field(*sheet, 1, 0, "宽度(&W)", em_width);
    add_field(*sheet, 1, 2, "高度(&H)", em_height);
    add_field(*sheet, 2, 0, "左边距", em_left);
    add_field(*sheet, 2, 2, "右边距", em_right);
    add_field(*sheet, 3, 0, "上边距", em_top);
    add_field(*sheet, 3, 2, "下边距", em_bottom);
    sheet->addWidget(&rb_t, 4, 1);
    sheet->addWidget(&rb_l, 4, 3);

    auto *range = new QGridLayout(&gb_3);
    range->addWidget(&rb_all, 0, 0);
    range->addWidget(&rb_current, 0, 1);
    range->addWidget(&rb_range, 1, 0);
    range->addWidget(&sle_range, 1, 1);
    range->addWidget(&ddlb_sides, 2, 1);
    range->addWidget(&cbx_normal, 3, 0, 1, 2);
    range->setRowStretch(4, 1);

    auto *all = new QGridLayout(this);
    all->setSpacing(14);
    all->addWidget(&gb_1, 0, 0, 1, 2);
    all->addWidget(&gb_2, 1, 0);
    all->addWidget(&gb_3, 1, 1);
    all->addLayout(button_row({&cb_advance}, {&cb_1, &cb_2}), 2, 0, 1, 2);
    cb_1.setProperty("main", true);
    cb_1.setDefault(true);
}

void w_print_setup::offer(const print_setup &now)
{
    // The range comes before any value, since the default maximum of 99.99 would cut larger sizes.
    // 210 mm appears as 21.00 cm, and two decimals keep a tenth of a millimetre.
    for (QDoubleSpinBox *each : {&em_width, &em_height, &em_left, &em_top, &em_right, &em_bottom}) {
        each->setRange(0, 999);
        each->setDecimals(2);
        each->setSingleStep(0.1);
        each->setSuffix(" cm");
    }
    em_copies.setRange(1, 99);
    em_copies.setValue(now.copies);
    sle_range.setPlaceholderText("1-3,5");
    ddlb_printername.setPlaceholderText("没有打印机");
    const uo_printer iuo_printer = uo_printer::installed();
    ddlb_printername.addItems(iuo_printer.of_getprinterlist());
    ddlb_paper.addItems(paper_names());
    ddlb_paper.setCurrentText(now.name);
    ddlb_sides.addItems({"奇数页和偶数页", "只打印奇数页", "只打印偶数页"});
    ddlb_sides.setCurrentIndex(now.pages.sides);
    for (QRadioButton *each : {&rb_t, &rb_l})
        directions.addButton(each);
    // The number of buttons before each addition becomes the id: 0, 1 and 2. chosen() casts that
    // id to page_choice::which, so the order here has to match it.
    for (QRadioButton *each : {&rb_all, &rb_current, &rb_range})
        ranges.addButton(each, int(ranges.buttons().size()));
    (now.sheet.landscape ? rb_l : rb_t).setChecked(true);
    ranges.button(now.pages.which)->setChecked(true);
    sle_range.setText(now.pages.range);
    sle_range.setEnabled(rb_range.isChecked());
    cbx_normal.setChecked(!now.pages.one_by_one);
    // show_paper turns to the setup's own printer. Where that one is not installed, it lands on
    // the first in the list, and the default printer then takes its place.
    show_paper(now);
    if (!iuo_printer.names.contains(now.printer))
        choose_printer(iuo_printer.of_getdefaultprinter());
}

// A paper comes with its size, its margins and the printer that it lies in, unless the operator has just picked one.
void w_print_setup::show_paper(const print_setup &known)
{
    em_width.setValue(known.sheet.millimetres.width() / 10);
    em_height.setValue(known.sheet.millimetres.height() / 10);
    // The size can be typed for the custom paper alone; for another paper chosen() takes the size
    // that belongs to the name and ignores these two fields.
    em_width.setEnabled(known.name == custom_paper);
    em_height.setEnabled(known.name == custom_paper);
    em_left.setValue(known.sheet.margins.left() / 10);
    em_top.setValue(known.sheet.margins.top() / 10);
    em_right.setValue(known.sheet.margins.right() / 10);
    em_bottom.setValue(known.sheet.margins.bottom() / 10);
    if (!printer_is_picked)
        choose_printer(known.printer);
}

void w_print_setup::choose_printer(const QString &name)
{
    ddlb_printername.setCurrentIndex(std::max(0, ddlb_printername.findText(name))); // another one where it is gone
    // Called directly, because an unchanged index emits no signal and nothing is connected yet
    // during offer().
    show_printer();
}

void w_print_setup::show_print_dialog()
{
    print_setup setup = chosen();
    of_printerproperties(setup);
    // Compared before choose_printer overwrites the old name. A printer changed in that dialog
    // counts as picked, so a later change of paper leaves it alone; |= keeps an earlier pick.
    printer_is_picked |= setup.printer != ddlb_printername.currentText();
    choose_printer(setup.printer);
    em_copies.setValue(setup.copies);
}

void w_print_setup::show_printer()
{
    const QPrinterInfo printer = QPrinterInfo::printerInfo(ddlb_printername.currentText());
    st_device.setText("设备：     " + printer.makeAndModel());
    st_port.setText("位置：     " + printer.location());
}

print_setup w_print_setup::chosen() const
{
    print_setup setup(ddlb_paper.currentText());
    setup.printer = ddlb_printername.currentText();
    setup.copies = em_copies.value();
    if (setup.name == custom_paper)
        setup.sheet.millimetres = QSizeF(em_width.value(), em_height.value()) * 10;
    setup.sheet.margins = QMarginsF(em_left.value(), em_top.value(), em_right.value(), em_bottom.value()) * 10;
    setup.sheet.landscape = rb_l.isChecked();
    setup.pages = {decltype(page_choice::which)(ranges.checkedId()), sle_range.text().trimmed(),
                   decltype(page_choice::sides)(ddlb_sides.currentIndex()), !cbx_normal.isChecked()};
    return setup;
}

void w_print_setup::confirm()
{
    const auto refuse = [](const QString &text, QWidget &field) {
        message_box("提示", text);
        field.setFocus();
    };
    const print_setup setup = chosen();
    // Millimetres left between the margins, negative where they exceed the sheet. A width of 210
    // less 105 and 96 leaves 9 and is refused; 105 and 95 leave 10 and pass.
    const QSizeF room = turned(setup.sheet).shrunkBy(setup.sheet.margins);
    // The first check that fails decides where the focus goes. accept() runs when none fails, so
    // until then the dialog stays open.
    if (rb_range.isChecked() && setup.pages.among(page_count, 1).isEmpty())
        refuse("页码范围选择出错！ ", sle_range);
    else if (!accepts_width(em_width.value()))
        em_width.setFocus();
    else if (!accepts_height(em_height.value()))
        em_height.setFocus();
    else if (room.width() < 10 || room.height() < 10)
        refuse("页边距太大，纸张上没有打印的位置！", em_left);
    else
        accept();
}
