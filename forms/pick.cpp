// One dialog for all lists to choose from; their queries say what differs.
#include "forms/pick.h"

#include "core/session/session.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include <QApplication>
#include <QKeyEvent>
#include <QSettings>
#include <QVBoxLayout>

// The lists
// A query takes the product or party that it is about, if any, and then the typed text.

// clang-format off
static const definition products = grid("w_product_pick", R"(
        SELECT spmc, spbh, ggxh, spdw, splb, spsj1, spjj,
               ifnull((SELECT sum(sl) FROM stock_on_hand s WHERE s.spmc = p.spmc AND s.cac_name = :cac_name), 0) AS sl
        FROM product p
        WHERE cac_name = :cac_name AND (
            spmc LIKE '%' || :typed || '%' OR spbh LIKE '%' || :typed || '%' OR sptm LIKE '%' || :typed || '%'
            OR EXISTS (SELECT 1 FROM barcode b WHERE b.spmc = p.spmc AND b.cac_name = p.cac_name
                           AND b.sptm LIKE '%' || :typed || '%'))
        ORDER BY spmc COLLATE pinyin, id)")
    .column("spmc", "商品名称").width(260)
    .column("spbh", "货号").width(90)
    .column("ggxh", "规格").width(80)
    .column("spdw", "单位").width(50)
    .column("splb", "分类").width(90)
    .column("sl", "库存数量", quantity_format)
    .column("spsj1", "销售价", price_format).width(80)
    .column("spjj", "进货价", price_format).width(80).cost();

static const definition clients = grid("w_client_pick", R"(
        SELECT khmc, flag, linkman, tel, address FROM party
        WHERE cac_name = :cac_name AND (
            khmc LIKE '%' || :typed || '%' OR linkman LIKE '%' || :typed || '%' OR tel LIKE '%' || :typed || '%')
        ORDER BY khmc <> :typed, khmc COLLATE pinyin, id)")
    .column("khmc", "单位名称").width(260)
    .column("flag", "类别").width(80)
    .column("linkman", "联系人").width(90)
    .column("tel", "电话").width(120)
    .column("address", "地址").width(200);

static const definition barcodes = grid("w_barcode_pick", R"(
        SELECT sptm, spbh, ggxh, spys, spdw FROM barcode
        WHERE spmc = :spmc AND cac_name = :cac_name AND sptm LIKE '%' || :typed || '%'
        UNION
        SELECT sptm, spbh, ggxh, spys, spdw FROM product
        WHERE spmc = :spmc AND cac_name = :cac_name AND sptm LIKE '%' || :typed || '%' AND sptm NOT IN ('', '--')
            AND sptm NOT IN (SELECT sptm FROM barcode WHERE spmc = :spmc AND cac_name = :cac_name AND sptm <> '')
        ORDER BY sptm)")
    .column("sptm", "条形码").width(160)
    .column("spbh", "货号").width(100)
    .column("ggxh", "规格").width(90)
    .column("spys", "颜色").width(90)
    .column("spdw", "单位").width(60);

static const definition warehouses = grid("w_stock_lookup", R"(
        SELECT mdmc, sum(sl) AS sl FROM stock_on_hand
        WHERE spmc = :spmc AND cac_name = :cac_name AND mdmc LIKE '%' || :typed || '%'
        GROUP BY mdmc HAVING sum(sl) <> 0 ORDER BY mdmc COLLATE pinyin)")
    .column("mdmc", "仓库").width(240)
    .column("sl", "库存数量", quantity_format).width(140).total();
// clang-format on

