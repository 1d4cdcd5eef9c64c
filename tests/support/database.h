#pragma once
// A database file of its own for each test.
#include "runtime/database/transaction.h"
#include "support/texts.h"
#include <QTemporaryDir>
#include <gtest/gtest.h>

class database_test : public testing::Test {
protected:
    void SetUp() override { SQLCA.connect(file(), true); }
    void TearDown() override { SQLCA.disconnect(); }
    QString file(const QString &name = "granaria.db") const { return folder.filePath(name); }

    QTemporaryDir folder;
};
