// Dated notes.
#include "runtime/window/date_picker.h"
#include "support/clock.h"
#include "support/list_window.h"
#include <QPlainTextEdit>

namespace {

class memo_log : public list_window_test {
protected:
    void SetUp() override
    {
        list_window_test::SetUp();
        SQLCA.execute("INSERT INTO memo (cac_name, rq, demo) VALUES (:cac_name, '2024-03-01 23:59:59', '晚'), "
                      "(:cac_name, '2024-03-02 00:00:00', '次日'), (:cac_name, '2024-03-01 00:00:00', '早')");
        open("w_demolog");
    }
    QString page() { return shown->findChild<QPlainTextEdit *>()->toPlainText(); }
};

TEST_F(memo_log, typed_text_stays_with_its_note)
{
    ++days_ahead; // the window stood open overnight
    enter({""});
    type("上盘点");
    list().go_to(1);
    EXPECT_EQ(page(), "晚");
    alt('A');
    type("新");
    list().go_to(2);
    alt('D');
    EXPECT_EQ(page(), "新");
    alt('S');
    EXPECT_EQ(stored("memo", "demo"), QStringList({"晚", "早上盘点", "新"}));
    EXPECT_TRUE(is_open());
    alt('Q');
    ASSERT_EQ(list().row_count(), 1);
    EXPECT_EQ(list().get(0, "rq").moment().date(), QDate::currentDate());
}

TEST_F(memo_log, a_query_lists_whole_days_and_asks_before_it_drops_changes)
{
    for (auto *picker : shown->findChildren<uo_comctl_datetime *>())
        picker->setDate({2024, 3, 1});
    alt('A');
    type("补记");
    hands.expect(unsaved_question, QMessageBox::Cancel);
    alt('Q');
    EXPECT_EQ(list().row_count(), 4);
    hands.expect(unsaved_question, yes);
    alt('Q');
    ASSERT_EQ(list().row_count(), 3);
    EXPECT_EQ(list().text(0, "demo") + list().text(1, "demo") + list().text(2, "demo"), "早补记晚");
    EXPECT_EQ(page(), list().text(list().current_row(), "demo"));

    shown->findChildren<uo_comctl_datetime *>()[1]->setDate({9999, 12, 31});
    alt('Q');
    EXPECT_EQ(list().row_count(), 4);
}

}
