#pragma once
#include <QFrame>
#include <QLabel>

/// The steps of buying, selling and storing grain, as pictures with captions. The one under the pointer lights up with
/// a sound, and a line says where that step is done.
class picture_board : public QFrame {
    Q_OBJECT
public:
    picture_board();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    QLabel *lighting_up(const QString &name, const QString &explanation);

    QLabel *st;
};
