#include "core/bills/cash_bills.h"

#include "core/bills/f_amount_words.h"
#include "core/session/session.h"

bill_header save_cash_bill(bill_header bill)
{
    bill.total = round(bill.total, 2);
    bill.settled = round(bill.settled, 2);
    bill.money_char = f_amount_words(bill.settled);
    save_bill(bill);
    return bill;
}

bill_header settle_repair(const value &ticket_id, const QString &bh, const number &paid, const QString &account)
{
    unit_of_work unit;
    const auto ticket = SQLCA.first(
        "SELECT khmc, tel, item, quote FROM repair WHERE id = ? AND bill_id IS NULL AND cac_name = :cac_name",
        ticket_id);
    if (!ticket)
        throw database_error("该维修记录已被结算或删除。");
    // List a new name as a customer first, or the receipt would list it as an item of income.
    SQLCA.execute("INSERT INTO party (khmc, tel, flag, cac_name) SELECT :khmc, :tel, '客户', :cac_name "
                  "WHERE NOT EXISTS (SELECT 1 FROM party WHERE khmc = :khmc AND cac_name = :cac_name)",
                  (*ticket)["khmc"], (*ticket)["tel"]);
    const bill_header receipt{.bh = bh,
                              .types = "营业收入",
                              .rq = QDateTime::currentDateTime(),
                              .khmc = (*ticket)["khmc"].text(),
                              .total = (*ticket)["quote"].num(),
                              .settled = paid,
                              .itemmc = account,
                              .empname = gstr_login.operator_name,
                              .ywy = gstr_login.operator_name,
                              .demo = "维修：" + (*ticket)["item"].text()};
    const bill_header saved = save_cash_bill(receipt);
    SQLCA.execute(
        "UPDATE repair SET bill_id = (SELECT id FROM bill WHERE bh = ? AND cac_name = :cac_name) WHERE id = ?", bh,
        ticket_id);
    unit.commit();
    return saved;
}
