// What the desktop and Qt need by themselves: an application with an empty window.
#include "first_paint.h"
#include <QWidget>

int main(int argc, char **argv)
{
    QApplication application(argc, argv);
    const first_paint waiting(application);
    QWidget window;
    window.show();
    return application.exec();
}
