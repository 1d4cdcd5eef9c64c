#pragma once
#include <QLabel>

/// The stock tip of a bill, titled 库存合计：. It has a place of its own below the lines, so that it covers nothing,
/// and goes when another window comes to the front.
class uo_grid_tooltip : public QLabel {
public:
    uo_grid_tooltip();
    void tell(QString stock);

protected:
    bool event(QEvent *event) override;
};
