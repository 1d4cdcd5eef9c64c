#include "forms/f_save_text.h"

#include "runtime/window/dialogs.h"

namespace {

enum class wanted {
    text,         // not empty; a text of blanks passes
    number,       // not null; 0 passes
    not_zero,     // a number other than 0
    zero_refused, // null passes, 0 does not
    another,      // two columns with different texts; stored ones pass, for a rename may have joined them
};

struct check {
    wanted kind;
    std::vector<const char *> columns;
    const char *message; // where all rows are checked, "第" and the row's number go before it
};

struct rule {
    std::vector<const char *> windows;
    bool all_rows; // or the current one alone
    std::vector<check> checks;
    const char *no_rows = nullptr;
    const char *no_party = nullptr;
};

const check product{wanted::text, {"spmc"}, "行商品名称不能空缺!"};
const char no_products[] = "请添加商品信息!", no_customer[] = "请选择客户名称!", no_supplier[] = "请选择供货商!";
const char cash_texts[] = "收支项目、客户名称、经办人、帐户不能空缺!";
const char no_price[] = "行数量、价格不能空缺!", no_discount[] = "行数量、价格、折扣不能空缺!";
const char no_return_quantity[] = "行退货数量不能空缺!", no_return_price[] = "行退货价格、折扣信息不能空缺!";

// clang-format off
const std::vector<rule> rules{
    {{"w_emp_user"}, false, {{wanted::text, {"empid", "empname"}, "操作员编号、操作员姓名不能空缺!"}}},

    {{"w_product_edit"}, false, {{wanted::text, {"spmc"}, "商品名称不能空缺!"}}},
    {{"w_client_edit"}, false, {{wanted::text, {"khmc"}, "单位名称不能空缺!"}, {wanted::text, {"flag"}, "类别不能空缺!"}}},
    {{"w_spmc_modify"}, true, {product}},
    {{"w_ggdw_modify"}, true, {{wanted::text, {"ggdw"}, "行单位不能空缺!"}}},
    {{"w_mdmc_modify"}, true, {{wanted::text, {"mdmc"}, "行仓库不能空缺!"}}},
    {{"w_itemmode_modify"}, true, {{wanted::text, {"itemmc"}, "行帐户不能空缺!"}}},
    {{"w_splb_modify"}, true, {{wanted::text, {"splb"}, "行分类名称不能空缺!"}}},
    {{"w_gysml_modify"}, true, {{wanted::text, {"khmc"}, "行单位名称不能空缺!"}}},

    {{"w_finance_income", "w_finance_outlay"}, false,
     {{wanted::text, {"types", "khmc"}, cash_texts},
      {wanted::number, {"account_rec", "ready_money"}, "请填写金额!"},
      {wanted::text, {"ywy", "itemmc"}, cash_texts}}},
    {{"w_repair_bill"}, true, {{wanted::text, {"khmc", "item", "rq"}, "行客户名称、维修物品、日期不能空缺!"}}},
    {{"w_account_inout"}, false,
     {{wanted::text, {"account_out", "account_in"}, "付款帐户、收款帐户不能空缺!"},
      {wanted::another, {"account_out", "account_in"}, "付款帐户与收款帐户不能相同!"},
      {wanted::zero_refused, {"money_je"}, "金额不能为0.00！"}}},

    {{"w_ware_stock_setvalue"}, true,
     {product, {wanted::number, {"jhsl", "spjj", "ysje", "zk", "zkje"}, "行数量、价格、折扣信息不能空缺!"}}},
    {{"w_report_debt_temp"}, true,
     {{wanted::text, {"khmc"}, "行客户名称不能空缺!"}, {wanted::number, {"ready_money"}, "行应付款金额不能空缺!"}}},
    {{"w_report_cred_temp"}, true,
     {{wanted::text, {"khmc"}, "行客户名称不能空缺!"}, {wanted::number, {"ready_money"}, "行应收款金额不能空缺!"}}},
    {{"w_finance_income_setvalue"}, true,
     {{wanted::text, {"bank"}, "行帐户名称不能空缺!"}, {wanted::number, {"account_rec"}, "行金额不能空缺!"}}},

    {{"w_ware_stock", "w_ware_stock_modify"}, true,
     {product, {wanted::number, {"spjj", "jhsl", "zk", "ysje", "zkje"}, no_discount}}, no_products, no_supplier},
    {{"w_ware_stock_reback", "w_ware_stock_reback_modify"}, true,
     {product, {wanted::number, {"spjj"}, no_return_price}, {wanted::not_zero, {"jhsl"}, no_return_quantity},
      {wanted::number, {"zk", "ysje", "zkje"}, no_return_price}}, no_products, no_supplier},
    {{"w_ware_sales"}, true,
     {product, {wanted::number, {"xssl", "spsj", "xsje", "zk", "zkje"}, "行数量、价格、折扣不能为空缺!"}}, no_products, no_customer},
    {{"w_ware_sales_modify"}, true,
     {product, {wanted::number, {"xssl", "spsj", "xsje", "zk", "zkje"}, no_discount}}, no_products, "请选择客户单位!"},
    {{"w_ware_sales_reback", "w_ware_sales_reback_modify"}, true,
     {product, {wanted::not_zero, {"xssl"}, no_return_quantity},
      {wanted::number, {"spsj", "xsje", "zk", "zkje"}, no_return_price}}, no_products, no_customer},

    {{"w_ware_stock_remove"}, true,
     {product, {wanted::number, {"dbsl", "spjj", "dbje", "zk", "zkje"}, "行调拨数量、价格、折扣信息不能空缺!"},
      {wanted::text, {"mdmc2"}, "行收货仓库不能空缺!"},
      {wanted::another, {"mdmc", "mdmc2"}, "行出货仓库与收货仓库不能相同!"}}, no_products},
    {{"w_production_bill", "w_production_receipt"}, true,
     {product, {wanted::number, {"jhsl", "spjj", "ysje", "zk", "zkje"}, "行数量、价格、折扣信息不能空缺!"}}, no_products},
    {{"w_stock_adjustment_bill"}, true, {product, {wanted::number, {"jhsl", "spjj"}, no_discount}}, "没有商品信息!"},
    {{"w_price_adjustment_bill"}, true,
     {product, {wanted::number, {"jhsl", "xscb", "spjj"}, "行价格、数量、折扣等不能空缺!"}}, "没有商品信息!"},
    {{"w_purchase_order_edit"}, true,
     {product, {wanted::number, {"jhsl", "spjj", "ysje"}, "行数量、价格信息不能空缺!"}}, no_products, no_supplier},
    {{"w_quotation_edit"}, true,
     {product, {wanted::number, {"xssl", "spsj", "xsje"}, "行数量、价格信息不能空缺!"}}, no_products, no_customer},

    {{"w_ware_stock_storage_temp", "w_ware_stock_storagereback_temp"}, true,
     {product, {wanted::number, {"jhsl", "spjj", "zk"}, no_price}}, no_products, no_customer},
    {{"w_ware_sales_storage_temp"}, true,
     {{wanted::text, {"flag"}, "行兑换标志不能空缺!"}, product, {wanted::number, {"tzsl", "spjj", "zk"}, no_price},
      {wanted::text, {"flag2"}, "行兑换标志不能空缺!"}}, no_products, no_customer},
};
// clang-format on

const rule *rule_of(const QString &window_class)
{
    for (const rule &each : rules)
        for (const char *window : each.windows)
            if (window_class == window)
                return &each;
    return nullptr;
}

bool passes(const check &asked, const datastore &rows, int row, const char *column)
{
    const value held = rows.get(row, column);
    switch (asked.kind) {
    case wanted::text:
        return !held.is_blank();
    case wanted::number:
        return !held.is_null();
    case wanted::not_zero:
        return held.num() != 0;
    case wanted::zero_refused:
        return !(held.num() == 0);
    case wanted::another:
        return rows.get(row, asked.columns.front()) != rows.get(row, asked.columns.back())
               || std::ranges::none_of(asked.columns, [&](const char *each) { return rows.is_unsaved(row, each); });
    }
    return true;
}

/// Throws for a rule that names a column which the grid lacks, even while the grid has no rows.
void demand_columns(const rule &of, const datastore &rows)
{
    for (const check &each : of.checks)
        for (const char *column : each.columns)
            if (rows.column(column) < 0)
                throw std::out_of_range((rows.shown().name + " has no column " + column).toStdString());
}

struct gap {
    QString message; // empty where nothing is missing
    int row = -1;
    const char *column = nullptr;
};

gap gap_in_row(const rule &of, const datastore &rows, int row)
{
    for (const check &each : of.checks)
        for (const char *column : each.columns)
            if (!passes(each, rows, row, column))
                return {of.all_rows ? QString("第%1%2").arg(row + 1).arg(each.message) : each.message, row, column};
    return {};
}

gap first_gap(const rule &of, const datastore &rows, const QString &party)
{
    demand_columns(of, rows);
    if (of.no_rows && !rows.row_count())
        return {of.no_rows};
    // The one row of a form is checked even if it is missing: its values are null then.
    const auto *shown = dynamic_cast<const datawindow *>(&rows);
    const int first = of.all_rows || !shown ? 0 : shown->current_row();
    const int end = of.all_rows ? rows.row_count() : first + 1;
    for (int row = first; row < end; ++row)
        if (const gap found = gap_in_row(of, rows, row); found.column)
            return found;
    return {of.no_party && party.isEmpty() ? of.no_party : QString()};
}

}

QString f_save_text(const QString &window_class, datastore &rows, const QString &party)
{
    const rule *of = rule_of(window_class);
    if (of && of->all_rows)
        rows.filter(""); // rows out of sight are saved too
    const gap found = of ? first_gap(*of, rows, party) : gap();
    if (found.message.isEmpty())
        return "yes";
    message_box("提示", found.message);
    if (auto *shown = dynamic_cast<datawindow *>(&rows); shown && found.column) {
        shown->go_to(found.row, found.column);
        shown->setFocus(Qt::OtherFocusReason);
    }
    return "no";
}
