#include "core/application.h"

#include <QApplication>
#include <QFile>
#include <QFontDatabase>
#include <QLocale>
#include <QStyleFactory>

void prepare_application(QApplication &application)
{
    application.setOrganizationName("granaria");
    application.setApplicationName("granaria");
    application.setApplicationDisplayName("粮食购销存管理系统");
    QLocale::setDefault(QLocale(QLocale::Chinese, QLocale::China));
    application.setStyle(QStyleFactory::create("Fusion"));
    for (const char *family : {"WenQuanYi Micro Hei", "Noto Sans CJK SC", "Microsoft YaHei", "PingFang SC"}) {
        if (!QFontDatabase::hasFamily(family))
            continue;
        QFont font(family);
        font.setPixelSize(13);
        application.setFont(font);
        break;
    }
    QFile sheet(":/style.qss");
    if (sheet.open(QIODevice::ReadOnly))
        application.setStyleSheet(QString::fromUtf8(sheet.readAll()));
}
