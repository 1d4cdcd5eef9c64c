// Bills of many kinds in one list: the journal, and the list of receipts and payments.
#include "core/session/session.h"
#include "forms/report_window.h"
#include "runtime/window/dialogs.h"

// clang-format off
static const QStringList cash_in{"借入款项", "收回欠款", "其他收入", "营业收入", "销售", "库存退货", "预收货款"};
static const QStringList cash_out{"营业费用", "其他费用", "支付欠款", "借出款项", "进货", "销售退货", "预付货款"};
static const QStringList income = cash_in + QStringList{"代储入库", "兑换粮食"};
static const QStringList expense = cash_out + QStringList{"代储收购"};

/// The bills of a period that meet the condition. `account_rec` and `ready_money` are as on the bill's paper,
/// positive on returns too; `money_income` and `money_outlay` tell which way the money went. A total that nobody
/// pays or owes is a cost, unless it is a quotation's.
static QString bills_where(const char *index, const QString &condition)
{
    return QString(R"(
        SELECT rq, bh, types, khmc, itemmc, empname, ywy, demo,
               iif(is_cost AND :costs_hidden, NULL, sign * account_rec) AS account_rec,
               sign * ready_money AS ready_money, nullif(max(money * ready_money, 0), 0) AS money_income,
               nullif(max(-money * ready_money, 0), 0) AS money_outlay
        FROM (SELECT b.*, money, iif(family * money < 0, -1, 1) AS sign,
                     money = 0 AND (ledger IS NULL OR ifnull(khmc, '') = '') AND b.types <> '报价单' AS is_cost
              FROM bill b INDEXED BY %1 CROSS JOIN kind_role k ON k.types = b.types
              WHERE cac_name = :cac_name AND rq >= :first AND rq < :end AND bh NOT LIKE '期初%' AND %2))")
        .arg(index, condition);
}

static definition_builder bill_list(const char *name, const char *index, const QString &condition)
{
    return grid(name, bills_where(index, condition) + " ORDER BY rq, bh")
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124)
        .column("types", "单据类型").width(80)
        .column("khmc", "往来单位").width(210)
        .column("account_rec", "单据金额", amount_format).width(104);
}

static definition_builder with_account_and_persons(definition_builder list)
{
    return list.column("itemmc", "资金帐户").width(84)
        .column("empname", "操作员").width(84)
        .column("ywy", "经办人").width(84)
        .column("demo", "备注").width(170);
}

static definition_builder with_money(definition_builder list)
{
    return list.column("money_income", "收入金额", amount_format).width(104).total()
        .column("money_outlay", "支出金额", amount_format).width(104).total();
}

static definition_builder bills_of_kinds(const char *name, const QStringList &kinds, const char *settled)
{
    return with_account_and_persons(bill_list(name, "bill_kind", "b.types IN ('" + kinds.join("', '") + "')").total()
        .column("ready_money", settled, amount_format).width(104).total());
}
// clang-format on

static bool keep_costs_hidden(report_window &, arguments &asked)
{
    asked["costs_hidden"] = int(gstr_user.may(right::hide_cost_prices));
    return true;
}

/// The chooser of kinds offers those of the chosen view, and is shut where that has none.
static report_action offer_kinds(const QMap<QString, QStringList> &by_view)
{
    return [by_view](report_window &shown) {
        const QStringList kinds = by_view.value(shown.view.text());
        drop_down &field = shown.field("types");
        field.closed = true;
        field.set_text("");
        field.set_items(kinds);
        field.setEnabled(!kinds.isEmpty());
    };
}

static const chooser by_kind{"types", "项目(&K)", {}, matching::filter};
static constexpr char edit_hint[] = "提示：双击选中单据可修改编辑单据明细";

// The journal

static void show_bills_of_party(report_window &shown)
{
    shown.show_page(int(shown.record.pages.size()) - 1, shown.current({"khmc"}));
}

// clang-format off
static const definition by_date = with_account_and_persons(with_money(bill_list("journal", "bill_date", "true")));
static const definition of_party =
    with_account_and_persons(with_money(bill_list("journal.party", "bill_party", "khmc = :khmc")));
static const definition parties = with_money(grid("journal.parties", QString(R"(
        SELECT khmc, count(*) AS djsl, sum(money_income) AS money_income, sum(money_outlay) AS money_outlay,
               max(rq) AS rq, group_concat(DISTINCT types) AS kinds
        FROM (%1) GROUP BY khmc)").arg(bills_where("bill_date", "khmc <> ''")))
    .column("khmc", "往来单位").width(260)
    .column("djsl", "单据张数", whole_format).total())
    .column("rq", "最近日期", date_format)
    .column("kinds", "单据类型").width(300);
static const definition income_bills = bills_of_kinds("journal.income", income, "实收金额");
static const definition expense_bills = bills_of_kinds("journal.expense", expense, "实付金额");
static const report_action offer_items = offer_kinds({{"按收入项目显示", income}, {"按费用项目显示", expense}});

static const register_report journal("w_report_in_ex", {
    .title = "单据明细表", .choosers = {by_kind}, .keys = {{"khmc", "往来单位"}},
    .pages = {
        {.name = "按单据日期显示", .rows = &by_date, .hint = edit_hint,
         .before = keep_costs_hidden, .bills = &rules::journal},
        {.name = "按客户名称显示", .rows = &parties, .order = "khmc A", .hint = "提示：双击客户名称显示单据明细",
         .before = keep_costs_hidden, .opens = show_bills_of_party},
        {.name = "按收入项目显示", .rows = &income_bills, .before = keep_costs_hidden,
         .bills = &rules::journal_selection},
        {.name = "按费用项目显示", .rows = &expense_bills, .before = keep_costs_hidden,
         .bills = &rules::journal_selection},
        {.rows = &of_party, .before = keep_costs_hidden, .bills = &rules::journal_selection}},
    .view_chosen = offer_items, .hint = edit_hint, .wait = counting, .opened = offer_items});
// clang-format on

// Receipts and payments

static const QMap<QString, QStringList> families{{"收入项目", cash_in}, {"支出项目", cash_out}};

static bool demand_family(report_window &shown, arguments &asked)
{
    if (families.contains(shown.view.text()))
        return keep_costs_hidden(shown, asked);
    message_box("", "请选择查询单据类型");
    return false;
}

namespace {

/// Changes and deletes only bills of the family that is chosen.
class w_report_in_out_query : public report_window {
public:
    using report_window::report_window;

private:
    bool shows_chosen_family() const { return view.text() == page().name; }
    void edit_bill() override
    {
        if (shows_chosen_family())
            report_window::edit_bill();
    }
    void delete_bill() override
    {
        if (shows_chosen_family())
            report_window::delete_bill();
    }
};

}

// clang-format off
static const definition receipts = bills_of_kinds("cash_list.income", cash_in, "实收金额");
static const definition payments = bills_of_kinds("cash_list.outlay", cash_out, "实付金额");

static const register_report cash_list("w_report_in_out_query", {
    .title = "收支单据明细表", .choosers = {by_kind},
    .pages = {{.name = "收入项目", .rows = &receipts, .before = demand_family, .bills = &rules::cash_list},
              {.name = "支出项目", .rows = &payments, .before = demand_family, .bills = &rules::cash_list}},
    .views = "单据类型(&V)", .view_chosen = offer_kinds(families),
    .hint = edit_hint, .wait = counting, .opened = offer_kinds(families)}, subclass<w_report_in_out_query>);
// clang-format on
