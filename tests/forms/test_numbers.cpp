// Numbers for new bills and products.
#include "forms/numbers.h"
#include "support/account_set.h"
#include <QDate>

using numbering = account_set_test;

TEST_F(numbering, bills_are_numbered_by_day)
{
    const QString today = QDate::currentDate().toString("yyyyMMdd");
    // Both functions draw on the same counter: what the first has used, the second goes on from.
    EXPECT_EQ(f_fph(), today + "-0001");
    EXPECT_EQ(f_fph_rq(), today + "-0002");
    // Stored counter and the ending of the next number. A carry runs through the digits, 0999 to
    // 1000, and a text that is no number gives 0000.
    const std::pair<const char *, const char *> counters[] = {
        {"0009", "-0010"}, {"0999", "-1000"}, {"9998", "-9999"}, {"00x9", "-0000"}};
    for (const auto &[stored, next] : counters) {
        SQLCA.execute("UPDATE account_sets SET bill_counter = ? WHERE cac_name = :cac_name", stored);
        EXPECT_EQ(f_fph(), today + next);
    }
    // 9999 is the last number of a day: instead of a fifth digit there is a notice, and "full"
    // takes the place of the number.
    SQLCA.execute("UPDATE account_sets SET bill_counter = '9999' WHERE cac_name = :cac_name");
    EXPECT_EQ(f_fph(), "full");
    EXPECT_EQ(hands.take_notices(), QStringList("当日开票单号超出设定范围!"));
    // A stored day other than today starts the count again at 0001, even right after it was full.
    SQLCA.execute("UPDATE account_sets SET bill_day = '20200101' WHERE cac_name = :cac_name");
    EXPECT_EQ(f_fph(), today + "-0001");
}

TEST_F(numbering, products_are_numbered_by_ten_digits)
{
    const std::pair<const char *, const char *> counters[] = {{"0000000000", "0000000001"},
                                                              {"0999999999", "1000000000"},
                                                              {"00000000419", "0000000042"},
                                                              {"000000000A", "0000000000"},
                                                              {"9999999999", "full"}};
    // Of a counter that is too long the first ten digits count: 00000000419 is read as 0000000041
    // and gives 0000000042.
    for (const auto &[stored, next] : counters) {
        SQLCA.execute("UPDATE account_sets SET product_counter = ? WHERE cac_name = :cac_name", stored);
        EXPECT_EQ(f_income_bh(), next);
    }
    // One notice for five calls: the unreadable counter passes without one.
    EXPECT_EQ(hands.take_notices(), QStringList("商品编号超出定义范围!"));
}
