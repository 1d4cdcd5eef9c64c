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

// Up to six places and nine digits before them take a short way.
TEST(number, is_what_the_text_of_a_real_number_says)
{
    for (const char *text : {"0.1", "-0.000001", "0.0000001", "1.005", "4.35", "999999999.999999", "-1000000000",
                             "99999999999.99", "0.333333333333333"}) {
        const double real = QByteArray(text).toDouble();
        EXPECT_EQ(number(real), number::parse(text)) << text;
        EXPECT_EQ(number::parse(text).real(), real) << text;
    }
}

TEST(number, null_propagates_and_compares_as_false)
{
    const number null;
    EXPECT_TRUE((null + 1).is_null() && (null * 0).is_null() && round(null, 2).is_null());
    EXPECT_FALSE(null == null || null != 1 || null < 1 || null >= 1);
    EXPECT_TRUE((number(1) / 0).is_null());
    EXPECT_EQ(null.text(), "");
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
        {"2026/1/2", "yyyy-mm-dd", "2026-01-02"},
        {-1234.5, "#,##0.00;(#,##0.00)", "(1,234.50)"},
        {0, "0.00;-0.00;'无'", "无"},
        {-5, "0;[red]-0", "-5"},
        {-2.5, "'约 '0.0' #1;%'", "-约 2.5 #1;%"},
        {7, "000", "007"},
        {1.5, "[General]", "1.5"},
        {"2026-12-26", "@@@-@@@@", "2026-12-26"},
        {"2026-12-26 18:05:00", "[shortdate] [time]", "26.12.2026 18:05"},
        {"2026-12-26 18:05:00", "yyyy'年'm'月, day 'd", "2026年12月, day 26"},
        {"18:05:30", "[time]", "18:05"}};
    for (const auto &[v, format, shown] : cases)
        EXPECT_EQ(formatted(v, format), shown) << format;
}

TEST(format, is_spelled_out_for_excel)
{
    const std::tuple<const char *, value, const char *> cases[] = {
        {"[general]", 1, "General"},
        {"[general]", "2026-12-26", "dd.mm.yyyy"},
        {"[general]", "2026-12-26 18:05:00", "dd.mm.yyyy hh:mm"},
        {"[general]", "18:05:00", "hh:mm"},
        {"[date] [Date]", {}, "dd.mm.yyyy dd.mm.yyyy"},
        {"0.00' kg'", 1, "0.00\" kg\""},
        {"0;;(0);'无'", 1, "0;(0)"}};
    for (const auto &[format, v, spelled_out] : cases)
        EXPECT_EQ(of_excel_format(format, v), spelled_out) << format;
    EXPECT_EQ(of_currency_format(QLocale("en_US")), "$#,##0.00");
    EXPECT_EQ(of_currency_format(QLocale("sv_SE")), "\"kr\"#,##0.00");
    EXPECT_TRUE(formatted(1234.5, "[currency]").endsWith("1,234.50"));

    QString joined = "old";
    EXPECT_TRUE(of_join_parts({}, ";", joined) == -1 && of_join_parts({"a"}, {}, joined) == -1 && joined == "old");
    EXPECT_TRUE(of_join_parts({"a", "", {}, "b"}, ";", joined) == 1 && joined == "a;b");
}

TEST(format, counts_gbk_bytes)
{
    EXPECT_EQ(to_gbk("中a").toHex(), "d6d061");
    EXPECT_EQ(from_gbk(to_gbk("粮食")), "粮食");
}
