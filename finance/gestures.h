#pragma once
// One gesture deletes one row and answers one question. The second half of a double click or a held key's repeat would
// take the next row too, or discard the next bill.
#include <QAbstractNativeEventFilter>
#include <QKeyCombination>
#include <QMouseEvent>
#include <QPointer>
#include <QWindow>
#include <optional>

class gesture_filter : public QAbstractNativeEventFilter {
public:
    /// Sees every event of the program; true for one that is to be dropped.
    bool only_repeats(QObject *receiver, QEvent *event);

    /// X11 repeats a key as a release and a press at the same time. Qt marks them only if it happens to read both at
    /// once, and an input method loses the time. So they are told here, as they come from the server.
    bool nativeEventFilter(const QByteArray &system, void *message, qintptr *) override;

private:
    struct past_click {
        quint64 time = 0;
        QPointF place;
        bool is_followed_by(const QMouseEvent &click, int slip) const;
    };
    bool falls_through(QWindow &window, const QMouseEvent &click);

    past_click answered;               // the last that deleted or answered something
    std::optional<past_click> in_list; // the last one, if it was in a list, a menu or the calendar,
    QPointer<QWindow> list;            // and that
    QKeyCombination held;
    quint32 held_code = 0, released_at = 0;
};
