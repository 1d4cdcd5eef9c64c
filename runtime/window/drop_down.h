#pragma once
#include "runtime/window/line_edit.h"
#include "runtime/window/suggestions.h"
#include "runtime/window/typed_field.h"
#include <QComboBox>
#include <QStringListModel>
#include <optional>

/// The listed text that was typed. A part of one will do if no other has it too.
std::optional<QString> listed_text(const QStringList &listed, const QString &typed);

/// A list that also takes typed text, known to it or not. What is typed stays as typed: suggestions
/// stand in the list only, or 小麦 would become 小麦面粉 and the wrong product would be booked.
class drop_down : public QComboBox, public typed_field {
    Q_OBJECT
public:
    explicit drop_down(QWidget *parent = nullptr);

    /// Arrow and page keys then choose only from an empty field on, and leave the name in it alone.
    bool keeps_name = false;
    /// Takes only what is listed. A click anywhere opens the list.
    bool closed = false;

    void set_items(const QStringList &texts); // leaves the text as it is
    QString text() const { return currentText(); }
    QString name() const;               // the text without the blanks that were typed around it
    void set_text(const QString &text); // also one that the list lacks; raises no signal
    bool accept_text() override;
    bool is_typed() const override { return changed; }

    /// Opens the list, moves through it, or takes the marked line. False for a key that is meant for the field.
    bool use_list(const QKeyEvent &key);
    void showPopup() override;
    void hidePopup() override;
    line_edit &input() const { return *static_cast<line_edit *>(lineEdit()); }

signals:
    /// The operator changed the text and left the field, pressed Enter, or picked from the list.
    void committed(const QString &text, bool by_enter);
    /// The operator came into the field; focus that returns from a dialog does not count.
    void entered();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    bool focusNextPrevChild(bool next) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *) override {} // its first press has opened the list

private:
    bool commit(bool by_enter); // false when it refuses the text
    void suggest(const QString &typed);
    void choose(const QString &name);                                // from the list
    bool is_moved() const { return whole && text() != opened_over; } // to another line of the list
    void close_list(bool by_escape = false);
    void show_name(const QString &name); // to be replaced by what is typed next

    suggestions matching{*this};
    QStringListModel items;
    QString last;          // as committed before
    bool changed = false;  // typed or chosen since the operator came in
    bool choosing = false; // with the arrow keys
    bool whole = false;    // the list was opened, and isn't a suggestion
    QString opened_over;   // the text that stood there then
    QPoint pressed_at;     // on the screen
};
