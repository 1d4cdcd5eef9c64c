#pragma once
#include <QWidget>

/// The navigation panel in the frame, for the account set that was chosen.
class w_main_choose : public QWidget {
    Q_OBJECT
public:
    w_main_choose();
    bool may_close();
};
