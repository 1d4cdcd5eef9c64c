#include "runtime/value/typed_number.h"

#include <QRegularExpression>

static QString half_width(QString text)
{
    for (QChar &each : text)
        if (each >= u'！' && each <= u'～')
            each = QChar(each.unicode() - u'！' + u'!');
    return text.replace(u'。', u'.');
}

number typed_number(const QString &typed)
{
    static const QRegularExpression pattern(R"(^[+-]?((\d{1,15}|[1-9]\d{0,2}(,\d{3}){1,4})(\.\d{0,15})?|\.\d{1,15})$)");
    QString plain = half_width(typed).trimmed();
    return pattern.match(plain).hasMatch() ? number::parse(plain.remove(',')) : number();
}
