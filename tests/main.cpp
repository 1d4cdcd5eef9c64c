#include "core/session/session.h"
#include "finance/application.h"
#include "support/clock.h"
#include <QSettings>
#include <QTemporaryDir>
#include <gtest/gtest.h>

/// No test inherits the operator, the rights and the day of the one before it.
class session_reset : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo &) override
    {
        gstr_login = {};
        gstr_user = {};
        days_ahead = 0;
    }
};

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
    testing::UnitTest::GetInstance()->listeners().Append(new session_reset);
    return RUN_ALL_TESTS();
}
