// Trade and money together: by party, by day and by month, and the bills behind a party or a day.
#include "core/figures/today.h"
#include "forms/report_window.h"

// clang-format off

// Two columns of a query that groups bills and their kind_role: by how much the two ledgers change.
static QString ledger_changes(const char *receivable, const char *payable)
{
    // The two names are pasted in as column names, and the text fits a grouped query that has
    // kind_role joined to the amounts. The factors of the kind give size and sign: with
    // to_receivable 1, due 1 and settled -1, a bill of 500 with 200 paid adds 500 - 200 = 300.
    // Each sum has its own ifnull, since one NULL sum would otherwise blank the other as well.
    return QString(R"(
        round(ifnull(sum(to_receivable * due * account_rec), 0)
              + ifnull(sum(to_receivable * settled * ready_money), 0), 6) AS %1,
        round(ifnull(sum(to_payable * due * account_rec), 0)
              + ifnull(sum(to_payable * settled * ready_money), 0), 6) AS %2)").arg(receivable, payable);
}

// A price adjustment without a supplier is owed to nobody.
static const QString is_owed = "(b.types <> '库存调价' OR khmc <> '')";

// The bills and opening debts of the period, with their kind_role.
static const QString dated_records = QString(R"(
    (SELECT rq, khmc, types, iif(%1, ifnull(account_rec, 0), 0) AS account_rec,
            ifnull(ready_money, 0) AS ready_money, 1 AS is_bill
     FROM bill b INDEXED BY bill_date WHERE cac_name = :cac_name AND rq >= :first AND rq < :end AND bh NOT LIKE '期初%'
     UNION ALL
     SELECT rq, khmc, types, account_rec, ifnull(ready_money, 0), 0 FROM opening_debt
     WHERE cac_name = :cac_name AND rq >= :first AND rq < :end) b
    CROSS JOIN kind_role k ON k.types = b.types)").arg(is_owed);

