#pragma once
// Adds numbers as the decimals that they were typed as: 0.1 + 0.2 is 0.3.
#include "runtime/value/number.h"
#include <cmath>

class exact_sum {
public:
    void add(double real) { add(real, 1); }
    void remove(double real) { add(real, -1); }
    qint64 count() const { return counted; }
    double total() const
    {
        if (const double whole = double(millionths); rest.is_zero() && std::abs(whole) < 1e15)
            return whole / 1e6;
        const decimal whole = decimal(millionths) / 1000000;
        return number(decimal(whole + rest)).real();
    }

private:
    void add(double real, int times)
    {
        counted += times;
        const double scaled = real * 1e6;
        const double nearest = std::nearbyint(scaled);
        // Nearly every stored number has at most 6 places; the others take the slow road.
        if (std::abs(nearest) < 4e15 && std::abs(scaled - nearest) <= std::abs(nearest) * 1e-15)
            millionths += times * qint64(nearest);
        else
            rest += times * decimal(QByteArray::number(real, 'g', 15).constData());
    }

    __int128 millionths = 0;
    decimal rest = 0;
    qint64 counted = 0;
};
