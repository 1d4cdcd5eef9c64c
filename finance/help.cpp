#include "finance/help.h"

#include "runtime/window/dialogs.h"
#include <QDesktopServices>
#include <QDir>
#include <QStandardPaths>
#include <QUrl>

void show_help()
{
    // A browser reads no resources: the pages are laid beside the other temporary data, anew each time,
    // since a newer program may bring newer ones.
    const QDir pages(QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/help");
    pages.mkpath(".");
    const QDir resources(":/help");
    for (const QString &name : resources.entryList()) {
        QFile::remove(pages.filePath(name));
        QFile::copy(resources.filePath(name), pages.filePath(name));
    }
    if (!QDesktopServices::openUrl(QUrl::fromLocalFile(pages.filePath("index.html"))))
        message_box("提示", "无法打开帮助页面：\r" + QDir::toNativeSeparators(pages.filePath("index.html")));
}
