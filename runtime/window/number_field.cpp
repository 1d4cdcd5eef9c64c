#include "runtime/window/number_field.h"

#include "runtime/value/typed_number.h"
#include "runtime/window/keys.h"

number_field::number_field(QWidget *parent) : line_edit(parent)
{
    setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    holds = content::number;
    connect(this, &line_edit::entered, this, &line_edit::offer);
}

bool number_field::is_readable() const { return text().trimmed().isEmpty() || !typed_number(text()).is_null(); }

number number_field::value() const { return typed_number(is_readable() ? text() : accepted); }

void number_field::set_value(const number &shown)
{
    accepted = shown.text();
    setText(accepted);
    typed = false;
}

bool number_field::accept_text()
{
    if (!is_readable()) {
        refuse(*this, no_number(text()));
        return false;
    }
    if (hasFocus() || text() != accepted)
        withdraw_refusal(*this);
    typed |= isModified();
    text_accepted();
    if (std::exchange(accepted, text()) != text())
        emit committed();
    return true;
}

bool number_field::focusNextPrevChild(bool next) { return !accept_text() || line_edit::focusNextPrevChild(next); }

void number_field::focusOutEvent(QFocusEvent *event)
{
    line_edit::focusOutEvent(event);
    if (is_operators_move(*event))
        accept_text();
}

void number_field::keyPressEvent(QKeyEvent *event)
{
    if (is_enter(*event) && !accept_text())
        return;
    if (event->key() != Qt::Key_Escape || is_readable())
        return line_edit::keyPressEvent(event);
    setText(accepted);
    selectAll();
    withdraw_refusal(*this);
}
