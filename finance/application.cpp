#include "finance/application.h"

#include "core/schema/schema.h"
#include "forms/look.h"
#include "runtime/database/transaction.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include <QHBoxLayout>

finance::finance(int &argc, char **argv) : QApplication(argc, argv) { prepare_application(*this); }

finance::~finance() { SQLCA.disconnect(); }

bool finance::open()
{
    try {
        open_database();
        open_window("w_login");
        return true;
    } catch (const database_error &error) {
        message_box("不能连接数据库", error.text(), message_icon::stop);
        return false;
    }
}

bool finance::notify(QObject *receiver, QEvent *event)
{
    static bool reporting = false;
    QString text;
    try {
        return QApplication::notify(receiver, event);
    } catch (const std::exception &error) {
        text = QString::fromUtf8(error.what());
    }
    // A window that fails while it is drawn would fail again under its own message.
    if (reporting) {
        qWarning("%s", qPrintable(text));
        return false;
    }
    reporting = true;
    message_box("错误", "操作没有完成!", message_icon::stop, text);
    reporting = false;
    return false;
}

QLayout *program_heading()
{
    auto *picture = new QLabel;
    picture->setPixmap(QApplication::windowIcon().pixmap(40, 40));
    auto *title = new QLabel(program_title);
    title->setObjectName("title");
    auto *heading = new QHBoxLayout;
    heading->setSpacing(12);
    heading->addWidget(picture);
    heading->addWidget(title, 1);
    return heading;
}
