#include "print/uo_printer.h"

#include "print/papers.h"
#include "runtime/window/dialogs.h"
#include <QApplication>
#include <QDialogButtonBox>
#include <QPrintDialog>
#include <QPrinter>
#include <QPrinterInfo>
#include <QPushButton>

std::optional<uo_printer> uo_printer::stand_in;

uo_printer uo_printer::installed()
{
    return stand_in ? *stand_in : uo_printer{QPrinterInfo::availablePrinterNames(), QPrinterInfo::defaultPrinterName()};
}

QStringList uo_printer::of_getprinterlist() const
{
    // Qt reports no failure. A list that lacks even the default printer was not read.
    if (names.isEmpty() && !default_name.isEmpty())
        message_box("提示", "取得打印机列表时出错！ ");
    return names;
}

QString uo_printer::of_getdefaultprinter() const
{
    if (default_name.isEmpty())
        message_box("提示", "取得默认打印机时出错！ ", message_icon::exclamation);
    return default_name;
}

void of_printerproperties(print_setup &setup)
{
    QPrinter printer(QPrinterInfo::printerInfo(setup.printer));
    printer.setCopyCount(setup.copies);
    QPrintDialog dialog(&printer, QApplication::activeWindow());
    dialog.setOptions({}); // pages and files are chosen in our own windows
    if (const auto *buttons = dialog.findChild<QDialogButtonBox *>({}, Qt::FindDirectChildrenOnly))
        buttons->button(QDialogButtonBox::Ok)->setText("确定"); // in place of 打印
    if (run_dialog(dialog) != QDialog::Accepted)
        return;
    if (!printer.printerName().isEmpty())
        setup.printer = printer.printerName();
    setup.copies = printer.copyCount();
}
