/*
 * Sends laid-out pages to a printer or into a PDF file, with one painting routine for both. The
 * page choice is resolved first, then the printer is checked or the file asked for, and after that
 * the device gets its page layout and the pages are painted. Failures are told to the operator
 * here, so callers need no message of their own. Sheets fed by hand go out as a separate job for
 * each page.
 */
#include "print/job.h"

#include "runtime/window/dialogs.h"
#include "runtime/window/wait.h"
#include <QPdfWriter>
#include <QPrinter>
#include <QPrinterInfo>
#include <QSaveFile>

std::function<void(QPrinter &)> printer_stand_in;

static QPageSize size_of(const print_setup &how)
{
    return QPageSize(how.sheet.millimetres, QPageSize::Millimeter, how.name);
}

// Landscape is expressed by the orientation alone; the size stays that of the upright paper, as
// has_paper() compares it too.
static void set_page(QPagedPaintDevice &device, const print_setup &how)
{
    // Margins are the pages' own.
    device.setPageLayout({size_of(how),
                          how.sheet.landscape ? QPageLayout::Landscape : QPageLayout::Portrait,
                          {},
                          QPageLayout::Millimeter});
}

// Sizes match when width and height each differ by less than 2 mm, since drivers round: 241.3 ×
// 139.7 is found in a driver's 241 × 140. A printer that lists no sizes gets the benefit of the
// doubt.
static bool has_paper(const QPrinterInfo &printer, const QPageSize &wanted)
{
    const QSizeF size = wanted.size(QPageSize::Millimeter);
    const auto is_wanted = [&](const QPageSize &known) {
        const QSizeF difference = known.size(QPageSize::Millimeter) - size;
        return std::abs(difference.width()) < 2 && std::abs(difference.height()) < 2;
    };
    // An empty size means that the driver states no limit, so a printer with custom sizes then
    // takes the paper.
    const QSizeF most = printer.maximumPhysicalPageSize().size(QPageSize::Millimeter);
    const bool cuts_to_size = printer.supportsCustomPageSizes()
                              && (most.isEmpty() || (size.width() <= most.width() && size.height() <= most.height()));
    const QList<QPageSize> sizes = printer.supportedPageSizes();
    return cuts_to_size || sizes.isEmpty() || std::any_of(sizes.begin(), sizes.end(), is_wanted);
}

static bool can_print(const print_setup &how)
{
    if (printer_stand_in)
        return true;
    const auto refuse = [](const QString &text, const QString &reason) {
        message_box("提示", text, message_icon::exclamation, reason + "也可以保存为 PDF 文件。");
        return false;
    };
    if (how.printer.isEmpty())
        return refuse("未找到指定的打印机！", "这台电脑没有打印机。");
    const QPrinterInfo printer = QPrinterInfo::printerInfo(how.printer);
    if (printer.isNull())
        return refuse("未找到指定的打印机！",
                      QString("『%1』已经不可用，请在打印设置中选择其他打印机。").arg(how.printer));
    if (printer.state() == QPrinter::Error)
        return refuse("打印机已停止工作！", QString("请检查『%1』，或在打印设置中选择其他打印机。").arg(how.printer));
    if (!has_paper(printer, size_of(how)))
        return refuse("打印机不支持所选的纸张！",
                      QString("『%1』没有『%2』纸张，请在打印设置中选择其他纸张或打印机。").arg(how.printer, how.name));
    return true;
}

// The numbers must be free of duplicates, as among() gives them, because the first page is
// recognised by its number.
static bool paint(QPagedPaintDevice &device, const pages &sheets, const QList<int> &numbers)
{
    // Held in an optional so that the notice for more than ten pages goes away on whichever return
    // is taken.
    std::optional<w_tipsabc> wait;
    if (numbers.size() > 10)
        wait.emplace("正在传送数据，请等待……");
    QPainter painter;
    if (!painter.begin(&device))
        return false;
    for (const int number : numbers) {
        // begin() has already opened the first page; asking for a new one there would put a blank
        // sheet in front.
        if (number != numbers.first() && !device.newPage())
            return false;
        painter.save();
        // Pages are drawn in units of 1/96 inch. On a device with 600 dots per inch the factor is
        // 6.25.
        painter.scale(device.logicalDpiX() / 96.0, device.logicalDpiY() / 96.0);
        sheets.draw(painter, number - 1);
        painter.restore();
    }
    return painter.end();
}

