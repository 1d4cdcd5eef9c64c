#include "core/application.h"
#include <QApplication>
#include <gtest/gtest.h>

int main(int argc, char **argv)
{
    // Also while the build asks for the list of tests.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    prepare_application(application);
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
