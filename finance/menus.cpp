#include "finance/menus.h"

#include "finance/backup.h"
#include "finance/help.h"
#include "forms/gate.h"
#include "runtime/window/window.h"

const std::vector<menu_item> &m_main()
{
    // clang-format off
    static const std::vector<menu_item> menus{
        {"【系统设置】", {
            {"期初建账", {
                {"期初库存", "w_ware_stock_setvalue"},
                {"期初资金", "w_finance_income_setvalue"},
                {"期初应收款", "w_report_cred_temp"},
                {"期初应付款", "w_report_debt_temp"}}},
            {"基本资料", {
                {"客户资料", "w_gysml_modify"},
                {"商品目录", "w_commod"},
                {"银行帐户", "w_itemmode_modify"},
                {"条形码", "w_spmc_modify"},
                {"仓库", "w_mdmc_modify"},
                {"分类", "w_splb_modify"},
                {"单位", "w_ggdw_modify"}}},
            {"系统维护", {
                {"帐套信息", "w_cac_set_dw"},
                {"初始化数据库", "w_system"},
                {"备忘录", "w_demolog"},
                {"数据备份", [] { offer_backup("如果您重新安装过软件而且还没有恢复软件数据，请不要进行备份操作！！\r是否开始备份？", message_icon::question); }}}},
            {"-", ""},
            {"退出", [] { window::frame->close(); }}}},
        {"【功能导航】", {
            {"进货管理", {
                {"进货", "w_ware_stock"},
                {"退货", "w_ware_stock_reback"}}},
            {"销售管理", {
                {"销售", "w_ware_sales"},
                {"退货", "w_ware_sales_reback"}}},
            {"现金银行", {
                {"现金收入", "w_finance_income"},
                {"现金支出", "w_finance_outlay"},
                {"账户转存", "w_account_inout"}}},
            {"库存管理", {
                {"库存调拨", "w_ware_stock_remove"},
                {"库存调价", "w_price_adjustment_bill"},
                {"库存损益", "w_stock_adjustment_bill"}}},
            {"代储加工", {
                {"代储", "w_ware_stock_storage_temp"},
                {"代储收购", "w_ware_stock_storagereback_temp"},
                {"兑换", "w_ware_sales_storage_temp"}}},
            {"生产加工", {
                {"生产加工", "w_production_bill"},
                menu_item("成品入库", "w_production_receipt").hidden(),
                {"生产加工配料表", "w_commod_struct"}}},
            {"单据修改", "w_report_in_ex"},
            {"-", ""},
            {"维修业务", "w_repair_bill"},
            {"采购订单", "w_purchase_order_edit"},
            {"报价单", "w_quotation_edit"},
            {"-", ""},
            {"进货明细表", {
                {"进货明细表（供货商）", "w_ware_stock_query_dj"},
                {"进货明细表（商品名称）", "w_ware_stock_query"},
                {"-", ""},
                {"退货明细表（供货商）", "w_ware_stock_reback_dj"},
                {"退货明细表（商品名称）", "w_ware_stock_reback_h"}}},
            {"销售明细表", {
                {"销售明细表（客户名称）", "w_ware_sales_query_dj"},
                {"销售明细表（商品名称）", "w_ware_sales_query"},
                {"-", ""},
                {"退货明细表（客户名称）", "w_ware_sales_reback_dj"},
                {"退货明细表（商品名称）", "w_ware_sales_reback_h"}}},
            {"现金银行明细表", {
                menu_item("收支单据明细表", "w_report_in_out_query").refused_as("收支单据明细表查询"),
                {"账户转存明细表", "w_account_inout_query"}}},
            {"库存调拨明细表", {
                {"库存调拨明细表（单据编号）", "w_ware_stock_remove_dj"},
                {"库存调拨明细表（商品名称）", "w_ware_stock_remove_h"}}},
            {"库存调价明细表", "w_price_adjustment_query"},
            {"库存损益明细表", "w_stock_adjustment_query"},
            {"代储兑换明细表", {
                {"代储明细表（客户名称）", "w_ware_stock_storage_query_dj"},
                {"代储明细表（商品名称）", "w_ware_stock_storage_query"},
                {"代储库存汇总表", "w_stock_storage_group"},
                {"-", ""},
                {"代储收购明细表（客户名称）", "w_ware_stock_storagereback_query_dj"},
                {"代储收购明细表（商品名称）", "w_ware_stock_storagereback_query"},
                {"-", ""},
                {"兑换明细表（客户名称）", "w_ware_sales_storage_query_dj"},
                {"兑换明细表（商品名称）", "w_ware_sales_storage_query"}}},
            {"生产加工明细表", {
                {"领料出库明细表", "w_production_query"},
                {"成品入库明细表", "w_production_receipt_query"}}},
            {"采购订单明细表", "w_ware_stock_title_temp"},
            {"报价单明细表", "w_ware_sales_title_temp"}}},
        {"【报表中心】", {
            {"应收款查询", "w_report_cred_group"},
            {"应付款查询", "w_report_debt_group"},
            {"收回欠款明细表", "w_report_in_ex_emp"},
            {"收支单据明细表", "w_report_in_out_query"},
            {"帐户资金汇总表", "w_report_day_bank_query"},
            {"-", ""},
            {"库存一览表", "w_stock_sales_group"},
            {"库存分类查询", "w_stock_sales_splb"},
            {"库存汇总查询", "w_stock_sales_group_count"},
            {"库存查询", {
                {"商品查询", "w_stock_sales_query_spmc"},
                {"仓库查询", "w_stock_sales_query_mdmc"},
                {"分类查询", "w_stock_sales_query_splb"}}},
            {"-", ""},
            {"销售统计分析", "w_stock_sales_query_gro"},
            {"销售日报表", "w_ware_sales_date"},
            {"营业汇总一览表", "w_account_sort"},
            {"营业日报表", "w_report_day_query"},
            {"营业月报表", "w_report_month_query"},
            menu_item("货品销售汇总表", "w_ware_sales_khmc").hidden(),
            {"商品进销汇总表", "w_stock_sales_query"},
            {"客户进销汇总表", "w_report_in_ex_khmc"},
            menu_item("收支明细表", "w_report_in_ex").refused_as("收支明细表查看").without_set().hidden()}},
        {"【人员设置】", {
            {"操作员设置", "w_emp_user"},
            {"密码设置", "w_password"}}},
        {"【帮助】", {
            {"操作帮助", show_help},
            {"关于..", "w_about"}}}};
    // clang-format on
    return menus;
}

