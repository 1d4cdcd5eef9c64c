// Repair tickets and their receipts.
#include "core/bills/cash_bills.h"
#include "runtime/window/number_field.h"
#include "support/list_window.h"
#include <QPushButton>

namespace {

class repair_tickets : public list_window_test {
protected:
    void SetUp() override
    {
        list_window_test::SetUp();
        open("w_repair_bill");
        alt('A');
        enter({"李四", "5550199", "磨粉机", "轴承异响", "300.004"});
    }
    void settle(int paid)
    {
        hands.expect("维修结算", [paid](QDialog &asked) {
            EXPECT_EQ(asked.findChild<number_field *>()->value(), 300);
            asked.findChild<number_field *>()->set_value(paid);
            return int(QDialog::Accepted);
        });
        alt('J');
    }
};

TEST_F(repair_tickets, one_is_locked_from_its_settling_until_its_receipt_is_deleted)
{
    settle(200);
    EXPECT_EQ(hands.take_notices(), QStringList("结余金额已计入应收帐款!"));
    EXPECT_EQ(stored("money_journal", "types, khmc, account_rec, ready_money, itemmc"),
              QStringList("营业收入|李四|300|200|现金"));
    EXPECT_EQ(stored("receivable", "khmc, ready_money"), QStringList("李四|100"));
    EXPECT_EQ(stored("party", "khmc, flag, tel"), QStringList("李四|客户|5550199"));
    EXPECT_EQ(list().row_count(), 0);

    alt('Q');
    list().go_to(0, "quote");
    type("1");
    alt('D');
    alt('J');
    EXPECT_EQ(hands.take_notices().size(), 2);
    EXPECT_EQ(list().changes(), 0);
    EXPECT_THROW(settle_repair(list().get(0, "id"), "again", 1, "现金"), database_error);

    window &elsewhere = *open_window("w_demolog");
    QApplication::processEvents();
    delete_bill(list().text(0, "bh"));
    elsewhere.close();
    open("w_repair_bill");
    EXPECT_TRUE(list().get(0, "bh").is_null());
    alt('Q');
    EXPECT_EQ(list().text(0, "item"), "磨粉机");
    list().go_to(0, "khmc");
    alt('Q');
    EXPECT_EQ(list().current_column(), "") << "or the next customer would take the first one's place";
}

TEST_F(repair_tickets, a_telephone_number_follows_the_customer_unless_it_was_typed)
{
    SQLCA.execute(
        "INSERT INTO party (cac_name, khmc, tel) VALUES (:cac_name, '张三', '111'), (:cac_name, '王五', '222')");
    alt('A');
    for (const auto &[row, customer, tel] :
         {std::tuple{1, "张三", "111"}, {1, "王五", "222"}, {1, "赵六", ""}, {0, "张三", "5550199"}}) {
        list().go_to(row, "khmc");
        enter({customer});
        EXPECT_EQ(list().text(row, "tel"), tel) << customer;
    }
}

TEST_F(repair_tickets, the_selected_one_stays_selected_and_takes_no_stray_amount)
{
    alt('A');
    enter({"王五", "", "水泵", "", "80"});
    list().go_to(1, "khmc");
    hands.expect("维修结算", [](QDialog &) { return int(QDialog::Rejected); });
    alt('J');
    press(Qt::Key_7);
    list().accept_text();
    EXPECT_EQ(list().changes(), 0);
    alt('Q');
    EXPECT_EQ(list().text(list().current_row(), "item"), "水泵");
}

TEST_F(repair_tickets, a_settling_that_fails_leaves_no_receipt)
{
    refuse_writes("UPDATE OF bill_id ON repair");
    settle(300);
    EXPECT_EQ(hands.take_notices(), QStringList("保存失败!"));
    EXPECT_EQ(stored("money_journal", "bh") + stored("party", "khmc"), QStringList());
    EXPECT_EQ(list().row_count(), 1);
}

}
