// From the start of the process to the login window on the screen, beside an empty window of Qt.
#include "bench/measure.h"
#include "bench/start/first_paint.h"
#include "core/schema/schema.h"
#include "finance/application.h"
#include "runtime/database/transaction.h"
#include <QFileInfo>
#include <QProcess>
#include <QSettings>
#include <QTemporaryDir>

// These defaults belong to the whole process and count for the QSettings objects made afterwards,
// so this has to run before a setting is read.
static void use_settings_in(const QString &folder)
{
    QSettings::setDefaultFormat(QSettings::IniFormat);
    QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, folder);
}

// The child prints the steady clock at its first paint, and the reading taken here before its
// start is subtracted. That needs a clock with one origin for both processes, as on Linux. A start
// at 5,000,000,000 and a printed 5,250,000,000 give 250 milliseconds.
static double milliseconds_to_paint(const QString &program, const QStringList &arguments)
{
    const qint64 started = nanoseconds();
    QProcess process;
    process.start(program, arguments);
    process.waitForFinished();
    return double(process.readAllStandardOutput().toLongLong() - started) / 1e6;
}

// Plays two parts: without an argument it measures, and with a folder as argument it is the login
// program being measured, which ends inside first_paint.
int main(int argc, char **argv)
{
    if (argc > 1)
        use_settings_in(argv[1]);
    finance application(argc, argv);
    if (argc > 1) {
        const first_paint waiting(application);
        return application.open() ? application.exec() : 1;
    }

    const QTemporaryDir folder;
    use_settings_in(folder.path());
    QSettings().setValue("database/path", folder.filePath("granaria.db"));
    // Writes the path to disk now, since the child processes read it from the file.
    QSettings().sync();
    create_database(folder.filePath("granaria.db"));
    open_database();
    SQLCA.disconnect();

    const QString itself = application.applicationFilePath(), beside = QFileInfo(itself).path() + "/empty_window";
    std::vector<double> empty, login;
    // The two programs take turns, so that a slow spell of the machine falls on both. The median
    // of 20 times is the one at index 10 after sorting.
    for (int run = 0; run < 20; ++run) {
        empty.push_back(milliseconds_to_paint(beside, {}));
        login.push_back(milliseconds_to_paint(itself, {folder.path()}));
    }
    print_result("start_empty_window", median(empty), "ms");
    print_result("start_login", median(login), "ms");
    print_result("start_difference", median(login) - median(empty), "ms");
}
