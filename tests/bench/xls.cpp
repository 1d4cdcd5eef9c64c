// A workbook of 60,000 rows, each with 10 texts and 10 numbers.
#include "measure.h"
#include "xls/workbook/workbook.h"
#include <QTemporaryDir>

int main(int argc, char **argv)
{
    const QTemporaryDir folder;
    const QString path = argc > 1 ? QString::fromLocal8Bit(argv[1]) : folder.filePath("bench.xls");

    QElapsedTimer clock;
    clock.start();
    n_xls_workbook workbook;
    if (workbook.of_open(path) != 1)
        return 1;
    n_xls_worksheet &sheet = *workbook.of_add_worksheet();
    for (int row = 1; row <= 60000; ++row)
        for (int column = 1; column <= 20; ++column) {
            n_xls_cell &cell = sheet.of_get_cell(row, column);
            if (column <= 10)
                sheet.of_set_value(cell, "商品名称" + QString::number(row % 5000) + '-' + QString::number(column), xls_kind::text);
            else
                sheet.of_set_value(cell, row * 1.25 + column, xls_kind::number);
        }
    if (workbook.of_close() != 1)
        return 1;
    report("write", double(clock.nsecsElapsed()) / 1e9, "s");
    report("memory", peak_megabytes(), "mb");
}
