// A DataWindow of 100,000 rows and 12 columns, beside reading the same rows with plain sqlite3 calls.
#include "bench/measure.h"
#include "forms/look.h"
#include "runtime/datawindow/datawindow.h"
#include <QApplication>
#include <QTemporaryDir>
#include <QTest>
#include <sqlite3.h>

// Fills a temporary table with 100,000 lines and times a datawindow on it: retrieving, filtering,
// sorting, painting, then keys and pointer. read_plainly runs this same query through sqlite3 for
// comparison. A second datawindow, grouped by party, repeats the input steps and adds typing into
// a cell. All reading goes through SQLCA, so main connects and fills the table first.
static const char rows_sql[] =
    "SELECT id, bh, rq, khmc, spmc, ggxh, ggdw, mdmc, sl, dj, je, demo FROM line ORDER BY id";

// clang-format off
static const definition lines = grid("bench_lines", rows_sql)
                                    .column("bh", "单据编号").column("rq", "日期", date_format)
                                    .column("khmc", "客户名称").column("spmc", "商品名称")
                                    .column("ggxh", "规格").column("ggdw", "单位").column("mdmc", "仓库")
                                    .column("sl", "数量", quantity_format).total()
                                    .column("dj", "单价", price_format).column("je", "金额", amount_format).total()
                                    .column("demo", "备注");

// Sorting by khmc keeps the rows of a party together, which the grouping needs. The amount is
// worked out from sl and dj, not read from je: the first line has 1.5 * 2.28 = 3.42, while its je
// is 4.5.
static const definition by_party = grid("bench_groups", "SELECT khmc, spmc, sl, dj, je FROM line ORDER BY khmc, id")
                                       .column("khmc", "客户名称").sparse().column("spmc", "商品名称")
                                       .column("sl", "数量", quantity_format).editable().total()
                                       .column("dj", "单价", price_format).editable()
                                       .computed("amount", "金额", "sl * dj", amount_format).total("sum(sl * dj for all)")
                                       .grouped({"khmc"})
                                       .in(band_kind::group_trailer, 28, 1)
                                       .result("sl_group", "sum(sl for group 1)", {240, 0, 90, 28}, quantity_format);
// clang-format on

static void read_plainly()
{
    sqlite3_stmt *statement = nullptr;
    sqlite3_prepare_v2(SQLCA.handle(), rows_sql, -1, &statement, nullptr);
    // Keeps all rows until the end, so the time includes storing and freeing them.
    std::vector<std::vector<std::string>> rows;
    while (sqlite3_step(statement) == SQLITE_ROW) {
        std::vector<std::string> &row = rows.emplace_back(12);
        // The count must match the columns of rows_sql. A NULL gives no text and leaves its string
        // empty. The text is asked for before its length, because sqlite3 converts numbers on that
        // call.
        for (int column = 0; column < 12; ++column)
            if (const auto *text = reinterpret_cast<const char *>(sqlite3_column_text(statement, column)))
                row[size_t(column)].assign(text, size_t(sqlite3_column_bytes(statement, column)));
    }
    sqlite3_finalize(statement);
}

/// Until the screen shows what the key did.
static void press(datawindow &rows, Qt::Key key)
{
    // An open cell editor may hold the focus instead of the datawindow, and the key has to reach
    // whichever has it.
    QTest::keyClick(QApplication::focusWidget() ? QApplication::focusWidget() : &rows, key);
    QApplication::processEvents();
    rows.grab();
}

static void use_by_keyboard_and_mouse(datawindow &rows, const QByteArray &prefix)
{
    rows.setFocus();
    // Starts close to the end, with plenty of rows above for the upward moves.
    rows.go_to(rows.row_count() - 100);
    print_result(prefix + "key_up", milliseconds(5, [&] { press(rows, Qt::Key_Up); }), "ms");
    print_result(prefix + "page_up", milliseconds(5, [&] { press(rows, Qt::Key_PageUp); }), "ms");
    int x = 100;
    print_result(prefix + "pointer",
                 milliseconds(5,
                              [&] {
                                  // Each run moves the pointer to a new place, 107, 114 and so on,
                                  // so there is a real move to handle.
                                  QTest::mouseMove(rows.viewport(), {x += 7, 300});
                                  QApplication::processEvents();
                              }),
                 "ms");
}

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    prepare_application(application);
    const QTemporaryDir folder;
    SQLCA.connect(folder.filePath("bench.db"), true);
    SQLCA.run_script(R"(
        CREATE TABLE line (id INTEGER PRIMARY KEY, bh TEXT, rq TEXT, khmc TEXT, spmc TEXT, ggxh TEXT, ggdw TEXT, mdmc TEXT, sl REAL, dj REAL, je REAL, demo TEXT);
        WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 100000)
        INSERT INTO line SELECT i, '20261226-' || substr('000' || (i % 9999), -4), datetime('2026-01-01', '+' || (i % 360) || ' days'),
            '李家屯粮油店' || (i % 500), '特一粉' || (i % 3000), '25kg', '袋', (i % 7) || '号仓', i % 1000 + 0.5, 1.28 + i % 50, (i % 1000 + 0.5) * 3, '--' FROM n)");
    datawindow rows(lines);
    rows.resize(1280, 700);
    print_result("retrieve", milliseconds(5, [&] { rows.retrieve(); }), "ms");
    // A peak never falls, so it is read before the plain read and the grouped datawindow can raise
    // it.
    print_result("memory", peak_megabytes(), "MB");
    // The pattern fits 111 of the 3000 product names: 12, 120 to 129 and 1200 to 1299. Year-first
    // text compares in date order.
    print_result("filter",
                 milliseconds(5, [&] { rows.filter("spmc like '%粉12%' and string(rq,'yyyy-mm-dd')>='2026-03-01'"); }),
                 "ms");
    rows.filter("");
    print_result("sort", milliseconds(3, [&] { rows.sort("khmc A, sl D"); }), "ms");
    rows.show();
    QApplication::processEvents();
    // Takes the work of a first paint out of the timing below.
    rows.grab();
    print_result("paint", milliseconds(5, [&] { rows.grab(); }), "ms");
    print_result("plain_read", milliseconds(5, read_plainly), "ms");
    use_by_keyboard_and_mouse(rows, "");

    datawindow groups(by_party);
    groups.resize(1280, 700);
    groups.retrieve();
    groups.show();
    use_by_keyboard_and_mouse(groups, "groups_");
    // Counts up across runs so that each one types a different quantity.
    int typed = 0;
    print_result("groups_type_number",
                 milliseconds(3,
                              [&] {
                                  // Must come before the typing, which goes to whatever widget has
                                  // the focus.
                                  groups.go_to(50000, "sl");
                                  QTest::keyClicks(QApplication::focusWidget(), QString::number(++typed));
                                  press(groups, Qt::Key_Tab);
                              }),
                 "ms");
}
