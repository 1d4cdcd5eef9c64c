#include "core/bills/numbers.h"

#include "runtime/database/transaction.h"
#include "runtime/window/dialogs.h"
#include <QDate>

QString next_in_digits(QString digits)
{
    for (qsizetype at = digits.size() - 1; at >= 0; --at) {
        const QChar digit = digits[at];
        if (digit != '9') {
            digits[at] = digit >= '0' && digit < '9' ? QChar(digit.unicode() + 1) : QChar('0');
            break;
        }
        digits[at] = '0';
    }
    return digits;
}

static bool is_full(const QString &digits) { return digits.count('9') == digits.size(); }

QString f_fph()
{
    // A unit of its own: two programs never hand out one number, and a bill that is given up uses its up.
    unit_of_work unit;
    const QString today = QDate::currentDate().toString("yyyyMMdd");
    const auto stored = SQLCA.first("SELECT bill_counter, bill_day FROM account_sets WHERE cac_name = :cac_name");
    QString counter = stored && (*stored)[1].text() == today ? (*stored)[0].text().left(4) : "0000";
    if (is_full(counter)) {
        message_box("提示", "当日开票单号超出设定范围!", message_icon::stop);
        return "full";
    }
    counter = next_in_digits(counter);
    SQLCA.execute("UPDATE account_sets SET bill_counter = ?, bill_day = ? WHERE cac_name = :cac_name", counter, today);
    unit.commit();
    return today + '-' + counter;
}

QString f_income_bh()
{
    unit_of_work unit;
    const QString last =
        SQLCA.get("SELECT product_counter FROM account_sets WHERE cac_name = :cac_name").text().left(10);
    if (is_full(last)) {
        message_box("提示", "商品编号超出定义范围!");
        return "full";
    }
    const QString next = next_in_digits(last);
    SQLCA.execute("UPDATE account_sets SET product_counter = ? WHERE cac_name = :cac_name", next);
    unit.commit();
    return next;
}
