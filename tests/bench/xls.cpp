// Writes a large workbook, as a long list that is exported: 60,000 rows of 10 texts and 10 numbers.
#include "xls/workbook/workbook.h"
#include <QElapsedTimer>
#include <QTemporaryDir>
#include <cstdio>
#include <sys/resource.h>

int main(int argc, char **argv)
{
    const QTemporaryDir folder;
    QElapsedTimer timer;
    timer.start();

    n_xls_workbook workbook;
    if (workbook.of_open(argc > 1 ? QString::fromLocal8Bit(argv[1]) : folder.filePath("bench.xls")) != 1)
        return 1;
    n_xls_worksheet *sheet = workbook.of_add_worksheet();
    for (int row = 1; row <= 60000; ++row)
        for (int column = 1; column <= 20; ++column) {
            n_xls_cell &cell = sheet->of_get_cell(row, column);
            if (column <= 10) {
                sheet->of_set_value(cell, "商品名称" + QString::number(row % 5000) + '-' + QString::number(column), xls_kind::text);
            } else {
                sheet->of_set_value(cell, row * 1.25 + column, xls_kind::number);
            }
        }
    if (workbook.of_close() != 1)
        return 1;
    std::printf("write %.3f s\n", double(timer.nsecsElapsed()) / 1e9);

    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    std::printf("memory %.0f mb\n", double(usage.ru_maxrss) / 1024);
}
