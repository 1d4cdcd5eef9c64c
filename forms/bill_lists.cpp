#include "forms/bill_lists.h"

report kind_list(const char *title, const definition &bills, const definition &lines,
                 const std::vector<chooser> &choosers)
{
    return {.title = title,
            .choosers = choosers,
            .pages = {{.rows = &bills, .lines = &lines, .bills = &rules::kind_list}},
            .hint = bill_list_hint};
}

// clang-format off
definition_builder bills_of_kind(const char *name, const QString &types, const char *party, const char *settled,
                                 amounts secret, int sign)
{
    definition_builder built = grid(name, QString(R"(
        SELECT rq, bh, types, khmc, %2 * account_rec AS account_rec, %2 * ready_money AS ready_money,
               itemmc, empname, ywy, demo
        FROM bill INDEXED BY bill_kind
        WHERE cac_name = :cac_name AND types = '%1' AND rq >= :first AND rq < :end AND :khmc IN ('', khmc)
        ORDER BY rq, bh)").arg(types).arg(sign));
    built.column("rq", "日期", date_format).column("bh", "单据编号").width(124).column("khmc", party).width(220);
    for (const auto &[column, heading] : {std::pair{"account_rec", "单据金额"}, {"ready_money", settled}}) {
        built.column(column, heading, amount_format).width(104).total();
        if (secret == amounts::costs)
            built.cost();
    }
    return built.column("itemmc", "资金帐户").width(84)
        .column("empname", "操作员").width(84)
        .column("ywy", "经办人").width(84)
        .column("demo", "备注").width(200);
}

definition_builder lines_of_bill(const char *name, const QString &more_columns, const char *flag)
{
    return grid(name, QString(R"(
            SELECT %1 * FROM bill_line INDEXED BY bill_line_bill
            WHERE cac_name = :cac_name AND bh = :bh %2 ORDER BY idbh, id)")
            .arg(more_columns.isEmpty() ? "" : more_columns + ",", flag ? QString("AND flag = '%1'").arg(flag) : ""))
        .column("spmc", "商品名称").width(240)
        .column("spbh", "货号").width(76)
        .column("ggxh", "规格").width(60)
        .column("mdmc", "仓库").width(84)
        .column("ggdw", "单位").width(50)
        .column("sl", "数量", quantity_format).total();
}
// clang-format on
