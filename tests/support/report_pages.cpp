#include "support/report_pages.h"

#include <QCoreApplication>

report_window &listed_page::open(const story::days &days) const
{
    report_window &shown = *open_report(window);
    if (days.first.isValid())
        shown.set_period(days.first, days.last);
    return shown;
}

bool listed_page::query(report_window &shown) const
{
    const report_page &wanted = shown.record.pages[size_t(index)];
    if (*wanted.name)
        shown.view.set_text(wanted.name);
    shown.show_page(index, keys);
    return &shown.page() == &wanted;
}

static QList<report_window *> open_reports()
{
    QList<report_window *> all;
    for (window *each : open_windows())
        if (auto *shown = qobject_cast<report_window *>(each))
            all.append(shown);
    return all;
}

void close_reports()
{
    for (report_window *shown : open_reports())
        shown->close();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

/// What a window was asked without having a field for it.
static arguments keys_of(const report_window &shown)
{
    arguments keys = shown.asked();
    for (const chooser &each : shown.record.choosers)
        keys.remove(each.name);
    if (shown.record.days != period::none) {
        keys.remove("first");
        keys.remove("end");
    }
    return keys;
}

/// A row leads to another window, whose other pages take the same keys, or to a page of its own window.
static void follow_first_row(report_window &from, std::vector<listed_page> &all)
{
    from.page().opens(from);
    QList<report_window *> opened = open_reports();
    opened.removeAll(&from);
    const report_window &reached = *opened.value(0, &from);
    for (listed_page &each : all) {
        if (each.window != reached.class_name())
            continue;
        const bool is_shown = &reached.record.pages[size_t(each.index)] == &reached.page();
        if (is_shown || (&reached != &from && each.keys.isEmpty()))
            each.keys = keys_of(reached);
    }
}

std::vector<listed_page> all_report_pages(const story::days &days)
{
    std::vector<listed_page> all, leading_on;
    QStringList names = registered_reports();
    names.sort();
    for (const QString &name : names) {
        for (int index = 0; const report_page &page : open_report(name)->record.pages) {
            all.push_back({name, index++});
            if (page.opens)
                leading_on.push_back(all.back());
        }
        close_reports();
    }
    for (const listed_page &each : leading_on) {
        if (report_window &shown = each.open(days); each.query(shown) && shown.rows.row_count() > 0)
            follow_first_row(shown, all);
        close_reports();
    }
    return all;
}
