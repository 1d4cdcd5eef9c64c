#pragma once
#include "runtime/datawindow/datawindow.h"
#include <QLabel>
#include <QTimer>

/// The one stock tip of all bill grids, titled 库存合计：. It shows at once, by the line that the operator
/// clicks on or has just given a product.
class uo_grid_tooltip : public QLabel {
public:
    /// Gives a grid the tip. Without a text of the window's own it tells the stock of the line's product.
    static void attach(datawindow &lines, std::function<QString(int row)> text = {});

private:
    uo_grid_tooltip();
    void show_at(const QWidget &over, QPoint corner, bool above, const QString &text);

    static QPointer<uo_grid_tooltip> shown; // belongs to the window that it was shown for last
    QTimer hiding;
};

/// What all warehouses hold of a product, and a warning when that is not above its least stock.
QString stock_text(const QString &spmc);