const std::vector<menu_item> &m_module_system()
{
    // Items that appear in several categories.
    static const menu_item purchase{"采购进货", "w_ware_stock", "进", "63.gif", "供货商进货、采购入库"},
        sales{"商品销售", "w_ware_sales", "销", "84.gif", "日常销售、发货开票"},
        cash_income{"现金收入", "w_finance_income", "收", "110.bmp", "收回销售款、借入信贷资金、其他营业收入......"},
        cash_outlay{"现金支出", "w_finance_outlay", "付", "111.bmp", "支付进货款、归还信贷资金、其他营业费用......"},
        stock{"库存查询", "w_stock_sales_group", "库", "105.bmp", "库存分布查询......"},
        receivables{"应收款查询", "w_report_cred_group", "应", "112.bmp", "应收款查询、打印、对账......"},
        payables{"应付款查询", "w_report_debt_group", "欠", "113.bmp", "应付款查询、打印、对账......"};

    // clang-format off
    static const std::vector<menu_item> categories{
        {"快捷菜单", {
            purchase, sales, cash_income, cash_outlay, stock,
            {"单据修改", "w_report_in_ex", "单", "107.bmp", "进货、销售、现金收支等单据查询、修改、删除、打印......"},
            receivables, payables}},
        {"进货管理", {
            purchase,
            {"库存退货", "w_ware_stock_reback", "退", "64.gif", "退货给供货商"},
            menu_item("采购进货查询", "w_ware_stock_query_dj", "查", "125.bmp", "采购进货单据查询、修改、删除、打印......")
                .refused_as("采购进货明细表查询"),
            menu_item("库存退货查询", "w_ware_stock_reback_dj", "返", "124.bmp", "库存退货单据查询、修改、删除、打印......")
                .refused_as("库存退货明细表查询"),
            payables.with_picture("107.bmp"), stock}},
        {"销售管理", {
            sales,
            {"顾客退货", "w_ware_sales_reback", "退", "64.gif", "日常销售退货"},
            menu_item("商品销售查询", "w_ware_sales_query_dj", "查", "125.bmp", "销售单据查询、修改、删除、打印......")
                .refused_as("商品销售明细表查询"),
            menu_item("顾客退货查询", "w_ware_sales_reback_dj", "返", "124.bmp", "销售单据查询、修改、删除、打印......")
                .refused_as("顾客退货明细表查询"),
            receivables.with_picture("107.bmp"), stock}},
        {"现金银行", {
            cash_income, cash_outlay, receivables, payables,
            {"账户转存", "w_account_inout", "转", "67.gif", "各存款帐户之间资金转存......"},
            {"帐户资金汇总表", "w_report_day_bank_query", "资", "121.bmp", "帐户资金转存、支取、结存汇总查询...."},
            {"收支单据查询", "w_report_in_out_query", "支", "124.bmp", "收入支出单据查询、修改、删除、打印......"}}},
        {"库存管理", {
            {"库存调拨", "w_ware_stock_remove", "调", "63.gif", "库存商品分仓配货、调拨......"},
            {"库存调拨查询", "w_ware_stock_remove_dj", "拨", "125.bmp", "库存调拨单据查询、修改、删除、打印......"},
            menu_item("库存调价", "w_price_adjustment_bill", "价", "64.gif", "库存商品成本价调整、保价......")
                .refused_as("存货调价操作"),
            menu_item("库存调价查询", "w_price_adjustment_query", "差", "124.bmp", "库存调价单据查询、修改、删除、打印......")
                .refused_as("存货调价明细表查询"),
            {"库存损益", "w_stock_adjustment_bill", "盘", "121.bmp", "盘点统计、调整库存损益......"},
            {"库存损益查询", "w_stock_adjustment_query", "损", "107.bmp", "库存损益单据查询、修改、删除、打印......"},
            stock}},
        {"代储兑换", {
            {"代储", "w_ware_stock_storage_temp", "储", "63.gif", "农户储粮"},
            {"代储查询", "w_ware_stock_storage_query_dj", "粮", "125.bmp", "农户储粮单据明细查询、修改、删除、打印......"},
            {"代储收购", "w_ware_stock_storagereback_temp", "购", "64.gif", "代储粮食收购"},
            {"代储收购查询", "w_ware_stock_storagereback_query_dj", "查", "124.bmp", "代储粮食收购单据明细查询、修改、删除、打印......"},
            {"兑换", "w_ware_sales_storage_temp", "兑", "121.bmp", "粮食兑换"},
            {"兑换查询", "w_ware_sales_storage_query_dj", "换", "107.bmp", "粮食兑换单据明细查询、修改、删除、打印......"},
            menu_item("库存查询", "w_stock_sales_group", "库", "105.bmp", "代储库存商品查询、库存统计......")
                .without_set(),
            {"代储兑换日报表", "w_ware_storage_date", "日", "107.bmp", "每日销售报表、每日销售明细查询、打印......"}}},
        {"生产加工", {
            {"生产加工", "w_production_bill", "产", "63.gif", "领取原材料加工成品入库"},
            {"生产加工单据查询", "w_production_query", "料", "125.bmp", "生产用原材料出库查询"},
            menu_item("成品入库", "w_production_receipt", "成", "64.gif", "成品入库登记").hidden(),
            menu_item("成品入库查询", "w_production_receipt_query", "查", "124.bmp", "成品入库查询").hidden(),
            {"生产加工配料表", "w_commod_struct", "配", "117.bmp", "生产成品需要的原材料列表"},
            {"维修业务", "w_repair_bill", "修", "105.bmp", "维修登记、维修报价、取机结算、业务查询"}}},
        {"报表统计", {
            {"销售统计分析", "w_stock_sales_query_gro", "析", "120.bmp", "销售数据统计、成本毛利分析报表查询、打印......"},
            {"销售日报表", "w_ware_sales_date", "日", "121.bmp", "每日销售报表、每日销售明细查询、打印......"},
            {"营业汇总一览表", "w_account_sort", "总", "123.bmp", "营业情况汇总查询、打印......"},
            {"营业日报表", "w_report_day_query", "营", "122.bmp", "每日营业情况汇总、明细查询、打印......"},
            {"商品销售汇总表", "w_stock_sales_query", "品", "125.bmp", "商品进货、销售汇总查询、打印......"},
            {"客户进销汇总表", "w_report_in_ex_khmc", "客", "124.bmp", "往来单位进货、销售情况查询、打印......"},
            menu_item("库存品种查询", "w_stock_sales_group_count", "种", "105.bmp", "库存商品进出库情况汇总查询......")
                .refused_as("库存品种查询"),
            menu_item("库存汇总查询", "w_stock_sales_splb", "库", "107.bmp", "库存商品品种、库存分布查询......")
                .refused_as("库存汇总查询")}},
        {"系统设置", {
            {"期初库存", "w_ware_stock_setvalue", "库", "105.bmp", "期初建账库存商品录入、查询......"},
            {"期初资金", "w_finance_income_setvalue", "资", "110.bmp", "期初建账现金存款录入、查询......"},
            {"期初应收款", "w_report_cred_temp", "应", "112.bmp", "期初建账应收款录入、查询......"},
            {"期初应付款", "w_report_debt_temp", "欠", "113.bmp", "期初建账应付款录入、查询......"},
            {"客户资料", "w_gysml_modify", "客", "115.bmp", "供货商、客户资料录入、查询、修改......"},
            {"商品目录", "w_commod", "品", "63.gif", "商品信息、销售价格等资料录入、查询、修改......"}}},
        {"系统维护", {
            {"操作员设置", "w_emp_user", "员", "115.bmp", "登录用户及用户操作权限......"},
            {"密码设置", "w_password", "密", "116.bmp", "登录用户口令、密码......"},
            {"数据库维护", "w_system", "库", "117.bmp", "数据资料初始化、清除数据....."}}}};
    // clang-format on
    return categories;
}

menu_item menu_item::refused_as(const char *name) const
{
    menu_item renamed = *this;
    renamed.function = name;
    return renamed;
}

menu_item menu_item::with_picture(const char *name) const
{
    menu_item changed = *this;
    changed.picture = name;
    return changed;
}

menu_item menu_item::without_set() const
{
    menu_item changed = *this;
    changed.asks_for_set = false;
    return changed;
}

menu_item menu_item::hidden() const
{
    menu_item changed = *this;
    changed.visible = false;
    return changed;
}

void menu_item::pick() const
{
    if (action)
        return action();
    std::optional<entrance> to = entrance_to(window);
    if (!to)
        return;
    if (function)
        to->function = function;
    to->needs_set &= asks_for_set;
    enter(*to);
}

void of_openwindow(const QString &class_name) { open_window(class_name, "窗口参数"); }
