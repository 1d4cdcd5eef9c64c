#pragma once
// Reports on the story's books. A file of figures states its cases and nothing else:
//   INSTANTIATE_TEST_SUITE_P(stock, story_figures, testing::ValuesIn(cases), case_name);
#include "core/figures/today.h"
#include "forms/report_window.h"
#include "support/account_set.h"
#include "support/story.h"

/// A text for each row: its values in these columns ("spmc sl je"), between blanks. Numbers have at most four
/// places and no trailing zeros, dates of 2026 are "10-05", and an empty cell is "-".
QStringList rows_of(const datastore &shown, const QString &columns);

class story_test : public account_set_test {
protected:
    void SetUp() override;
    void TearDown() override;

    /// Opens a report, and queries it where days are given.
    static report_window &open(const QString &name, const story::days &days = {}, const arguments &keys = {});
};

struct figures_case {
    const char *name; // of the test: letters, digits and _
    const char *window;
    story::days days;  // none leaves the pickers as they are
    arguments keys;    // of a detail window
    arguments choices; // by the chooser's name; "view" chooses the page
    /// All questions in their order, those at the opening too.
    std::vector<std::pair<const char *, QMessageBox::StandardButton>> answers;
    /// In place of a press on the query button.
    report_action then;
    const char *columns;
    QStringList rows;       // as rows_of() writes them, in the order shown
    bool some_rows = false; // others may stand between them
};

inline void PrintTo(const figures_case &shown, std::ostream *out) { *out << shown.window; }
inline std::string case_name(const testing::TestParamInfo<figures_case> &info) { return info.param.name; }

class story_figures : public story_test, public testing::WithParamInterface<figures_case> {};
