/*
 * Feeds grids of bill lines and form rows to f_save_text, the check that decides whether a window
 * may save. It answers "yes", or "no" with a notice naming what is lacking. A table of cases
 * starts from complete rows, damages a few cells and compares answer and notice. Further tests
 * cover saved rows, filtered rows, empty grids, and the windows and columns that the check has to
 * know.
 */
#include "core/bills/bill_kind.h"
#include "forms/f_save_text.h"
#include "support/account_set.h"

namespace {

/// Every column that some window's check reads.
const definition lines = [] {
    definition_builder all = grid("save_text");
    for (const char *text : {"empid", "empname", "spmc", "ggdw", "khmc", "types", "ywy", "itemmc", "account_out",
                             "account_in", "flag", "flag2", "mdmc", "mdmc2"})
        all.column(text, text);
    for (const char *number : {"xssl", "spsj", "xsje", "jhsl", "spjj", "ysje", "dbsl", "dbje", "tzsl", "zk", "zkje",
                               "account_rec", "ready_money", "money_je"})
        all.column(number, number, amount_format);
    return all;
}();

class save_text : public account_set_test {
protected:
    /// Three complete rows.
    std::unique_ptr<datawindow> complete()
    {
        // Each text cell holds the name of its own column and each number is 1. So mdmc and mdmc2,
        // or account_in and account_out, differ from the start, and a case makes two places equal
        // by writing one column's name into the other.
        auto rows = std::make_unique<datawindow>(lines);
        for (int row = 0; row < 3; ++row) {
            rows->add_row();
            for (const object &column : columns_of(lines))
                rows->set(row, column.name, column.takes_numbers() ? value(1) : value(column.name));
        }
        return rows;
    }
};

TEST_F(save_text, names_the_first_gap)
{
    // Rows count from 0 here and from 1 in the messages, so a gap in row 1 is reported as 第2行.
    // Where a case has several gaps, the message shows which is found first: a gap in a line comes
    // before a missing party. Null and zero are different things: w_account_inout refuses money_je
    // 0 but accepts null, while a single space in ggdw is no gap.
    struct {
        const char *window;
        std::vector<std::tuple<int, const char *, value>> cells;
        const char *party, *message;
    } const cases[] = {
        {"w_ggdw_modify", {{1, "ggdw", ""}, {2, "ggdw", {}}}, "", "第2行单位不能空缺!"},
        {"w_ggdw_modify", {{1, "ggdw", " "}}, "", ""},
        {"w_nowhere", {{0, "spmc", ""}}, "", ""},
        {"w_emp_user", {{0, "empid", ""}, {1, "empname", ""}}, "", ""},
        {"w_emp_user", {{2, "empname", ""}}, "", "操作员编号、操作员姓名不能空缺!"},
        {"w_finance_income", {{2, "itemmc", ""}, {2, "account_rec", {}}}, "", "请填写金额!"},
        {"w_finance_outlay",
         {{2, "types", ""}, {2, "account_rec", {}}},
         "",
         "收支项目、客户名称、经办人、帐户不能空缺!"},
        {"w_finance_outlay", {{2, "ready_money", 0}}, "", ""},
        {"w_account_inout", {{2, "account_in", "account_out"}}, "", "付款帐户与收款帐户不能相同!"},
        {"w_account_inout", {{2, "money_je", 0}}, "", "金额不能为0.00！"},
        {"w_account_inout", {{2, "money_je", {}}}, "", ""},
        {"w_report_cred_temp", {{2, "ready_money", {}}}, "", "第3行应收款金额不能空缺!"},
        {"w_ware_sales", {{0, "xssl", 0}, {1, "zk", {}}}, "", "第2行数量、价格、折扣不能为空缺!"},
        {"w_ware_sales", {}, "", "请选择客户名称!"},
        {"w_ware_sales_modify", {}, "", "请选择客户单位!"},
        {"w_ware_sales", {}, "张三", ""},
        {"w_ware_sales_reback", {{0, "xssl", -3}, {1, "xssl", 0}, {1, "spsj", {}}}, "张三", "第2行退货数量不能空缺!"},
        {"w_ware_stock_reback", {{1, "jhsl", 0}, {1, "spjj", {}}}, "王家粮站", "第2行退货价格、折扣信息不能空缺!"},
        {"w_ware_stock_reback_modify", {{1, "jhsl", {}}, {1, "zk", {}}}, "王家粮站", "第2行退货数量不能空缺!"},
        {"w_ware_sales_storage_temp", {{0, "flag2", ""}, {1, "flag", ""}}, "张三", "第1行兑换标志不能空缺!"},
        {"w_purchase_order_edit", {{1, "ysje", {}}}, "", "第2行数量、价格信息不能空缺!"},
        {"w_purchase_order_edit", {{1, "zk", {}}}, "", "请选择供货商!"},
        {"w_ware_stock_remove", {{0, "spmc", ""}, {0, "dbsl", {}}}, "", "第1行商品名称不能空缺!"},
        {"w_ware_stock_remove", {{1, "mdmc2", ""}}, "", "第2行收货仓库不能空缺!"},
        {"w_ware_stock_remove", {{1, "mdmc2", "mdmc"}}, "", "第2行出货仓库与收货仓库不能相同!"},
    };
    for (const auto &each : cases) {
        const auto rows = complete();
        // Form windows are checked at the current row alone. That is why w_emp_user passes with
        // gaps in rows 0 and 1 but fails with one in row 2.
        rows->go_to(2);
        for (const auto &[row, column, held] : each.cells)
            rows->set(row, column, held);
        // QStringList("") would hold one empty string and never equal the empty list of a silent
        // check, so no message has to become no entries.
        const QStringList message = *each.message ? QStringList(each.message) : QStringList();
        EXPECT_EQ(f_save_text(each.window, *rows, each.party), message.isEmpty() ? "yes" : "no") << each.window;
        EXPECT_EQ(hands.take_notices(), message) << each.window;
    }
}

TEST_F(save_text, lets_stored_places_be_the_same)
{
    const auto rows = complete();
    rows->set(1, "mdmc2", "mdmc");
    // The same equal warehouses are refused in the table above while the change is unsaved. Once
    // marked as saved, the row passes.
    rows->mark_saved();
    EXPECT_EQ(f_save_text("w_ware_stock_remove", *rows), "yes") << "a rename may have joined them";
}

TEST_F(save_text, checks_rows_that_a_filter_hides)
{
    const auto rows = complete();
    rows->set(1, "ggdw", "");
    // The ggdw cells hold "ggdw" or nothing, so no row matches and all three are hidden. The gap
    // must still be found and reported under its unfiltered number.
    rows->filter("ggdw = 'x'");
    EXPECT_EQ(f_save_text("w_ggdw_modify", *rows), "no");
    EXPECT_EQ(hands.take_notices(), QStringList("第2行单位不能空缺!"));
    EXPECT_EQ(rows->current_row(), 1) << "the cursor goes to the gap";
    EXPECT_EQ(rows->current_column(), "ggdw");
}

// A window that the table lacks would save anything.
TEST_F(save_text, knows_the_windows_of_every_kind_of_bill)
{
    // A window that the check does not know gets "yes", as w_nowhere does above. So a "no" for a
    // freshly added line proves that the window is known. The party is given, so that its absence
    // cannot be the cause of the refusal.
    for (const bill_kind *kind : registered_kinds())
        for (const char *window : {kind->new_window, kind->edit_window})
            for (const line_kind &each : kind->lines) {
                datastore rows(each.grid);
                add_line(each, rows);
                // A kind may lack one of its two windows; the null test comes first so that
                // f_save_text is not called without a name.
                EXPECT_TRUE(!window || f_save_text(window, rows, "张三") == "no") << window;
            }
    hands.take_notices();
}

TEST_F(save_text, wants_lines_on_a_bill_but_not_in_a_list)
{
    // No rows at all: a bill refuses because it needs goods, a list such as w_ware_stock_setvalue
    // may be empty, and a form must have its one row.
    datawindow none(lines);
    EXPECT_EQ(f_save_text("w_ware_stock", none, "王家粮站"), "no");
    EXPECT_EQ(hands.take_notices(), QStringList("请添加商品信息!"));
    EXPECT_EQ(f_save_text("w_ware_stock_setvalue", none), "yes");
    EXPECT_EQ(f_save_text("w_finance_income", none), "no") << "a form without its row";
    EXPECT_EQ(hands.take_notices().size(), 1);
}

TEST_F(save_text, finds_its_columns_in_the_grid_of_every_window)
{
    // The grid has spmc but not the other columns that w_ware_sales reads. It also has no rows, so
    // the missing column must be noticed before any row is looked at.
    static const definition bare = grid("save_text_bare").column("spmc", "");
    datastore bare_rows(bare);
    EXPECT_THROW(f_save_text("w_ware_sales", bare_rows), std::out_of_range);
    for (const definition *each : definition::all())
        if (each->name.endsWith(".dw_1")) {
            // The part of the grid's name before the first dot is the window's name. The answer
            // does not matter here, just that no column lookup throws, so a column renamed in a
            // grid but not in the check shows up.
            datastore rows(*each);
            EXPECT_NO_THROW(f_save_text(each->name.section('.', 0, 0), rows)) << each->name.toStdString();
        }
    hands.take_notices();
}

}
