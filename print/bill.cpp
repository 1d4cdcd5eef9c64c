// The forms that customers and suppliers get. One stands around the lines of every kind of bill; sales
// bills have the company's own lines and the customer's on it too.
#include "print/bill.h"

#include "core/bills/bill_kind.h"
#include "core/bills/f_amount_words.h"
#include "core/session/account_sets.h"
#include "core/session/session.h"
#include "print/job.h"
#include "print/w_print_preview.h"
#include "runtime/window/dialogs.h"
#include <QSettings>

str_printparm str_printparm::last()
{
    const QSettings settings;
    return {settings.value("bills/papers", bill_papers().first(1)).toStringList(),
            settings.value("bills/copies", 1).toInt(), settings.value("bills/preview", false).toBool()};
}

void str_printparm::remember() const
{
    QSettings settings;
    settings.setValue("bills/papers", papers);
    settings.setValue("bills/copies", copies);
    settings.setValue("bills/preview", preview);
}

namespace {

// Places are those of A4; wider paper spreads them.
constexpr int width = 703;

definition_builder bill_form(const char *name, bool of_sales)
{
    const double party_line = of_sales ? 44 : 30;
    definition_builder built = form(name);
    // clang-format off
    built.in(band_kind::header, of_sales ? 78 : 51)
        .picture("p_1", {0, 0, 90, 26})
        .put("t_1", "", {95, 0, width - 190, 26}).size(15).bold().align(Qt::AlignHCenter)
        .result("page", "'第' + page() + '页/共' + pagecount() + '页'", {width - 90, 0, 90, 26}).size(8).align(Qt::AlignRight);
    if (of_sales)
        built.put("t_14", "", {0, 27, width / 2 - 5, 15}).size(9)
            .put("t_16", "", {width / 2 + 5, 27, width / 2 - 5, 15}).size(9).align(Qt::AlignRight)
            .put("t_19", "", {0, 61, width, 15}).size(9);
    return built.put("khmc", "", {0, party_line, 330, 17})
        .put("rq", "", {340, party_line, 150, 17})
        .put("bh", "", {500, party_line, width - 500, 17}).align(Qt::AlignRight)
        .in(band_kind::summary, 66)
        .put("money_char", "", {0, 3, 400, 17})
        .put("ready_money", "", {410, 3, width - 410, 17}).align(Qt::AlignRight)
        .put("demo", "", {0, 20, width, 28}).wrap()
        .put("empname", "", {0, 48, 170, 17}).put("ywy", "", {180, 48, 170, 17}).put("signature", "", {360, 48, width - 360, 17});
    // clang-format on
}

const definition sales_form = bill_form("dw_print_sales", true);
const definition other_form = bill_form("dw_print_bill", false);
const definition depot_forms[] = {bill_form("dw_storage_print", false), bill_form("dw_storagereback_print", false),
                                  bill_form("dw_sales_storage_print", false)};

// A cash bill has no lines: its header makes one. Grain that is taken in for an exchange is not charged for.
// A bill without a total of its own gets the sum of its lines, unless they go in different directions.
// clang-format off
const definition bill_table = grid("dw_print_bill.lines", R"(
        SELECT iif(b.types = '代储收购', iif(l.spjj = 0, '取粮', '收购'), l.flag) AS flag,
               iif(l.id IS NULL, b.types, l.spmc) AS spmc, l.spbh, l.ggxh, l.spys, l.ggdw, :sign * l.sl_js AS sl_js,
               :sign * l.sl AS sl, iif(:sells, l.spsj, l.spjj) AS price, nullif(l.zk, 1) AS zk,
               :sign * iif(l.id IS NULL, b.account_rec,
                           iif(l.flag = '兑入商品', NULL, iif(:amount = 'je', l.je, l.zkje))) AS zkje,
               iif(b.types = '库存调价', l.xscb, NULL) AS old_price,
               l.flag2, l.mdmc, l.mdmc2, l.spdemo,
               :sign * iif(min(l.flag) OVER () < max(l.flag) OVER (), b.account_rec, nullif(b.account_rec, 0)) AS total
        FROM bill b LEFT JOIN bill_line l ON l.cac_name = b.cac_name AND l.bh = b.bh
        WHERE b.bh = :bh AND b.cac_name = :cac_name ORDER BY l.idbh, l.id)")
    .column("flag", "类别").width(66)
    .column("flag2", "加工方式").width(66)
    .column("spmc", "商品名称").width(170)
    .column("spbh", "货号").width(60)
    .column("ggxh", "规格").width(50)
    .column("spys", "颜色").width(50)
    .column("ggdw", "单位").width(40)
    .column("sl_js", "件数", quantity_format).width(50).total()
    .column("sl", "数量", quantity_format).width(70).total()
    .column("old_price", "原成本价", price_format).width(66)
    .column("price", "单价", price_format).width(66)
    .column("zk", "折扣", "0.###").width(44)
    .column("zkje", "金额", amount_format).width(86).total("if(isnull(total), sum(zkje for all), total)")
    .column("mdmc", "仓库").width(70)
    .column("mdmc2", "调入仓库").width(70)
    .column("spdemo", "备注").width(80);

const definition transfer_table = grid("dw_print_bill.account_transfer", R"(
        SELECT rq, account_out, account_in, money_je, empname FROM account_transfer
        WHERE bh = :bh AND cac_name = :cac_name)")
    .column("account_out", "付款帐户").width(270)
    .column("account_in", "收款帐户").width(270)
    .column("money_je", "转存金额", amount_format).width(160);
// clang-format on

// Receipts and payments have no kind: the class of their types tells them apart.
QString title_of(const bill_kind *kind, const record &bill)
{
    const QString mark = bill["class"].text();
    return kind ? kind->title : mark == "是" ? "收款单" : mark == "否" ? "付款单" : bill["types"].text();
}

// A receipt or a payment may name any kind of party, whatever its own kind is.
QString cash_party_kind(const record &bill)
{
    const value listed =
        SQLCA.get("SELECT flag FROM party WHERE khmc = ? AND cac_name = :cac_name ORDER BY flag IS ? DESC",
                  bill["khmc"], bill["flag"]);
    return (listed.is_blank() ? bill["flag"] : listed).text();
}

void write_company(datastore &form, const QString &title)
{
    const company_details company = load_company_details();
    form.set_caption("t_1", company.dwmc + title);
    form.set_caption("t_14", company.print_line1);
    form.set_caption("t_16", company.print_line2);
    form.set_caption("p_1", company.logopath);
}

/// A stored bill on its form.
struct filled_form {
    explicit filled_form(const record &bill);

