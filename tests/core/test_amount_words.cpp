#include "core/bills/f_amount_words.h"
#include "support/texts.h"
#include <gtest/gtest.h>

TEST(f_amount_words, writes_amounts_out)
{
    const std::pair<const char *, const char *> cases[] = {
        {"-1230.5", "负壹仟贰佰叁拾元伍角整"},
        {"0", "零元整"},
        {"-0.004", "零元整"},
        {"0.05", "伍分"},
        {"-0.5", "负伍角整"},
        {"1.05", "壹元零伍分"},
        {"10.53", "壹拾元伍角叁分"},
        {"1005", "壹仟零伍元整"},
        {"99.995", "壹佰元整"},
        {"105000", "壹拾万伍仟元整"},
        {"100005", "壹拾万零伍元整"},
        {"100010000", "壹亿零壹万元整"},
        {"20030400.12", "贰仟零叁万零肆佰元壹角贰分"},
        {"10000000000", "壹佰亿元整"},
    };
    for (const auto &[amount, words] : cases)
        EXPECT_EQ(f_amount_words(number::parse(amount)), words) << amount;
    EXPECT_EQ(f_amount_words({}), "");
}
