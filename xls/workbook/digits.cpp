#include "xls/workbook/digits.h"

#include <algorithm>

QByteArray of_hex(QStringView digits)
{
    QByteArray bytes;
    for (qsizetype at = 0; at < digits.size(); at += 2) {
        qsizetype byte = 0;
        for (const QChar digit : digits.mid(at, 2))
            byte = 16 * byte + std::max<qsizetype>(0, QStringView(u"0123456789ABCDEF").indexOf(digit));
        bytes += char(byte);
    }
    return bytes;
}

static bool are_digits(const QString &text)
{
    return !text.isEmpty() && std::ranges::all_of(text, [](QChar each) { return each >= '0' && each <= '9'; });
}

bool of_is_digits(const QString &text) { return are_digits(text.trimmed()); }

bool of_ends_with_zero_digits(const QString &text)
{
    const QString rest = text.trimmed().mid(1);
    return rest.endsWith('0') && are_digits(rest);
}
