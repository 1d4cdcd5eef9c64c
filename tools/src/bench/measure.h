#pragma once
#include <QElapsedTimer>
#include <QFile>
#include <cstdio>

inline void report(const char *name, double amount, const char *unit)
{
    std::printf("%s %.2f %s\n", name, amount, unit);
}

/// The best of several runs: what the code needs, not what else the machine did.
double milliseconds(int runs, auto work)
{
    double best = 1e9;
    for (int run = 0; run < runs; ++run) {
        QElapsedTimer clock;
        clock.start();
        work();
        best = std::min(best, double(clock.nsecsElapsed()) / 1e6);
    }
    return best;
}

/// Peak resident memory; nothing where the system doesn't tell.
inline double peak_megabytes()
{
    QFile status("/proc/self/status");
    if (status.open(QIODevice::ReadOnly))
        for (const QByteArray &line : status.readAll().split('\n'))
            if (line.startsWith("VmHWM:"))
                return line.simplified().split(' ')[1].toDouble() / 1024;
    return 0;
}
