#pragma once
#include "finance/gestures.h"
#include <QApplication>

/// The application object: the look, the database connection, and the message for errors that no window caught.
class finance : public QApplication {
public:
    finance(int &argc, char **argv);
    ~finance() override;

    /// Connects and shows the login; false, after a message, if the database can't be opened.
    bool open();

    bool notify(QObject *receiver, QEvent *event) override;

private:
    gesture_filter gestures;
};

/// The program's picture and name, as the login and the about box show them.
class QLayout *program_heading();
