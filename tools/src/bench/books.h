#pragma once
// The books that benchmarks work on.
#include "core/schema/schema.h"
#include "core/session/session.h"
#include "runtime/database/transaction.h"
#include <QSettings>

inline void open_empty_books(const QString &file)
{
    QSettings().setValue("database/path", file);
    create_database(file);
    open_database();
    gs_cac_name = SQLCA.get("SELECT cac_name FROM account_sets").text();
    gstr_user = administrator_rights();
}

/// 2,000 products and 100,000 bills of ten lines, all in the warehouse 成品库.
inline void fill_books()
{
    const QString usual_cache = SQLCA.get("PRAGMA cache_size").text();
    SQLCA.run_script("PRAGMA cache_size = -500000"); // in KB, and only while the lines go in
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
    SQLCA.run_script("PRAGMA cache_size = " + usual_cache);
}