    const bill_kind *kind; // null on receipts and payments
    const paper_kind paper;
    QString title;
    datastore form, lines;

private:
    void say(const char *name, const QString &label, const QString &text)
    {
        form.set_caption(name, text.isEmpty() ? QString() : label + text);
    }
    // Returned and bought-back goods are stored negative. They are printed positive, for the title says what they are.
    int sign() const { return kind ? kind->sign() : 1; }
    bool sells() const { return kind && QString(kind->lines.front().price) == "spsj"; }
    void write_parties(const record &bill);
    void write_amounts(const record &bill);
    void write_customer(const QString &khmc);
    void hide_empty_columns();
    void write_headings(const record &bill);
    void hide_costs();
};

filled_form::filled_form(const record &bill)
    : kind(find_kind(bill["types"].text(), bill["bh"].text())), paper(kind ? kind->paper : paper_kind()),
      title(title_of(kind, bill)), form(paper.form), lines(bill_table)
{
    lines.retrieve(sign(), int(sells()), paper.amount, bill["bh"]);
    write_company(form, title);
    say("rq", "日期：", formatted(bill["rq"], date_format));
    say("bh", "单据编号：", bill["bh"].text());
    say("demo", "备注：", bill["demo"].text());
    write_parties(bill);
    write_amounts(bill);
    hide_empty_columns();
    write_headings(bill);
    if (kind && !sells() && gstr_user.may(right::hide_cost_prices))
        hide_costs();
}

void filled_form::write_parties(const record &bill)
{
    const QString party = kind ? bill["flag"].text() : cash_party_kind(bill), mark = bill["class"].text();
    const QString label = party == "客户" ? "客户名称：" : party == "收支科目" ? "收支项目：" : party + "：";
    if (!party.isEmpty())
        say("khmc", label, bill["khmc"].text());
    say("empname", "制单：", bill["empname"].text());
    say("ywy", "经办人：", bill["ywy"].text());
    const bool names_party = !party.isEmpty() && !(kind && bill["khmc"].is_blank());
    const QString signer = mark == "是" ? "交款人" : mark == "否" ? "领款人" : names_party ? party : paper.signer;
    say("signature", signer, "签字：____________________");
    if (form.shown().find("t_19") && gstr_user.flags[size_t(right::print_sales_note_line)] == "N")
        write_customer(bill["khmc"].text());
}

void filled_form::write_amounts(const record &bill)
{
    const number total = sign() * bill["account_rec"].num(), settled = sign() * bill["ready_money"].num();
    if (const number in_words = kind ? total : settled; in_words != 0)
        say("money_char", "金额大写：", f_amount_words(in_words));
    const int comes_in = sign() * bill["money"].integer();
    if (comes_in && (total != 0 || settled != 0))
        say("ready_money", comes_in > 0 ? "实收金额：" : "实付金额：",
            formatted(settled, amount_format) + "  " + bill["itemmc"].text());
}

void filled_form::write_headings(const record &bill)
{
    for (const auto &[column, heading] : paper.headings) {
        lines.set_caption(column + QString("_t"), heading);
        if (!*heading)
            lines.set_visible(column, false);
    }
    if (!kind) {
        lines.set_caption("spmc_t", "项目");
        lines.set_caption("zkje_t", bill["class"].text() == "是" ? "应收金额" : "应付金额");
    } else if (kind->lines.size() > 1 && !lines.get(0, "total").is_null()) { // the total is that of one grid only
        lines.set_caption("flag_total", kind->total.label);
    }
}

void filled_form::hide_costs()
{
    for (const char *name : {"old_price", "price", "zk", "zkje"})
        lines.set_visible(name, false);
    for (const char *name : {"money_char", "ready_money"})
        form.set_visible(name, false);
}

void filled_form::write_customer(const QString &khmc)
{
    if (const auto customer = SQLCA.first(
            "SELECT tel, address FROM party WHERE khmc = ? AND flag = '客户' AND cac_name = :cac_name ORDER BY id",
            khmc))
        form.set_caption("t_19", (*customer)["tel"].text() + "  " + (*customer)["address"].text());
}

// Also hides the total of quantities that have different units or go in different directions.
void filled_form::hide_empty_columns()
{
    const auto texts_of = [&](const QString &column) {
        QSet<QString> texts;
        for (int row = 0; row < lines.row_count(); ++row)
            texts.insert(lines.text(row, column));
        return texts;
    };
    for (const object &column : columns_of(lines.shown()))
        lines.set_visible(column.name, !(texts_of(column.name) - QSet<QString>{"", "--", "0"}).isEmpty());
    if (texts_of("ggdw").size() > 1 || texts_of("flag").size() > 1)
        lines.set_visible("sl_total", false);
    if (texts_of("flag").size() > 1)
        lines.set_visible("sl_js_total", false);
}

void print_as_chosen(const document &shown)
{
    const str_printparm choice = str_printparm::last();
    for (const QString &format : choice.papers) {
        print_setup setup = setup_of_format(format);
        setup.copies = choice.copies;
        if (!choice.preview && print_pages(pages(shown.rows, setup.sheet, shown.around), setup, shown.title))
            continue;
        w_print_preview preview(shown, setup);
        preview.dw_print.fit_width();
        QObject::connect(&preview, &w_print_preview::setup_changed,
                         [&](const print_setup &chosen) { keep_for_format(format, chosen); });
        run_dialog(preview);
    }
}

void print_account_transfer(const QString &bh)
{
    datastore form(other_form), transfer(transfer_table);
    if (transfer.retrieve(bh) == 0)
        return message_box("提示", QString("单据 %1 已不存在！").arg(bh), message_icon::exclamation);
    write_company(form, "账户转存单");
    form.set_caption("rq", "日期：" + formatted(transfer.get(0, "rq"), date_format));
    form.set_caption("bh", "单据编号：" + bh);
    form.set_caption("money_char", "金额大写：" + f_amount_words(transfer.num(0, "money_je")));
    form.set_caption("empname", "制单：" + transfer.text(0, "empname"));
    print_as_chosen({"账户转存单 " + bh, transfer, &form});
}

}

void print_bill(const QString &number)
{
    const auto bill =
        SQLCA.first("SELECT b.*, k.class, k.flag, k.money "
                    "FROM bill b JOIN bill_kinds k ON k.types = b.types WHERE bh = ? AND cac_name = :cac_name",
                    number);
    if (!bill) // account transfers have a table of their own
        return print_account_transfer(number);
    const filled_form filled(*bill);
    print_as_chosen({filled.title + " " + number, filled.lines, &filled.form});
}
