#include "finance/uo_view_datawindow.h"

#include "core/session/settings.h"
#include "finance/sound.h"
#include <QDir>
#include <QKeyEvent>
#include <QPainter>
#include <QStyledItemDelegate>

namespace {

constexpr int description = Qt::UserRole, symbol = Qt::UserRole + 1, picture = Qt::UserRole + 2,
              position = Qt::UserRole + 3;
constexpr int tile_height = 92, widest_tile = 460;

/// A tile: the picture or the item's character on a ground of its own, the caption, the description below it.
class tile_painter : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &) const override
    {
        return static_cast<const QListWidget *>(option.widget)->gridSize();
    }

    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override
    {
        const auto &view = *static_cast<const uo_view_datawindow *>(option.widget);
        view.style()->drawControl(QStyle::CE_ItemViewItem, &option, painter, &view);

        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        const QRect square(option.rect.left() + 19, option.rect.center().y() - 24, 48, 48);
        painter->setPen(Qt::NoPen);
        painter->setBrush(view.tile);
        painter->drawRoundedRect(square, 4, 4);
        const auto write = [&](const QColor &colour, int pixels, const QRect &where, int flags, const QString &text) {
            QFont font = option.font;
            font.setPixelSize(pixels);
            painter->setFont(font);
            painter->setPen(colour);
            painter->drawText(where, flags, text);
        };
        if (const QIcon shown = index.data(picture).value<QIcon>(); !shown.isNull())
            shown.paint(painter, square);
        else
            write(view.leading, 22, square, Qt::AlignCenter, index.data(symbol).toString());

        const QString below = index.data(description).toString();
        const QRect room(square.right() + 7, option.rect.top(), option.rect.right() - square.right() - 18,
                         option.rect.height());
        const int height = option.fontMetrics.boundingRect(room, Qt::TextWordWrap, below).height();
        QRect text = room.adjusted(0, (room.height() - height - 26) / 2, 0, 0);
        write(option.palette.color(QPalette::Text), 14, text, Qt::AlignTop, index.data().toString());
        text.setTop(text.top() + 26);
        write(view.quiet, 13, text, Qt::AlignTop | Qt::TextWordWrap, below);
        painter->restore();
    }
};

}

uo_view_datawindow::uo_view_datawindow(bool tiles) : tiles(tiles)
{
    setObjectName(tiles ? "tiles" : "headings");
    setMouseTracking(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setUniformItemSizes(true);
    if (tiles) {
        setFlow(LeftToRight);
        setWrapping(true);
        setResizeMode(Adjust);
        setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        setMinimumHeight(4 * tile_height);
        setItemDelegate(new tile_painter(this));
    }
    resting.setSingleShot(true);
    resting.setInterval(tiles ? 0 : 120);
    connect(&resting, &QTimer::timeout, this, [this] {
        if (!viewport()->underMouse())
            return;
        if (this->tiles || pointed_at != currentRow())
            play_hover_sound();
        setCurrentRow(pointed_at);
    });
    connect(this, &QListWidget::itemEntered, this, [this](QListWidgetItem *item) {
        pointed_at = row(item);
        resting.start();
    });
    connect(this, &QListWidget::itemClicked, this,
            [this](QListWidgetItem *item) { emit picked(item->data(position).toInt()); });
}

void uo_view_datawindow::ue_loadmenu(const std::vector<menu_item> &items)
{
    clear();
    const QDir pictures(settings::picture_folder());
    for (const menu_item &item : items) {
        if (!item.visible)
            continue;
        auto *shown = new QListWidgetItem(item.caption, this);
        shown->setData(position, int(&item - items.data()));
        shown->setData(symbol, QString(item.symbol));
        if (*item.picture)
            shown->setData(picture, QIcon(QPixmap(pictures.filePath(item.picture))));
        shown->setData(description, QString(item.description));
    }
    setCurrentRow(0);
}

void uo_view_datawindow::keyPressEvent(QKeyEvent *event)
{
    switch (event->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Space:
        if (currentRow() >= 0)
            emit picked(currentItem()->data(position).toInt());
        break;
    default:
        QListWidget::keyPressEvent(event);
    }
}

void uo_view_datawindow::resizeEvent(QResizeEvent *event)
{
    if (tiles)
        setGridSize({std::min((viewport()->width() - 1) / 2, widest_tile), tile_height});
    QListWidget::resizeEvent(event);
}
