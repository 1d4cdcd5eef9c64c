#pragma once
#include "runtime/datawindow/datawindow.h"
#include <QTabWidget>

/// The choice of the account set to work in, as the frame shows it after the login. Sets are made and
/// deleted here too.
class w_cac_set : public QWidget {
    Q_OBJECT
public:
    w_cac_set();

signals:
    void entered(); // the set is chosen, the operator's rights in it are loaded

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    QString current_set() const;
    void enter_set(const QString &cac_name);
    void choose();
    void create();
    void remove();

    QTabWidget tab_1;
    datawindow dw_1;
    QLineEdit sle_2, sle_1; // a new set's name, and the company's
};
