#pragma once
// Four lines of bills, and their way into a workbook and back.
#include "core/session/session.h"
#include "support/account_set.h"
#include "support/xls_reader.h"
#include "xls/export/n_cst_dw2excel.h"

class export_test : public database_test {
protected:
    void SetUp() override
    {
        database_test::SetUp();
        begin_session();
        SQLCA.run_script(R"(
            CREATE TABLE line (bh TEXT, khmc TEXT, types TEXT, rq TEXT, sl REAL, dj REAL, je REAL, done TEXT);
            INSERT INTO line VALUES
                ('007', '李家屯', '小麦', '2026-12-01 08:05:30', 1.5, 2.25, 3.375, 'Y'),
                ('008', '李家屯', '小麦', '2026-12-02', -0.5, NULL, 4, 'N'),
                ('009', '李家屯', '玉米', '2026-12-03', 1, 2, 5, 'N'),
                ('010', '张三', '玉米', '2026-12-04', 8, 2.1255, 6, 'N'))");
    }
    void TearDown() override
    {
        gstr_user = {};
        database_test::TearDown();
    }

    const QJsonObject exported(const datastore &rows, n_cst_dw2excel converter = {})
    {
        EXPECT_EQ(converter.of_export(rows, path), 1);
        return read_xls(path);
    }
    /// The cells' values row by row, empty ones left out.
    static QStringList values(const QJsonObject &read)
    {
        const QJsonObject sheet = read["sheets"]["Sheet1"].toObject();
        QStringList rows;
        for (int row = 1; sheet.contains("A" + QString::number(row)); ++row) {
            QStringList cells;
            for (const QChar column : QString("ABCDEFGHIJ"))
                if (const QString text = sheet[column + QString::number(row)]["value"].toVariant().toString();
                    !text.isEmpty())
                    cells.append(column + (':' + text));
            rows.append(cells.join(' '));
        }
        return rows;
    }

    const QString path = file("清单.xls");
    dialogs_test_hands hands;
};
