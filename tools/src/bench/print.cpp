// A list of 10,000 rows: until its first page is seen, and until all of it is a PDF.
#include "bench/measure.h"
#include "forms/look.h"
#include "print/job.h"
#include "print/w_print_preview.h"
#include "runtime/window/dialogs.h"
#include <QApplication>
#include <QFileDialog>
#include <QTemporaryDir>

// clang-format off
static const definition lines = grid("bench_print", R"(
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 10000)
        SELECT '20261226-' || substr('000' || i % 9999, -4) AS bh, datetime('2026-01-01', '+' || (i % 360) || ' days') AS rq,
               iif(i % 3, '李家屯粮油店', '哈尔滨市道外区东风粮油批发市场') AS khmc, '特一粉 25kg ' || i AS spmc, '袋' AS ggdw,
               i % 1000 + 0.5 AS sl, 1.28 + i % 50 AS dj, i * 3.5 AS je, '货到付款，送货上门' AS demo FROM n)")
                                    .column("bh", "单据编号").column("rq", "日期", date_format).column("khmc", "客户名称").width(160)
                                    .column("spmc", "商品名称").width(160).column("ggdw", "单位").column("sl", "数量", quantity_format).total()
                                    .column("dj", "单价", price_format).column("je", "金额", amount_format).total().column("demo", "备注");
// clang-format on

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    prepare_application(application);
    const QTemporaryDir folder;
    // The query makes its rows from constants and reads no table, so a database in a folder that
    // is removed on leaving main is enough.
    SQLCA.connect(folder.filePath("bench.db"), true);
    datastore rows(lines);
    // The rows are read before the first clock starts, so this query counts in neither figure.
    rows.retrieve();
    print_result("first_page",
                 milliseconds(5,
                              [&] {
                                  w_print_preview preview({"", rows}, print_setup("A4"));
                                  preview.show();
                                  QApplication::processEvents();
                                  // Draws the window into a pixmap at once, so a run can't end
                                  // before the page is rendered, even if the screen hasn't asked
                                  // for a paint yet.
                                  preview.grab();
                              }),
                 "ms");
    // Stands in for the person at the file dialog and accepts list.pdf in the temporary folder.
    // The cast to a reference throws std::bad_cast for another kind of dialog, so an unexpected
    // question ends the run instead of being timed as part of a PDF.
    dialog_answerer = [&](QDialog &dialog) {
        dynamic_cast<QFileDialog &>(dialog).selectFile(folder.filePath("list.pdf"));
        return int(QDialog::Accepted);
    };
    const print_setup setup("A4");
    const pages sheets(rows, setup.sheet);
    print_result("pdf", milliseconds(2, [&] { save_pdf(sheets, setup, ""); }), "ms");
    // The count goes through print_result as a double, so 250 pages would read 250.00.
    print_result("pages", sheets.count(), "");
}
