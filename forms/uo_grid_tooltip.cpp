#include "forms/uo_grid_tooltip.h"

#include <QEvent>

uo_grid_tooltip::uo_grid_tooltip()
{
    setObjectName("tip");
    setTextFormat(Qt::PlainText);
    setAlignment(Qt::AlignCenter);
    setMinimumWidth(220);
    QSizePolicy place(QSizePolicy::Minimum, QSizePolicy::Fixed);
    place.setRetainSizeWhenHidden(true); // or the hint beside it would wrap anew at each line
    setSizePolicy(place);
    hide();
}

void uo_grid_tooltip::tell(QString stock)
{
    setText("库存合计：" + stock.replace('\n', "  "));
    show();
}

bool uo_grid_tooltip::event(QEvent *event)
{
    if (event->type() == QEvent::WindowDeactivate)
        hide();
    return QLabel::event(event);
}