/// Bills of all kinds, and opening debts. Those that touch neither money nor a ledger show no amount, for
/// a transfer's or a loss's total is a cost.
static definition_builder bills_where(const char *name, const char *index, const QString &condition,
                                      const QString &of_kind = "1")
{
    // The condition is pasted into both halves of the union, so it may name just columns that bill
    // and opening_debt share; of_kind is applied after the join and may use kind_role. INDEXED BY
    // makes the statement fail if the condition cannot use the given index. A type without a row
    // in kind_role drops out. An opening debt carries its type as its number, which is how the
    // CASE knows it. With money 1, a ready_money of 200 is income and -50 is an outlay of 50; the
    // other cell stays NULL. Where buys is negative, account_rec 300 shows as -300.
    return grid(name, QString(R"(
        SELECT b.*, CASE WHEN money = 0 AND (ledger IS NULL OR %4 IS NOT true) THEN NULL
                         WHEN class IN ('是', '否') OR b.bh = b.types THEN ifnull(ready_money, 0)
                         ELSE iif(buys < 0, -1, 1) * ifnull(account_rec, 0) END AS money_sum,
               nullif(max(money * ready_money, 0), 0) AS money_income,
               nullif(max(-money * ready_money, 0), 0) AS money_outlay
        FROM (SELECT rq, bh, types, khmc, account_rec, ready_money, itemmc, empname, demo FROM bill INDEXED BY %1
              WHERE cac_name = :cac_name AND bh NOT LIKE '期初%' AND %2
              UNION ALL
              SELECT rq, types, types, khmc, account_rec, ready_money, NULL, NULL, NULL FROM opening_debt
              WHERE cac_name = :cac_name AND %2) b
             CROSS JOIN kind_role k ON k.types = b.types
        WHERE %3 ORDER BY rq, bh)").arg(index, condition, of_kind, is_owed))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(124)
        .column("types", "单据类型").width(90)
        .column("khmc", "往来单位").width(220)
        .column("money_sum", "单据金额", amount_format).width(104)
        .column("money_income", "收款", amount_format).width(104).total()
        .column("money_outlay", "付款", amount_format).width(104).total()
        .column("itemmc", "资金帐户").width(84)
        .column("empname", "操作员").width(84)
        .column("demo", "备注").width(160);
}

// Parties

static const QString concerns_party = "(money <> 0 OR ledger IS NOT NULL)";

// Money counts as it flows, so a refund to a customer is money paid. A name that is both a customer's and
// a supplier's is found under either kind.
static const definition party_totals = grid("party_totals", QString(R"(
        WITH totals AS MATERIALIZED (
            SELECT b.khmc, (SELECT flag FROM party p INDEXED BY party_name
                            WHERE p.cac_name = :cac_name AND p.khmc = b.khmc ORDER BY flag IS :flag DESC, id) AS flag,
                   sum(sells * account_rec) AS je_sales, sum(buys * account_rec) AS je_stock,
                   sum(max(money * ready_money, 0)) AS money_income, sum(max(-money * ready_money, 0)) AS money_outlay,
                   %1
            FROM %2 WHERE b.khmc <> '' AND %3 GROUP BY b.khmc)
        SELECT * FROM totals WHERE flag = :flag OR :flag NOT IN ('供货商', '客户', '收支科目'))")
        .arg(ledger_changes("cred_money", "debt_money"), dated_records, concerns_party))
    .column("khmc", "往来单位").width(260)
    .column("flag", "类别").width(80)
    .column("je_sales", "销售金额", amount_format).width(132).total()
    .column("je_stock", "进货金额", amount_format).width(132).total()
    .column("money_income", "收款", amount_format).width(132).total()
    .column("money_outlay", "付款", amount_format).width(132).total()
    .column("cred_money", "应收款增减", amount_format).width(132).total()
    .column("debt_money", "应付款增减", amount_format).width(132).total();

// Takes the same concerns_party filter as party_totals, so the bills listed are of the kinds that
// were summed. A change to the filter has to reach both queries.
static const definition party_bills =
    bills_where("party_totals.bills", "bill_party", "khmc = :khmc AND rq >= :first AND rq < :end", concerns_party);

static void show_bills_of_party(report_window &shown)
{
    // Pages count from 0 in the order of .pages below, so 1 is party_bills. Moving the pages means
    // changing this number.
    shown.show_page(1, {{"khmc", shown.current({"khmc"}).first()}, {"flag", ""}});
}

// The totals stay those of the days that were queried.
static void show_chosen_kind(report_window &shown)
{
    // Starts from the arguments of the last query and not from the date fields, so dates typed
    // since then do not slip in.
    arguments asked = shown.asked();
    // Before the first query there is nothing to repeat, and while the bills of a party are shown
    // a choice of kind does not apply.
    if (asked.isEmpty() || shown.page().rows != &party_totals)
        return;
    // Otherwise the kind of the last query would be handed on along with its days.
    asked.remove("flag");
    shown.query(asked);
}

// The three kinds have to be spelled as in party_totals. That query keeps all rows for a :flag it
// does not know, which is how 全部 works, so a kind added to this list alone would also show
// everything. For a name entered as 客户 with id 3 and as 供货商 with id 8, 全部 shows 客户, the lower id,
// while choosing 供货商 shows it as 供货商.
static const register_report by_party("w_report_in_ex_khmc", {
    .title = "客户进销汇总表",
    .choosers = {{.name = "flag", .label = "类别(&L)", .names = fixed_names({"全部", "供货商", "客户", "收支科目"}),
                  .chosen = show_chosen_kind, .first = "全部"}},
    .keys = {{"khmc", "往来单位"}},
    .pages = {{.rows = &party_totals, .order = "khmc A", .button_order = "flag A, khmc A",
               .hint = "提示：双击客户名称可查询明细", .opens = show_bills_of_party},
              {.rows = &party_bills, .hint = "提示：点击‘查询’按钮返回上一页"}},
    .sort_caption = "按类别排序(&O)", .hint = "提示：选择日期范围后点击‘查询’按钮。", .wait = counting});

// Days

// The opening funds from their date on.
static QString opening_funds(const char *before)
{
    // The argument is pasted in as an SQL expression and may name columns of the query around it.
    // The bound is exclusive: for funds dated the 15th of March, the first of March gives 0 and
    // the first of April gives the full sum.
    return QString(R"(ifnull((SELECT sum(ready_money) FROM money_journal INDEXED BY money_journal_bill
                              WHERE cac_name = :cac_name AND bh = '期初现金' AND rq < %1), 0))").arg(before);
}

