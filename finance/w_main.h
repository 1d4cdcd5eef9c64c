#pragma once
#include "runtime/window/window.h"

/// The frame: the menu, and below it first the choice of an account set, then the navigation panel.
class w_main : public window {
    Q_OBJECT
public:
    w_main();
    void load(const QString &parameter) override;
    bool may_close() override; // closes the other windows first, each with its own question
    QSize sizeHint() const override { return {1000, 620}; }

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void show_sheet(QWidget *wanted);

    QPointer<QWidget> sheet;
};
