#include "forms/look.h"

#include <QApplication>
#include <QFile>
#include <QFontDatabase>
#include <QLibraryInfo>
#include <QLocale>
#include <QProxyStyle>
#include <QTranslator>
#include <QWidget>

namespace {

/// Fusion with our distances: at a window's edge, and between what stands in it.
class look : public QProxyStyle {
public:
    look() : QProxyStyle("Fusion") {}

    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override
    {
        switch (metric) {
        case PM_LayoutLeftMargin:
        case PM_LayoutRightMargin:
            return widget && widget->isWindow() ? 18 : 12;
        case PM_LayoutTopMargin:
        case PM_LayoutBottomMargin:
            return widget && widget->isWindow() ? 14 : 12;
        case PM_LayoutHorizontalSpacing:
        case PM_LayoutVerticalSpacing:
            return 10;
        default:
            return QProxyStyle::pixelMetric(metric, option, widget);
        }
    }

    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                  QStyleHintReturn *more) const override
    {
        return hint == SH_DialogButtonBox_ButtonsHaveIcons ? 0 : QProxyStyle::styleHint(hint, option, widget, more);
    }
};

}

void prepare_application(QApplication &application)
{
    application.setOrganizationName("granaria");
    application.setApplicationName("granaria");
    application.setWindowIcon(QIcon(":/pictures/granaria.svg"));
    QLocale::setDefault(QLocale(QLocale::Chinese, QLocale::China));
    // Qt's own dialogs, such as those that choose files.
    auto *chinese = new QTranslator(&application);
    if (chinese->load("qtbase_zh_CN", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        application.installTranslator(chinese);
    application.setStyle(new look);
    for (const char *family : {"WenQuanYi Micro Hei", "Noto Sans CJK SC", "Microsoft YaHei", "PingFang SC"}) {
        if (!QFontDatabase::hasFamily(family))
            continue;
        QFont font(family);
        font.setPixelSize(13);
        application.setFont(font);
        break;
    }
    // What the style sheet can't reach: links, and what popups of Qt's own select.
    QPalette colours(QColor(0xe8, 0xed, 0xe8)); // light, whatever the desktop's theme is
    for (const auto role : {QPalette::Link, QPalette::Highlight})
        colours.setColor(role, QColor(0x2a, 0x6e, 0x4e));
    application.setPalette(colours);
    QFile sheet(":/style.qss");
    if (sheet.open(QIODevice::ReadOnly))
        application.setStyleSheet(QString::fromUtf8(sheet.readAll()));
}
