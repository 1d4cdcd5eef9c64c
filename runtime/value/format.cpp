#include "runtime/value/format.h"

#include <QStringConverter>

// Digits behind the point: "0" always stand, "#" only when needed.
static QString formatted_number(const number &n, const QString &format)
{
    const QString mask = format.section(';', 0, 0);
    const QString places = mask.section('.', 1);
    const qsizetype most = places.count('0') + places.count('#');
    const qsizetype least = places.count('0');
    const bool percent = mask.endsWith('%');
    QString digits = round(percent ? n * 100 : n, int(most)).text();
    if (least > 0) {
        if (!digits.contains('.'))
            digits += '.';
        digits += QString(std::max(qsizetype(0), least - digits.section('.', 1).size()), '0');
    }
    if (mask.contains(',')) {
        const qsizetype first = digits.startsWith('-') ? 1 : 0;
        qsizetype point = digits.indexOf('.');
        for (qsizetype at = (point < 0 ? digits.size() : point) - 3; at > first; at -= 3)
            digits.insert(at, ',');
    }
    return percent ? digits + '%' : digits;
}

QString formatted(const value &v, const QString &format)
{
    if (format.isEmpty() || v.is_null())
        return v.text();
    if (v.is_number())
        return format.contains('0') || format.contains('#') ? formatted_number(v.num(), format) : v.text();
    if (!format.startsWith('y') && !format.startsWith('h'))
        return v.text();
    const QDateTime moment = v.moment();
    // Here "m" is the month, but the minute behind "hh:".
    QString pattern = format;
    pattern.replace("mm", "MM").replace("hh:MM", "HH:mm");
    return moment.isValid() ? moment.toString(pattern) : v.text();
}

QByteArray to_gbk(const QString &text)
{
    QStringEncoder encoder("GBK");
    return encoder(text);
}

QString from_gbk(const QByteArray &bytes)
{
    QStringDecoder decoder("GBK");
    return decoder(bytes);
}
