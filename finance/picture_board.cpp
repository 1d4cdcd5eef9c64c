#include "finance/picture_board.h"

#include "finance/sound.h"
#include <QEvent>
#include <QGridLayout>
#include <QIcon>

namespace {

struct step {
    const char *picture_name, *caption_name, *picture, *caption, *explanation;
};

constexpr int steps_in_a_flow = 4;
// clang-format off
constexpr step steps[] = {
    {"p_1",  "t_1",  "truck",    "进货", "在“进货管理”中开采购进货单。"},
    {"p_2",  "t_2",  "barn",     "入库", "进货单保存后即计入库存，见“库存查询”。"},
    {"p_3",  "t_3",  "ledger",   "应付", "没有付清的进货款计入应付款，见“应付款查询”。"},
    {"p_4",  "t_4",  "money",    "付款", "在“现金支出”中支付欠款。"},
    {"p_5",  "t_5",  "sack",     "销售", "在“销售管理”中开商品销售单。"},
    {"p_6",  "t_6",  "truck",    "出库", "销售单保存后即减少库存，见“库存查询”。"},
    {"p_7",  "t_7",  "ledger",   "应收", "没有收齐的销售款计入应收款，见“应收款查询”。"},
    {"p_8",  "t_8",  "money",    "收款", "在“现金收入”中收回欠款。"},
    {"p_9",  "t_10", "wheat",    "代储", "在“代储兑换”中登记农户存入的粮食。"},
    {"p_10", "t_11", "mill",     "加工", "在“生产加工”中领取原粮、成品入库。"},
    {"p_11", "t_14", "exchange", "兑换", "在“代储兑换”中用存粮兑换成品。"},
    {"p_14", "t_15", "money",    "收购", "在“代储收购”中买下农户的存粮。"}};
// clang-format on

}

picture_board::picture_board() : st(new QLabel)
{
    st->setObjectName("quiet");
    QLabel *title = lighting_up("t_16", "把鼠标指向一个步骤，查看在哪里办理。");
    title->setText("业务流程");
    auto *heading = new QHBoxLayout;
    heading->addWidget(title);
    heading->addWidget(st, 1);

    auto *flows = new QGridLayout;
    flows->setSpacing(0);
    int column = 0;
    for (const step &each : steps) {
        if (const auto before = &each - steps; before % steps_in_a_flow)
            flows->addWidget(new QLabel("›"), 0, column++);
        else if (before)
            flows->setColumnStretch(column++, 1);
        QLabel *picture = lighting_up(each.picture_name, each.explanation);
        picture->setPixmap(QIcon(QString(":/board/%1.svg").arg(each.picture)).pixmap(32));
        QLabel *caption = lighting_up(each.caption_name, each.explanation);
        caption->setText(each.caption);
        flows->addWidget(picture, 0, column);
        flows->addWidget(caption, 1, column++);
    }
    auto *rows = new QVBoxLayout(this);
    rows->setContentsMargins(12, 8, 12, 8);
    rows->setSpacing(4);
    rows->addLayout(heading);
    rows->addLayout(flows);
}

QLabel *picture_board::lighting_up(const QString &name, const QString &explanation)
{
    auto *made = new QLabel;
    made->setObjectName(name);
    made->setProperty("step", true); // the style sheet frames it under the pointer
    made->setAccessibleDescription(explanation);
    made->setAlignment(Qt::AlignCenter);
    made->installEventFilter(this);
    return made;
}

bool picture_board::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Enter) {
        st->setText(static_cast<QWidget *>(watched)->accessibleDescription());
        play_hover_sound();
    } else if (event->type() == QEvent::Leave) {
        st->clear();
    }
    return false;
}
