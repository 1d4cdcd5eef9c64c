#include "core/bills/numbers.h"

#include "runtime/database/transaction.h"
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

QString take_bill_number()
{
    // Committed at once, so that two programs never get the same number. An abandoned bill leaves a gap.
    unit_of_work unit;
    const QString today = QDate::currentDate().toString("yyyyMMdd");
    const auto stored = SQLCA.first("SELECT bill_counter, bill_day FROM account_sets WHERE cac_name = :cac_name");
    QString counter = stored && (*stored)[1].text() == today ? (*stored)[0].text().left(4) : "0000";
    if (is_full(counter))
        return {};
    counter = next_in_digits(counter);
    SQLCA.execute("UPDATE account_sets SET bill_counter = ?, bill_day = ? WHERE cac_name = :cac_name", counter, today);
    unit.commit();
    return today + '-' + counter;
}

QString take_product_number()
{
    unit_of_work unit;
    const QString last =
        SQLCA.get("SELECT product_counter FROM account_sets WHERE cac_name = :cac_name").text().left(10);
    if (is_full(last))
        return {};
    const QString next = next_in_digits(last);
    SQLCA.execute("UPDATE account_sets SET product_counter = ? WHERE cac_name = :cac_name", next);
    unit.commit();
    return next;
}

QString types_of_bill(const QString &bh)
{
    return SQLCA
        .get("SELECT types FROM bill WHERE cac_name = :cac_name AND bh = :bh UNION ALL "
             "SELECT '存款取款' FROM account_transfer WHERE cac_name = :cac_name AND bh = :bh",
             bh)
        .text();
}

bool bill_exists(const QString &bh) { return !types_of_bill(bh).isEmpty(); }
