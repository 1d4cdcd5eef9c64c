// Transfers of a period: goods between warehouses, money between accounts.
#include "forms/bill_lists.h"
#include "forms/report_window.h"

// clang-format off
static const definition transfer_bills = grid("transfer_bills", R"(
        SELECT rq, bh, account_rec, empname, ywy, demo FROM bill INDEXED BY bill_kind
        WHERE cac_name = :cac_name AND types = '库存调拨' AND rq >= :first AND rq < :end ORDER BY rq, bh)")
    .column("rq", "日期", date_format)
    .column("bh", "单据编号").width(124)
    .column("account_rec", "调拨金额", amount_format).width(120).total().cost()
    .column("empname", "操作员").width(100)
    .column("ywy", "经办人").width(100)
    .column("demo", "备注").width(440);
// je is renamed because the amount column below looks it up as dbje; the two names have to change
// together.
static const definition transfer_lines = lines_of_bill("transfer_bills.lines", "je AS dbje")
    .column("mdmc2", "收货仓库").width(84)
    .column("spjj", "成本价", price_format).width(76).cost()
    .column("dbje", "调拨金额", amount_format).width(104).total().cost()
    .column("spdemo", "备注").width(100);

// The page takes both definitions by address, so they have to live as long as the registration
// does, which their being static ensures.
static const register_report goods("w_ware_stock_remove_dj", {
    .title = "库存调拨明细表",
    .pages = {{.rows = &transfer_bills, .lines = &transfer_lines, .bills = &rules::transfers}},
    .hint = bill_list_hint});

// A row names both accounts, so a transfer needs no lines and counts once in the total. One dated
// exactly :end is left out. Unlike the amounts of goods above, money_je is not marked as a cost.
static const definition account_transfers = grid("account_transfers", R"(
        SELECT rq, bh, account_out, account_in, money_je, empname FROM account_transfer
        WHERE cac_name = :cac_name AND rq >= :first AND rq < :end ORDER BY rq, bh)")
    .column("rq", "日期", date_format)
    .column("bh", "单据编号").width(124)
    .column("account_out", "付款帐户").width(170)
    .column("account_in", "收款帐户").width(170)
    .column("money_je", "转存金额", amount_format).width(116).total()
    .column("empname", "操作员").width(100);

static const register_report money("w_account_inout_query", {
    .title = "账户转存明细表", .pages = {{.rows = &account_transfers, .bills = &rules::account_transfers}},
    .hint = unasked_delete_hint, .wait = counting});
// clang-format on
