// Visits the registered windows with random input, through the real event loop and with real dialogs, and checks
// the books after each visit: monkey SEED STEPS. It writes each step before it takes it, and at the end how often
// each window saved. Every other visit is an errand: it goes to a window that saves, and works towards that.
#include "core/bills/bill_kind.h"
#include "core/bills/save_bill.h"
#include "finance/application.h"
#include "monkey/books.h"
#include "monkey/hands.h"
#include "new_company.h"
#include "print/job.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/window.h"
#include "support/samples.h"
#include <QAbstractEventDispatcher>
#include <QDir>
#include <QLoggingCategory>
#include <QPrinter>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <numeric>

namespace {

constexpr int steps_of_a_visit = 100, steps_after_a_save = 10, most_open_windows = 3;

// The samples leave some postings out.
void open_fresh_books()
{
    static int opened = 0;
    const QString folder = QString("books%1").arg(++opened);
    QDir().mkdir(folder);
    SQLCA.disconnect();
    open_new_company(QDir::current().filePath(folder));
    add_samples();
    unit_of_work unit;
    for (const QString &bh : SQLCA.get("SELECT group_concat(bh) FROM bill WHERE bh NOT LIKE '期初%'").text().split(','))
        post_bill(bh);
    unit.commit();
    watch_writes();
}

class monkey {
public:
    monkey(quint32 seed, int steps) : random(seed), steps_left(steps) { find_saving_windows(); }
    void step();
    void finish();
    std::function<void(int findings)> finished;

private:
    void find_saving_windows();
    void begin_visit();
    QString next_window();
    void count_save(const QWidget *front);
    void read(const QMessageBox &box);
    void found(const QString &what);
    QString any_row(const QString &query, const value &argument);
    QString parameter_for(const QString &name);

