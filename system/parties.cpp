// The directory of customers, suppliers and cash items, and the form for one of them.
#include "core/session/session.h"
#include "forms/list_output.h"
#include "forms/permission.h"
#include "forms/pick.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "system/record_list.h"

namespace {

const QStringList party_kinds{"客户", "供货商", "收支科目"};
const QString parties = "SELECT id, khmc, flag, address, tel, fax, linkman, bank, tax, demo FROM party "
                        "WHERE cac_name = :cac_name ";

// clang-format off
const definition party_rows = grid("w_gysml_modify.dw_1", parties + "ORDER BY id")
    .column("khmc", "单位名称").width(230)
    .column("flag", "类别").choices(party_kinds).width(90)
    .column("linkman", "联系人").editable().width(80)
    .column("tel", "电话").editable().width(120)
    .column("fax", "传真").editable().width(110)
    .column("address", "地址").editable().width(190)
    .column("bank", "开户银行").editable().width(140)
    .column("tax", "税号").editable().width(150)
    .column("demo", "备注").editable().width(110)
    .updates("party");

const definition party_row = form("w_client_edit.dw_1", parties + "AND id = :id").updates("party");

const list_kind party_list{
    .title = "客户资料", .rows = party_rows,
    .hint = "提示：双击一行或使用【修改】按钮修改名称和资料；删除或在表中直接修改后，请使用【保存】按钮保存。",
    .failure_title = "错误"};

const record_kind party_records{
    .names = directory::party, .name_column = "khmc", .kind_column = "flag", .form = "w_client_edit",
    .pick = pick_client, .name_caption = "单位名称", .title = "客户资料"};
// clang-format on

save_outcome save_party(record_form &form)
{
    return save_record(form, party_records, {}, [&form](rename_reach) { form.record.save(); });
}

// clang-format off
const form_kind party_form{
    .title = "客户资料新增", .edit_title = "客户资料修改", .row = party_row,
    .fields = {
        {"khmc", "单位名称(&N)"}, {"flag", "类别(&K)", field_style::closed_list, fixed_names(party_kinds)},
        {"linkman", "联系人"}, {"tel", "电话"},
        {"fax", "传真"}, {"tax", "税号"},
        {.column = "address", .label = "地址", .wide = true},
        {.column = "bank", .label = "开户银行", .wide = true},
        {.column = "demo", .label = "备注", .wide = true}},
    .hint = "提示：单位名称必须填写。修改名称时，可以同时更新全部单据。",
    .unsaved_question = unsaved_changes_question,
    .defaults = {{"flag", "客户"}},
    .prepare = make_modal, .save = save_party};
// clang-format on

class w_gysml_modify : public record_list {
public:
    w_gysml_modify();

private:
    void show_all() override { ddlb_1.setCurrentIndex(0); }
    bool is_complete() override;
    void narrow();
    void print();
    void ue_export();

    QComboBox ddlb_1;
};

w_gysml_modify::w_gysml_modify() : record_list(party_list, party_records)
{
    ddlb_1.addItems(QStringList("显示全部") + party_kinds);
    ddlb_1.setMinimumWidth(140);
    connect(&ddlb_1, &QComboBox::currentIndexChanged, this, &w_gysml_modify::narrow);
    lay_out({.above = button_row({label_of(&ddlb_1, "类别(&K)"), &ddlb_1}, {}),
             .actions = record_actions(),
             .outputs = {button("打印(&P)", [this] { print(); }), button("导出 Excel(&E)", [this] { ue_export(); })}});
}

void w_gysml_modify::narrow()
{
    rows.accept_text();
    rows.filter(ddlb_1.currentIndex() > 0 ? "flag = " + quoted(ddlb_1.currentText()) : QString());
}

bool w_gysml_modify::is_complete()
{
    const bool complete = record_list::is_complete();
    if (!complete)
        show_all();
    return complete;
}

void w_gysml_modify::print()
{
    if (take_typed())
        preview_list(rows, kind.title, {}, gstr_user.may(right::system_maintenance));
}

void w_gysml_modify::ue_export()
{
    if (!is_granted({right::system_maintenance, "系统维护"}, message_icon::exclamation))
        return;
    export_to_excel(rows, kind.title);
}

const register_window<w_gysml_modify> list_registered("w_gysml_modify");
const register_form form_registered("w_client_edit", party_form);

}
