// The product catalogue, and the form for one product.
#include "core/directories/catalogue.h"
#include "forms/gate.h"
#include "forms/list_output.h"
#include "forms/pick.h"
#include "runtime/window/controls.h"
#include "runtime/window/wait.h"
#include "system/record_list.h"

namespace {

const QString products = "SELECT id, idbh, spmc, splb, spbh, ggxh, spys, spdw, spjj, hsjj, spsj1, spsj2, spsj3, "
                         "dhl1, dhl2, kcslmin, demo FROM product WHERE cac_name = :cac_name ";

// clang-format off
const definition product_rows = grid("w_commod.dw_1", products + "ORDER BY idbh, id")
    .column("spmc", "商品名称").width(240)
    .column("splb", "分类").list("dw_splb").width(72)
    .column("spbh", "货号").editable().width(80)
    .column("ggxh", "规格").editable().width(56)
    .column("spys", "颜色").list("dw_spys").width(60)
    .column("spdw", "单位").list("dw_ggdw", "ggdw").width(56)
    .column("spjj", "进货价", price_format).editable().width(70).cost()
    .column("hsjj", "含税进价", price_format).editable().width(70).cost()
    .column("spsj1", "销售价1", price_format).editable().width(70)
    .column("spsj2", "销售价2", price_format).editable().width(70)
    .column("spsj3", "销售价3", price_format).editable().width(70)
    .column("dhl1", "兑换率1", "0.####").editable().width(66)
    .column("dhl2", "兑换率2", "0.####").editable().width(66)
    .column("kcslmin", "最低库存", quantity_format).editable().width(72)
    .column("demo", "备注").editable().width(110)
    .updates("product");

const definition product_row = form("w_product_edit.dw_1", products + "AND id = :id").updates("product");

const list_kind catalogue{
    .title = "商品目录", .rows = product_rows,
    .hint = "提示：双击一行或使用【修改】按钮修改名称和资料；删除或在表中直接修改后，请使用【保存】按钮保存。"
            "【清理】对同名商品只保留最早的一条。"};

const record_kind product_records{
    .names = directory::product, .name_column = "spmc", .form = "w_product_edit",
    .pick = pick_product, .name_caption = "商品名称", .title = "商品目录"};
// clang-format on

save_outcome save_product(record_form &form)
{
    if (form.is_new())
        form.record.set(0, "idbh", next_catalogue_position());
    for (const QString &attribute : stock_attributes)
        if (form.record.is_unsaved(0, attribute))
            say_none(form.record, 0, attribute);
    return save_record(form, product_records, changed_attributes_on_bills(form.record), [&form](rename_reach reach) {
        pass_on_attributes(form.record, reach);
        form.record.save();
        list_catalogue_names();
    });
}

// clang-format off
const form_kind product_form{
    .title = "商品名称新增", .edit_title = "商品名称修改", .row = product_row,
    .fields = {
        {.column = "spmc", .label = "商品名称(&N)", .wide = true},
        {"spbh", "货号"}, {"splb", "分类", field_style::open_list, names::categories},
        {"ggxh", "规格"}, {"spys", "颜色", field_style::open_list, names::colours},
        {"spdw", "单位", field_style::open_list, names::units},
        {"kcslmin", "最低库存", field_style::number},
        {.column = "spjj", .label = "进货价(&J)", .style = field_style::number, .cost = true},
        {.column = "hsjj", .label = "含税进价", .style = field_style::number, .cost = true},
        {"spsj1", "销售价1(&X)", field_style::number}, {"dhl1", "兑换率1", field_style::number},
        {"spsj2", "销售价2", field_style::number}, {"dhl2", "兑换率2", field_style::number},
        {"spsj3", "销售价3", field_style::number},
        {.column = "demo", .label = "备注", .wide = true}},
    .hint = "提示：商品名称必须填写。新的分类、颜色、单位直接填写，保存后更新下拉选项表。",
    .unsaved_question = unsaved_changes_question,
    .defaults = {{"spbh", "--"}, {"splb", "--"}, {"ggxh", "--"}, {"spys", "--"}, {"spdw", "斤"}, {"kcslmin", 0},
                 {"spjj", 0}, {"hsjj", 0}, {"spsj1", 0}, {"spsj2", 0}, {"spsj3", 0}, {"dhl1", 1}, {"dhl2", 1}},
    .prepare = make_modal, .save = save_product};
// clang-format on

class w_commod : public record_list {
public:
    w_commod();

private:
    bool is_complete() override { return record_list::is_complete() && ask_reach(); }
    bool ask_reach();
    void before_save() override;
    void after_save() override { list_catalogue_names(); }
    void show_barcodes();
    void clean_up();
    void print();

    std::optional<rename_reach> reach; // of the changes that are being saved
};

w_commod::w_commod() : record_list(catalogue, product_records)
{
    connect(&rows, &datawindow::item_changed, this,
            [this](int row, const QString &column) { say_none(rows, row, column); });
    QList<QWidget *> actions = record_actions();
    actions.append(button("条形码(&B)", [this] { show_barcodes(); }));
    actions.append(button("清理(&L)", [this] { clean_up(); }));
    lay_out({.actions = actions, .outputs = {button("打印(&P)", [this] { print(); }), button("导出 Excel(&E)", [this] {
                                                 export_to_excel(rows, kind.title);
                                             })}});
}

bool w_commod::ask_reach()
{
    reach = ask_reach_of(changed_attributes_on_bills(rows), product_records);
    return reach.has_value();
}

void w_commod::before_save()
{
    pass_on_attributes(rows, *reach);
    number_rows();
}

void w_commod::show_barcodes()
{
    if (rows.current_row() >= 0)
        enter({right::barcodes, "条形码操作", "w_sptm_temp"}, rows.text(rows.current_row(), "spmc"));
}

void w_commod::clean_up()
{
    int gone = 0;
    const auto clean = [&] {
        const w_tipsabc wait("正在清理重复商品名称,请稍候.....");
        pass_on_attributes(rows, *reach);
        rows.save();
        gone = clean_catalogue();
        list_catalogue_names();
    };
    if (!take_typed() || !ask_reach() || !commits(clean))
        return;
    read();
    rows.refresh_lists();
    show_done(QString("已清理 %1 条重复商品").arg(gone));
}

void w_commod::print()
{
    if (take_typed())
        preview_list(rows, kind.title);
}

const register_window<w_commod> list_registered("w_commod");
const register_form form_registered("w_product_edit", product_form);

}