    hands random;
    int steps_left, visit_left = 0;
    bool errand_is_next = false, on_errand = false;
    QStringList to_visit, errands;
    QString last_window;
    QMap<QString, int> saves; // by window
    QSet<QString> findings;
};

void monkey::found(const QString &what)
{
    if (!findings.contains(what))
        printf("FOUND %s\n", qPrintable(what));
    findings.insert(what);
}

void monkey::read(const QMessageBox &box)
{
    // Nothing here locks the database or fills the disk. Reasons in Chinese are the program's own refusals.
    const bool in_english = box.informativeText().contains(QRegularExpression("[a-z]{4}"));
    if (box.text() == "操作没有完成!" || (box.text().contains("失败") && in_english))
        found(box.text() + ' ' + box.informativeText());
}

QString monkey::any_row(const QString &query, const value &argument)
{
    const int count = SQLCA.get("SELECT count(*) FROM (" + query + ")", argument).integer();
    return count ? SQLCA.get(query + " LIMIT 1 OFFSET ?", argument, random.below(count)).text() : QString();
}

// Detail windows get theirs from the lists that open them at a double click.
QString monkey::parameter_for(const QString &name)
{
    const QString bills = "SELECT bh FROM bill WHERE cac_name = :cac_name AND bh NOT LIKE '期初%' AND types LIKE ?";
    for (const bill_kind *kind : registered_kinds())
        if (name == kind->edit_window && (name != kind->new_window || random.one_in(2)))
            return any_row(bills, kind->types);
    return name.endsWith("_modify") ? any_row(bills, "%") : QString();
}

void monkey::find_saving_windows()
{
    dialog_answerer = [](QDialog &) { return int(QMessageBox::No); };
    for (const QString &name : registered_windows()) {
        window *shown = open_window(name, parameter_for(name));
        if (shown && save_button_of(*shown))
            saves[name] = 0;
        delete shown;
    }
    dialog_answerer = nullptr;
}

QString monkey::next_window()
{
    on_errand = std::exchange(errand_is_next, !errand_is_next);
    QStringList &left = on_errand ? errands : to_visit;
    if (left.isEmpty())
        left = on_errand ? saves.keys() : registered_windows() + registered_dialogs();
    return left.takeAt(random.below(left.size()));
}

// What was written since the last step is the work of the window that had the input, or whose dialog had.
void monkey::count_save(const QWidget *front)
{
    if (take_writes()) {
        printf("%s has saved\n", qPrintable(last_window));
        ++saves[last_window];
        if (std::exchange(on_errand, false))
            visit_left = std::min(visit_left, steps_after_a_save);
    }
    if (const window *owner = around<window>(front))
        last_window = owner->class_name();
}

void monkey::begin_visit()
{
    for (const QString &wrong : disagreements())
        found(wrong);
    QList<window *> open = open_windows();
    open.removeAll(window::frame);
    const bool wiped = SQLCA.get("SELECT count(*) FROM bill_line").integer() == 0; // the set was initialised or deleted
    if (open.size() >= (wiped ? 1 : most_open_windows)) {
        window *surplus = random.any_of(open);
        trace(*surplus, "close button");
        surplus->close();
        return;
    }
    if (wiped)
        open_fresh_books();
    // The login and the list of account sets may have changed who works where.
    if (open.isEmpty() || gs_cac_name.isEmpty()) {
        log_in_as_administrator();
        if (random.one_in(3))
            gstr_user.flags[size_t(right::hide_cost_prices)] = "Y";
    }
    if (!find_window("w_main"))
        open_window("w_main");
    const QString name = next_window(), parameter = parameter_for(name);
    printf("%s %s %s\n", on_errand ? "errand" : "open", qPrintable(name), qPrintable(parameter));
    visit_left = steps_of_a_visit;
    if (registered_dialogs().contains(name))
        open_dialog(name, parameter);
    else if (!open_window(name, parameter))
        on_errand = false;
    QApplication::processEvents(); // or the next step would go to the window before
}

// There is no window manager that would activate the next window when one closes.
QWidget *front_window()
{
    if (QWidget *popup = QApplication::activePopupWidget())
        return popup;
    QWidget *front = QApplication::activeModalWidget();
    if (auto *active = qobject_cast<window *>(QApplication::activeWindow()); !front && active && active->isVisible())
        front = active;
    for (window *each : open_windows())
        if (!front && each != window::frame)
            front = each;
    if (front && QGuiApplication::focusWindow() != front->windowHandle()) {
        front->activateWindow();
        QApplication::processEvents();
    }
    return front;
}

void monkey::step()
{
    if (steps_left-- == 0)
        return finish();
    QWidget *front = front_window();
    if (SQLCA.in_unit_of_work())
        found("the operator is waited for inside a unit of work");
    if (const auto *box = qobject_cast<QMessageBox *>(front))
        read(*box);
    count_save(front);
    if (!front || (--visit_left < 0 && qobject_cast<window *>(front)))
        begin_visit();
    else if (on_errand && visit_left >= 0)
        random.work_on(*front);
    else
        random.act_on(*front);
}

void monkey::finish()
{
    for (const QString &wrong : disagreements())
        found(wrong);
    for (const auto &[name, count] : saves.asKeyValueRange())
        printf("SAVES %s %d\n", qPrintable(name), count);
    printf("%d findings; %d saves; %d bills in the books\n", int(findings.size()),
           std::accumulate(saves.begin(), saves.end(), 0), SQLCA.get("SELECT count(*) FROM bill").integer());
    finished(int(findings.size()));
}

}

int main(int argc, char **argv)
{
    if (argc != 3)
        qFatal("usage: monkey SEED STEPS");
    setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
    QLoggingCategory::setFilterRules("default.warning=false"); // what the offscreen platform can't do
    // Whatever the program writes lands here: backups, exports, help pages, what it prints.
    QTemporaryDir home;
    QDir::setCurrent(home.path());
    for (const char *folder : {"HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR"})
        qputenv(folder, home.path().toLocal8Bit());
    qputenv("QT_QPA_PLATFORM", "offscreen"); // which also starts no browser or spreadsheet
    printer_stand_in = [&](QPrinter &printer) { printer.setOutputFileName(home.filePath("printed.pdf")); };

    finance application(argc, argv);
    application.setQuitOnLastWindowClosed(false);
    open_fresh_books();

    monkey tester(QString(argv[1]).toUInt(), QString(argv[2]).toInt());
    tester.finished = [&](int findings) {
        home.remove();
        fflush(nullptr);
        std::quick_exit(findings > 0); // dialogs may still be running
    };
    // A step comes whenever an event loop would wait for the operator, also that of a dialog which a step opened.
    bool step_is_due = false;
    QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, [&] {
        if (!std::exchange(step_is_due, true))
            QTimer::singleShot(0, [&] {
                step_is_due = false;
                tester.step();
            });
    });
    while (true) // the program's own "exit" ends the loop
        application.exec();
}
