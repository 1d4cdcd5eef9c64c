#include "finance/w_main.h"

#include "core/session/session.h"
#include "finance/menus.h"
#include "finance/w_cac_set.h"
#include "finance/w_main_choose.h"
#include "forms/look.h"
#include <QKeyEvent>
#include <QMenuBar>
#include <QVBoxLayout>

static const register_window<w_main> registered("w_main");

static void add_items(QMenu &menu, const std::vector<menu_item> &items)
{
    for (const menu_item &item : items) {
        if (!item.visible)
            continue;
        if (item.is_separator())
            menu.addSeparator();
        else if (item.items.empty())
            menu.addAction(item.caption, &menu, [&item] { item.pick(); });
        else
            add_items(*menu.addMenu(item.caption), item.items);
    }
}

w_main::w_main() : window(program_title)
{
    auto *bar = new QMenuBar;
    for (const menu_item &menu : m_main())
        add_items(*bar->addMenu(menu.caption), menu.items);
    auto *rows = new QVBoxLayout(this);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setMenuBar(bar);
}

void w_main::load(const QString &)
{
    frame = this;
    if (!gs_cac_name.isEmpty())
        return show_sheet(new w_main_choose);
    auto *sets = new w_cac_set;
    connect(sets, &w_cac_set::entered, this, [this] { show_sheet(new w_main_choose); });
    show_sheet(sets);
}

void w_main::show_sheet(QWidget *wanted)
{
    if (sheet) {
        sheet->hide();
        sheet->deleteLater();
    }
    sheet = wanted;
    layout()->addWidget(sheet);
    sheet->setFocus();
}

bool w_main::may_close()
{
    if (!close_other_windows(*this))
        return false;
    auto *panel = qobject_cast<w_main_choose *>(sheet);
    return !panel || panel->may_close();
}

void w_main::keyPressEvent(QKeyEvent *event)
{
    if (event->key() != Qt::Key_Escape) // one key too many must not end the day's work
        window::keyPressEvent(event);
}
