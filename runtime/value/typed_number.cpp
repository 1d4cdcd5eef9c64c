#include "runtime/value/typed_number.h"

#include <QRegularExpression>

static QString half_width(QString text)
{
    for (QChar &each : text)
        if (each >= u'！' && each <= u'～')
            each = QChar(each.unicode() - u'！' + u'!');
    return text.replace(u'。', u'.');
}

static number read_number(const QString &typed)
{
    static const QRegularExpression pattern(R"(^[+-]?((\d+|[1-9]\d{0,2}(,\d{3})+)(\.\d*)?|\.\d+)$)");
    QString plain = half_width(typed).trimmed();
    if (!pattern.match(plain).hasMatch())
        return {};
    return number(decimal(plain.remove(',').remove('+').toLatin1().constData()));
}

bool is_too_large(const number &n) { return abs(n) >= 100'000'000'000; }

bool has_too_many_digits(const QString &typed)
{
    const number read = read_number(typed);
    return is_too_large(read) || number::parse(read.text()) != read;
}

number typed_number(const QString &typed) { return has_too_many_digits(typed) ? number() : read_number(typed); }
