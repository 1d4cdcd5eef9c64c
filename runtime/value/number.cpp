#include "runtime/value/number.h"

#include <QRegularExpression>
#include <cmath>

// Nearly every number is a whole count of millionths. Those convert without the slow way through their text.
static decimal as_decimal(double real)
{
    static const decimal millionth("0.000001");
    const double millionths = std::nearbyint(real * 1e6);
    if (std::abs(millionths) < 1e15 && millionths / 1e6 == real)
        return decimal(qint64(millionths)) * millionth;
    return decimal(QByteArray::number(real, 'g', 15).constData());
}

number::number(double real) : exact(as_decimal(real)) {}

number number::parse(const QString &text)
{
    // Chinese input methods type full-width digits; compatibility normalisation makes plain ones.
    const QString plain = text.normalized(QString::NormalizationForm_KC).trimmed();
    static const QRegularExpression pattern(R"(^[+-]?(\d{1,15}(\.\d{0,15})?|\.\d{1,15})$)");
    if (!pattern.match(plain).hasMatch())
        return 0;
    QByteArray digits = plain.toLatin1();
    if (digits.startsWith('+'))
        digits.remove(0, 1);
    return number(decimal(digits.constData()));
}

double number::real() const
{
    if (!exact)
        return 0;
    static const decimal most(1'000'000'000'000'000);
    const decimal millionths = *exact * 1'000'000;
    if (millionths.backend().isint() && abs(millionths) < most)
        return double(millionths.convert_to<qint64>()) / 1e6;
    return exact->convert_to<double>();
}

QString number::text() const
{
    if (!exact)
        return {};
    const QString digits = QString::fromStdString(exact->str(15, std::ios_base::fmtflags(0)));
    if (!digits.contains('e'))
        return digits == QLatin1String("-0") ? QStringLiteral("0") : digits;
    QString plain = QString::fromStdString(exact->str(15, std::ios_base::fixed));
    while (plain.endsWith('0'))
        plain.chop(1);
    if (plain.endsWith('.'))
        plain.chop(1);
    return plain == QLatin1String("-0") ? QStringLiteral("0") : plain;
}

number number::of_whole(qint64 whole) { return number(decimal(whole)); }
number number::or_zero() const { return exact ? *this : number(0); }

bool operator==(const number &a, const number &b) { return a.exact && b.exact && *a.exact == *b.exact; }
bool operator!=(const number &a, const number &b) { return a.exact && b.exact && *a.exact != *b.exact; }
bool operator<(const number &a, const number &b) { return a.exact && b.exact && *a.exact < *b.exact; }
bool operator<=(const number &a, const number &b) { return a.exact && b.exact && *a.exact <= *b.exact; }

number number::operator-() const { return exact ? number(decimal(-*exact)) : number(); }

static number both(const std::optional<decimal> &a, const std::optional<decimal> &b, auto combine)
{
    return a && b ? number(decimal(combine(*a, *b))) : number();
}

number operator+(const number &a, const number &b) { return both(a.exact, b.exact, std::plus<>()); }
number operator-(const number &a, const number &b) { return both(a.exact, b.exact, std::minus<>()); }
number operator*(const number &a, const number &b) { return both(a.exact, b.exact, std::multiplies<>()); }
number operator/(const number &a, const number &b)
{
    // The library multiplies by the reciprocal, which leaves 4.5 / 3 just below 1.5; 30 digits are exact.
    const auto divide = [](const decimal &x, const decimal &y) {
        return decimal(decimal(x / y).str(29, std::ios_base::scientific));
    };
    return b == number(0) ? number() : both(a.exact, b.exact, divide);
}

number round(const number &n, int places)
{
    if (n.is_null())
        return n;
    const decimal scale = pow(decimal(10), places);
    const decimal scaled = *n.exact * scale;
    if (scaled.backend().isint())
        return n;
    const decimal half = scaled < 0 ? decimal("-0.5") : decimal("0.5");
    return number(decimal(trunc(decimal(scaled + half)) / scale));
}

number abs(const number &n) { return n < 0 ? -n : n; }
