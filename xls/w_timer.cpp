// A clock that stays in front of all other windows.
#include "runtime/window/window.h"
#include <QTime>
#include <QVBoxLayout>

class w_timer : public window {
public:
    w_timer() : window("时钟")
    {
        setWindowFlag(Qt::WindowStaysOnTopHint);
        st_1.setObjectName("title");
        auto *layout = new QVBoxLayout(this);
        layout->setContentsMargins(28, 18, 28, 18);
        layout->addWidget(&st_1, 0, Qt::AlignCenter);
        connect(&timer, &QTimer::timeout, this, &w_timer::show_time);
        timer.start(1000);
        show_time();
    }

private:
    void show_time() { st_1.setText(QTime::currentTime().toString("HH:mm:ss")); }

    QLabel st_1;
    QTimer timer;
};

static const register_window<w_timer> registered("w_timer");
