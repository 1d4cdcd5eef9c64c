#include "core/session/settings.h"
#include "finance/application.h"
#include "finance/help.h"
#include "runtime/window/controls.h"
#include "runtime/window/window.h"
#include <QDir>
#include <QGroupBox>
#include <QVBoxLayout>

/// What this program is, where its data lie, and where help is found.
class w_about : public window {
public:
    w_about() : window("关于")
    {
        auto *help = new QLabel("<a href='help'>操作帮助</a>");
        connect(help, &QLabel::linkActivated, [] { show_help(); });

        auto *rows = new QVBoxLayout(this);
        rows->addLayout(program_heading());
        rows->addWidget(new QLabel("粮食企业的进货、销售、库存、资金、代储兑换与生产加工管理。"));
        rows->addWidget(text("版本 " GRANARIA_VERSION));
        rows->addWidget(in_a_box("数据", {text("数据库：" + QDir::toNativeSeparators(settings::database_path())),
                                          text("备份：" + QDir::toNativeSeparators(settings::backup_path()))}));
        QList<QWidget *> support{help};
        if (const QString address = settings::support_address(); !address.isEmpty()) {
            auto *link = new QLabel(QString("<a href='%1'>%1</a>").arg(address.toHtmlEscaped()));
            link->setOpenExternalLinks(true);
            support.append(link);
        }
        rows->addWidget(in_a_box("帮助与支持", support));
        rows->addLayout(button_row({}, {button("关闭(&C)", [this] { close(); })}));
        rows->setSizeConstraint(QLayout::SetFixedSize);
    }

private:
    static QLabel *text(const QString &line)
    {
        auto *label = new QLabel(line);
        label->setObjectName("quiet");
        label->setTextFormat(Qt::PlainText);
        label->setTextInteractionFlags(Qt::TextSelectableByMouse);
        return label;
    }

    static QGroupBox *in_a_box(const QString &caption, const QList<QWidget *> &lines)
    {
        auto *box = new QGroupBox(caption);
        auto *rows = new QVBoxLayout(box);
        for (QWidget *line : lines)
            rows->addWidget(line);
        return box;
    }
};

static const register_window<w_about> registered("w_about");
