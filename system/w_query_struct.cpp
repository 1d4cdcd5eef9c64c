// Applies a recipe to the open production bill: its raw materials for the quantity produced, and the product itself.
#include "core/directories/catalogue.h"
#include "forms/bill_window.h"
#include "forms/choices.h"
#include "runtime/window/controls.h"
#include "runtime/window/keys.h"
#include <QApplication>
#include <QKeyEvent>

namespace {

// clang-format off
const definition recipes = grid("dw_spmc_struct_query", R"(
        SELECT DISTINCT spmcfl FROM recipe_line WHERE cac_name = :cac_name ORDER BY spmcfl COLLATE pinyin)")
    .column("spmcfl", "成品名称");

const definition materials = grid("w_query_struct.dw_1", R"(
        SELECT spmc, sl, spdw, spjj, spbh, ggxh, splb, spys, sptm FROM recipe_line
        WHERE spmcfl = :spmcfl AND cac_name = :cac_name ORDER BY idbh, id)")
    .column("spmc", "原材料名称").width(240)
    .column("sl", "单位用量", quantity_format)
    .column("spdw", "单位").width(56)
    .column("spjj", "进货价", price_format).cost()
    .column("spbh", "货号").width(76)
    .column("ggxh", "规格").width(64)
    .column("splb", "分类").width(76);
// clang-format on

class w_query_struct : public QDialog {
public:
    explicit w_query_struct(const QString &);

private:
    void keyPressEvent(QKeyEvent *event) override;
    void apply();
    void issue(const bill_line &line, int material) const;

    drop_down ddlb_1;
    number_field sle_1;
    datawindow dw_1{materials};
};

const register_dialog<w_query_struct> registered("w_query_struct");

w_query_struct::w_query_struct(const QString &) : QDialog(QApplication::activeWindow())
{
    setObjectName("w_query_struct");
    setWindowTitle("按配料表领料");
    ddlb_1.setMinimumWidth(300);
    sle_1.setFixedWidth(110);
    dw_1.setFocusPolicy(Qt::NoFocus);
    auto *all = new QVBoxLayout(this);
    all->setSpacing(12);
    all->addLayout(
        button_row({label_of(&ddlb_1, "成品名称(&N)"), &ddlb_1, label_of(&sle_1, "生产数量(&L)"), &sle_1}, {}));
    all->addWidget(&dw_1, 1);
    const QStringList names = names_in("dw_spmc_struct_query", "spmcfl");
    ddlb_1.set_items(names);
    all->addWidget(new hint_line(names.isEmpty() ? "提示：还没有配料表，请先在“生产加工配料表”中填写。"
                                                 : "提示：选择成品并填写生产数量，原材料按用量算出后加入单据。"));
    all->addLayout(
        button_row({}, {main_button("加入单据(&S)", [this] { apply(); }), button("关闭(&C)", [this] { reject(); })}));
    connect(&ddlb_1, &QComboBox::currentTextChanged, this, [this](const QString &spmcfl) { dw_1.retrieve(spmcfl); });
    ddlb_1.setFocus();
    resize(sizeHint()); // a dialog would otherwise keep to two thirds of the screen
}

// Enter leads from the product to its quantity, and applies there.
void w_query_struct::keyPressEvent(QKeyEvent *event)
{
    if (!is_enter(*event))
        QDialog::keyPressEvent(event);
    else if (sle_1.hasFocus())
        apply();
    else
        focusNextChild();
}

void w_query_struct::issue(const bill_line &line, int material) const
{
    enter_value(line, "spmc", dw_1.get(material, "spmc")); // so that the line follows the catalogue
    for (const char *column : {"splb", "spbh", "spys", "sptm", "ggxh"})
        if (const value own = as_on_a_line(dw_1.get(material, column)); own.text() != "--")
            line.set(column, own); // else the catalogue's stays
    line.set("spjj", dw_1.get(material, "spjj"));
    line.set("ggdw", dw_1.get(material, "spdw"));
    enter_value(line, "jhsl", stored(dw_1.num(material, "sl") * sle_1.value()));
}

bill_line appended(bill_window &bill, size_t grid)
{
    const int row = add_line(bill.kind.lines[grid], bill.lines(grid));
    bill.lines(grid).go_to(row, "spmc");
    return bill.line(grid, row);
}

void w_query_struct::apply()
{
    if (!take_typed(*this))
        return;
    auto *bill = dynamic_cast<bill_window *>(find_window("w_production_bill"));
    if (!bill)
        return message_box("提示", "请先打开生产加工单!");
    for (int material = 0, count = dw_1.retrieve(ddlb_1.text()); material < count; ++material)
        issue(appended(*bill, 0), material);
    const bill_line finished = appended(*bill, 1);
    enter_value(finished, "spmc", ddlb_1.text());
    enter_value(finished, "jhsl", sle_1.value());
    bill->lines_changed();
    accept();
}

}
