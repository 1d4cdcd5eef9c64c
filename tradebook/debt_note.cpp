#include "tradebook/debt_note.h"

#include <QRegularExpression>

QString with_debt_note(QString memo, debt_note which, const number &debt)
{
    const QString before = "前期应收款金额：", with = "累计应收款金额：", comma = " , ", amount = "-?[0-9.]+";
    memo.remove(QRegularExpression("(" + comma + ")?" + with + amount));
    if (which == debt_note::before_bill)
        memo.remove(QRegularExpression(before + amount));
    const number owed = round(debt, 2);
    if (owed == 0)
        return memo;
    if (which == debt_note::before_bill)
        return memo + before + owed.text();
    return memo + (memo.isEmpty() ? "" : comma) + with + owed.text();
}
