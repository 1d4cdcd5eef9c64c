#pragma once
// What differs between the reports on receivables and those on payables.
#include "forms/report_window.h"

struct ledger {
    const char *table, *opposite_table;
    const char *name, *opposite_name;
    const char *party, *due, *paid; // headings
    const char *price;              // column of a bill's lines
    bool shows_costs;
};

// clang-format off
inline constexpr ledger receivables{
    .table = "receivable", .opposite_table = "payable", .name = "应收款", .opposite_name = "应付款",
    .party = "客户名称", .due = "应收金额", .paid = "已收金额", .price = "spsj", .shows_costs = false};
inline constexpr ledger payables{
    .table = "payable", .opposite_table = "receivable", .name = "应付款", .opposite_name = "应收款",
    .party = "供货商", .due = "应付金额", .paid = "已付金额", .price = "spjj", .shows_costs = true};
// clang-format on

inline void query_all_dates(report_window &shown) { shown.query({{"first", ""}, {"end", after_all_days}}); }
