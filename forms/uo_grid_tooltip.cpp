#include "forms/uo_grid_tooltip.h"

#include "core/figures/stock.h"
#include <QApplication>
#include <QScreen>

QPointer<uo_grid_tooltip> uo_grid_tooltip::shown;

uo_grid_tooltip::uo_grid_tooltip()
{
    setObjectName("tip");
    setAttribute(Qt::WA_ShowWithoutActivating);
    hiding.setSingleShot(true);
    connect(&hiding, &QTimer::timeout, this, &QWidget::hide);
    connect(qApp, &QGuiApplication::applicationStateChanged, this, &QWidget::hide);
}

void uo_grid_tooltip::show_at(const QWidget &over, QPoint corner, bool above, const QString &text)
{
    setParent(over.window(), Qt::ToolTip | Qt::WindowTransparentForInput);
    setText("库存合计：\n" + text);
    adjustSize();
    if (above)
        corner.ry() -= height();
    const QRect room = over.screen()->availableGeometry();
    move(std::min(corner.x(), room.right() - width()), std::min(corner.y(), room.bottom() - height()));
    show();
    hiding.start(5000);
}

void uo_grid_tooltip::attach(datawindow &lines, std::function<QString(int row)> text)
{
    if (!text)
        text = [&lines](int row) { return stock_text(lines.text(row, "spmc")); };
    const auto tell = [&lines, text](int row, QPoint corner, bool above) {
        if (!shown)
            shown = new uo_grid_tooltip;
        shown->show_at(lines, corner, above, text(row));
    };
    connect(&lines, &datawindow::row_entered, [] {
        if (shown)
            shown->hide();
    });
    connect(&lines, &datawindow::clicked, [tell](int row) {
        if (row >= 0)
            tell(row, QCursor::pos() + QPoint(12, 18), false);
    });
    // Queued: the window's own rule fills in the product first. Above the line, for what comes next stands below.
    const auto product_entered = [&lines, tell](int row, const QString &column) {
        const QWidget *cell = QApplication::focusWidget();
        if ((column == "spmc" || column == "spbh") && row < lines.row_count() && cell && lines.isAncestorOf(cell))
            tell(row, cell->mapToGlobal(QPoint(0, -2)), true);
    };
    connect(&lines, &datawindow::item_changed, &lines, product_entered, Qt::QueuedConnection);
}

QString stock_text(const QString &spmc)
{
    const number stock = stock_of(spmc);
    return round(stock, 2).text() + (stock <= least_stock_of(spmc) ? "\n库存不足" : "");
}
