#pragma once
// Printers that write files, and what those files say.
#include "print/job.h"
#include "print/uo_printer.h"
#include <QPrinter>
#include <QProcess>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// The texts of a PDF file, page by page.
inline QStringList pages_of(const QString &pdf)
{
    QProcess reader;
    reader.start("pdftotext", {"-layout", "-enc", "UTF-8", pdf, "-"});
    EXPECT_TRUE(reader.waitForFinished()) << "pdftotext belongs to the packages";
    QStringList pages = QString::fromUtf8(reader.readAllStandardOutput()).split('\f');
    pages.removeLast();
    return pages;
}

/// Takes all print jobs for as long as it lives.
class paper_tray {
public:
    struct job {
        QString title;
        int copies;
        QSizeF millimetres;
        QString file;
        QStringList pages() const { return pages_of(file); }
    };
    std::vector<job> jobs;

    paper_tray()
    {
        uo_printer::stand_in = uo_printer{{"针式", "激光"}, "激光"};
        printer_stand_in = [this](QPrinter &printer) {
            const QString file = folder.filePath(QString::number(jobs.size()) + ".pdf");
            jobs.push_back({printer.docName(), printer.copyCount(),
                            printer.pageLayout().fullRect(QPageLayout::Millimeter).size(), file});
            printer.setOutputFileName(file);
        };
    }
    ~paper_tray()
    {
        printer_stand_in = nullptr;
        uo_printer::stand_in.reset();
    }

private:
    QTemporaryDir folder;
};
