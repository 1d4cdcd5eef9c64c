#include "core/schema/back_up_books.h"

#include "core/schema/schema.h"
#include "runtime/database/transaction.h"
#include <QDir>
#include <QFileInfo>
#include <QLockFile>

static bool holds_entries(transaction &books)
{
    return books
        .get("SELECT EXISTS (SELECT 1 FROM bill WHERE bh NOT LIKE '期初%') OR EXISTS (SELECT 1 FROM product) "
             "OR EXISTS (SELECT 1 FROM party)")
        .integer();
}

static bool backup_holds_entries(const QString &path)
{
    try {
        transaction backup;
        backup.connect(path, false, database_mark);
        return holds_entries(backup);
    } catch (const database_error &) {
        return false; // there is none, or none that could be restored
    }
}

void back_up_books(const QString &path)
{
    QDir().mkpath(QFileInfo(path).path());
    // Programs take turns. Where the lock can't be written, the copy can't either, and tells why.
    QLockFile turn(path + ".lock");
    if (!turn.tryLock(std::chrono::seconds(40)) && turn.error() == QLockFile::LockFailedError)
        throw database_error("另一个程序正在备份，请稍后再试。");
    if (!holds_entries(SQLCA) && backup_holds_entries(path))
        throw database_error("当前数据库还没有数据，不能替换已有的备份。如确实需要备份，请先移走原备份文件。");
    SQLCA.back_up(path);
}