// The balance je_cha adds three parts: the opening funds up to the end of the day, the movements
// from :first through that day, and the movements of earlier bills. With 1000 opening, 300 earlier
// and days of +200 and -50, the rows show 1500 and 1450. Dropping days before the window sum would
// falsify the later balances. is_bill is 0 for opening debts, so djsl does not count them. A sale
// of 500 with 200 paid leaves 300 in xsje_ys. je_qc has its own step because an alias cannot be
// used within the same select list.
static const definition business_days = grid("business_days", QString(R"(
        WITH days AS (
            SELECT substr(rq, 1, 10) AS day, sum(is_bill) AS djsl, sum(money * ready_money) AS moved,
                   sum(sells * account_rec) AS xsje, sum(sells * ready_money) AS xsje_paid,
                   sum(earns * account_rec) AS income, sum(earns * ready_money) AS income_paid,
                   sum(buys * account_rec) AS jhje, sum(buys * ready_money) AS jhje_paid,
                   sum(spends * account_rec) AS outlay, sum(spends * ready_money) AS outlay_paid, %1
            FROM %2 GROUP BY day),
        opened AS (SELECT *, %3 AS je_qc FROM days)
        SELECT *, day AS rq, round(xsje + income, 6) AS je_sumin, round(jhje + outlay, 6) AS je_sumout,
               round(xsje - xsje_paid, 6) AS xsje_ys, round(income - income_paid, 6) AS income_ys,
               round(jhje - jhje_paid, 6) AS jhje_yf, round(outlay - outlay_paid, 6) AS outlay_yf,
               round(je_qc + sum(moved) OVER (ORDER BY day) + (
                   SELECT sum(money * ifnull((
                       SELECT sum(ready_money) FROM bill b INDEXED BY bill_kind
                       WHERE b.cac_name = :cac_name AND b.types = k.types AND b.rq < :first), 0))
                   FROM bill_kinds k WHERE money <> 0), 6) AS je_cha
        FROM opened ORDER BY day)")
        .arg(ledger_changes("je_cred", "je_debt"), dated_records, opening_funds("date(day, '+1 day')")))
    .column("rq", "日期").width(84)
    .column("djsl", "单数", whole_format).width(42).total()
    .column("je_qc", "建账金额", amount_format).width(84)
    .column("je_cha", "资金余额", amount_format).width(84)
    .column("xsje", "销售", amount_format).width(88).total()
    .column("xsje_ys", "销售未收", amount_format).width(80).total()
    .column("income", "其他收入", amount_format).width(74).total()
    .column("income_ys", "其他未收", amount_format).width(70).total()
    .column("je_sumin", "收入合计", amount_format).width(88).total()
    .column("je_cred", "应收增减", amount_format).width(80).total()
    .column("jhje", "进货", amount_format).width(88).total()
    .column("jhje_yf", "进货未付", amount_format).width(80).total()
    .column("outlay", "其他支出", amount_format).width(74).total()
    .column("outlay_yf", "其他未付", amount_format).width(70).total()
    .column("je_sumout", "支出合计", amount_format).width(88).total()
    .column("je_debt", "应付增减", amount_format).width(80).total();

// The detail window is found by its registered name, so this text and the name given to one_day
// have to change together.
static const register_report by_day("w_report_day_query", {
    .title = "营业日报表", .pages = {{.rows = &business_days, .opens = open_day("w_report_day_query_mx")}},
    .hint = "提示：选择日期范围后点击‘查询’按钮，双击日期查询当日单据。", .wait = counting});

// The upper bound is the next day, so bills with a time of day are included. ifnull is needed
// because a comparison with NULL is never true. No filter on kinds is passed, so bills that move
// neither money nor a ledger are listed too, unlike in party_bills.
static const definition day_bills = bills_where("business_days.bills", "bill_date",
    "rq >= :rq AND rq < date(:rq, '+1 day') AND (:every_party OR ifnull(khmc, '') = :khmc)");

// With every_party set, the condition in day_bills is true whatever the party is.
static void show_whole_day(report_window &shown) { shown.query({{"every_party", 1}}); }

// No text stands for all parties: an empty one means the bills that name none, and the heading says so.
static bool keep_to_party(report_window &, arguments &asked)
{
    if (asked.contains("every_party"))
        return true;
    // day_bills names :every_party, so it gets a value on this path as well.
    asked["every_party"] = 0;
    // Serves the heading through .keys; the query does not use it.
    asked["no_party"] = asked["khmc"].is_blank() ? "未填写" : "";
    return true;
}

// The day arrives as the key rq, and day_bills reads :rq in place of :first and :end, hence no
// choice of period.
static const register_report one_day("w_report_day_query_mx", {
    .title = "营业日报明细", .days = period::none,
    .choosers = {{"khmc", "往来单位(&K)", names_of("dw_clientml", "khmc")}},
    .keys = {{"rq", "日期"}, {"no_party", "往来单位"}}, .pages = {{.rows = &day_bills, .before = keep_to_party}},
    .hint = "提示：选择往来单位后点击‘查询’按钮；不选则只显示未填写往来单位的单据。", .opened = show_whole_day});

// Months

