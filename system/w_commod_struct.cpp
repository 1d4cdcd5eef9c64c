// The recipe editor: the raw materials that one unit of a finished product takes.
#include "core/bills/bill_lines.h"
#include "core/directories/catalogue.h"
#include "forms/choices.h"
#include "forms/list_editor.h"
#include "forms/pick.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"

namespace {

// clang-format off
const definition recipe_lines = grid("w_commod_struct.dw_1", R"(
        SELECT id, spmc, sl, spdw, spjj, spbh, ggxh, splb, spys, sptm, sl_js, spmcfl, idbh FROM recipe_line
        WHERE spmcfl = :spmcfl AND cac_name = :cac_name ORDER BY idbh, id)")
    .column("spmc", "原材料名称").list("dw_ware_stock_spmc").width(240)
    .column("sl", "用量", quantity_format).editable().width(78)
    .column("spdw", "单位").list("dw_ggdw", "ggdw").width(60)
    .column("spjj", "进货价", price_format).editable().width(78).cost()
    .column("spbh", "货号").editable().width(76)
    .column("ggxh", "规格").editable().width(64)
    .column("splb", "分类").list("dw_splb").width(76)
    .column("spys", "颜色").editable().width(60)
    .column("sptm", "条形码").editable().width(120)
    .column("sl_js", "件数", quantity_format).editable().width(60)
    .updates("recipe_line");

const list_kind recipe{
    .title = "生产加工配料表", .rows = recipe_lines,
    .hint = "提示：先选择成品名称，再添加原材料；用量是生产一个单位成品所需的数量。输入名称关键字后按回车键可快速查询。",
    .closes_after_save = true, .failure_title = "错误"};
// clang-format on

constexpr char no_product[] = "请先选择成品名称再添加原材料。";

class w_commod_struct : public list_editor {
public:
    w_commod_struct();

private:
    void read() override { ddlb_2.set_items(names::products()); }
    void add() override;
    void fill_new_row(int row) override;
    bool is_complete() override;
    void before_save() override;

    bool is_moved() const { return ddlb_2.text() != stored_as.as_read(); }
    void name_entered(bool by_enter);
    void open_recipe(QString spmcfl);
    void leave_box();
    void cell_changed(int row, const QString &column);
    void find_material(int row, const QString &column);
    void fill_in(int row, const record &product);

    drop_down ddlb_2;
    followed_name stored_as; // the recipe that the grid's lines came from
    QString named;           // what the box said before it was changed, or emptied
};

const register_window<w_commod_struct> registered("w_commod_struct");

w_commod_struct::w_commod_struct() : list_editor(recipe)
{
    ddlb_2.setMinimumWidth(320);
    ddlb_2.keeps_name = true;
    lay_out({.above = button_row({label_of(&ddlb_2, "成品名称(&N)"), &ddlb_2}, {})});
    for (auto *each : findChildren<QPushButton *>())
        each->setFocusPolicy(Qt::TabFocus); // a click doesn't leave the box either, as its letter doesn't
    // But on these two it does while a stored recipe is open: only Alt+S gives that another name.
    for (const QPushButton *each : {save_button, close_button})
        connect(each, &QPushButton::pressed, this, [this] {
            if (QApplication::mouseButtons() && has_recipe(stored_as.now()))
                leave_box();
        });
    ddlb_2.setFocus();
    connect(&ddlb_2, &drop_down::committed, this, [this](const QString &, bool by_enter) { name_entered(by_enter); });
    connect(&ddlb_2, &QComboBox::currentIndexChanged, this, [this] {
        if (ddlb_2.hasFocus()) // picked from the list; leaving the box with a listed name moves the index too
            open_recipe(ddlb_2.text());
    });
    connect(&rows, &datawindow::item_changed, this, &w_commod_struct::cell_changed);
    connect(&rows, &datawindow::enter_pressed, this, &w_commod_struct::find_material);
}

// The finished product

// A name opens its recipe or begins one, by Enter or when the box is left. An open recipe that is stored moves to
// another name only if it is saved right from the box.
void w_commod_struct::name_entered(bool by_enter)
{
    const QString typed = ddlb_2.text();
    const bool done = by_enter || !ddlb_2.hasFocus();
    const bool known = product_exists(typed) || has_recipe(typed);
    if (known && (done || !rows.row_count()))
        open_recipe(typed);
    else if (const value chosen = by_enter ? pick_product(typed) : value(); !chosen.is_null())
        open_recipe(chosen.text());
    else if (done && !typed.isEmpty() && has_recipe(stored_as.now()))
        open_recipe(typed);
    if (done && !typed.isEmpty())
        named = ddlb_2.text();
}

void w_commod_struct::open_recipe(QString spmcfl)
{
    ddlb_2.set_text(named); // unsaved lines still belong to the product before
    if (!may_close())
        return;
    ddlb_2.set_text(spmcfl);
    named = spmcfl;
    stored_as = {directory::product, spmcfl};
    if (!rows.retrieve(spmcfl))
        message_box("", "生产加工配料表不存在，点击添加按钮填写原材料信息。");
}

// Opens the recipe of the product that was typed there.
void w_commod_struct::leave_box()
{
    if (ddlb_2.hasFocus() && !ddlb_2.text().isEmpty())
        rows.setFocus();
}

// Lines

void w_commod_struct::add()
{
    leave_box(); // the line is meant for the recipe that this opens
    if (!take_typed())
        return;
    if (!ddlb_2.text().isEmpty())
        return list_editor::add();
    message_box("", no_product);
    ddlb_2.setFocus();
}

void w_commod_struct::fill_new_row(int row)
{
    for (const char *column : {"spbh", "ggxh", "spys", "splb", "sptm"})
        rows.set(row, column, "--");
    rows.set(row, "spdw", "斤");
    rows.set(row, "spjj", 0);
    rows.set(row, "sl", 1);
    rows.set(row, "sl_js", 0);
}

void w_commod_struct::fill_in(int row, const record &product)
{
    for (const char *column : {"spmc", "spbh", "splb", "sptm", "spdw", "spys", "ggxh", "spjj"})
        rows.set(row, column, product[column]);
}

void w_commod_struct::cell_changed(int row, const QString &column)
{
    say_none(rows, row, column);
    const QString typed = rows.text(row, column);
    if (column == "splb")
        offer_products_of(rows, typed);
    if ((column == "spmc" || column == "spbh") && !is_none(typed))
        if (const auto found = products_typed(column, typed); found.size() == 1)
            fill_in(row, found.front());
}

void w_commod_struct::find_material(int row, const QString &column)
{
    if (column != "spmc" || products_by(column, rows.get(row, column)).size() == 1)
        return;
    if (const auto chosen = products_by(column, pick_product(rows.text(row, column))); !chosen.empty())
        fill_in(row, chosen.front());
}

// Saving

bool w_commod_struct::is_complete()
{
    const QString spmcfl = ddlb_2.text();
    if (!rows.row_count())
        return true;
    if (spmcfl.isEmpty())
        message_box("", no_product);
    else if (is_moved() && has_recipe(spmcfl))
        message_box("提示", QString("“%1”已有生产加工配料表，请改用其他成品名称!").arg(spmcfl));
    else
        return true;
    ddlb_2.setFocus(Qt::TabFocusReason);
    return false;
}

void w_commod_struct::before_save()
{
    drop_rows_without("spmc");
    number_rows();
    const QString spmcfl = is_moved() ? ddlb_2.text() : stored_as.now();
    for (int row = 0; row < rows.row_count(); ++row)
        if (is_moved() || rows.get(row, "id").is_null())
            rows.set(row, "spmcfl", spmcfl);
}

}
