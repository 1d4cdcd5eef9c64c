#pragma once
// Random keys, clicks and sizes, weighted so that bills get filled in and saved now and then.
#include <QRandomGenerator>
#include <QWidget>

class hands {
public:
    explicit hands(quint32 seed) : dice(seed) {}

    /// Does one thing to a window, dialog or popup, and logs it to the standard output first.
    void act_on(QWidget &front);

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
    void click(QWidget &front);
    QString word_for(const QWidget *field);

    QRandomGenerator dice;
};

void trace(const QWidget &front, const QString &action);
