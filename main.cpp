#include "finance/application.h"

int main(int argc, char **argv)
{
    // On some Wayland desktops no window can raise itself or come back from being minimised: a bill's question would
    // stay unseen.
    constexpr char platform[] = "QT_QPA_PLATFORM";
    const bool avoids_wayland = qEnvironmentVariableIsSet("WAYLAND_DISPLAY") && !qEnvironmentVariableIsSet(platform);
    if (avoids_wayland)
        qputenv(platform, "xcb;wayland");
    finance application(argc, argv);
    if (avoids_wayland)
        qunsetenv(platform); // it is not meant for the programs that open workbooks
    return application.open() ? application.exec() : 1;
}
