// Entering a sales bill with 100,000 stored bills of ten lines, beside the same in an empty account set.
#include "bench/measure.h"
#include "core/bills/bill_lines.h"
#include "core/bills/save_bill.h"
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "forms/look.h"
#include "runtime/window/window.h"
#include "tradebook/kinds.h"
#include <QApplication>
#include <QSettings>
#include <QTemporaryDir>

static void fill_books()
{
    SQLCA.run_script(R"(
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 2000)
        INSERT INTO product (cac_name, idbh, spmc, spbh, splb, ggxh, spys, spdw, spjj, spsj1)
        SELECT (SELECT cac_name FROM account_sets), i, '特一粉' || i, 'F-' || i, '成品', '25', '--', '袋', 70, 86 FROM n;
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000)
        INSERT INTO bill (cac_name, bh, types, rq, khmc, account_rec, ready_money, itemmc, empname, ywy)
        SELECT (SELECT cac_name FROM account_sets), 'B' || i, iif(i % 4, '销售', '进货'), datetime('2024-01-01', '+' || i / 100 || ' days'),
            '客户' || i % 500, 860, 800, '现金', '王敏', '王敏' FROM n;
        INSERT INTO receivable (cac_name, bh, types, rq, khmc, ready_money) SELECT cac_name, bh, types, rq, khmc, 60 FROM bill WHERE types = '销售';
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 10)
        INSERT INTO bill_line (cac_name, bh, idbh, types, rq, spmc, spbh, splb, ggxh, spys, ggdw, mdmc, spjj, spsj, xscb, sl, je, zk, zkje, sl_js)
        SELECT cac_name, bh, i, types, rq, '特一粉' || ((b.id * 7 + i * 13) % 2000), 'F-1', '成品', '25', '--', '袋', '成品库', 70, 86, 70,
            iif(types = '进货', 30, 1), 86, 1, 86, 1 FROM bill b, n WHERE types IN ('销售', '进货');)");
}

static void measure(const QString &with)
{
    const auto report_as = [&](const char *name, double time) { report((name + with).toUtf8(), time, "ms"); };
    report_as("open", milliseconds(5, [] {
                  window *bill = open_window("w_ware_sales");
                  QApplication::processEvents();
                  bill->close();
                  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
              }));
    datastore lines("sale_lines");
    report_as("look_up", milliseconds(20, [&] {
                  const int row = lines.row_count() ? 0 : add_line(kinds::sales.lines[0], lines);
                  lines.set(row, "spmc", "特一粉77");
                  line_changed({kinds::sales.lines[0], lines, row, "客户7"}, "spmc");
              }));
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
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, data.path());
    for (const char *name : {"_empty", ""}) {
        const QString file = data.filePath(QString("bench%1.db").arg(name));
        QSettings().setValue("database/path", file);
        create_database(file);
        open_database();
        gs_cac_name = SQLCA.get("SELECT cac_name FROM account_sets").text();
        gstr_user = administrator_rights();
        if (!*name)
            fill_books();
        measure(name);
    }
}
