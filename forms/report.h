#pragma once
// The struct `report` describes a list or report; report_window shows it. One SELECT gives the rows of each page.
//
// Queries take their arguments by name:
//   :first, :end   the period's first day and the day after its last, 'yyyy-MM-dd'; without a period
//                  '' and after_all_days
//   :today
//   each chooser and each key under its name, '' where nothing is chosen
#include "forms/choices.h"
#include "forms/saved_bills.h"
#include "runtime/datawindow/arguments.h"
#include "runtime/value/days.h"

class report_window;
using report_action = std::function<void(report_window &)>;

/// The days that the pickers show at first; all end today.
enum class period { none, today, this_month };

enum class matching {
    exact,   // bound as it stands
    keyword, // bound between two %, for LIKE
    filter,  // narrows the rows shown to those with this text in the column of its name; a query empties it
};

struct chooser {
    const char *name;
    const char *label; // 供货商(&K)
    name_source names; // empty: the field only takes typed text
    matching match = matching::exact;
    report_action chosen;   // runs when the operator has changed it
    const char *first = ""; // its text when the window opens
};

/// An argument that comes from the row which opened this window or page. A key with a label stands in the heading.
struct report_key {
    const char *name;
    const char *label = nullptr;
};

struct report_button {
    const char *caption;
    report_action action;
};

struct report_page {
    const char *name = ""; // in the chooser of views; a page without one is reached by show_page()
    const definition *rows;
    const definition *lines = nullptr;  // of the current row's bill, which they take as :bh
    const char *order = "";             // "splb A, spmc A"; "" leaves the query's own
    const char *button_order = nullptr; // what the sort button sorts by; null hides it
    const char *hint = nullptr;         // replaces the report's hint once the page is shown

    /// Runs before the query: may ask questions and add arguments; false stops the query.
    std::function<bool(report_window &, arguments &)> before;
    /// Runs after it: may ask, narrow the rows and change headings. read_again() runs neither of the two.
    report_action after;

    /// Double click or Enter on a row. A page of bills opens the row's `bh` unless it says otherwise here.
    report_action opens;
    const list_rules *bills = nullptr;
};

struct report {
    const char *title;
    period days = period::today;
    std::vector<chooser> choosers;
    std::vector<report_key> keys;
    std::vector<report_page> pages;
    const char *views = "查询方式(&V)"; // label of the chooser of named pages; null leaves the choice to the key `view`
    report_action view_chosen;
    const char *sort_caption = "排序(&O)";
    std::vector<report_button> buttons;
    const char *hint = "";      // until a page has its own
    const char *wait = nullptr; // text of the wait window
    report_action opened;       // without it, a window that was given keys queries at once and others stay empty
};

inline constexpr char counting[] = "正在统计,请稍候.....", counting_stock[] = "正在统计库存,请稍候.....";

namespace chooser_of {
chooser customers();
chooser suppliers();
chooser warehouses();
chooser categories();
chooser operators();
chooser product_keyword();
}

// Actions that many reports share

/// Queries as the button does: for a chooser's `chosen`, or a report's `opened`.
void query_at_once(report_window &shown);

inline constexpr char hide_zero_stock_question[] = "是否隐藏库存数量为零的商品？";

/// Asks whether to hide the rows whose quantity is zero.
report_action offer_to_hide_zero(const char *column, const char *question = hide_zero_stock_question);

/// Opens a detail window with these columns of the current row as its keys, and with the period shown.
report_action open_detail(const char *class_name, const QStringList &columns, const arguments &more = {});

/// Opens a detail window with the day `rq` of the current row as its only key.
report_action open_day(const char *class_name);

/// Opens a window of the menu, behind the right that it needs there.
report_action open_as_in_menu(const char *class_name);
