#include "support/clock.h"

#include <ctime>
#include <sys/syscall.h>
#include <sys/time.h>
#include <unistd.h>

static constexpr long day = 24 * 60 * 60;

// Qt calls these in place of the C library's: the one or the other, by its version.
extern "C" int clock_gettime(clockid_t clock, timespec *now) noexcept
{
    const long result = syscall(SYS_clock_gettime, clock, now);
    if (clock == CLOCK_REALTIME)
        now->tv_sec += days_ahead * day;
    return int(result);
}

extern "C" int gettimeofday(timeval *now, void *) noexcept
{
    const long result = syscall(SYS_gettimeofday, now, nullptr);
    now->tv_sec += days_ahead * day;
    return int(result);
}
