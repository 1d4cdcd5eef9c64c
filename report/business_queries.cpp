#include "report/business_queries.h"

// clang-format off
QString ledger_changes(const char *receivable, const char *payable)
{
    return QString(R"(
        round(ifnull(sum(to_receivable * due * account_rec), 0)
              + ifnull(sum(to_receivable * settled * ready_money), 0), 6) AS %1,
        round(ifnull(sum(to_payable * due * account_rec), 0)
              + ifnull(sum(to_payable * settled * ready_money), 0), 6) AS %2)").arg(receivable, payable);
}

QString dated_records()
{
    return QString(R"(
        (SELECT rq, khmc, types, iif(%1, ifnull(account_rec, 0), 0) AS account_rec,
                ifnull(ready_money, 0) AS ready_money, 1 AS is_bill
         FROM bill b INDEXED BY bill_date WHERE cac_name = :cac_name AND rq >= :first AND rq < :end
             AND bh NOT LIKE '期初%'
         UNION ALL
         SELECT rq, khmc, types, account_rec, ifnull(ready_money, 0), 0 FROM opening_debt
         WHERE cac_name = :cac_name AND rq >= :first AND rq < :end) b
        CROSS JOIN kind_role k ON k.types = b.types)").arg(is_owed);
}

definition_builder bills_and_opening_debts(const char *name, const char *index, const QString &condition,
                                           const QString &of_kind)
{
    return grid(name, QString(R"(
        SELECT b.*, CASE WHEN money = 0 AND (ledger IS NULL OR %4 IS NOT true) THEN NULL
                         WHEN b.bh = b.types THEN ifnull(ready_money, 0)
                         ELSE iif(buys < 0, -1, 1) * ifnull(account_rec, 0) END AS money_sum,
               nullif(max(money * ready_money, 0), 0) AS money_income,
               nullif(max(-money * ready_money, 0), 0) AS money_outlay
        FROM (SELECT rq, bh, types, khmc, account_rec, ready_money, itemmc, empname, demo FROM bill INDEXED BY %1
              WHERE cac_name = :cac_name AND bh NOT LIKE '期初%' AND %2
              UNION ALL
              SELECT rq, types, types, khmc, account_rec, ready_money, NULL, NULL, NULL FROM opening_debt
              WHERE cac_name = :cac_name AND %2) b
             CROSS JOIN kind_role k ON k.types = b.types
        WHERE %3 ORDER BY rq, bh)").arg(index, condition, of_kind, is_owed))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124)
        .column("types", "单据类型").width(90)
        .column("khmc", "往来单位").width(220)
        .column("money_sum", "单据金额", amount_format).width(104)
        .column("money_income", "收款", amount_format).width(104).total()
        .column("money_outlay", "付款", amount_format).width(104).total()
        .column("itemmc", "资金帐户").width(84)
        .column("empname", "操作员").width(84)
        .column("demo", "备注").width(160);
}

QString opening_funds(const QString &before)
{
    return QString(R"(ifnull((SELECT sum(ready_money) FROM money_journal INDEXED BY money_journal_bill
                              WHERE cac_name = :cac_name AND bh = '期初现金' AND rq < %1), 0))").arg(before);
}
// clang-format on
