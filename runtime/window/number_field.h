#pragma once
#include "runtime/value/number.h"
#include "runtime/window/line_edit.h"
#include "runtime/window/typed_field.h"

/// A field for an amount or a quantity. It can't be left with a text that is no number; Escape then restores the last
/// accepted number.
class number_field : public line_edit, public typed_field {
    Q_OBJECT
public:
    explicit number_field(QWidget *parent = nullptr);

    number value() const;                // null when empty; the last accepted number while the text is not a number
    void set_value(const number &shown); // raises no signal
    bool is_typed() const override { return typed; } // the operator put it there, and no set_value() since
    void count_as_proposed() { typed = false; }      // so that a later proposal may replace it
    bool accept_text() override;

signals:
    /// The operator typed another number and left the field.
    void committed();

protected:
    bool focusNextPrevChild(bool next) override;
    void focusOutEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    bool is_readable() const;
    QString accepted;
    bool typed = false;
};