static definition_builder prices(const char *name, const char *types, const char *party, const char *price)
{
    // clang-format off
    return grid(name, QString(R"(
        SELECT l.rq, l.bh, b.khmc, l.sl, l.ggdw, l.%1, l.zk
        FROM bill_line l JOIN bill b ON b.cac_name = l.cac_name AND b.bh = l.bh
        WHERE l.spmc = :spmc AND l.cac_name = :cac_name AND l.types = '%2'
            AND ifnull(b.khmc, '') LIKE '%' || :typed || '%'
        ORDER BY l.rq DESC, l.id DESC LIMIT 500)").arg(price, types))
        .column("rq", "日期", date_format)
        .column("bh", "单据编号").width(120)
        .column("khmc", party).width(240)
        .column("sl", "数量", quantity_format)
        .column("ggdw", "单位").width(50)
        .column(price, "单价", price_format)
        .column("zk", "折扣", quantity_format).width(60);
    // clang-format on
}
static const definition sale_prices = prices("w_sale_price_history", "销售", "客户名称", "spsj");
static const definition purchase_prices = prices("w_cost_history", "进货", "供货商", "spjj");

// clang-format off
static const definition client_bills = grid("w_client_history", R"(
        WITH history AS (
            SELECT b.rq, b.bh, b.types, b.account_rec, b.ready_money,
                ifnull(r.ready_money, 0) AS receivable, ifnull(p.ready_money, 0) AS payable
            FROM bill b LEFT JOIN receivable r ON r.cac_name = b.cac_name AND r.bh = b.bh
                LEFT JOIN payable p ON p.cac_name = b.cac_name AND p.bh = b.bh
            WHERE b.khmc = :khmc AND b.cac_name = :cac_name
            UNION ALL
            SELECT rq, NULL, types, NULL, NULL, ready_money, 0 FROM receivable
            WHERE khmc = :khmc AND cac_name = :cac_name AND bh = '期初应收款'
            UNION ALL
            SELECT rq, NULL, types, NULL, NULL, 0, ready_money FROM payable
            WHERE khmc = :khmc AND cac_name = :cac_name AND bh = '期初应付款')
        SELECT rq, bh, types, iif(hidden, NULL, account_rec) AS account_rec,
            iif(hidden, NULL, ready_money) AS ready_money, receivable, payable
        FROM (SELECT *, :costs_hidden AND types IN (
                  SELECT types FROM bill_kinds WHERE ledger = 'payable' OR flag = '供货商') AS hidden
              FROM history)
        WHERE types LIKE '%' || :typed || '%' OR bh LIKE '%' || :typed || '%'
        ORDER BY rq DESC, bh DESC)")
    .column("rq", "日期", date_format)
    .column("bh", "单据编号").width(120)
    .column("types", "单据类型").width(90)
    .column("account_rec", "金额", amount_format).width(110)
    .column("ready_money", "已收付", amount_format).width(110)
    .column("receivable", "应收款", amount_format).width(110).total()
    .column("payable", "应付款", amount_format).width(110).cost().total();
// clang-format on

// The dialog

namespace {

struct pick_kind {
    const definition &shown;
    const char *title;
    const char *searched;    // what the typed text is looked for in
    const char *choice = ""; // the column whose value is chosen; "" where the list is only shown
};

class pick_list : public QDialog {
public:
    pick_list(const pick_kind &kind, const std::vector<value> &about, const QString &typed);
    ~pick_list() override { QSettings().setValue(size_setting(), size()); }

    bool is_empty() const { return !rows.row_count(); }
    value choice() { return run_dialog(*this) == Accepted ? rows.get(rows.current_row(), kind.choice) : value(); }

private:
    QString size_setting() const { return "windows/" + objectName() + "/size"; }
    void narrow();
    void choose();
    bool eventFilter(QObject *watched, QEvent *event) override;

    const pick_kind &kind;
    const std::vector<value> about;
    datawindow rows;
    QLineEdit search;
    QLabel count;
};

pick_list::pick_list(const pick_kind &kind, const std::vector<value> &about, const QString &typed)
    : QDialog(QApplication::activeWindow()), kind(kind), about(about), rows(kind.shown), search(typed)
{
    setObjectName(kind.shown.name);
    setWindowTitle(about.empty() ? kind.title : kind.title + (" - " + about.front().text()));
    auto *layout = new QVBoxLayout(this);
    auto *top = new QHBoxLayout;
    layout->addLayout(top);
    layout->addWidget(&rows, 1);

    search.setPlaceholderText(kind.searched);
    search.installEventFilter(this);
    count.setObjectName("quiet");
    top->addWidget(label_of(&search, "查找(&F)"));
    top->addWidget(&search, 1);
    top->addWidget(&count);
    QList<QWidget *> ends{button("关闭(&C)", [this] { reject(); })};
    if (*kind.choice) {
        ends.prepend(main_button("选择(&S)", [this] { choose(); }));
        ends.front()->setFocusPolicy(
            Qt::TabFocus); // or pinyin without a chosen word would come in, and narrow the list
    }
    layout->addLayout(button_row({}, ends));

    rows.setFocusPolicy(Qt::NoFocus); // the search field keeps it
    connect(&rows, &datawindow::double_clicked, this, [this](int row) {
        if (row >= 0)
            choose();
    });
    connect(&search, &QLineEdit::textChanged, this, &pick_list::narrow);
    narrow();
    search.selectAll();
    resize(QSettings().value(size_setting(), sizeHint()).toSize());
}

void pick_list::narrow()
{
    std::vector<value> arguments = about;
    arguments.push_back(search.text().trimmed());
    rows.retrieve_with(arguments);
    rows.go_to(0);
    count.setText(is_empty() ? "没有符合的记录" : QString("共 %1 条").arg(rows.row_count()));
}

void pick_list::choose()
{
    if (*kind.choice && !is_empty())
        accept();
}

// The search field has the focus, but some keys are meant for the list.
bool pick_list::eventFilter(QObject *watched, QEvent *event)
{
    switch (event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event)->key() : 0) {
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        return QApplication::sendEvent(&rows, event);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        choose();
        return true;
    default:
        return QDialog::eventFilter(watched, event);
    }
}

// Without a match there is nothing to choose: what was typed is new.
value pick_known(const pick_kind &kind, const QString &typed)
{
    pick_list list(kind, {}, typed);
    return list.is_empty() ? value() : list.choice();
}

value pick_of(const pick_kind &kind, const QString &about) { return pick_list(kind, {about}, {}).choice(); }

const pick_kind product_list{products, "选择商品", "商品名称、货号或条形码", "spmc"};
const pick_kind client_list{clients, "选择往来单位", "单位名称、联系人或电话", "khmc"};
const pick_kind barcode_list{barcodes, "条形码", "条形码", "sptm"};
const pick_kind warehouse_list{warehouses, "库存", "仓库", "mdmc"};
const pick_kind sale_price_list{sale_prices, "销售价格", "客户名称（显示最近 500 条）", "spsj"};
const pick_kind purchase_price_list{purchase_prices, "进货价格", "供货商（显示最近 500 条）", "spjj"};
const pick_kind client_bill_list{client_bills, "往来记录", "单据编号或类型"};

}

value pick_product(const QString &typed) { return pick_known(product_list, typed); }
value pick_client(const QString &typed) { return pick_known(client_list, typed); }
value pick_barcode(const QString &spmc) { return pick_of(barcode_list, spmc); }
value pick_warehouse(const QString &spmc) { return pick_of(warehouse_list, spmc); }
value pick_sale_price(const QString &spmc) { return pick_of(sale_price_list, spmc); }

value pick_purchase_price(const QString &spmc)
{
    if (!gstr_user.may(right::hide_cost_prices))
        return pick_of(purchase_price_list, spmc);
    message_box("", "您没有查看进货价格权限!", message_icon::none);
    return {};
}

void show_client_history(const QString &khmc)
{
    pick_list(client_bill_list, {khmc, int(gstr_user.may(right::hide_cost_prices))}, {}).choice();
}
