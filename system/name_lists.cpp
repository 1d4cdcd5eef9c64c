// The four lists of plain names that bills offer: warehouses, units, categories and money accounts.
#include "forms/list_editor.h"
#include "forms/renames.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/wait.h"
#include "system/rename_question.h"

namespace {

struct name_list {
    list_kind list;
    directory names;
    const char *added_hint;
    const char *new_row_hint = nullptr; // after a click into a new row, where it differs from added_hint
    const char *deleted_hint = "";
    const char *rename_hint;
    const char *rename_title = "";
    const char *rename_question;
};

// Stored names are locked: only a rename changes them.
definition_builder names_grid(const QString &window, const char *table, const char *column, const char *heading)
{
    // clang-format off
    return grid(window + ".dw_1",
                QString("SELECT id, %1 FROM %2 WHERE cac_name = :cac_name ORDER BY id").arg(column, table))
        .column(column, heading).editable().locked("not isnull(id)").width(420)
        .updates(table);
    // clang-format on
}

const definition warehouse_rows = names_grid("w_mdmc_modify", "warehouse", "mdmc", "仓库名称");
const definition unit_rows = names_grid("w_ggdw_modify", "unit", "ggdw", "单位");
const definition category_rows = names_grid("w_splb_modify", "category", "splb", "分类");
const definition account_rows = names_grid("w_itemmode_modify", "money_account", "itemmc", "帐户名称");

// clang-format off
const name_list warehouses{
    .list = {.title = "仓库", .rows = warehouse_rows,
             .hint = "新增仓库名称，使用【新增保存】按钮保存；\r修改仓库名称，使用【修改更新】按钮保存。",
             .closes_after_save = true, .save_caption = "新增保存(&S)"},
    .names = directory::warehouse,
    .added_hint = "在新增行填写仓库名称，请保持仓库名称唯一。\r新增仓库名称，使用【新增保存】按钮保存。",
    .rename_hint = "在编辑栏修改仓库名称。\r修改仓库名称，使用【修改更新】按钮保存。",
    .rename_question = "仓库名称被修改，是否更新全部单据中的仓库名称?\r选‘是’更新所有单据；选‘否’仅更新仓库目录。"};

const name_list units{
    .list = {.title = "单位", .rows = unit_rows,
             .hint = "新增单位名称，使用【新增保存】按钮保存；\r修改单位名称，使用【修改更新】按钮保存。",
             .closes_after_save = true, .save_caption = "新增保存(&S)"},
    .names = directory::unit,
    .added_hint = "在新增行填写单位。\r新增单位名称，使用【新增保存】按钮保存。",
    .rename_hint = "在编辑栏修改单位。\r修改单位名称，使用【修改更新】按钮保存。",
    .rename_question = "单位名称被修改，是否更新全部单据中的单位名称?\r选‘是’更新所有单据；选‘否’仅更新单位目录。"};

const name_list categories{
    .list = {.title = "分类", .rows = category_rows,
             .hint = "新增分类，使用【保存】按钮保存；\r修改分类，使用【修改更新】按钮保存。",
             .closes_after_save = true, .failure_title = "错误",
             .unsaved_title = "提示", .unsaved_question = unsaved_bill_question},
    .names = directory::category,
    .added_hint = "在新增行填写分类。\r新增分类，使用【保存】按钮保存。",
    .deleted_hint = "删除分类，使用【保存】按钮保存。",
    .rename_hint = "在编辑栏修改分类。\r修改分类，使用【修改更新】按钮保存。",
    .rename_title = "提示",
    .rename_question = "分类名称被修改，是否更新全部单据中的分类名称?\r选‘是’更新全部单据；选‘否’仅更新分类目录。"};

const name_list accounts{
    .list = {.title = "银行帐户", .rows = account_rows,
             .hint = "新增帐户名称，使用【保存】按钮保存；\r修改帐户名称，使用【修改更新】按钮保存。",
             .closes_after_save = true},
    .names = directory::money_account,
    .added_hint = "在新增行填写帐户名称，请保持帐户名称唯一。\r新增帐户名称，使用【新增保存】按钮保存。",
    .new_row_hint = "在新增行填写帐户名称，请保持帐户名称唯一。\r新增帐户名称，使用【保存】按钮保存。",
    .rename_hint = "在编辑栏修改帐户名称。\r修改帐户名称，使用【修改更新】按钮保存。",
    .rename_question = "帐户名称被修改，是否更新全部单据中的帐户名称?\r选‘是’更新所有单据；选‘否’仅更新帐户目录。"};
// clang-format on

class name_list_editor : public list_editor {
public:
    explicit name_list_editor(const name_list &own);

private:
    void read() override;
    void fill_new_row(int) override { end_rename(own.added_hint); }
    void remove() override;
    bool is_complete() override;

