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
    application.setWindowIcon(QIcon(":/pictures/granaria.svg"));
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
    // What the style sheet can't reach: links, and what popups of Qt's own select.
    QPalette colours = application.palette();
    for (const auto role : {QPalette::Link, QPalette::Highlight})
        colours.setColor(role, QColor(0x2a, 0x6e, 0x4e));
    application.setPalette(colours);
    QFile sheet(":/style.qss");
    if (sheet.open(QIODevice::ReadOnly))
        application.setStyleSheet(QString::fromUtf8(sheet.readAll()));
}
