#pragma once
// Runs an application until its first window is painted, and says at what time that was.
#include <QApplication>
#include <QEvent>
#include <chrono>
#include <cstdio>

inline qint64 nanoseconds() { return std::chrono::steady_clock::now().time_since_epoch().count(); }

class first_paint : public QObject {
public:
    explicit first_paint(QApplication &application) { application.installEventFilter(this); }

private:
    bool eventFilter(QObject *, QEvent *event) override
    {
        if (event->type() == QEvent::Paint)
            QMetaObject::invokeMethod(
                this,
                [] {
                    std::printf("%lld\n", static_cast<long long>(nanoseconds()));
                    std::fflush(stdout);
                    std::quick_exit(0);
                },
                Qt::QueuedConnection);
        return false;
    }
};
