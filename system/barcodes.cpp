// Barcodes: the directory of all, and the window in which those of one product are scanned in.
#include "core/bills/bill_lines.h"
#include "core/directories/catalogue.h"
#include "forms/list_editor.h"
#include "forms/pick.h"
#include "runtime/window/controls.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/keys.h"
#include <QApplication>
#include <QGridLayout>

namespace {

// `filled`: the row's attributes are those of a product, and were not typed.
const QString barcodes = "SELECT id, idbh, spmc, sptm, spbh, spys, ggxh, spdw, splb, spjj, 1 AS filled FROM barcode "
                         "WHERE cac_name = :cac_name ";

// clang-format off
const definition all_barcodes = grid("w_spmc_modify.dw_1", barcodes + "ORDER BY id")
    .column("spmc", "商品名称").list("dw_ware_stock_spmc").width(260)
    .column("sptm", "条形码").editable().width(150)
    .column("spbh", "货号").editable().width(90)
    .column("spys", "颜色").editable().width(70)
    .column("ggxh", "规格").editable().width(70)
    .column("spdw", "单位").editable().width(60)
    .column("splb", "分类").editable().width(80)
    .column("spjj", "进货价", price_format).editable().width(80).cost()
    .updates("barcode");

const list_kind barcode_directory{
    .title = "条形码目录", .rows = all_barcodes,
    .hint = "提示：填写商品名称和条形码，其余信息取自商品目录；输入关键字后回车可快速查询。【清理】检查重复的条形码。"};

const definition barcodes_of_product = grid("dw_commod_sptm_temp", barcodes + "AND spmc = :spmc ORDER BY id")
    .column("sptm", "条形码").editable().width(480)
    .updates("barcode");

const list_kind barcode_registration{
    .title = "条形码登记", .rows = barcodes_of_product,
    .hint = "提示：每行扫描或填写一个条形码，回车增加一行；空行不保存。",
    .closes_after_save = true, .failure_title = "错误"};
// clang-format on

class w_spmc_modify : public list_editor {
public:
    w_spmc_modify();

private:
    void fill_new_row(int row) override { clear_product_attributes(rows, row); }
    void before_save() override { number_rows(); }
    void fill_in(int row, const QString &changed_column);
    void find_product(int row, const QString &column);
    void clean_up();
};

w_spmc_modify::w_spmc_modify() : list_editor(barcode_directory)
{
    lay_out({.actions = {button("清理(&L)", [this] { clean_up(); })}});
    connect(&rows, &datawindow::item_changed, this, &w_spmc_modify::fill_in);
    connect(&rows, &datawindow::enter_pressed, this, &w_spmc_modify::find_product);
}

void w_spmc_modify::fill_in(int row, const QString &changed_column)
{
    say_none(rows, row, changed_column);
    if (changed_column != "spmc")
        return;
    const bool known = copy_product_attributes(rows, row);
    const bool filled = rows.num(row, "filled") == 1;
    if (!known && filled)
        clear_product_attributes(rows, row);
    if (known != filled)
        rows.set(row, "filled", int(known));
}

void w_spmc_modify::find_product(int row, const QString &column)
{
    const QString typed = rows.text(row, "spmc");
    if (column != "spmc" || typed.isEmpty() || product_exists(typed))
        return;
    if (const value chosen = pick_product(typed); !chosen.is_null()) {
        rows.set(row, "spmc", chosen);
        fill_in(row, "spmc");
    }
}

void w_spmc_modify::clean_up()
{
    const auto clean = [this] {
        rows.save();
        clean_barcodes();
    };
    if (!take_typed() || !commits(clean))
        return;
    read();
    const value doubled = first_doubled_barcode();
    show_done(doubled.is_null() ? "已清理，没有重复的条形码" : "已清理");
    if (doubled.is_null())
        return;
    rows.setFocus();
    rows.go_to(rows.find_row("sptm = " + quoted(doubled.text())), "sptm");
    message_box("提示", "条形码目录中  " + doubled.text() + "  存在重复条形码信息，请手工删除。");
}

/// Its parameter is the product's name.
class w_sptm_temp : public list_editor {
public:
    w_sptm_temp();
    void load(const QString &spmc) override;

private:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void before_save() override;
    void show_count();

