#include "finance/uo_treeview_menu.h"

#include <QStyle>

uo_treeview_menu::uo_treeview_menu(QWidget *parent) : QTreeWidget(parent)
{
    const std::pair<QString, QStringList> groups[] = {{"商品结构", {"经营方式", "管理方式", "商品单位"}},
                                                      {"大中小类", {"大类", "中类", "小类"}},
                                                      {"税率", {"合同税率表"}},
                                                      {"分公司设置", {"分公司管理"}},
                                                      {"系统导航", {"系统导航"}}};
    const QIcon folder = style()->standardIcon(QStyle::SP_DirIcon);
    QIcon page = style()->standardIcon(QStyle::SP_FileIcon);
    page.addPixmap(style()->standardPixmap(QStyle::SP_ArrowRight), QIcon::Selected);
    const auto add = [](auto *parent, const QString &label, const QIcon &picture) {
        auto *item = new QTreeWidgetItem(parent, {label});
        item->setIcon(0, picture);
        return item;
    };
    setHeaderHidden(true);
    auto *root = add(this, "菜单选项", style()->standardIcon(QStyle::SP_ComputerIcon));
    for (const auto &[label, topics] : groups) {
        auto *group = add(root, label, folder);
        for (const QString &topic : topics)
            add(group, topic, page);
    }
    root->setExpanded(true);
    connect(this, &QTreeWidget::currentItemChanged, this, &uo_treeview_menu::ue_selectionchangend);
}
