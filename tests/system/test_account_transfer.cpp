// The account transfer, and with it what all record forms do.
#include "core/bills/save_bill.h"
#include "forms/record_form.h"
#include "support/account_set.h"
#include <QLineEdit>

namespace {

constexpr char closing_question[] = "正在编辑的单据尚未保存，是否保存?";

class account_transfer : public account_set_test {
protected:
    static record_form &open(const QString &bh = {}) { return open_as<record_form>("w_account_inout", bh); }
    static bool is_open() { return find_window("w_account_inout"); }

    /// Walks through all five fields by Enter and presses it on the save button.
    static void enter_and_save(const QStringList &typed)
    {
        // Five fields and the button make six rounds. An empty entry, or one beyond the end of the
        // list, types nothing and so keeps what the field holds: {"", "信用社"} changes the receiving
        // account alone.
        for (int field = 0; field < 6; ++field) {
            if (!typed.value(field).isEmpty())
                type(typed[field]);
            press(Qt::Key_Return);
        }
    }
    // The sum over no rows is null, not 0, so an account without any movement can be told from one
    // that is balanced.
    static number balance(const char *account)
    {
        return SQLCA.get("SELECT sum(ready_money) FROM money_move WHERE itemmc = ? AND cac_name = :cac_name", account)
            .num();
    }
    static QString accounts()
    {
        return SQLCA.get("SELECT group_concat(itemmc) FROM money_account WHERE cac_name = :cac_name").text();
    }
};

TEST_F(account_transfer, moves_money_by_keyboard_and_enters_only_the_receiving_account)
{
    for (const char *from : {"现金", "保险柜"}) {
        open();
        enter_and_save({from, "农行", "500.504"});
        EXPECT_FALSE(is_open());
    }
    // Each amount is rounded to cents before it is booked: two transfers of 500.504 make 1001, not
    // 1001.008. 保险柜 has paid as well, but paying does not put it into the list of accounts.
    EXPECT_EQ(balance("现金"), -500.5);
    EXPECT_EQ(balance("农行"), 1001);
    EXPECT_EQ(accounts(), "现金,农行");
}

TEST_F(account_transfer, changes_a_saved_one_in_place_with_what_is_still_being_typed)
{
    SQLCA.execute("INSERT INTO account_transfer (cac_name, bh, rq, account_out, account_in, money_je) "
                  "VALUES (:cac_name, '1', '2024-03-01 08:15:00', '现金', '农行', 5)");
    EXPECT_TRUE(open("1").close());
    // Focus by Tab selects the old text, so that 70 replaces the 5. The field is not left before
    // the window closes, yet its text has to count as a change and be saved.
    open("1").field("money_je").setFocus(Qt::TabFocusReason);
    type("70");
    press(Qt::Key_Escape);
    ASSERT_TRUE(is_open()) << "it has nothing to ask";
    hands.expect(closing_question, yes);
    find_window("w_account_inout")->close();
    EXPECT_FALSE(is_open());
    EXPECT_EQ(balance("农行"), 70);
    EXPECT_EQ(SQLCA.get("SELECT rq FROM account_transfer").text(), "2024-03-01 08:15:00");
    EXPECT_TRUE(open("gone").close());
}

TEST_F(account_transfer, does_not_overwrite_what_another_program_did_meanwhile)
{
    // The row is changed in the first round and gone in the second. Saving must notice both, and
    // must not insert the deleted transfer again.
    for (const QString meanwhile : {"UPDATE account_transfer SET money_je = 70", "DELETE FROM account_transfer"}) {
        delete_bill("1");
        SQLCA.execute("INSERT INTO account_transfer (cac_name, bh, rq, account_out, account_in, money_je) "
                      "VALUES (:cac_name, '1', '2024-03-01 08:15:00', '现金', '农行', 5)");
        record_form &form = open("1");
        SQLCA.execute(meanwhile + " WHERE cac_name = :cac_name");
        // Read after the other program's write, so it is that program's result, -70 after the
        // UPDATE, which the failed save has to leave alone.
        const QString left = balance("现金").text();
        enter_and_save({"", "信用社"});
        EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
        EXPECT_EQ(balance("现金").text(), left);
        hands.expect(closing_question, no);
        form.close();
    }
}

TEST_F(account_transfer, stays_open_with_its_input_when_the_save_is_refused_or_fails)
{
    record_form &form = open();
    const auto close_with_yes = [&] {
        hands.expect(closing_question, yes);
        return form.close();
    };
    EXPECT_FALSE(close_with_yes());
    fill(form.field("account_out"), "现金");
    fill(form.field("account_in"), "农行");
    press(Qt::Key_Delete);
    EXPECT_FALSE(close_with_yes());
    fill(form.field("money_je"), "9");
    // The new account is refused here, not the transfer itself. That the balance is still null
    // afterwards shows that no transfer was left behind without its account.
    refuse_writes("INSERT ON money_account");
    EXPECT_FALSE(close_with_yes());
    EXPECT_EQ(hands.take_notices(), QStringList({"付款帐户、收款帐户不能空缺!", "金额不能为0.00！", "保存失败!"}));
    EXPECT_TRUE(balance("农行").is_null());

    accept_writes();
    EXPECT_TRUE(close_with_yes());
    EXPECT_EQ(balance("农行"), 9);
}

}
