#include "runtime/datawindow/datastore.h"
#include "support/database.h"

namespace {

// clang-format off
const definition sales = grid("test_sales", R"(
        SELECT id, party AS khmc, day AS rq, sl AS xssl, price, sl * price AS je
        FROM line WHERE day >= :first ORDER BY id)")
    .column("khmc", "客户")
    .column("rq", "日期", date_format)
    .column("xssl", "数量", quantity_format).editable().total()
    .computed("twice", "双倍", "xssl * 2", quantity_format)
    .grouped({"khmc"})
    .updates("line");
// clang-format on

class datastore_test : public database_test {
protected:
    void SetUp() override
    {
        database_test::SetUp();
        SQLCA.run_script(
            "CREATE TABLE line (id INTEGER PRIMARY KEY, party TEXT, day TEXT, sl REAL, price REAL, owner TEXT);"
            "INSERT INTO line (party, day, sl, price) VALUES"
            "('张三', '2026-01-05 08:00:00', 10, 1.1), ('张三', '2026-01-06 09:30:00', 0.1, 3),"
            "('李四', '2026-02-01 10:00:00', 0.2, NULL), ('王五''s', '2026-02-03 11:00:00', 5, 2)");
        SQLCA.fill("owner", [] { return value("我"); });
        rows = std::make_unique<datastore>(sales);
        rows->retrieve("2026-01-01");
    }
    void TearDown() override
    {
        rows.reset();
        database_test::TearDown();
    }
    QString names() const
    {
        QString all;
        for (int row = 0; row < rows->row_count(); ++row)
            all += rows->text(row, "khmc").left(1);
        return all;
    }
    std::unique_ptr<datastore> rows;
};

TEST_F(datastore_test, evaluates_expressions)
{
    const std::pair<const char *, const char *> cases[] = {{"xssl * 2 + 1", "21"},
                                                           {"sum(xssl for all)", "15.3"},
                                                           {"sum(xssl for group 1)", "10.1"},
                                                           {"count(khmc for all)", "4"},
                                                           {"twice / 4", "5"},
                                                           {"if(xssl > 5, '多', '少')", "多"},
                                                           {"string(rq, 'yyyy-mm-dd') = '2026-01-05'", "1"},
                                                           {"khmc like '%三'", "1"},
                                                           {"khmc like '%四%' or not xssl < 1 and 1 = 1", "1"},
                                                           {"max(xssl for all) - min(xssl for all)", "9.9"},
                                                           {"avg(price for all)", "2.03333333333333"},
                                                           {"-round(xssl / 3, 2)", "-3.33"},
                                                           {"'a' + 'b~'c'", "ab'c"},
                                                           {"getrow()", "1"},
                                                           {"isnull(price)", "0"},
                                                           {"KHMC", "张三"},
                                                           {"cumulativesum(xssl for all)", "10"}};
    for (const auto &[text, result] : cases)
        EXPECT_EQ(rows->evaluate(text, 0).text(), result) << text;
    EXPECT_TRUE(rows->evaluate("price * 2", 2).is_null());
    EXPECT_TRUE(rows->evaluate("price * 2", -1).is_null());
    EXPECT_EQ(rows->evaluate("getrow() + count(khmc for all)", 0).text(), "5");
    EXPECT_EQ(rows->evaluate("getrow() + count(khmc for all)", 1).text(), "6");
    EXPECT_FALSE(expression::is_true(rows->evaluate("price <> 3", 2)));
    EXPECT_EQ(rows->evaluate("round(xssl / sum(xssl for all), 2)", 0).text(), "0.65");
    EXPECT_EQ(rows->evaluate("round(xssl / sum(xssl for all), 2)", 3).text(), "0.33") << "a share is each row's own";
    EXPECT_TRUE(rows->evaluate("price + twice", -1).is_null()) << "totals stand below no rows too";
    EXPECT_EQ(rows->evaluate("cumulativesum(xssl for all)", 2).text(), "10.3");
    EXPECT_EQ(rows->evaluate("sum(xssl for group 1)", 2).text(), "0.2");
    EXPECT_TRUE(rows->evaluate("sum(xssl for group 1)", -1).is_null());
    rows->set(0, "xssl", 20);
    rows->set(-1, "xssl", 30);
    EXPECT_EQ(rows->evaluate("sum(xssl for all)", 0).text(), "25.3");
    for (const char *wrong :
         {"xssl +", "nobody = 1", "sum(xssl", "xssl xssl", "'open", "f(1)", "sum(xssl for group 2)"})
        EXPECT_THROW(rows->evaluate(wrong, 0), expression_error) << wrong;
}

TEST_F(datastore_test, filters_and_sorts)
{
    rows->sort("xssl D");
    EXPECT_EQ(names(), "张王李张");
    rows->filter("khmc like " + quoted("%五's"));
    EXPECT_EQ(names(), "王");
    rows->filter("");
    EXPECT_EQ(names(), "张王李张");
    rows->sort("khmc A, rq D");
    EXPECT_EQ(names(), "李王张张");
    EXPECT_EQ(rows->num(2, "xssl").text(), "0.1");
    rows->filter("xssl > 100");
    EXPECT_EQ(rows->retrieve("2026-01-01"), 4) << "a new query starts without the filter";
    EXPECT_EQ(rows->find_row("khmc = '王五~'s'"), 1);
}

TEST_F(datastore_test, saves_what_changed)
{
    rows->set(0, "xssl", 12);
    rows->delete_row(1);
    const int added = rows->add_row();
    EXPECT_EQ(rows->changes(), 2) << "an empty row is nothing to save";
    rows->set(added, "khmc", "赵六");
    rows->set(added, "xssl", number());
    EXPECT_EQ(rows->changes(), 3);
    {
        const unit_of_work given_up;
        rows->save();
    }
    EXPECT_EQ(rows->changes(), 3) << "a save that was undone is still to do";
    for (int again = 0; again < 2; ++again) {
        unit_of_work unit;
        rows->save();
        unit.commit();
        EXPECT_EQ(rows->changes(), 0);
    }
    EXPECT_EQ(
        SQLCA.get("SELECT group_concat(party || ':' || ifnull(sl, '-') || ifnull(owner, '') , ' ') FROM line").text(),
        "张三:12.0 李四:0.2 王五's:5.0 赵六:-我");
    rows->set(added, "xssl", 7);
    rows->filter("khmc = '李四'");
    unit_of_work unit;
    rows->save();
    unit.commit();
    EXPECT_EQ(SQLCA.get("SELECT sl FROM line WHERE party = '赵六'").real(), 7) << "also rows that a filter hides";

    rows->set(0, "xssl", 8);
    SQLCA.execute("DELETE FROM line WHERE party = '李四'");
    EXPECT_THROW(rows->save(), database_error) << "somebody else deleted it";
}

TEST_F(datastore_test, a_save_stands_whole_and_once)
{
    const auto stored = [] { return SQLCA.get("SELECT group_concat(substr(party, 1, 1), '') FROM line").text(); };
    SQLCA.run_script("CREATE UNIQUE INDEX one_a_day ON line (day)");
    rows->delete_row(0);
    rows->set(rows->add_row(), "khmc", "赵六");
    const int last = rows->add_row();
    rows->set(last, "khmc", "钱七");
    rows->set(last, "rq", "2026-02-01 10:00:00");
    EXPECT_THROW(rows->save(), database_error);
    EXPECT_EQ(stored(), "张张李王");
    EXPECT_EQ(rows->changes(), 3);

    rows->set(last, "rq", "2026-03-01");
    {
        const unit_of_work given_up;
        rows->save();
        EXPECT_FALSE(rows->get(last, "id").is_null());
        rows->save();
        EXPECT_EQ(stored(), "张李王赵钱");
        rows->delete_row(last - 1);
    }
    SQLCA.execute("INSERT INTO line (party) VALUES ('孙八')"); // gets the id that the deleted row had
    rows->save();
    EXPECT_EQ(stored(), "张李王孙钱");

    rows->set(rows->add_row(), "khmc", "周九");
    {
        const unit_of_work given_up;
        rows->save();
        rows->retrieve("2026-03-01");
    }
    EXPECT_EQ(rows->changes(), 0) << "rows that were replaced meanwhile are left alone";
}

TEST_F(datastore_test, takes_a_definition_without_a_query)
{
    const definition typed = grid("test_typed").column("xssl", "数量", quantity_format);
    EXPECT_EQ(rows->evaluate("xssl", 0).text(), "10");
    rows->use(typed);
    EXPECT_EQ(rows->retrieve(), 0);
    rows->set(rows->add_row(), "xssl", 3);
    EXPECT_EQ(rows->evaluate("xssl", 0).text(), "3");
}

TEST_F(datastore_test, hides_a_column_with_its_heading_and_total)
{
    rows->set_visible("xssl", false);
    for (const char *name : {"xssl", "xssl_t", "xssl_total"})
        EXPECT_FALSE(rows->is_visible(*sales.find(name))) << name;
    EXPECT_TRUE(rows->is_visible(*sales.find("khmc")));
    EXPECT_EQ(rows->display(*sales.find("xssl_total"), 0), "15.3");
    EXPECT_EQ(rows->display(*sales.find("rq"), 0), "2026-01-05");
}

}
