#pragma once
// A database file of its own for each test.
#include "runtime/database/transaction.h"
#include "support/texts.h"
#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

class database_test : public testing::Test {
protected:
    void SetUp() override { SQLCA.connect(file(), true); }
    void TearDown() override { SQLCA.disconnect(); }
    QString file(const QString &name = "granaria.db") const { return folder.filePath(name); }

    /// Until accept_writes(), the database refuses such statements: "INSERT ON party".
    static void refuse_writes(const QString &what)
    {
        SQLCA.run_script("CREATE TEMP TRIGGER refused BEFORE " + what + " BEGIN SELECT RAISE(ABORT, 'refused'); END");
    }
    static void accept_writes() { SQLCA.run_script("DROP TRIGGER refused"); }

    /// Disconnects, and overwrites the table's first page in the file.
    void damage_table(const QString &table)
    {
        const qint64 page = SQLCA.get("SELECT rootpage FROM sqlite_master WHERE name = ?", table).integer();
        const qint64 size = SQLCA.get("PRAGMA page_size").integer();
        SQLCA.disconnect();
        QFile damaged(file());
        ASSERT_TRUE(damaged.open(QIODevice::ReadWrite) && damaged.seek((page - 1) * size));
        damaged.write(QByteArray(size, 'x'));
    }

    QTemporaryDir folder;
};
