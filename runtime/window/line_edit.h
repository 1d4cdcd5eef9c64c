#pragma once
#include <QFocusEvent>
#include <QLineEdit>
#include <utility>

/// False where the focus only goes to a dialog, a popup or another window, or comes back from there.
inline bool is_operators_move(const QFocusEvent &event)
{
    return event.reason() != Qt::ActiveWindowFocusReason && event.reason() != Qt::PopupFocusReason;
}

/// A field that tells when the operator came into it; focus that returns from a dialog does not count.
/// What is typed next replaces a name or a number, also after a click on it, or it would join what stands there. Once
/// more clicked, a name can be corrected; a number only once it was changed.
class line_edit : public QLineEdit {
    Q_OBJECT
public:
    using QLineEdit::QLineEdit;

    enum class content { text, name, number };
    content holds = content::name;

    void offer()
    {
        selectAll();
        offered = true;
    }
    void text_accepted()
    {
        setModified(false);
        if (holds == content::number && hasFocus())
            offer();
    }

signals:
    void entered();

protected:
    void focusInEvent(QFocusEvent *event) override
    {
        QLineEdit::focusInEvent(event);
        offered |= event->reason() == Qt::MouseFocusReason;
        if (is_operators_move(*event))
            emit entered();
    }
    // The press has placed the cursor. Dragging still selects a part.
    void mouseReleaseEvent(QMouseEvent *event) override
    {
        QLineEdit::mouseReleaseEvent(event);
        const bool stays_offered = std::exchange(offered, false) ? holds != content::text : holds == content::number;
        if (stays_offered && !isModified() && !hasSelectedText())
            selectAll();
    }

private:
    bool offered = false;
};
