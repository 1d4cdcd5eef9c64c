#include "runtime/window/uo_tooltip.h"

#include "runtime/value/format.h"
#include <QEvent>
#include <QPainter>
#include <QPainterPath>
#include <QScreen>

static constexpr int most_bytes = 79, tail_x = 14;

void uo_tooltip::of_create(QWidget &control, QString text)
{
    while (to_gbk(text).size() > most_bytes)
        text.chop(text.back().isLowSurrogate() ? 2 : 1);
    texts.insert(&control, text);
    control.installEventFilter(this);
}

void uo_tooltip::of_relayevent(const QWidget &control, QPoint pointer)
{
    shown = texts.value(&control);
    if (shown.isEmpty())
        return hide();
    ensurePolished();
    resize(fontMetrics().size(Qt::TextSingleLine, shown) + QSize(20, 10 + tail()));
    const QRegion inner(outline());
    setMask(inner + inner.translated(1, 0) + inner.translated(0, 1) + inner.translated(1, 1)); // with the line
    const QPoint below = control.mapToGlobal(pointer) + QPoint(-tail_x, 18);
    const QRect room = control.screen()->availableGeometry();
    move(std::max(room.left(), std::min(below.x(), room.right() - width())),
         below.y() + height() <= room.bottom() ? below.y() : below.y() - height() - 24);
    show();
    update();
}

bool uo_tooltip::eventFilter(QObject *, QEvent *event)
{
    for (const auto ends_tip : {QEvent::Leave, QEvent::Hide, QEvent::MouseButtonPress, QEvent::KeyPress})
        if (event->type() == ends_tip)
            hide();
    return false;
}

QPolygon uo_tooltip::outline() const
{
    const QRect box(0, tail(), width() - 1, height() - 1 - tail());
    if (ii_style == plain)
        return QPolygonF(QRectF(box)).toPolygon();
    QPainterPath body, point;
    body.addRoundedRect(box, 6, 6);
    point.addPolygon(QPolygon({{tail_x, 0}, {tail_x + 10, tail() + 1}, {tail_x, tail() + 1}}));
    return body.united(point).toFillPolygon().toPolygon();
}

void uo_tooltip::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), il_bkcolor);
    painter.setPen(il_bkcolor.darker(150));
    painter.drawPolygon(outline());
    painter.setPen(il_textcolor);
    painter.drawText(rect().adjusted(0, tail(), 0, 0), Qt::AlignCenter | Qt::TextSingleLine, shown);
}
