#pragma once
// Every page of every report, with the keys that make it show rows. For tests and tools alike: whoever calls
// answers the reports' questions.
#include "forms/report_window.h"
#include "support/story.h"

struct listed_page {
    QString window;
    int index;
    arguments keys; // of a page behind a row: those of the first row that leads to it

    /// "w_report_cred", and "w_report_cred.2" for its second page.
    QString name() const { return index ? QString("%1.%2").arg(window).arg(index + 1) : window; }

    /// Opens the window and sets its pickers, where days are given.
    report_window &open(const story::days &days) const;
    /// False when the page refuses the days.
    bool query(report_window &shown) const;
};

/// Finds the keys by opening rows of these days; without days, of those that each report begins with.
std::vector<listed_page> all_report_pages(const story::days &days);

/// Closes and deletes them.
void close_reports();
