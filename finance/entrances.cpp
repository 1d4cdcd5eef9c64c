// Which right each item of menu and panel needs, and how picking one opens its window.
#include "finance/menus.h"
#include "forms/gate.h"
#include "runtime/window/window.h"

// Every window that menu or panel lead to: the right that it needs, and the function's name in a refusal.
static constexpr bool any_time = false, titled = true, with_set = true;
static constexpr entrance entrances[] = {
    {right::opening_balances, "期初建账操作", "w_ware_stock_setvalue"},
    {right::opening_balances, "期初建账操作", "w_finance_income_setvalue"},
    {right::opening_balances, "期初建账操作", "w_report_cred_temp"},
    {right::opening_balances, "期初建账操作", "w_report_debt_temp"},
    {right::customers, "客户资料操作", "w_gysml_modify"},
    {right::catalogue, "商品目录操作", "w_commod"},
    {right::system_maintenance, "系统维护", "w_itemmode_modify", with_set, titled},
    {right::barcodes, "条形码操作", "w_spmc_modify"},
    {right::system_maintenance, "系统维护", "w_mdmc_modify", with_set, titled},
    {right::system_maintenance, "系统维护", "w_splb_modify", with_set, titled},
    {right::system_maintenance, "系统维护", "w_ggdw_modify", with_set, titled},
    {right::account_set_info, "帐套信息操作", "w_cac_set_dw", with_set, titled},
    {right::system_maintenance, "系统维护", "w_system"},
    {right::system_maintenance, "系统维护", "w_demolog"},
    {right::operator_setup, "操作员设置", "w_emp_user"},
    {right::none, "", "w_password", any_time},
    {right::none, "", "w_about", any_time},

    {right::purchase, "采购进货操作", "w_ware_stock"},
    {right::supplier_return, "库存退货操作", "w_ware_stock_reback"},
    {right::sales, "商品销售操作", "w_ware_sales"},
    {right::customer_return, "顾客退货操作", "w_ware_sales_reback"},
    {right::cash_income, "现金收入操作", "w_finance_income"},
    {right::cash_outlay, "现金支出操作", "w_finance_outlay"},
    {right::account_transfer, "账户转存操作", "w_account_inout", with_set, titled},
    {right::transfer, "库存调拨操作", "w_ware_stock_remove"},
    {right::price_adjustment, "库存调价操作", "w_price_adjustment_bill"},
    {right::stock_gain_loss, "库存损益操作", "w_stock_adjustment_bill"},
    {right::deposit_in, "代储入库操作", "w_ware_stock_storage_temp", any_time},
    {right::deposit_buyback, "代储收购操作", "w_ware_stock_storagereback_temp", any_time},
    {right::grain_exchange, "兑换粮食操作", "w_ware_sales_storage_temp", any_time},
    {right::production, "生产加工操作", "w_production_bill"},
    {right::production, "生产加工操作", "w_production_receipt"},
    {right::production, "生产加工操作", "w_commod_struct"},
    {right::bill_edit, "单据修改操作", "w_report_in_ex"},
    {right::repair, "维修业务操作", "w_repair_bill"},
    {right::purchase_order, "采购订单操作", "w_purchase_order_edit"},
    {right::quotation, "报价单操作", "w_quotation_edit"},

    {right::purchase_report, "进货明细表查询", "w_ware_stock_query_dj"},
    {right::purchase_report, "进货明细表查询", "w_ware_stock_query"},
    {right::return_report, "退货明细表查询", "w_ware_stock_reback_dj"},
    {right::return_report, "退货明细表查询", "w_ware_stock_reback_h"},
    {right::sales_report, "销售明细表查询", "w_ware_sales_query_dj"},
    {right::sales_report, "销售明细表查询", "w_ware_sales_query"},
    {right::return_report, "退货明细表查询", "w_ware_sales_reback_dj"},
    {right::return_report, "退货明细表查询", "w_ware_sales_reback_h"},
    {right::cash_query, "现金收支查询", "w_report_in_out_query"},
    {right::account_transfer_report, "账户转存明细表查询", "w_account_inout_query", with_set, titled},
    {right::transfer_report, "库存调拨明细表查询", "w_ware_stock_remove_dj"},
    {right::transfer_report, "库存调拨明细表查询", "w_ware_stock_remove_h"},
    {right::price_adjustment_report, "库存调价明细表查询", "w_price_adjustment_query"},
    {right::gain_loss_report, "库存损益明细表查询", "w_stock_adjustment_query"},
    {right::deposit_report, "代储明细表操作", "w_ware_stock_storage_query_dj", any_time},
    {right::deposit_report, "代储明细表操作", "w_ware_stock_storage_query", any_time},
    {right::deposit_report, "代储明细表操作", "w_stock_storage_group", any_time},
    {right::buyback_report, "代储收购明细表操作", "w_ware_stock_storagereback_query_dj", any_time},
    {right::buyback_report, "代储收购明细表操作", "w_ware_stock_storagereback_query", any_time},
    {right::exchange_report, "兑换粮食明细表操作", "w_ware_sales_storage_query_dj", any_time},
    {right::exchange_report, "兑换粮食明细表操作", "w_ware_sales_storage_query", any_time},
    {right::production_report, "生产加工明细表查询", "w_production_query"},
    {right::production_report, "生产加工明细表查询", "w_production_receipt_query"},
    {right::purchase_order_report, "采购订单明细表查询", "w_ware_stock_title_temp"},
    {right::quotation_report, "报价单明细表查询", "w_ware_sales_title_temp"},

    {right::receivables, "应收款查询", "w_report_cred_group"},
    {right::receivables, "应收款查询", "w_report_in_ex_emp"},
    {right::payables, "应付款查询", "w_report_debt_group"},
    {right::account_funds_report, "帐户资金汇总表查询", "w_report_day_bank_query", with_set, titled},
    {right::stock_list, "库存一览表查询", "w_stock_sales_group"},
    {right::stock_summary, "库存分类报表查询", "w_stock_sales_splb"},
    {right::stock_summary, "库存汇总报表查询", "w_stock_sales_group_count"},
    {right::stock_list, "库存一览表查询", "w_stock_sales_query_spmc"},
    {right::stock_list, "库存一览表查询", "w_stock_sales_query_mdmc"},
    {right::stock_list, "库存一览表查询", "w_stock_sales_query_splb"},
    {right::sales_analysis, "销售统计分析查询", "w_stock_sales_query_gro"},
    {right::daily_sales_report, "销售日报表查询", "w_ware_sales_date"},
    {right::daily_sales_report, "销售日报表查询", "w_ware_storage_date"},
    {right::business_summary, "营业汇总一览表查询", "w_account_sort"},
    {right::daily_business_report, "营业日报表查询", "w_report_day_query"},
    {right::monthly_report, "营业月报表查询", "w_report_month_query"},
    {right::goods_sales_summary, "货品销售汇总查看", "w_ware_sales_khmc", any_time},
    {right::goods_in_out_summary, "商品进销汇总表查询", "w_stock_sales_query"},
    {right::customer_summary, "客户进销汇总表查询", "w_report_in_ex_khmc"},
};

void menu_item::pick() const
{
    if (action)
        return action();
    for (const entrance &each : entrances) {
        if (qstrcmp(each.window, window))
            continue;
        entrance to = each;
        if (function)
            to.function = function;
        to.needs_set &= asks_for_set;
        return enter(to);
    }
}

void of_openwindow(const QString &class_name) { open_window(class_name, "窗口参数"); }
