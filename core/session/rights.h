#pragma once

/// In the order of the stored flags.
enum class right {
    none = -1,
    purchase,
    sales,
    cash_income,
    cash_outlay,
    supplier_return,
    customer_return,
    production,
    purchase_order,
    quotation,
    production_report,
    purchase_order_report,
    quotation_report,
    receivables,
    payables,
    stock_list,
    stock_summary,
    purchase_report,
    sales_report,
    sales_analysis,
    goods_sales_summary,
    goods_in_out_summary,
    bill_edit,
    monthly_report,
    business_summary,
    opening_balances,
    catalogue,
    barcodes,
    system_maintenance,
    operator_setup,
    hide_cost_prices,
    transfer,
    transfer_report,
    return_report,
    daily_sales_report,
    daily_business_report,
    customer_summary,
    repair,
    stock_gain_loss,
    gain_loss_report,
    customers,
    price_adjustment,
    price_adjustment_report,
    account_set_info,
    account_transfer,
    account_transfer_report,
    account_funds_report,
    cash_query,
    print_sales_note_line,
    spare_flag_48,
    deposit_in,
    deposit_buyback,
    grain_exchange,
    deposit_report,
    buyback_report,
    exchange_report,
};
inline constexpr int right_count = 55;

/// Options, not grants: "Y" hides costs; "N" prints the customer's line on sales bills; the third is spare.
constexpr bool is_option(right function)
{
    return function == right::hide_cost_prices || function == right::print_sales_note_line
           || function == right::spare_flag_48;
}
