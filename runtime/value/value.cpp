#include "runtime/value/value.h"

#include <QRegularExpression>
#include <cmath>

value::value(const number &n)
{
    if (!n.is_null())
        held = n.real();
}

value::value(const QDateTime &moment)
{
    if (moment.isValid())
        held = moment.toString("yyyy-MM-dd HH:mm:ss");
}

value::value(const QDate &day)
{
    if (day.isValid())
        held = day.toString("yyyy-MM-dd");
}

static QString plain_text(double real)
{
    if (std::abs(real) < 1e15 && real == std::trunc(real))
        return QString::number(qint64(real));
    const QString text = QString::number(real, 'g', 15);
    return text.contains('e') ? number(real).text() : text;
}

QString value::text() const
{
    if (const QString *text = std::get_if<QString>(&held))
        return *text;
    return is_number() ? plain_text(std::get<double>(held)) : QString();
}

number value::num() const
{
    if (const double *real = std::get_if<double>(&held))
        return number(*real);
    return is_null() ? number() : number::parse(std::get<QString>(held));
}

double value::real() const
{
    const double *real = std::get_if<double>(&held);
    return real ? *real : num().real();
}

QDateTime value::moment() const { return is_text() ? parse_moment(std::get<QString>(held)) : QDateTime(); }

QDateTime parse_moment(const QString &text)
{
    static const QRegularExpression pattern(
        R"(^\s*(\d{4})[-/.](\d{1,2})[-/.](\d{1,2})(?:[ T]+(\d{1,2}):(\d{2})(?::(\d{2}))?.*)?\s*$)");
    const auto match = pattern.match(text);
    const auto part = [&](int i) { return match.captured(i).toInt(); };
    const QDate day(part(1), part(2), part(3));
    return day.isValid() ? QDateTime(day, QTime(part(4), part(5), part(6))) : QDateTime();
}
