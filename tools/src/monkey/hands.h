#pragma once
// Random keys, clicks and sizes. They alone seldom complete a bill, so the hands can also mean to save one.
#include <QAbstractButton>
#include <QPointer>
#include <QRandomGenerator>
#include <QWidget>

class hands {
public:
    explicit hands(quint32 seed) : dice(seed) {}

    /// Does one thing to a window, dialog or popup, and logs it to the standard output first.
    void act_on(QWidget &front);
    /// The same on the way to a save: adds a row, fills the fields that Enter leads to, saves, and says yes.
    void work_on(QWidget &front);

    int below(qsizetype limit) { return dice.bounded(int(limit)); }
    bool one_in(int times) { return below(times) == 0; }
    template<class T>
    T any_of(const QList<T> &all)
    {
        return all.isEmpty() ? T() : all[below(all.size())];
    }

private:
    void press(QWidget &front, QKeyCombination keys);
    void press_any_key(QWidget &front);
    void press_a_letter_of(QWidget &front);
    void type_a_word(QWidget &front);
    bool type(QWidget &front, const QString &word);
    void fill_field(QWidget &front, QWidget &field);
    void click(QWidget &front);
    QString fitting_word(const QWidget *field);
    QString any_word(const QWidget *field);

    QRandomGenerator dice;
    QPointer<QWidget> row_added_in;
};

/// The widget itself or the nearest of its parents that is a W; null if none is.
template<class W>
const W *around(const QWidget *inner)
{
    while (inner && !qobject_cast<const W *>(inner))
        inner = inner->parentWidget();
    return static_cast<const W *>(inner);
}

/// Null in a window that shows none.
QAbstractButton *save_button_of(QWidget &shown);

void trace(const QWidget &front, const QString &action);
