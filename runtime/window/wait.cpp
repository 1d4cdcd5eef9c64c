#include "runtime/window/wait.h"

#include <QApplication>
#include <QScreen>

w_tipsabc::w_tipsabc(const QString &text)
    : QLabel(text, QApplication::activeWindow(), Qt::Tool | Qt::FramelessWindowHint)
{
    setObjectName("wait");
    setAttribute(Qt::WA_ShowWithoutActivating);
    setAlignment(Qt::AlignCenter);
    adjustSize();
    const QRect around = parentWidget() ? parentWidget()->frameGeometry() : screen()->availableGeometry();
    move(around.center() - rect().center());
    show();
    QApplication::setOverrideCursor(Qt::WaitCursor);
    // Painted now: the step that follows keeps the event loop waiting.
    QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

w_tipsabc::~w_tipsabc() { QApplication::restoreOverrideCursor(); }
