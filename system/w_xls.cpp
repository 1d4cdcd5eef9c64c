// The price list, to be given out as a workbook.
#include "forms/list_output.h"
#include "runtime/window/controls.h"
#include "runtime/window/window.h"
#include <QVBoxLayout>

// clang-format off
static const definition prices = grid("w_xls.dw_1", R"(
        SELECT spmc, spbh, sptm, ggxh, spdw, spsj1 FROM product
        WHERE cac_name = :cac_name ORDER BY spmc COLLATE pinyin, id)")
    .column("spmc", "商品名称").width(240)
    .column("spbh", "货号").width(90)
    .column("sptm", "条形码").width(120)
    .column("ggxh", "规格").width(80)
    .column("spdw", "单位").width(60)
    .column("spsj1", "销售价", price_format);
// clang-format on

class w_xls : public window {
public:
    w_xls() : window("商品价目表")
    {
        auto *layout = new QVBoxLayout(this);
        layout->addWidget(title_label(windowTitle()));
        layout->addWidget(&dw_1);
        layout->addLayout(button_row({}, {button("导出 Excel(&E)", [this] { export_to_excel(dw_1, windowTitle()); }),
                                          button("关闭(&C)", [this] { close(); })}));
        dw_1.setFocus();
    }

    void load(const QString &) override { dw_1.retrieve(); }

private:
    datawindow dw_1{prices};
};

static const register_window<w_xls> registered("w_xls");
