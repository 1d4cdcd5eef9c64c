// Which file is taken as the books, how it is upgraded, and how it is backed up.
#include "core/schema/back_up_books.h"
#include "core/session/settings.h"
#include "support/account_set.h"
#include <QDir>
#include <QFileInfo>
#include <sys/wait.h>
#include <unistd.h>

namespace {

class database_file : public account_set_test {
protected:
    static QByteArray bytes_of(const QString &path)
    {
        QFile read(path);
        return read.open(QIODevice::ReadOnly) ? read.readAll() : QByteArray("missing");
    }
    static int lines() { return SQLCA.get("SELECT count(*) FROM bill_line").integer(); }
};

TEST_F(database_file, a_file_that_is_not_ours_is_refused_and_left_alone)
{
    {
        transaction other;
        other.connect(file("other.db"), true);
        other.run_script("PRAGMA journal_mode = DELETE; CREATE VIEW theirs AS SELECT 1");
    }
    ASSERT_TRUE(QFile(file("cut.db")).open(QIODevice::WriteOnly));
    for (const QString &path : {file("other.db"), file("cut.db"), file("missing.db"), QString(), QString(":memory:")}) {
        const QByteArray before = bytes_of(path);
        QSettings().setValue("database/path", path);
        EXPECT_THROW(open_database(), database_error) << path.toStdString();
        EXPECT_EQ(bytes_of(path), before);
    }
}

TEST_F(database_file, a_path_may_hold_a_comma)
{
    create_database(file("a,b.db"));
    QSettings().setValue("database/path", file("a,b.db").split(',')); // as the unquoted line is read
    open_database();
    EXPECT_EQ(QFileInfo(SQLCA.path()).fileName(), "a,b.db");
}

TEST_F(database_file, a_path_may_begin_at_the_home_folder)
{
    for (const auto &[key, path] : {std::pair{"database/path", &settings::database_path},
                                    {"backup/path", &settings::backup_path},
                                    {"panel/pictures", &settings::picture_folder},
                                    {"panel/sound", &settings::sound_path}}) {
        QSettings().setValue(key, "~/a/~/b");
        EXPECT_EQ(path(), QDir::homePath() + "/a/~/b") << key;
    }
}

TEST_F(database_file, books_of_the_first_release_keep_their_bills_and_their_worth)
{
    const char *worth = "SELECT sum(lot_value(sl, NULL, spmc, mdmc)) FROM stock_on_hand WHERE cac_name = :cac_name";
    only_one_set();
    const QString set = gs_cac_name;
    create_database(file("old.db"));
    QSettings().setValue("database/path", file("old.db"));
    open_database(schema_upgrades().first(1));
    gs_cac_name = set;
    add_samples();
    const std::pair before{lines(), SQLCA.get(worth).real()};
    ASSERT_GT(before.second, 0);
    open_database();
    gs_cac_name = set;
    EXPECT_EQ(std::pair(lines(), SQLCA.get(worth).real()), before);
}

TEST_F(database_file, an_upgrade_that_rebuilds_the_headers_keeps_the_lines)
{
    add_samples();
    const int before = lines();
    QString table = SQLCA.get("SELECT sql FROM sqlite_master WHERE name = 'bill'").text();
    const QString rebuild = table.replace("TABLE bill", "TABLE rebuilt")
                            + "; INSERT INTO rebuilt SELECT * FROM bill; DROP TABLE bill; "
                              "ALTER TABLE rebuilt RENAME TO bill";
    EXPECT_THROW(open_database(schema_upgrades() << "DELETE FROM bill"), database_error) << "it would orphan them";
    open_database(schema_upgrades() << rebuild);
    EXPECT_EQ(lines(), before);
    SQLCA.execute("DELETE FROM bill");
    EXPECT_EQ(lines(), 0) << "foreign keys are on again";
    EXPECT_THROW(open_database(), database_error) << "the file is newer than this program";
}

TEST_F(database_file, only_sound_books_replace_a_backup)
{
    const QString backup = file("backup/copy.db");
    back_up_books(backup);
    const QByteArray first = bytes_of(backup);
    add_samples();
    back_up_books(backup);
    const QByteArray good = bytes_of(backup);
    EXPECT_EQ(bytes_of(backup + ".previous"), first);
    for (const QString &path : {file(), backup})
        EXPECT_FALSE(QFile::permissions(path) & (QFile::ReadGroup | QFile::ReadOther));

    damage_table("payable");
    create_database(file("new.db"));
    for (const QString &path : {file(), file("new.db")}) {
        QSettings().setValue("database/path", path);
        open_database();
        EXPECT_THROW(back_up_books(backup), database_error) << path.toStdString();
        EXPECT_TRUE(bytes_of(backup) == good);
        EXPECT_FALSE(QFile::exists(backup + ".part"));
    }
}

/// Starts another program that backs up a few times; it ends with 0 if all of them succeeded.
pid_t start_backups(const QString &path)
{
    if (const pid_t started = fork())
        return started;
    try {
        open_database();
        for (int round = 0; round < 3; ++round)
            back_up_books(path);
    } catch (...) {
        _exit(1);
    }
    _exit(0);
}

TEST_F(database_file, programs_that_back_up_at_once_take_turns)
{
    add_samples();
    const int held = lines();
    const QString backup = file("backup/copy.db");
    SQLCA.disconnect(); // a connection must not cross a fork
    for (const pid_t program : {start_backups(backup), start_backups(backup), start_backups(backup)}) {
        int status = -1;
        waitpid(program, &status, 0);
        EXPECT_EQ(status, 0);
    }
    open_database();
    EXPECT_EQ(QDir(file("backup")).entryList(QDir::Files), QStringList({"copy.db", "copy.db.previous"}));
    transaction copy;
    copy.connect(backup);
    EXPECT_EQ(copy.get("SELECT count(*) FROM bill_line").integer(), held);
}

}
