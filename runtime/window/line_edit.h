#pragma once
#include <QFocusEvent>
#include <QLineEdit>

/// False where the focus only goes to a dialog, a popup or another window, or comes back from there.
inline bool is_operators_move(const QFocusEvent &event)
{
    return event.reason() != Qt::ActiveWindowFocusReason && event.reason() != Qt::PopupFocusReason;
}

/// A field that tells when the operator came into it; focus that returns from a dialog does not count.
class line_edit : public QLineEdit {
    Q_OBJECT
public:
    using QLineEdit::QLineEdit;

signals:
    void entered();

protected:
    void focusInEvent(QFocusEvent *event) override
    {
        QLineEdit::focusInEvent(event);
        if (is_operators_move(*event))
            emit entered();
    }
};
