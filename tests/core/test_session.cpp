// The first start, rights and passwords.
#include "core/session/password.h"
#include "forms/gate.h"
#include "support/account_set.h"

class session : public account_set_test {};

TEST_F(session, first_start_makes_a_set_to_work_in)
{
    EXPECT_TRUE(check_password(administrator, ""));
    EXPECT_FALSE(check_password(administrator, "x"));
    EXPECT_FALSE(check_password("nobody", ""));
    const str_user rights = load_rights(administrator, gs_cac_name);
    EXPECT_TRUE(rights.may(right::purchase) && rights.may(right::exchange_report));
    EXPECT_FALSE(rights.may(right::hide_cost_prices));
    EXPECT_FALSE(load_rights("nobody", gs_cac_name).may(right::purchase));
    SQLCA.execute("INSERT INTO unit (cac_name, ggdw) VALUES (:cac_name, '袋')");
    open_database();
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM unit WHERE cac_name = :cac_name").integer(), 2)
        << "a second start keeps all";
}

TEST_F(session, rights_are_stored_flag_by_flag)
{
    str_user rights;
    rights.flags.fill("N");
    rights.flags[size_t(right::transfer)] = "Y";
    rights.flags[54] = "Y";
    for (int twice = 0; twice < 2; ++twice)
        store_rights("王敏", gs_cac_name, rights);
    const str_user loaded = load_rights("王敏", gs_cac_name);
    EXPECT_EQ(loaded.flags, rights.flags);
    EXPECT_TRUE(loaded.may(right::transfer) && loaded.may(right::exchange_report));
    const char *stored = "SELECT right_transfer || right_exchange_report || right_repair FROM operator_rights "
                         "WHERE empname = '王敏' AND cac_name = :cac_name";
    EXPECT_EQ(SQLCA.get(stored).text(), "YYN");
}

TEST_F(session, passwords_in_the_older_form_become_hashes)
{
    SQLCA.execute("UPDATE operators SET emppass = 'YWJjZ=='");
    EXPECT_FALSE(check_password(administrator, ""));
    EXPECT_TRUE(check_password(administrator, "abcd"));
    EXPECT_TRUE(SQLCA.get("SELECT emppass FROM operators").text().startsWith("$argon2"));
    EXPECT_TRUE(check_password(administrator, "abcd"));
    EXPECT_FALSE(check_password(administrator, "abce"));
    add_operator(gs_cac_name, "7", administrator, false);
    EXPECT_TRUE(check_password(administrator, "abcd")) << "a new entry of a known name has his password";
}

TEST(nvo_encrypt, keeps_the_older_form)
{
    const nvo_encrypt codec;
    const std::pair<const char *, const char *> both_ways[] = {
        {"", ""}, {"abc", "YWJj"}, {"abcd", "YWJjZ=="}, {"p0", "cD="}, {"粮食", "wbjKsw=="}};
    for (const auto &[plain, encoded] : both_ways) {
        EXPECT_EQ(codec.of_encode(plain), encoded);
        EXPECT_EQ(codec.of_decode(encoded), plain);
    }
    EXPECT_EQ(codec.of_encode("ap1"), "YXx");
    const std::pair<const char *, const char *> decoded[] = {
        {"YXx", "a|"}, {"YWJjZA==", "abcd"}, {"YWJjZ", "abcd"}, {"====", ""}, {"YR==", "a\x10"}};
    for (const auto &[encoded, plain] : decoded)
        EXPECT_EQ(codec.of_decode(encoded), plain) << encoded;
    EXPECT_FALSE(codec.of_decode("粮"));
}

TEST_F(session, gate_checks_right_then_set)
{
    const entrance purchase{right::purchase, "采购进货操作", "w_ware_stock"};
    gs_cac_name.clear();
    enter(purchase);
    gstr_user = {};
    enter(purchase);
    EXPECT_EQ(hands.take_notices(), QStringList({"请先确定帐套信息!", "您没有采购进货操作权限!"}));
}
