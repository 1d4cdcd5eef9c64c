#include "system/right_boxes.h"

#include <QGroupBox>
#include <QKeyEvent>

namespace {

struct flag {
    right field;
    const char *caption;
};

struct flag_group {
    const char *caption;
    int row, column, columns; // its place on the page
    std::vector<flag> flags;
};

// clang-format off
const flag_group groups[] = {
    {"单据", 0, 0, 7, {
        {right::purchase, "采购进货"}, {right::supplier_return, "库存退货"},
        {right::sales, "商品销售"}, {right::customer_return, "顾客退货"},
        {right::purchase_order, "采购订单"}, {right::quotation, "报价单"},
        {right::bill_edit, "单据修改"}, {right::cash_income, "现金收入"},
        {right::cash_outlay, "现金支出"}, {right::account_transfer, "账户转存"},
        {right::transfer, "库存调拨"}, {right::price_adjustment, "库存调价"},
        {right::stock_gain_loss, "库存损益"}, {right::production, "生产加工"},
        {right::deposit_in, "代储入库"}, {right::deposit_buyback, "代储收购"},
        {right::grain_exchange, "兑换粮食"}, {right::repair, "维修业务"}}},
    {"查询报表", 1, 0, 7, {
        {right::purchase_report, "进货明细表"}, {right::sales_report, "销售明细表"},
        {right::return_report, "退货明细表"}, {right::purchase_order_report, "采购订单明细表"},
        {right::quotation_report, "报价单明细表"}, {right::production_report, "生产加工明细表"},
        {right::cash_query, "现金收支查询"}, {right::transfer_report, "库存调拨明细表"},
        {right::price_adjustment_report, "库存调价明细表"}, {right::gain_loss_report, "库存损益明细表"},
        {right::deposit_report, "代储明细表"}, {right::buyback_report, "代储收购明细表"},
        {right::exchange_report, "兑换粮食明细表"}, {right::account_transfer_report, "账户转存明细表"},
        {right::receivables, "应收款查询"}, {right::payables, "应付款查询"},
        {right::account_funds_report, "帐户资金汇总表"}, {right::stock_list, "库存一览表"},
        {right::stock_summary, "库存汇总查询"}, {right::sales_analysis, "销售统计分析"},
        {right::goods_sales_summary, "货品销售汇总"}, {right::goods_in_out_summary, "商品进销汇总表"},
        {right::customer_summary, "客户进销汇总表"}, {right::daily_sales_report, "销售日报表"},
        {right::daily_business_report, "营业日报表"}, {right::monthly_report, "营业月报表"},
        {right::business_summary, "营业汇总一览表"}}},
    {"基础资料", 2, 0, 4, {
        {right::opening_balances, "期初建账"}, {right::catalogue, "商品目录"},
        {right::barcodes, "条形码"}, {right::customers, "客户资料"}}},
    {"系统", 2, 4, 3, {
        {right::system_maintenance, "系统维护"}, {right::operator_setup, "操作员设置"},
        {right::account_set_info, "帐套信息及删除帐套"}}},
    {"选项（不是权限）", 3, 0, 7, {
        {right::hide_cost_prices, "隐藏进货价和成本"}, {right::print_sales_note_line, "销售单不打印客户信息"},
        {right::spare_flag_48, "备用"}}},
};
// clang-format on

/// One right. Up and Down go to the mark above or below it, Left and Right to its neighbours.
class right_mark : public QCheckBox {
public:
    using QCheckBox::QCheckBox;

private:
    void keyPressEvent(QKeyEvent *event) override
    {
        const int step = event->key() == Qt::Key_Down ? 8 : event->key() == Qt::Key_Up ? -8 : 0;
        if (!step)
            return QCheckBox::keyPressEvent(event);
        for (QPoint at = mapTo(window(), rect().center()); window()->rect().contains(at); at.ry() += step) {
            auto *mark = dynamic_cast<right_mark *>(window()->childAt(at));
            if (mark && mark != this)
                return mark->setFocus(Qt::TabFocusReason);
        }
    }
};

QGroupBox *box_of(const flag_group &group, std::array<QCheckBox *, right_count> &marks)
{
    auto *box = new QGroupBox(group.caption);
    auto *layout = new QGridLayout(box);
    for (int column = 0; column < group.columns; ++column) {
        layout->setColumnMinimumWidth(column, 130);
        layout->setColumnStretch(column, 1);
    }
    int at = 0;
    for (const flag &each : group.flags) {
        QCheckBox *mark = marks[size_t(each.field)] = new right_mark(each.caption);
        const int wide = is_option(each.field) ? 2 : 1;
        layout->addWidget(mark, at / group.columns, at % group.columns, 1, wide);
        at += wide;
    }
    return box;
}

}

right_boxes::right_boxes()
{
    for (const flag_group &group : groups)
        addWidget(box_of(group, cbx), group.row, group.column, 1, group.columns);
}

void right_boxes::show(const str_user &rights, bool changeable)
{
    shown = rights;
    for (int field = 0; field < right_count; ++field) {
        cbx[size_t(field)]->setChecked(rights.may(right(field)));
        cbx[size_t(field)]->setEnabled(changeable);
    }
}

void right_boxes::set_all(bool on)
{
    for (QCheckBox *mark : cbx)
        mark->setChecked(on);
}

bool right_boxes::is_changed() const
{
    for (size_t field = 0; field < right_count; ++field)
        if (cbx[field]->isChecked() != shown.may(right(field)))
            return true;
    return false;
}

str_user right_boxes::applied_to(str_user rights) const
{
    for (size_t field = 0; field < right_count; ++field) {
        const bool ticked = cbx[field]->isChecked(), changed = ticked != shown.may(right(field));
        rights.flags[field] = (changed ? ticked : rights.may(right(field))) ? "Y" : "N";
    }
    return rights;
}
