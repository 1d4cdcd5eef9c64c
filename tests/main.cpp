#include "finance/application.h"
#include <QSettings>
#include <QTemporaryDir>
#include <gtest/gtest.h>

int main(int argc, char **argv)
{
    // Also while the build asks for the list of tests.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    finance application(argc, argv);
    // Settings of the tests, not of whoever runs them; parallel runs keep out of each other's way.
    const QTemporaryDir settings;
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, settings.path());
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
