#include "support/database.h"
#include <QFile>
#include <csignal>
#include <sqlite3.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

class database : public database_test {
protected:
    void SetUp() override
    {
        database_test::SetUp();
        SQLCA.run_script("CREATE TABLE t (id INTEGER PRIMARY KEY, name TEXT, amount REAL)");
    }
    int rows() { return SQLCA.get("SELECT count(*) FROM t").integer(); }
};

TEST_F(database, keeps_texts_as_typed)
{
    const QString typed[] = {"it's \"50%\" _off_; DROP TABLE t", "𠮷野家 㐂 龘", QString(10000, u'粮'), "3"};
    for (const QString &text : typed) {
        SQLCA.execute("INSERT INTO t (name) VALUES (?)", text);
        EXPECT_EQ(SQLCA.get("SELECT name FROM t WHERE id = ?", SQLCA.last_id()).text(), text);
    }
    EXPECT_EQ(rows(), 4);
}

TEST_F(database, undoes_what_was_not_committed)
{
    QString undone;
    {
        unit_of_work unit;
        unit.on_rollback([&] { undone += "outer"; });
        SQLCA.execute("INSERT INTO t (name) VALUES ('lost')");
        unit_of_work inner;
        inner.on_rollback([&] { undone += "inner "; });
        SQLCA.execute("INSERT INTO t (name) VALUES ('lost too')");
        inner.commit();
    }
    EXPECT_EQ(rows(), 0);
    EXPECT_EQ(undone, "inner outer");
    unit_of_work unit;
    {
        unit_of_work inner;
        SQLCA.execute("INSERT INTO t (name) VALUES ('lost')");
    }
    SQLCA.execute("INSERT INTO t (name) VALUES ('kept')");
    unit.commit();
    EXPECT_EQ(SQLCA.get("SELECT name FROM t").text(), "kept");
}

TEST_F(database, fills_parameters_of_the_application)
{
    SQLCA.fill("set_name", [] { return value("甲"); });
    const auto row = SQLCA.first("SELECT :set_name AS a, ? AS b, :x AS c, :x AS d", 1, "two");
    EXPECT_EQ((*row)["a"].text(), "甲");
    EXPECT_EQ((*row)["b"].integer(), 1);
    EXPECT_EQ((*row)["d"].text(), "two");
    EXPECT_THROW(SQLCA.get("SELECT ?"), database_error);
    EXPECT_THROW(SQLCA.get("SELECT 1", 1), database_error);
}

TEST_F(database, sums_exactly_and_sorts_by_pinyin)
{
    for (const char *name : {"张", "李", "阿", "重庆"})
        SQLCA.execute("INSERT INTO t (name, amount) VALUES (?, 0.1)", name);
    // As doubles, 0.1 + 0.2 is not 0.3, however carefully they are added.
    EXPECT_EQ(SQLCA.get("SELECT sum(amount * id) - 0.3 FROM t WHERE id <= 2").real(), 0);
    EXPECT_EQ(SQLCA.get("SELECT sum(amount) FROM t WHERE id < 0").is_null(), true);
    EXPECT_EQ(
        SQLCA.get("SELECT sum(amount) OVER (ORDER BY id ROWS 1 PRECEDING) FROM t WHERE id > 1 ORDER BY id DESC").real(),
        0.2);
    EXPECT_EQ(SQLCA.get("SELECT group_concat(name, '') FROM (SELECT name FROM t ORDER BY name COLLATE pinyin)").text(),
              "阿重庆李张");
}

TEST_F(database, refuses_files_that_are_none)
{
    QFile broken(file("broken.db"));
    ASSERT_TRUE(broken.open(QIODevice::WriteOnly));
    broken.write(QByteArray(4096, 'x'));
    broken.close();
    EXPECT_THROW(transaction().connect(file("broken.db")), database_error);
    EXPECT_THROW(transaction().connect(file("missing.db")), database_error);
    EXPECT_FALSE(QFile::exists(file("missing.db")));
}

TEST_F(database, keeps_what_a_killed_program_had_committed)
{
    SQLCA.disconnect();
    if (const pid_t program = fork()) {
        int status;
        waitpid(program, &status, 0);
    } else {
        SQLCA.connect(file());
        SQLCA.execute("INSERT INTO t (name) VALUES ('kept')");
        unit_of_work unfinished;
        SQLCA.execute("INSERT INTO t (name) VALUES ('lost')");
        kill(getpid(), SIGKILL);
    }
    SQLCA.connect(file());
    EXPECT_EQ(SQLCA.get("SELECT group_concat(name) FROM t").text(), "kept");
}

TEST_F(database, explains_the_common_failures)
{
    const auto failure = [this](const QString &sql) {
        try {
            transaction other;
            other.connect(file());
            sqlite3_busy_timeout(other.handle(), 10);
            other.run_script(sql + "; INSERT INTO t (name) VALUES (zeroblob(100000))");
        } catch (const database_error &error) {
            return error.text();
        }
        return QString();
    };
    const QString path = SQLCA.path();
    EXPECT_EQ(failure("PRAGMA max_page_count = 3"),
              "磁盘空间已满，请清理磁盘后再试。\n" + path + "\ndatabase or disk is full");
    EXPECT_TRUE(failure("PRAGMA query_only = ON").startsWith("数据库文件是只读的"));
    {
        const unit_of_work mine;
        EXPECT_TRUE(failure("").startsWith("数据库正被其他程序占用"));
    }
    {
        transaction other;
        other.connect(file());
        unit_of_work short_save(other);
        const std::jthread finishes([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(200));
            short_save.commit();
        });
        EXPECT_NO_THROW(unit_of_work()) << "another program's save is waited for";
    }
    SQLCA.run_script("PRAGMA writable_schema = ON; UPDATE sqlite_master SET sql = 'torn'");
    EXPECT_TRUE(failure("").startsWith("数据库文件已损坏"));
}

TEST_F(database, backs_up_over_an_older_copy)
{
    SQLCA.execute("INSERT INTO t (name) VALUES ('kept')");
    SQLCA.back_up(file("copy.db"));
    SQLCA.back_up(file("copy.db"));
    transaction copy;
    copy.connect(file("copy.db"));
    EXPECT_EQ(copy.get("SELECT name FROM t").text(), "kept");
    EXPECT_THROW(SQLCA.back_up(file("no/such/folder.db")), database_error);
    EXPECT_THROW(SQLCA.back_up(SQLCA.path()), database_error) << "onto itself";
}

TEST_F(database, a_backup_stands_at_its_path_at_every_moment)
{
    const QByteArray path = file("copy.db").toUtf8();
    SQLCA.back_up(path);
    std::atomic<bool> was_gone = false;
    const std::jthread watcher([&](std::stop_token done) {
        while (!done.stop_requested() && !was_gone)
            was_gone = access(path, F_OK) != 0;
    });
    for (int round = 0; round < 30; ++round)
        SQLCA.back_up(path);
    EXPECT_FALSE(was_gone) << "a program killed just then leaves none";
}