    QString name_in(int row) const { return rows.get(row, 1).text(); }
    bool is_stored(int row) const { return !rows.get(row, "id").is_null(); }
    void choose(int row);
    void begin_rename(int row);
    void end_rename(const QString &hint);
    void rename();
    bool renames(const QString &old_name, const QString &new_name);

    const name_list &own;
    QLineEdit name_field; // the new name; enabled while a stored row is being renamed
};

name_list_editor::name_list_editor(const name_list &own) : list_editor(own.list), own(own)
{
    auto *above = new QHBoxLayout;
    above->addWidget(label_of(&name_field, "编辑栏(&N)"));
    above->addWidget(&name_field, 1);
    above->addWidget(button("修改更新(&M)", [this] { rename(); }));
    hint.setMinimumHeight(2 * hint.fontMetrics().lineSpacing() + 4);
    lay_out({.above = above});

    connect(&rows, &datawindow::clicked, this, &name_list_editor::choose);
    connect(&rows, &datawindow::double_clicked, this, &name_list_editor::begin_rename);
    // Queued: the grid first moves on after Enter, and would take the focus away again.
    connect(&rows, &datawindow::enter_pressed, this, &name_list_editor::begin_rename, Qt::QueuedConnection);
    connect(&rows, &datawindow::row_entered, this, [this](int row) {
        if (name_field.isEnabled()) // or the name of one row would be given to another
            choose(row);
    });
    connect(&name_field, &QLineEdit::returnPressed, this, &name_list_editor::rename, Qt::QueuedConnection);
}

void name_list_editor::read()
{
    list_editor::read();
    end_rename(kind.hint);
    name_field.setText(name_in(0));
}

void name_list_editor::remove()
{
    list_editor::remove();
    end_rename(own.deleted_hint);
}

bool name_list_editor::is_complete()
{
    if (!name_field.isEnabled())
        return list_editor::is_complete();
    message_box("提示", "请点击修改更新按钮保存更新！");
    return false;
}

// Renaming

void name_list_editor::choose(int row)
{
    if (row < 0)
        return;
    if (!is_stored(row))
        return end_rename(own.new_row_hint ? own.new_row_hint : own.added_hint);
    name_field.setText(name_in(row));
    name_field.setEnabled(true);
    show_hint(own.rename_hint);
}

void name_list_editor::begin_rename(int row)
{
    if (!is_stored(row))
        return;
    rows.go_to(row);
    choose(row);
    name_field.setFocus(Qt::TabFocusReason);
}

void name_list_editor::end_rename(const QString &hint)
{
    if (name_field.hasFocus())
        rows.setFocus();
    name_field.clear();
    name_field.setEnabled(false);
    show_hint(hint);
}

void name_list_editor::rename()
{
    const int row = rows.current_row();
    if (!name_field.isEnabled())
        return begin_rename(row);
    const QString old_name = name_in(row), new_name = typed_over(old_name, name_field.text());
    end_rename(kind.hint);
    if (new_name.isEmpty() || new_name == old_name)
        return;
    name_field.setText(new_name); // stays in sight during the questions

    // The window closes after a rename, so what else was changed is asked about first.
    if (may_close() && renames(old_name, new_name)) {
        rows.reset();
        close();
    } else {
        begin_rename(row);
        name_field.setText(new_name);
        name_field.selectAll();
    }
}

bool name_list_editor::renames(const QString &old_name, const QString &new_name)
{
    const auto reach = ask_rename_reach(own.rename_title, own.rename_question);
    const auto write = [&] {
        const w_tipsabc wait;
        rename_entry(own.names, old_name, new_name, *reach);
    };
    if (!reach || !commits(write))
        return false;
    if (reach == rename_reach::everywhere)
        rename_in_windows(own.names, old_name, new_name);
    return true;
}

struct register_name_list {
    register_name_list(const char *class_name, const name_list &own)
    {
        register_window_class(class_name, [&own] { return new name_list_editor(own); });
    }
};

// clang-format off
const register_name_list registered[] = {
    {"w_mdmc_modify", warehouses}, {"w_ggdw_modify", units}, {"w_splb_modify", categories},
    {"w_itemmode_modify", accounts}};
// clang-format on

}
