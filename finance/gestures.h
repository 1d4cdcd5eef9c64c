#pragma once
// One gesture adds or deletes one row, answers one question, chooses one line of a list, and opens one window. The
// second half of a double click or a held key's repeat would take the next row too, discard the next bill, or hit what
// the first half has opened or uncovered.
#include <QAbstractNativeEventFilter>
#include <QKeyCombination>
#include <QMouseEvent>
#include <QPointer>

class gesture_filter : public QAbstractNativeEventFilter {
public:
    /// Sees every event of the program; true for one that is to be dropped.
    bool only_repeats(QObject *receiver, QEvent *event);

    /// X11 repeats a key as a release and a press at the same time. Qt marks them only if it happens to read both at
    /// once, and an input method loses the time. So they are told here, as they come from the server.
    bool nativeEventFilter(const QByteArray &system, void *message, qintptr *) override;

private:
    bool follows_a_click(const QMouseEvent &click);
    bool is_second_half(const QMouseEvent &click) const;
    bool falls_through(const QMouseEvent &click);

    quint64 clicked_at = 0; // the last click on a button that acts once
    QPointF clicked_spot;
    struct {
        Qt::MouseButton button;
        quint64 at;
        QPointF spot;
    } first = {};
    QPointer<QWidget> clicked_window, open_popup; // at the first half
    QPointer<QWidget> in_front;                   // active then or, once that has closed, the next
    bool closes_windows = false;
    QKeyCombination held;
    quint32 held_code = 0, released_at = 0;
};
