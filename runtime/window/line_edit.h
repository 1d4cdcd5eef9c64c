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
/// What he types next replaces what stands there, or it would join it. So the text stays selected at his first click,
/// and a number at each click until he changes it. Only a plain text takes the cursor from the click that brings him
/// in.
class line_edit : public QLineEdit {
    Q_OBJECT
public:
    explicit line_edit(QWidget *parent = nullptr) : QLineEdit(parent)
    {
        connect(this, &QLineEdit::textEdited, this, [this] { looked_away = false; });
    }

    enum class content { text, name, number };
    content holds = content::name;

    void offer() // to be replaced
    {
        selectAll();
        offered = true;
    }
    /// He looks at something else. If he clicks here again, he replaces what he has typed so far.
    void note_look_away()
    {
        offered |= holds != content::text;
        looked_away = true;
    }
    void text_accepted()
    {
        setModified(false);
        if (holds != content::text && hasFocus())
            offer();
    }

signals:
    void entered();

protected:
    void focusInEvent(QFocusEvent *event) override
    {
        QLineEdit::focusInEvent(event);
        offered |= event->reason() == Qt::MouseFocusReason && holds != content::text;
        if (is_operators_move(*event))
            emit entered();
    }
    // The press has placed the cursor. Dragging still selects a part.
    void mouseReleaseEvent(QMouseEvent *event) override
    {
        QLineEdit::mouseReleaseEvent(event);
        if ((std::exchange(offered, false) || holds == content::number) && !is_typing_on() && !hasSelectedText())
            selectAll();
    }
    void mouseDoubleClickEvent(QMouseEvent *event) override
    {
        QLineEdit::mouseDoubleClickEvent(event);
        if (holds != content::text && !is_typing_on()) // or only the digits before the point would be replaced
            selectAll();
    }

private:
    bool is_typing_on() const { return isModified() && !looked_away; }

    bool offered = false;
    bool looked_away = false; // and has typed nothing since
};
