#pragma once
#include "finance/uo_view_datawindow.h"
#include <QLabel>

/// The navigation panel: categories on the left, what the current one offers on the right.
class uo_choose : public QWidget {
    Q_OBJECT
public:
    uo_choose();

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void show_category(int row);

    uo_view_datawindow *dw_4, *dw_3; // categories and entries
    QLabel *title;
};
