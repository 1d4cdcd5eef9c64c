#include "tradebook/debt_note.h"

#include <QRegularExpression>

QString with_debt_note(QString memo, debt_note which, const number &debt)
{
    const QString before = "前期应收款金额：", with = "累计应收款金额：", comma = " , ", amount = "-?[0-9.]+";
    const bool is_before = which == debt_note::before_bill;
    const QString replaced = is_before ? before + '|' + with : with;
    memo.remove(QRegularExpression("(" + comma + ")?(" + replaced + ")" + amount));
    const number owed = round(debt, 2);
    if (owed == 0)
        return memo;
    return memo + (memo.isEmpty() ? "" : comma) + (is_before ? before : with) + owed.text();
}
