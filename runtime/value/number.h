#pragma once
// Exact decimal numbers that may be missing, as amounts, prices and quantities are.
#include <QString>
#ifndef Q_MOC_RUN // moc would spend seconds on it for every header
#include <boost/multiprecision/cpp_dec_float.hpp>
#endif
#include <concepts>
#include <optional>

using decimal = boost::multiprecision::number<boost::multiprecision::cpp_dec_float<34>, boost::multiprecision::et_off>;

/// A decimal or null. Arithmetic with null gives null, and every comparison with null is false.
class number {
public:
    number() = default;
    number(std::integral auto whole) : number(of_whole(qint64(whole))) {}
    number(double real); // rounded to 15 significant digits
    explicit number(decimal exact) : exact(std::move(exact)) {}
    static number parse(const QString &text); // 0 for a text that is not a number

    bool is_null() const { return !exact; }
    double real() const; // 0 for null
    int integer() const { return int(real()); }
    QString text() const; // no grouping, no trailing zeros; "" for null
    number or_zero() const;

    number operator-() const;
    friend number operator+(const number &a, const number &b);
    friend number operator-(const number &a, const number &b);
    friend number operator*(const number &a, const number &b);
    friend number operator/(const number &a, const number &b); // division by 0 gives null
    number &operator+=(const number &b) { return *this = *this + b; }
    number &operator-=(const number &b) { return *this = *this - b; }

    friend bool operator==(const number &a, const number &b);
    friend bool operator!=(const number &a, const number &b);
    friend bool operator<(const number &a, const number &b);
    friend bool operator>(const number &a, const number &b) { return b < a; }
    friend bool operator<=(const number &a, const number &b);
    friend bool operator>=(const number &a, const number &b) { return b <= a; }

    friend number round(const number &n, int places); // halves away from zero
    friend number abs(const number &n);

private:
    static number of_whole(qint64 whole);

    std::optional<decimal> exact;
};

/// A computed amount, price or factor as it is stored: 6 places, free of the residue of binary numbers.
inline number stored(const number &n) { return round(n, 6); }
