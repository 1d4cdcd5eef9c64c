// Price adjustments, stock adjustments and production bills of a period, with their lines. All their amounts are costs.
#include "forms/bill_lists.h"
#include "forms/report_window.h"

// clang-format off
/// The bills for which the amount, an expression over the header b, is not null.
static definition_builder bills(const char *name, const char *types, const QString &amount)
{
    // One arg() call pastes in both texts, so a %1 inside the amount would not be replaced again.
    // The period is half open: a bill dated exactly :end is left out.
    return grid(name, QString(R"(
            SELECT rq, bh, types, khmc, %2 AS je, empname, ywy, demo FROM bill b INDEXED BY bill_kind
            WHERE cac_name = :cac_name AND types = '%1' AND rq >= :first AND rq < :end AND je IS NOT NULL
            ORDER BY rq, bh)").arg(types, amount))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124);
}

// Expects a query that yields je, empname, ywy and demo. The columns are appended, so one that
// belongs before the amount has to be added to the list first, as the price adjustments do with
// khmc.
static definition_builder with_amount(definition_builder list, const char *heading)
{
    return list.column("je", heading, amount_format).width(120).total().cost()
        .column("empname", "操作员").width(100)
        .column("ywy", "经办人").width(100)
        .column("demo", "备注").width(300);
}

static definition_builder costed_lines(const char *name, const char *price, const char *amount,
                                       const char *flag = nullptr)
{
    return lines_of_bill(name, {}, flag)
        .column("spjj", price, price_format).cost()
        .column("zkje", amount, amount_format).width(104).total().cost()
        .column("spdemo", "备注");
}

// Both production lists read the same bill type and differ by flag, so the amount is summed from
// the lines with that flag alone. Without such a line the sum is null and bills() drops the bill:
// one with lines of 60 and 40 under 领料出库 and none under 成品入库 shows 100 in the first list and is
// absent from the second.
static definition_builder production_bills(const char *name, const char *flag, const char *heading)
{
    return with_amount(bills(name, "生产加工", QString(R"((
        SELECT sum(zkje) FROM bill_line l INDEXED BY bill_line_bill
        WHERE l.cac_name = b.cac_name AND l.bh = b.bh AND flag = '%1'))").arg(flag)), heading);
}

static const definition price_bills = with_amount(
    bills("price_adjustment_bills", "库存调价", "account_rec").column("khmc", "供货商").width(220), "调价金额");
static const definition price_lines = lines_of_bill("price_adjustment_bills.lines")
    .column("xscb", "原成本价", price_format).cost()
    .column("spjj", "新成本价", price_format).cost()
    .column("zkje", "调价金额", amount_format).width(104).total().cost()
    .column("splb", "分类");
static const register_report prices("w_price_adjustment_query", kind_list("库存调价明细表", price_bills, price_lines));

static const definition stock_bills = with_amount(bills("stock_adjustment_bills", "库存损益", "account_rec"), "损益金额");
static const definition stock_lines = costed_lines("stock_adjustment_bills.lines", "成本价", "损益金额");
static const register_report stock("w_stock_adjustment_query", kind_list("库存损益明细表", stock_bills, stock_lines));

// The same flag goes to the bills and to their lines, so that both speak of the same part of a
// bill.
static const definition issue_bills = production_bills("issue_bills", "领料出库", "领料金额");
static const definition issue_lines = costed_lines("issue_bills.lines", "单价", "金额", "领料出库");
static const register_report issues("w_production_query", kind_list("领料出库明细表", issue_bills, issue_lines));

static const definition finished_bills = production_bills("finished_bills", "成品入库", "成品金额");
static const definition finished_lines = costed_lines("finished_bills.lines", "单价", "金额", "成品入库");
static const register_report finished("w_production_receipt_query",
                                      kind_list("成品入库明细表", finished_bills, finished_lines));
// clang-format on
