#pragma once

/// What counts as a sale, as a condition on a bill or a line: a customer's return does, with its negative amounts.
/// figures.sql writes it $is_sale. The partial index bill_line_profit serves only queries with these very words.
inline constexpr char is_sale[] = "types IN ('销售', '销售退货')";
