#pragma once
#include <QListView>
#include <QStringListModel>

/// Texts that are offered below a field: those that match what the operator types, or all. The list never takes the
/// keyboard: an input method would lose the next letter to it.
class suggestions : public QListView {
    Q_OBJECT
public:
    explicit suggestions(QWidget &field);
    static constexpr int most_rows = 10;

    void offer(const QStringList &texts, const QString &marked = {}); // an empty list closes it
    QString step(int rows); // marks the text so many rows further down, and returns it

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QWidget &field;
    QStringListModel offered;
};