// One short range sum for each month and kind spares sorting all bills. The year is chosen last, for the
// funds run on through all years.
static const definition business_months = grid("business_months", QString(R"(
        WITH RECURSIVE months(first, behind) AS (
            SELECT date(min(rq), 'start of month'), date(min(rq), 'start of month', '+1 month') FROM bill
            WHERE cac_name = :cac_name
            UNION ALL
            SELECT behind, date(behind, '+1 month') FROM months
            WHERE behind <= (SELECT max(rq) FROM bill WHERE cac_name = :cac_name)),
        by_kind AS MATERIALIZED (
            SELECT first, behind, k.*,
                   (SELECT sum(account_rec) FROM bill b INDEXED BY bill_kind
                    WHERE cac_name = :cac_name AND b.types = k.types AND rq >= first AND rq < behind
                        AND %4) AS account_rec,
                   (SELECT sum(ready_money) FROM bill b INDEXED BY bill_kind
                    WHERE cac_name = :cac_name AND b.types = k.types AND rq >= first AND rq < behind) AS ready_money
            FROM months, kind_role k WHERE k.types <> '期初库存'
            UNION ALL
            SELECT first, date(first, '+1 month'), k.*, 0, paid
            FROM (SELECT date(rq, 'start of month') AS first, types, sum(ready_money) AS paid FROM opening_debt
                  WHERE cac_name = :cac_name AND rq <> '' GROUP BY first, types) o
                 CROSS JOIN kind_role k ON k.types = o.types),
        by_month AS (
            SELECT first, behind, ifnull(sum(money * ready_money), 0) AS moved,
                   sum(sells * ifnull(account_rec, 0)) AS money_xsje, sum(earns * ifnull(account_rec, 0)) AS money_qtsr,
                   sum(buys * ifnull(account_rec, 0)) AS money_jhje, sum(spends * ifnull(account_rec, 0)) AS money_qtzc,
                   %1
            FROM by_kind WHERE coalesce(account_rec, ready_money) IS NOT NULL GROUP BY first),
        running AS (
            SELECT *, strftime('%Y%m', first) AS month, sum(moved) OVER (ORDER BY first) AS moved_so_far FROM by_month)
        SELECT *, month AS rq, round(money_xsje + money_qtsr, 6) AS money_income,
               round(money_jhje + money_qtzc, 6) AS money_outlay,
               round(moved_so_far - moved + %2, 6) AS money_account, round(moved_so_far + %3, 6) AS money_sum,
               ifnull((SELECT round(sum(zkje) - ifnull(sum(sl * abs(xscb)), 0), 6)
                       FROM bill_line INDEXED BY bill_line_profit
                       WHERE cac_name = :cac_name AND rq >= first AND rq < behind AND types IN ('销售', '销售退货')),
                      0) AS money_ml
        FROM running WHERE month LIKE :year ORDER BY first)")
        .arg(ledger_changes("money_cred", "money_debt"), opening_funds("first"), opening_funds("behind"), is_owed))
    .column("rq", "月份").width(66)
    .column("money_account", "月初资金", amount_format).width(104)
    .column("money_sum", "月末资金", amount_format).width(104)
    .column("money_xsje", "销售", amount_format).width(108).total()
    .column("money_qtsr", "其他收入", amount_format).width(96).total()
    .column("money_income", "收入合计", amount_format).width(108).total()
    .column("money_cred", "应收款增减", amount_format).width(104).total()
    .column("money_jhje", "进货", amount_format).width(108).total()
    .column("money_qtzc", "其他支出", amount_format).width(96).total()
    .column("money_outlay", "支出合计", amount_format).width(108).total()
    .column("money_debt", "应付款增减", amount_format).width(104).total()
    .column("money_ml", "销售毛利", amount_format).width(104).total().cost();

static void show_all_years(report_window &shown)
{
    // The query comes before the year is filled in, so the window opens with the months of all
    // years. In the other order it would open with the current year alone.
    shown.query();
    shown.field("year").set_text(QString::number(today().year()));
}

// The months run from that of the first bill to that of the last; those without amounts are
// dropped after the sums. The closing funds are the movements so far plus the opening funds dated
// before the next month, and the month's own movement is taken off again for its start. With 1000
// opening beforehand, +200 and then -50, the months read 1000 to 1200 and 1200 to 1150. In
// money_ml, zkje 150 with sl 3 and xscb 40 gives 150 - 120 = 30.
static const register_report by_month("w_report_month_query", {
    .title = "营业月报表", .days = period::none, .choosers = {{"year", "年份(&Y)", {}, matching::keyword}},
    .pages = {{.rows = &business_months}},
    .hint = "提示：输入年份后点击‘查询’按钮，不输入则显示全部月份。", .wait = counting, .opened = show_all_years});
// clang-format on