    datastore product{all_barcodes}; // one row, with the attributes that each barcode gets
    std::vector<std::pair<const object *, QLabel *>> attributes;
    QLabel st_14;
    followed_name name;
};

w_sptm_temp::w_sptm_temp() : list_editor(barcode_registration)
{
    setWindowModality(Qt::ApplicationModal);
    auto *above = new QGridLayout;
    above->setSpacing(10);
    int place = 0;
    for (const object &column : columns_of(all_barcodes)) {
        if (column.name == "sptm" || !product.is_visible(column))
            continue;
        const bool is_name = column.name == "spmc"; // has the first line to itself
        auto *caption = new QLabel(all_barcodes.find(column.name + "_t")->text), *shown = new QLabel;
        caption->setObjectName("quiet");
        shown->setTextFormat(Qt::PlainText);
        above->addWidget(caption, place / 3, place % 3 * 2);
        above->addWidget(shown, place / 3, place % 3 * 2 + 1, 1, is_name ? 5 : 1);
        above->setColumnStretch(place % 3 * 2 + 1, 1);
        attributes.push_back({&column, shown});
        place += is_name ? 3 : 1;
    }
    above->addWidget(&st_14, above->rowCount(), 0, 1, 6);
    lay_out({.above = above});

    connect(&rows, &datawindow::enter_pressed, this, [this](int row) {
        if (row == rows.row_count() - 1)
            add();
    });
    connect(&rows, &datawindow::end_passed, this, [this](bool by_tab) {
        // From an empty last row Tab leads on to the save button.
        if (by_tab && !rows.get(rows.row_count() - 1, "sptm").is_blank())
            add();
    });
    connect(&rows, &datawindow::row_entered, this, &w_sptm_temp::show_count);
    rows.installEventFilter(this);
}

void w_sptm_temp::load(const QString &spmc)
{
    name = {directory::product, spmc};
    product.reset();
    product.set(product.add_row(), "spmc", spmc);
    copy_product_attributes(product, 0);
    for (const auto &[column, shown] : attributes)
        shown->setText(product.display(*column, 0));
    rows.retrieve(spmc);
    add();
    show_count();
}

// Whoever scans on after a deletion looks at the goods, and not at the row that has become current.
bool w_sptm_temp::eventFilter(QObject *watched, QEvent *event)
{
    const bool scans = watched == &rows && event->type() == QEvent::KeyPress && rows.current_column().isEmpty()
                       && is_typing(*static_cast<QKeyEvent *>(event));
    if (!scans)
        return list_editor::eventFilter(watched, event);
    if (const int last = rows.row_count() - 1; last >= 0 && rows.get(last, "sptm").is_blank())
        rows.go_to(last, "sptm");
    else
        add();
    return QApplication::sendEvent(QApplication::focusWidget(), event);
}

// The empty row that waits for the next barcode doesn't count.
void w_sptm_temp::show_count()
{
    const int count = rows.row_count();
    st_14.setText(QString("当前共  %1  行条形码").arg(count - (count > 0 && rows.get(count - 1, "sptm").is_blank())));
}

void w_sptm_temp::before_save()
{
    drop_rows_without("sptm");
    for (int row = 0; row < rows.row_count(); ++row) {
        if (!rows.get(row, "id").is_null())
            continue;
        rows.set(row, "spmc", name.now());
        copy_product_attributes(rows, row);
    }
    number_rows();
}

const register_window<w_spmc_modify> directory_registered("w_spmc_modify");
const register_window<w_sptm_temp> registration_registered("w_sptm_temp");

}
