// Every page of every report on a million lines, from the query to the painted rows, beside a plain scan of the lines.
// A page is measured with the period that it begins with, and as NAME_month with the last 31 days. NAME_open is the
// opening of the window.
// Arguments name the windows to measure; without any, all are. BOOKS=FILE measures on books that exist.
#include "bench/books.h"
#include "bench/measure.h"
#include "core/figures/today.h"
#include "forms/look.h"
#include "runtime/window/dialogs.h"
#include "support/report_pages.h"
#include <QApplication>
#include <QTemporaryDir>

/// Null for a page that refuses the days.
static std::optional<double> time_of(const listed_page &page, const story::days &days)
{
    report_window &shown = page.open(days);
    QApplication::processEvents(); // shows it
    bool is_shown = false;
    const double time = processor_milliseconds(2, [&] {
        is_shown = page.query(shown);
        QApplication::processEvents();
    });
    close_reports();
    return is_shown ? std::optional(time) : std::nullopt;
}

/// Some reports read all dates as they open.
static void measure_opening(const listed_page &page)
{
    const double time = processor_milliseconds(2, [&] {
        open_report(page.window, page.keys);
        QApplication::processEvents();
        close_reports();
    });
    print_result((page.name() + "_open").toUtf8(), time, "ms");
}

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    prepare_application(application);
    const QTemporaryDir data;
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, data.path());
    if (const QString given = qEnvironmentVariable("BOOKS"); !given.isEmpty()) {
        open_books(given);
    } else {
        open_empty_books(data.filePath("bench.db"));
        fill_books();
    }
    dialog_answerer = [](QDialog &) { return int(QMessageBox::No); };

    print_result("plain_scan",
                 processor_milliseconds(3, [] { SQLCA.get("SELECT count(*), sum(sl) FROM bill_line NOT INDEXED"); }),
                 "ms");
    const QStringList asked = application.arguments().mid(1);
    std::vector<double> times;
    for (const auto &[ending, days] : {std::pair{"", story::days()}, {"_month", {today().addDays(-30), today()}}}) {
        for (const listed_page &page : all_report_pages(days)) {
            if (!asked.isEmpty() && !asked.contains(page.window))
                continue;
            if (page.index == 0 && days.first.isValid())
                measure_opening(page);
            if (const std::optional<double> time = time_of(page, days)) {
                print_result((page.name() + ending).toUtf8(), *time, "ms");
                times.push_back(*time);
            }
        }
    }
    if (!times.empty())
        print_result("median", median(times), "ms");
}
