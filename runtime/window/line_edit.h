#pragma once
#include <QFocusEvent>
#include <QLineEdit>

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
        if (event->reason() != Qt::ActiveWindowFocusReason && event->reason() != Qt::PopupFocusReason)
            emit entered();
    }
};
