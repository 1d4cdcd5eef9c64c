#pragma once
// A tip near the pointer: a plain box, or a balloon that points at it.
#include <QHash>
#include <QWidget>

class uo_tooltip : public QWidget {
    Q_OBJECT
    Q_PROPERTY(QColor il_bkcolor MEMBER il_bkcolor)
    Q_PROPERTY(QColor il_textcolor MEMBER il_textcolor)
public:
    enum tip_style { plain, balloon };

    explicit uo_tooltip(QWidget *owner) : QWidget(owner, Qt::ToolTip) {}

    /// Gives a control its text, in place of the one that it had. A long text is cut.
    void of_create(QWidget &control, QString text);
    /// Shows a control's text for the pointer at this place in it, until the pointer leaves or something is pressed.
    void of_relayevent(const QWidget &control, QPoint pointer);
    QString text() const { return shown; }

    tip_style ii_style = plain;
    QColor il_bkcolor = Qt::white, il_textcolor = Qt::black;

protected:
    bool eventFilter(QObject *control, QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    int tail() const { return ii_style == balloon ? 8 : 0; } // its height
    QPolygon outline() const;

    QHash<const QObject *, QString> texts;
    QString shown;
};
