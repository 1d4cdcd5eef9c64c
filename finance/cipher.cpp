#include "finance/cipher.h"

#include "runtime/value/format.h"

// Sums wrap at 255, not 256, so that a scrambled byte is never 0.
static int wrapped(int sum) { return sum > 255 ? sum - 255 : sum; }

static int sum_of(const QString &key)
{
    int sum = 0, place = 0;
    for (const char byte : to_gbk(key))
        sum += quint8(byte) * ++place;
    return sum ? (sum - 1) % 255 + 1 : 0;
}

QByteArray f_encrypt(const QString &text, const QString &key)
{
    QByteArray scrambled;
    if (key.isNull())
        return scrambled;
    int sum = sum_of(key);
    for (const char byte : to_gbk(text)) {
        const int code = wrapped(quint8(byte) + sum);
        scrambled += char(code);
        sum = wrapped(sum + code);
    }
    return scrambled;
}

QString f_decrypt(const QByteArray &scrambled, const QString &key)
{
    if (key.isNull())
        return "";
    QByteArray plain;
    int sum = sum_of(key);
    for (const char byte : scrambled) {
        const int code = quint8(byte) - sum;
        if (code)
            plain += char(code < 0 ? code + 255 : code);
        sum = wrapped(sum + quint8(byte));
    }
    return from_gbk(plain);
}
