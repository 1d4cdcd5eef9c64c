#pragma once
#include "finance/menus.h"
#include <QListWidget>
#include <QTimer>

/// Lists menu items: headings as lines, items that open something as tiles, two across. The item under
/// the pointer becomes the current one, with a sound; a click, Enter or Space picks it.
class uo_view_datawindow : public QListWidget {
    Q_OBJECT
    // The colours of tiles come from the style sheet.
    Q_PROPERTY(QColor tile MEMBER tile)
    Q_PROPERTY(QColor leading MEMBER leading)
    Q_PROPERTY(QColor quiet MEMBER quiet)
public:
    explicit uo_view_datawindow(bool tiles);
    void ue_loadmenu(const std::vector<menu_item> &items);

    QColor tile, leading, quiet;

signals:
    void picked(int position); // among all items, hidden ones too

protected:
    void keyPressEvent(QKeyEvent *event) override;
    // The first half of a double click may only have closed a menu.
    void mouseDoubleClickEvent(QMouseEvent *event) override { mousePressEvent(event); }
    void resizeEvent(QResizeEvent *event) override;

private:
    bool tiles;
    int pointed_at = -1;
    QTimer resting; // a heading is chosen only once the pointer rests: on its way to the tiles it crosses others
};
