#pragma once
// A period ends before the day after its last. Days are compared as text, and 9999-12-31 has no day after it.
#include <QDate>

/// Sorts behind every day and moment.
inline constexpr char after_all_days[] = "9999-12-32";

inline QString day_after(QDate day)
{
    const QDate next = day.addDays(1);
    return next.year() > 9999 ? after_all_days : next.toString(Qt::ISODate);
}

/// Invalid for a text that is no day.
inline QDate day_before(const QString &end)
{
    return end == after_all_days ? QDate(9999, 12, 31) : QDate::fromString(end.left(10), Qt::ISODate).addDays(-1);
}

/// An SQL expression: the end of the "day" or "month" that begins with `first`.
inline QString end_of(const char *span, const char *first)
{
    return QString("ifnull(date(%1, '+1 %2'), '%3')").arg(first, span, after_all_days);
}
