#pragma once
#include "runtime/window/line_edit.h"
#include "runtime/window/suggestions.h"
#include "runtime/window/typed_field.h"
#include <QComboBox>
#include <QStringListModel>

/// A list that also takes typed text, known to it or not. What is typed stays as typed: suggestions
/// stand in the list only, or 小麦 would become 小麦面粉 and the wrong product would be booked.
class drop_down : public QComboBox, public typed_field {
    Q_OBJECT
public:
    explicit drop_down(QWidget *parent = nullptr);

    /// Arrow and page keys then choose only from an empty field on, and leave the name in it alone.
    bool keeps_name = false;

    void set_items(const QStringList &texts); // leaves the text as it is
    QString text() const { return currentText(); }
    QString name() const;               // the text without the blanks that were typed around it
    void set_text(const QString &text); // also one that the list lacks; raises no signal
    bool accept_text() override;
    bool is_typed() const override { return changed; }

    /// Whether suggestions or the whole list are open; Up, Down and Escape are theirs then.
    bool is_offering() const { return matching.isVisible() || view()->isVisible(); }
    void showPopup() override;
    void hidePopup() override;
    void close_suggestions() { matching.hide(); }
    line_edit &input() const { return *static_cast<line_edit *>(lineEdit()); }

signals:
    /// The operator changed the text and left the field, pressed Enter, or picked from the list.
    void committed(const QString &text, bool by_enter);
    /// The operator came into the field; focus that returns from a dialog does not count.
    void entered();

protected:
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void commit(bool by_enter);
    void suggest(const QString &typed);

    suggestions matching{*this};
    QStringListModel items;
    QString last;          // as committed before
    bool changed = false;  // typed or chosen since the operator came in
    bool choosing = false; // with the arrow keys
};
