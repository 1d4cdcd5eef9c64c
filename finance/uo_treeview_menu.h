#pragma once
#include <QTreeWidget>

/// A tree of the topics of set-up. The window that holds it reads the chosen topic from the tree.
class uo_treeview_menu : public QTreeWidget {
    Q_OBJECT
public:
    explicit uo_treeview_menu(QWidget *parent = nullptr);

signals:
    void ue_selectionchangend();
};
