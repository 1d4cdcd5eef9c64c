#include "runtime/window/wait.h"

#include <QApplication>
#include <QDeadlineTimer>
#include <QScreen>
#include <QThread>
#include <QWindow>

w_tipsabc::w_tipsabc(const QString &text)
    : QLabel(text, QApplication::activeWindow(), Qt::ToolTip | Qt::FramelessWindowHint)
{
    setObjectName("wait");
    setAttribute(Qt::WA_ShowWithoutActivating);
    setAlignment(Qt::AlignCenter);
    adjustSize();
    const QRect around = parentWidget() ? parentWidget()->frameGeometry() : screen()->availableGeometry();
    move(around.center() - rect().center());
    show();
    QApplication::setOverrideCursor(Qt::WaitCursor);
    // Painted now, since the step that follows keeps the event loop waiting. Before it is exposed nothing would show.
    for (const QDeadlineTimer patience(300); !windowHandle()->isExposed() && !patience.hasExpired();) {
        QThread::msleep(1);
        QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    }
    repaint();
    QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

w_tipsabc::~w_tipsabc() { QApplication::restoreOverrideCursor(); }