static bool send(const pages &sheets, const print_setup &how, const QString &title, const QList<int> &numbers,
                 int copies)
{
    QPrinter printer(QPrinter::HighResolution);
    if (printer_stand_in)
        printer.setOutputFormat(QPrinter::PdfFormat);
    else
        printer.setPrinterName(how.printer);
    // Makes the paper's edge the origin instead of the printable area's, or the pages' own margins
    // would be added to the printer's.
    printer.setFullPage(true);
    set_page(printer, how);
    printer.setDocName(title);
    printer.setCopyCount(copies);
    if (printer_stand_in)
        printer_stand_in(printer);
    if (paint(printer, sheets, numbers))
        return true;
    message_box("提示", "打印失败!", message_icon::stop,
                QString("『%1』没有接受打印内容，请检查打印机，或者保存为 PDF 文件。").arg(how.printer));
    return false;
}

// For sheets that are fed by hand: the operator says when the next one lies ready.
static bool print_one_by_one(const pages &sheets, const print_setup &how, const QString &title,
                             const QList<int> &numbers)
{
    // Goes through the whole choice once per copy: two copies of pages 1 and 3 come as 1, 3, 1, 3.
    // Each job therefore asks for a single copy.
    for (int copy = 0; copy < how.copies; ++copy) {
        for (const int number : numbers) {
            if (how.pages.which == page_choice::shown) {
                message_box("提示", QString("打印第%1页，请准备好打印纸张！ ").arg(number));
            } else {
                const QString text =
                    QString(
                        "%1第『%2』页，请准备好打印纸张 ……\r\n\r\n按【是】开始打印，【否】取消本页打印，【取消】取消剩余全部打印作业！")
                        .arg(how.pages.which == page_choice::typed ? "正准备打印" : "打印")
                        .arg(number);
                const answer given = ask_or_cancel("提示", text, message_icon::question, answer::yes);
                if (given == answer::cancel)
                    return false;
                // Skips this page in this copy; the next copy asks about it again.
                if (given == answer::no)
                    continue;
            }
            if (!send(sheets, how, title, {number}, 1))
                return false;
        }
    }
    return true;
}

static QList<int> chosen_pages(const pages &sheets, const print_setup &how, int current_page)
{
    const QList<int> numbers = how.pages.among(sheets.count(), current_page);
    if (numbers.isEmpty())
        message_box("提示", "页码范围选择出错！ ");
    return numbers;
}

bool print_pages(const pages &sheets, const print_setup &how, const QString &title, int current_page)
{
    const QList<int> numbers = chosen_pages(sheets, how, current_page);
    if (numbers.isEmpty() || !can_print(how))
        return false;
    return how.pages.one_by_one ? print_one_by_one(sheets, how, title, numbers)
                                : send(sheets, how, title, numbers, how.copies);
}

bool save_pdf(const pages &sheets, const print_setup &how, const QString &title, int current_page)
{
    const QList<int> numbers = chosen_pages(sheets, how, current_page);
    // An empty path stands for both an empty choice and a cancelled file dialog; the operator
    // needs no further message in either case.
    const QString path = numbers.isEmpty()
                             ? QString()
                             : choose_file_to_save("保存为 PDF 文件", "PDF 文件 (*.pdf)", "pdf", title + ".pdf");
    if (path.isEmpty())
        return false;
    // QSaveFile writes beside the target and replaces it in commit(). Leaving without commit()
    // discards the new content and keeps the old file.
    QSaveFile file(path);
    bool written = file.open(QIODevice::WriteOnly);
    if (written) {
        QPdfWriter writer(&file);
        set_page(writer, how);
        writer.setTitle(title);
        written = paint(writer, sheets, numbers);
    }
    if (written && file.commit())
        return true;
    message_box("提示", "保存失败!", message_icon::stop, file.errorString());
    return false;
}
