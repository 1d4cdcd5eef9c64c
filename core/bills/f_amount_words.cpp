#include "core/bills/f_amount_words.h"

static const QString digits = "零壹贰叁肆伍陆柒捌玖";

// Groups of four digits, each with its unit; zeros between two digits are written once.
static QString whole_words(const QString &whole)
{
    static const char *const places[] = {"", "拾", "佰", "仟"}, *const groups[] = {"", "万", "亿", "万亿"};
    QString words;
    bool zero = false, group_has_digits = false;
    for (qsizetype left = whole.size() - 1; left >= 0; --left) {
        const int digit = whole[whole.size() - 1 - left].digitValue();
        if (digit) {
            if (zero && !words.isEmpty())
                words += digits[0];
            words += digits[digit] + QString(places[left % 4]);
            group_has_digits = true;
        }
        zero = !digit;
        if (left % 4 == 0 && std::exchange(group_has_digits, false)) {
            words += groups[std::min(left / 4, qsizetype(3))];
            zero = false;
        }
    }
    return words;
}

QString f_amount_words(const number &amount)
{
    if (amount.is_null())
        return {};
    const number rounded = round(amount, 2);
    const QString cents = (abs(rounded) * 100).text().rightJustified(3, '0');
    const QString whole = whole_words(cents.chopped(2));
    const int jiao = cents[cents.size() - 2].digitValue(), fen = cents.back().digitValue();
    QString words = rounded < 0 ? "负" : "";
    if (!whole.isEmpty())
        words += whole + "元";
    if (jiao)
        words += digits[jiao] + QString("角");
    else if (fen && !whole.isEmpty())
        words += digits[0];
    if (fen)
        return words + digits[fen] + "分";
    return (words.isEmpty() ? "零元" : words) + "整";
}
