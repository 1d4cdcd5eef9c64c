#pragma once
#include <QElapsedTimer>
#include <QFile>
#include <algorithm>
#include <cstdio>
#include <ctime>
#include <vector>

inline void print_result(const char *name, double amount, const char *unit)
{
    std::printf("%s %.2f %s\n", name, amount, unit);
    std::fflush(stdout);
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

/// The same in processor time, for work that waits for nothing and takes too long to slip between other programs.
double processor_milliseconds(int runs, auto work)
{
    double best = 1e9;
    for (int run = 0; run < runs; ++run) {
        const std::clock_t started = std::clock();
        work();
        best = std::min(best, double(std::clock() - started) * 1000 / CLOCKS_PER_SEC);
    }
    return best;
}

inline double median(std::vector<double> times)
{
    std::sort(times.begin(), times.end());
    return times[times.size() / 2];
}

/// Peak resident memory; 0 where the system doesn't tell.
inline double peak_megabytes()
{
    QFile status("/proc/self/status");
    if (status.open(QIODevice::ReadOnly))
        for (const QByteArray &line : status.readAll().split('\n'))
            if (line.startsWith("VmHWM:"))
                return line.simplified().split(' ')[1].toDouble() / 1024;
    return 0;
}
