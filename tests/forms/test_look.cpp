// What holds for every window: its Alt letters are unambiguous, it fits a small screen, and one gesture deletes once.
#include "forms/look.h"
#include "support/account_set.h"
#include "support/report_pages.h"
#include <QGroupBox>
#include <QMenuBar>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTabBar>
#include <QTabWidget>

namespace {

// Less the frame of 4 x 32, the contents of a window may take 1362 x 736.
const QSize small_screen(1366, 768), title_bar_and_border(4, 32);

/// The texts of a control in which "&" marks a letter.
QStringList captions_of(const QWidget *control)
{
    QStringList all;
    if (auto *button = qobject_cast<const QAbstractButton *>(control))
        all << button->text();
    // In a QLabel the "&" marks a letter only if there is a buddy to receive the focus.
    if (auto *label = qobject_cast<const QLabel *>(control); label && label->buddy())
        all << label->text();
    if (auto *box = qobject_cast<const QGroupBox *>(control))
        all << box->title();
    if (auto *tabs = qobject_cast<const QTabBar *>(control))
        for (int tab = 0; tab < tabs->count(); ++tab)
            all << tabs->tabText(tab);
    if (qobject_cast<const QMenuBar *>(control))
        for (const QAction *menu : control->actions())
            all << menu->text();
    return all;
}

// Gathers the faults as texts instead of failing at the first, so that one run lists them all.
QStringList faults_of(QWidget &shown)
{
    QStringList faults;
    const QSize size = shown.sizeHint().expandedTo(shown.minimumSizeHint());
    // boundedTo takes the smaller of both widths and of both heights, so one side too large is
    // enough: 1400 x 700 becomes 1362 x 700 and differs.
    if (size.boundedTo(small_screen - title_bar_and_border) != size)
        faults << QString("opens at %1 x %2").arg(size.width()).arg(size.height());
    shown.resize(size); // the screen of the tests is smaller still
    // The layout and the ranges of the scroll bars follow the new size only once the events are
    // handled.
    QApplication::processEvents();

    QMap<QKeySequence, QString> taken;
    for (const QWidget *control : shown.findChildren<QWidget *>()) {
        // Controls on hidden tabs, and those in windows of their own below this one, do not
        // compete for its letters.
        if (!control->isVisible() || control->window() != &shown)
            continue;
        if (auto *grid = qobject_cast<const datawindow *>(control); grid && grid->horizontalScrollBar()->maximum() > 0)
            faults << QString("%1 is %2 too wide").arg(grid->shown().name).arg(grid->horizontalScrollBar()->maximum());
        for (const QString &caption : captions_of(control)) {
            const QKeySequence letter = QKeySequence::mnemonic(caption);
            // A push button must have a letter; other captions may do without, but must not share
            // one.
            if (letter.isEmpty() && qobject_cast<const QPushButton *>(control))
                faults << caption + " has no letter";
            else if (!letter.isEmpty() && taken.contains(letter))
                faults << caption + " has the letter of " + taken[letter];
            // Captions without a letter land under the empty key, which is not looked up above.
            // After a clash the later caption takes the entry, so a third one is reported against
            // the second.
            taken[letter] = caption;
        }
    }
    return faults;
}

// Lays out the window once for each tab of the first tab widget found, or just once if there is
// none. Letters are gathered anew each time, so two tabs may use the same letter, but a control
// outside the tabs must differ from those on all of them.
void check_each_tab(QWidget &shown, const QString &name)
{
    auto *tabs = shown.findChild<QTabWidget *>();
    for (int tab = 0; tab < (tabs ? tabs->count() : 1); ++tab) {
        if (tabs)
            tabs->setCurrentIndex(tab);
        EXPECT_EQ(faults_of(shown), QStringList()) << name.toStdString();
    }
}

class every_window : public account_set_test {};

TEST_F(every_window, has_a_letter_for_each_button_none_twice_and_fits_a_small_screen)
{
    story::enter();
    dialog_answerer = [](QDialog &) { return int(QMessageBox::No); };
    for (const QString &name : registered_windows()) {
        // Reports are left to the next loop, which goes through their pages after a query.
        if (registered_reports().contains(name) || !name.startsWith("w_"))
            continue;
        // One that only changes saved bills closes at once; it is laid out as the one that makes them.
        if (const std::unique_ptr<window> shown{open_window(name)})
            check_each_tab(*shown, name);
    }
    for (const listed_page &page : all_report_pages(story::all_days)) {
        if (!page.window.startsWith("w_"))
            continue;
        report_window &shown = page.open(story::all_days);
        page.query(shown);
        check_each_tab(shown, page.name());
        close_reports();
    }
    for (const QString &name : registered_dialogs()) {
        // The dialog is shown here because faults_of passes over controls that are not visible.
        // Rejected then ends it without accepting anything.
        dialog_answerer = [name](QDialog &dialog) {
            dialog.show();
            check_each_tab(dialog, name);
            return int(QDialog::Rejected);
        };
        open_dialog(name);
    }
}

void check_gestures(QWidget &shown, QPushButton &deleting)
{
    // Cuts the button off from its receivers, so that the clicks below delete nothing. This must
    // come before the spy, which would be cut off too.
    deleting.disconnect();
    QSignalSpy clicks(&deleting, &QPushButton::clicked);
    // Events go to the native window and not to the button, so the place is given in the
    // coordinates of the window.
    const QPoint middle = deleting.mapTo(&shown, deleting.rect().center());
    QTest::mouseDClick(shown.windowHandle(), Qt::LeftButton, {}, middle);
    EXPECT_EQ(clicks.count(), 1) << "a double click";
    QTest::mouseClick(shown.windowHandle(), Qt::LeftButton, {}, middle);
    EXPECT_EQ(clicks.count(), 2) << "a further click";
    // Four clicks, the last 8 pixels aside, must count as one. The time is set back after each,
    // which leaves about 500 - 350 = 150 ms to the next.
    for (const int slip : {0, 0, 0, 8}) {
        QTest::mouseClick(shown.windowHandle(), Qt::LeftButton, {}, middle + QPoint(slip, 0));
        QTest::lastMouseTimestamp -= 350; // of the 500 ms by which QTest keeps clicks apart
    }
    // Takes back the last shift, so that later clicks are again the full 500 ms apart.
    QTest::lastMouseTimestamp += 350;
    EXPECT_EQ(clicks.count(), 3) << "a run of clicks by a shaky hand";
    for (const QKeyCombination keys : {Qt::ALT | Qt::Key_D, QKeyCombination(Qt::Key_Return)}) {
        clicks.clear();
        deleting.setFocus();
        // Stands for a press, two repeats while the key is held, and a fresh press. The repeats
        // must not click, which leaves two clicks.
        for (const bool repeats : {false, true, true, false})
            QTest::simulateEvent(&deleting, true, keys.key(), keys.keyboardModifiers(), {}, repeats);
        EXPECT_EQ(clicks.count(), 2) << "held, then pressed again: " << keys.key();
    }
}

TEST(application, is_light_on_a_dark_desktop)
{
    // The dark colour has a lightness of 54 out of 255, so the grounds pass the 200 below only if
    // prepare_application replaces them.
    QApplication::setPalette(QColor(0x31, 0x36, 0x3b));
    prepare_application(*qApp);
    for (const auto ground : {QPalette::Base, QPalette::AlternateBase, QPalette::Window})
        EXPECT_GT(QApplication::palette().color(ground).lightness(), 200) << ground;
}

TEST_F(every_window, deletes_once_for_one_gesture)
{
    dialog_answerer = [](QDialog &) { return int(QMessageBox::No); };
    int checked = 0;
    for (const QString &name : registered_windows()) {
        SCOPED_TRACE(name.toStdString());
        const std::unique_ptr<window> shown{name.startsWith("w_") ? open_window(name) : nullptr};
        QApplication::processEvents();
        for (QPushButton *each : shown ? shown->findChildren<QPushButton *>() : QList<QPushButton *>()) {
            // Hidden or disabled buttons take no clicks, so the counts of check_gestures could not
            // hold for them.
            if (each->isVisible() && each->isEnabled() && each->text().startsWith("删除")) {
                check_gestures(*shown, *each);
                ++checked;
            }
        }
    }
    // Fails if the search by caption finds too little, where the loop alone would pass without
    // having checked a button.
    EXPECT_GT(checked, 30);
}

}
