#pragma once
#include <QFocusEvent>
#include <QLineEdit>
#include <utility>

/// False where the focus only goes to a dialog, a popup or another window, or comes back from there.
inline bool is_operators_move(const QFocusEvent &event)
{
    return event.reason() != Qt::ActiveWindowFocusReason && event.reason() != Qt::PopupFocusReason;
}

/// A field that tells when the operator came into it; focus that returns from a dialog does not count. The click that
/// brings him there selects the text, as Tab does, and a number is selected until he changes it: what he types next
/// would else join it.
class line_edit : public QLineEdit {
    Q_OBJECT
public:
    using QLineEdit::QLineEdit;

    bool takes_numbers = false;
    void text_accepted()
    {
        setModified(false);
        if (takes_numbers && hasFocus())
            selectAll();
    }

signals:
    void entered();

protected:
    void focusInEvent(QFocusEvent *event) override
    {
        QLineEdit::focusInEvent(event);
        clicked_into = event->reason() == Qt::MouseFocusReason;
        if (is_operators_move(*event))
            emit entered();
    }
    // The press has placed the cursor. Dragging still selects a part.
    void mouseReleaseEvent(QMouseEvent *event) override
    {
        QLineEdit::mouseReleaseEvent(event);
        if ((std::exchange(clicked_into, false) || (takes_numbers && !isModified())) && !hasSelectedText())
            selectAll();
    }

private:
    bool clicked_into = false;
};
