#include "finance/uo_choose.h"

#include "core/session/settings.h"
#include "finance/help.h"
#include "finance/picture_board.h"
#include "runtime/window/controls.h"
#include "runtime/window/window.h"
#include <QDesktopServices>
#include <QKeyEvent>
#include <QUrl>
#include <QVBoxLayout>

static void show_help_and_support()
{
    show_help();
    if (const QString address = settings::support_address(); !address.isEmpty())
        QDesktopServices::openUrl(QUrl::fromUserInput(address));
}

uo_choose::uo_choose() : dw_4(new uo_view_datawindow(false)), dw_3(new uo_view_datawindow(true)), title(new QLabel)
{
    auto *side = new QWidget;
    side->setObjectName("side");
    side->setFixedWidth(170);
    auto *down = new QVBoxLayout(side);
    down->setContentsMargins(0, 0, 0, 12);
    down->setSpacing(0);
    down->addWidget(dw_4, 1);
    down->addWidget(button("帮助(&H)", show_help_and_support));
    down->addWidget(button("关于(&A)", [] { open_window("w_about"); }));
    down->addWidget(button("退出(&X)", [] { window::frame->close(); }));

    title->setObjectName("title");
    auto *main = new QVBoxLayout;
    main->setContentsMargins(11, 18, 11, 11); // a tile has 7 of its own
    main->setSpacing(6);
    title->setContentsMargins(7, 0, 0, 0);
    main->addWidget(title);
    main->addWidget(dw_3, 1);
    main->addWidget(new picture_board);
    auto *across = new QHBoxLayout(this);
    across->setContentsMargins(0, 0, 0, 0);
    across->setSpacing(0);
    across->addWidget(side);
    across->addLayout(main);
    setFocusProxy(dw_4);

    connect(dw_4, &QListWidget::currentRowChanged, this, &uo_choose::show_category);
    connect(dw_4, &uo_view_datawindow::picked, this, [this] { dw_3->setFocus(); });
    connect(dw_3, &uo_view_datawindow::picked, this,
            [this](int position) { m_module_system()[size_t(dw_4->currentRow())].items[size_t(position)].pick(); });
    dw_4->ue_loadmenu(m_module_system());
}

void uo_choose::show_category(int row)
{
    if (row < 0)
        return;
    const menu_item &category = m_module_system()[size_t(row)];
    title->setText(category.caption);
    dw_3->ue_loadmenu(category.items);
}

void uo_choose::keyPressEvent(QKeyEvent *event)
{
    // Left and Right that the lists had no use for, and Escape, lead from one to the other.
    if (event->key() == Qt::Key_Right && dw_4->hasFocus())
        dw_3->setFocus();
    else if ((event->key() == Qt::Key_Left || event->key() == Qt::Key_Escape) && dw_3->hasFocus())
        dw_4->setFocus();
    else
        QWidget::keyPressEvent(event);
}
