#include "finance/numerical.h"

n_cst_numerical::text n_cst_numerical::written(bits value, int base)
{
    return value ? text(QString::number(*value, base)) : text();
}

n_cst_numerical::bits n_cst_numerical::read(const text &digits, int base)
{
    if (!digits || digits->isEmpty())
        return {};
    quint32 value = 0;
    for (QChar character : *digits) {
        const int digit = QString("0123456789abcdef").left(base).indexOf(character.toLower());
        if (digit < 0)
            break;
        value = value * quint32(base) + quint32(digit);
    }
    return value;
}

n_cst_numerical::bits n_cst_numerical::of_hextolong(const text &digits, std::optional<int> hexadecimal) const
{
    if (hexadecimal != 0 && hexadecimal != 1)
        return {};
    return read(digits, *hexadecimal ? 16 : 2);
}
