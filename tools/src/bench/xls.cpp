// A workbook of 60,000 rows, each with 10 texts and 10 numbers: xls [PATH] writes cells,
// xls PATH --export a DataWindow.
#include "bench/measure.h"
#include "forms/look.h"
#include "runtime/window/dialogs.h"
#include "xls/export/n_cst_dw2excel.h"
#include "xls/workbook/workbook.h"
#include <QApplication>
#include <QTemporaryDir>

static constexpr int rows = 60000;

// Answers -1 when the workbook can't be opened, and otherwise what of_close answers; main takes 1
// for success.
static int write_cells(const QString &path)
{
    n_xls_workbook workbook;
    if (workbook.of_open(path) != 1)
        return -1;
    n_xls_worksheet &sheet = *workbook.of_add_worksheet();
    for (int row = 1; row <= rows; ++row)
        for (int column = 1; column <= 20; ++column) {
            n_xls_cell &cell = sheet.of_get_cell(row, column);
            // The row enters the text modulo 5000, so the 600,000 texts hold 50,000 different
            // ones: row 5001 repeats row 1 in each of these columns.
            if (column <= 10)
                sheet.of_set_value(cell, "商品名称" + QString::number(row % 5000) + '-' + QString::number(column),
                                   xls_kind::text);
            else
                sheet.of_set_value(cell, row * 1.25 + column, xls_kind::number);
        }
    return workbook.of_close();
}

// Lets SQL make the same values that write_cells computes, so that the two ways of writing can be
// compared.
static int export_rows(QApplication &application, const QString &path)
{
    prepare_application(application);
    // Answers questions with Yes, so that the export doesn't wait for a person.
    dialog_answerer = [](QDialog &) { return int(QMessageBox::Yes); };
    const QTemporaryDir folder;
    SQLCA.connect(folder.filePath("bench.db"), true);
    QStringList columns;
    definition_builder built = grid("bench_export", "SELECT * FROM line");
    for (int column = 1; column <= 20; ++column) {
        const QString name = "c" + QString::number(column);
        // Column 3 becomes '商品名称' || (i % 5000) || '-3' AS c3, and column 12 becomes i * 1.25 + 12
        // AS c12. The alias is the name that the grid's column gets below, so the two must change
        // together.
        columns.append(column <= 10 ? QString("'商品名称' || (i % 5000) || '-%1' AS %2").arg(column).arg(name)
                                    : QString("i * 1.25 + %1 AS %2").arg(column).arg(name));
        built.column(name, name, column <= 10 ? "" : amount_format);
    }
    // The grid's query selects from this table, so it has to exist before retrieve runs.
    SQLCA.run_script(
        QString(
            "CREATE TABLE line AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < %1) SELECT %2 FROM n")
            .arg(rows)
            .arg(columns.join(", ")));
    const definition line(built);
    datastore shown(line);
    shown.retrieve();
    // Taken once the rows are loaded. The figure is a peak and never falls, so the one that main
    // prints at the end exceeds it just by what the export needed beyond that peak.
    print_result("memory_before", peak_megabytes(), "mb");
    QElapsedTimer clock;
    clock.start();
    const int result = n_cst_dw2excel().of_export(shown, path);
    print_result("export", double(clock.nsecsElapsed()) / 1e9, "s");
    return result;
}

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    const QTemporaryDir folder;
    // Without a path the workbook goes to the temporary folder and is removed with it. A second
    // argument, whatever its text, chooses the export.
    const QString path = argc > 1 ? QString::fromLocal8Bit(argv[1]) : folder.filePath("bench.xls");
    if (argc > 2) {
        if (export_rows(application, path) != 1)
            return 1;
    } else {
        QElapsedTimer clock;
        clock.start();
        if (write_cells(path) != 1)
            return 1;
        print_result("write", double(clock.nsecsElapsed()) / 1e9, "s");
    }
    print_result("memory", peak_megabytes(), "mb");
}
