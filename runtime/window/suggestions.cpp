#include "runtime/window/suggestions.h"

#include <QMouseEvent>
#include <QScreen>
#include <QScrollBar>
#include <QWindow>

suggestions::suggestions(QWidget &field) : QListView(&field), field(field)
{
    setObjectName("suggestions");
    setWindowFlags(Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowDoesNotAcceptFocus);
    setAttribute(Qt::WA_ShowWithoutActivating);
    setFocusPolicy(Qt::NoFocus);
    setEditTriggers(NoEditTriggers);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setUniformItemSizes(true);
    setModel(&offered);
    field.installEventFilter(this);
}

// To show the longest text whole.
static int width_for(const QStringList &texts, const QAbstractItemView &list)
{
    // Measuring a whole catalogue would be felt at each key.
    int widest = 0;
    for (const QString &text : texts.mid(0, 300))
        widest = std::max(widest, list.fontMetrics().horizontalAdvance(text));
    return std::min(widest + list.verticalScrollBar()->sizeHint().width() + 24, list.screen()->availableSize().width());
}

void suggestions::offer(const QStringList &texts, const QString &marked)
{
    offered.setStringList(texts);
    if (texts.isEmpty())
        return hide();
    ensurePolished();
    const int rows = std::min(int(texts.size()), most_rows);
    QRect place(field.mapToGlobal(QPoint(0, field.height())),
                QSize(std::max(field.width(), width_for(texts, *this)), rows * sizeHintForRow(0) + 2 * frameWidth()));
    const QRect room = field.screen()->availableGeometry();
    if (place.bottom() > room.bottom())
        place.moveBottom(place.top() - field.height() - 1);
    place.moveRight(std::min(place.right(), room.right()));
    setGeometry(place);
    field.window()->installEventFilter(this);
    if (QWindow *whole = field.window()->windowHandle())
        whole->installEventFilter(this);
    show();
    setCurrentIndex(offered.index(int(texts.indexOf(marked)))); // none, if it isn't listed
}

QString suggestions::step(int rows)
{
    setCurrentIndex(offered.index(std::clamp(currentIndex().row() + rows, 0, offered.rowCount() - 1)));
    return currentIndex().data().toString();
}

bool suggestions::eventFilter(QObject *watched, QEvent *event)
{
    const QEvent::Type type = event->type();
    const bool field_left =
        type == QEvent::Move || type == QEvent::Resize || type == QEvent::Hide || type == QEvent::FocusOut;
    if (field_left && (watched == &field || watched == field.window()))
        hide();
    // On a heading, say, which doesn't take the focus from the field.
    if (type == QEvent::MouseButtonPress && watched->isWindowType()
        && !field.rect().contains(field.mapFromGlobal(static_cast<QMouseEvent *>(event)->globalPosition().toPoint())))
        hide();
    return QListView::eventFilter(watched, event);
}
