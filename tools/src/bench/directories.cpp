// A catalogue of 20,000 products, the rename of a warehouse that stands in most of a million lines, and their removal.
#include "bench/books.h"
#include "bench/measure.h"
#include "core/directories/names.h"
#include "forms/look.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/window.h"
#include <QApplication>
#include <QPushButton>
#include <QTemporaryDir>

// Times work on a large catalogue: two list windows go through the same steps, then a warehouse is
// renamed and the books are cleared. main fills the books first, then adds products and their
// barcodes. measure_list drives each window through its datawindow and its buttons, so the steps
// change the stored data and their order matters.
static void fill_catalogue()
{
    // Numbers run from 2001 to 20000, which makes 18,000 products. Number 2001 becomes 特一粉2001
    // with code F-2001 in 分类1, as 2001 % 40 is 1.
    SQLCA.execute(R"(
        WITH RECURSIVE n(i) AS (SELECT 2001 UNION ALL SELECT i + 1 FROM n WHERE i < 20000)
        INSERT INTO product (cac_name, idbh, spmc, spbh, splb, ggxh, spys, spdw, spjj, spsj1)
        SELECT :cac_name, i, '特一粉' || i, 'F-' || i, '分类' || (i % 40), '25', '--', '袋', 70, 86 FROM n)");
    // Copies from product, so it must run after the insert above. Product 2001 gets barcode
    // 692001.
    SQLCA.execute(
        "INSERT INTO barcode (cac_name, idbh, sptm, spmc) SELECT cac_name, idbh, 690000 + idbh, spmc FROM product");
}

static window *open_painted(const char *class_name)
{
    window *shown = open_window(class_name);
    QApplication::processEvents();
    return shown;
}

static void press(window &in, const QString &caption)
{
    // Matches only the start of the caption, so text after it, such as a shortcut, does no harm.
    // click() runs the connected slots before it returns.
    for (auto *button : in.findChildren<QPushButton *>())
        if (button->text().startsWith(caption))
            button->click();
    QApplication::processEvents();
}

static void measure_list(const QByteArray &name, const char *class_name)
{
    print_result(name + "_open",
                 milliseconds(3,
                              [&] {
                                  open_painted(class_name)->close();
                                  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
                              }),
                 "ms");
    window &list = *open_painted(class_name);
    datawindow &rows = *list.findChild<datawindow *>();
    // Shared by the next two steps, which each move on one row per run, from 10001. The list must
    // therefore hold well over 10,000 rows.
    int row = 10000;
    print_result(name + "_next_row",
                 milliseconds(5,
                              [&] {
                                  rows.go_to(++row);
                                  QApplication::processEvents();
                              }),
                 "ms");
    print_result(name + "_save_one_row",
                 milliseconds(3,
                              [&] {
                                  // A fresh row each time, because the row of the run before
                                  // already holds 71.
                                  rows.set(++row, "spjj", 71);
                                  press(list, "保存");
                              }),
                 "ms");
    print_result(name + "_delete_first_and_save",
                 milliseconds(3,
                              [&] {
                                  rows.delete_row(0);
                                  press(list, "保存");
                              }),
                 "ms");
    print_result(name + "_clean_up", milliseconds(1, [&] { press(list, "清理"); }), "ms");
    list.close();
}

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    prepare_application(application);
    const QTemporaryDir data;
    // open_books writes the database path through a default QSettings, so the format and folder
    // must be set before it.
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, data.path());
    open_empty_books(data.filePath("bench.db"));
    fill_books();
    fill_catalogue();

    measure_list("catalogue", "w_commod");
    measure_list("barcodes", "w_spmc_modify");
    // Run once: afterwards the old name is gone and a second run would have nothing to rename.
    print_result(
        "rename_warehouse",
        milliseconds(1, [] { rename_entry(directory::warehouse, "成品库", "东库", rename_reach::everywhere); }), "ms");
    // Shows how many lines the rename time covers. It has to be read before clear_books.
    print_result("renamed_lines", SQLCA.get("SELECT count(*) FROM bill_line WHERE mdmc = '东库'").real(), "lines");
    print_result("clear_books", milliseconds(1, clear_books), "ms");
}
