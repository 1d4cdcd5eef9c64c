// Entering a sales bill among a million stored lines, beside the same in an empty account set.
#include "bench/books.h"
#include "bench/measure.h"
#include "core/bills/bill_lines.h"
#include "core/bills/save_bill.h"
#include "forms/look.h"
#include "runtime/window/window.h"
#include "tradebook/kinds.h"
#include <QApplication>
#include <QSettings>
#include <QTemporaryDir>

// Times the opening of a sales window, the look-up of a typed product name and the saving of a
// 50-line bill. main repeats these in two account sets in a temporary folder, one left empty and
// one filled by fill_books. The suffix it passes in keeps their results apart.
static void measure(const QString &with)
{
    const auto report_as = [&](const char *name, double time) { print_result((name + with).toUtf8(), time, "ms"); };
    report_as("open", milliseconds(5, [] {
                  window *bill = open_window("w_ware_sales");
                  QApplication::processEvents();
                  bill->close();
                  // Qt holds back deferred deletions until an event loop gets control, and none
                  // runs here. Sending them now counts them in this run, and closed windows don't
                  // pile up.
                  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
              }));
    datastore lines("sale_lines");
    report_as("look_up", milliseconds(20, [&] {
                  // The first run adds the row and later runs reuse row 0, so the store stays at
                  // one line.
                  const int row = lines.row_count() ? 0 : add_line(kinds::sales.lines[0], lines);
                  lines.set(row, "spmc", "特一粉77");
                  line_changed({kinds::sales.lines[0], lines, row, "客户7"}, "spmc");
              }));
    // Lives outside the lambda so that each run saves under a new number: N1, N2 and so on.
    int bills = 0;
    report_as("save", milliseconds(10, [&] {
                  lines.reset();
                  for (int line = 0; line < 50; ++line) {
                      const int row = add_line(kinds::sales.lines[0], lines);
                      lines.set(row, "spmc", QString("特一粉%1").arg(line + 100));
                  }
                  const number total = total_of(kinds::sales, {&lines});
                  save_bill(kinds::sales,
                            {QString("N%1").arg(++bills), "销售", QDateTime::currentDateTime(), "客户7", total, total,
                             "现金", "王敏", "王敏"},
                            {&lines});
              }));
}

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    prepare_application(application);
    const QTemporaryDir data;
    // Must come before open_empty_books, which writes the database path through a default
    // QSettings.
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, data.path());
    for (const char *name : {"_empty", ""}) {
        open_empty_books(data.filePath(QString("bench%1.db").arg(name)));
        if (!*name)
            fill_books();
        measure(name);
    }
}
