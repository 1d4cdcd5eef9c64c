#include "finance/backup.h"

#include "core/schema/back_up_books.h"
#include "core/session/settings.h"
#include "runtime/database/transaction.h"
#include <QDir>

bool offer_backup(const QString &question, message_icon icon)
{
    if (const answer given = ask_before_closing("", question, icon); given != answer::yes)
        return given == answer::no;
    const QString path = settings::backup_path();
    try {
        back_up_books(path);
    } catch (const database_error &error) {
        message_box("错误", "数据备份失败!\r" + QDir::toNativeSeparators(path) + '\r' + error.text(),
                    message_icon::stop);
        return false;
    }
    message_box("提示", "数据备份成功!\r备份文件：" + QDir::toNativeSeparators(path));
    return true;
}
