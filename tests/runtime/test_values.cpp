#include "runtime/value/exact_sum.h"
#include "runtime/value/format.h"
#include "support/texts.h"
#include <gtest/gtest.h>

TEST(number, reads_and_writes_plain_text)
{
    const std::pair<const char *, const char *> cases[] = {{"100", "100"},
                                                           {"1.50", "1.5"},
                                                           {" 12.345 ", "12.345"},
                                                           {"-3.25", "-3.25"},
                                                           {"0.00", "0"},
                                                           {"abc", "0"},
                                                           {"", "0"},
                                                           {"1e5", "0"},
                                                           {"12a", "0"},
                                                           {"１２．５", "12.5"},
                                                           {".5", "0.5"},
                                                           {"123456789012.123", "123456789012.123"},
                                                           {"0.000001", "0.000001"},
                                                           {"-0", "0"},
                                                           {"99999999999999999999", "0"}};
    for (const auto &[typed, shown] : cases)
        EXPECT_EQ(number::parse(typed).text(), shown) << typed;
}

TEST(number, nothing_propagates_and_compares_as_false)
{
    const number nothing;
    EXPECT_TRUE((nothing + 1).is_null() && (nothing * 0).is_null() && round(nothing, 2).is_null());
    EXPECT_FALSE(nothing == nothing || nothing != 1 || nothing < 1 || nothing >= 1);
    EXPECT_TRUE((number(1) / 0).is_null());
    EXPECT_EQ(nothing.text(), "");
}

TEST(number, rounds_halves_away_from_zero)
{
    const std::tuple<double, int, const char *> cases[] = {{1234.565, 2, "1234.57"}, {-1234.565, 2, "-1234.57"},
                                                           {30.006, 2, "30.01"},     {2.5, 0, "3"},
                                                           {0.004, 2, "0"},          {-0.004, 2, "0"}};
    for (const auto &[real, places, shown] : cases)
        EXPECT_EQ(round(number(real), places).text(), shown);
    EXPECT_EQ(round(number(4.5) / 3, 0).text(), "2");
    EXPECT_EQ(round(number(3.75) / 30, 2).text(), "0.13");
    EXPECT_EQ((number(0.1) + number(0.2)).text(), "0.3");
    EXPECT_EQ(stored(number(300) * stored(number(100) / 300)).text(), "99.9999");
}

TEST(exact_sum, adds_as_typed)
{
    exact_sum sum;
    for (int i = 0; i < 1000; ++i)
        sum.add(0.1);
    sum.add(0.1234567891);
    sum.remove(0.1234567891);
    EXPECT_EQ(sum.total(), 100);
}

TEST(format, shows_numbers_and_dates)
{
    const std::tuple<value, const char *, const char *> cases[] = {
        {1536, "0.00", "1536.00"},
        {1.285, "0.00##", "1.285"},
        {86, "0.00##", "86.00"},
        {1234567.891, "#,##0.00", "1,234,567.89"},
        {-1234.5, "#,##0", "-1,235"},
        {0.125, "0.0%", "12.5%"},
        {40, "0.###", "40"},
        {-0.001, "0.00", "0.00"},
        {nullptr, "0.00", ""},
        {"--", "0.00", "--"},
        {"2026-12-26 08:05:00", "yyyy-mm-dd", "2026-12-26"},
        {"2026-12-26 08:05:00", "yyyy-mm-dd hh:mm", "2026-12-26 08:05"},
        {"2026/1/2", "yyyy-mm-dd", "2026-01-02"}};
    for (const auto &[v, format, shown] : cases)
        EXPECT_EQ(formatted(v, format), shown) << format;
}

TEST(format, counts_gbk_bytes)
{
    EXPECT_EQ(to_gbk("中a").toHex(), "d6d061");
    EXPECT_EQ(from_gbk(to_gbk("粮食")), "粮食");
}
