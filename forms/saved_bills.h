#pragma once
// The one way from a list to a saved bill: who may open, delete and print it, and in which window it opens.
#include "forms/permission.h"
#include <QMap>
#include <QString>
#include <vector>

class window;

/// What a list demands beyond the right of the bill's own kind, and what it says.
struct list_rules {
    std::vector<permission> to_edit, to_delete;
    bool titles_edit_refusals = false;
    QMap<QString, const char *> refused_on_delete_as; // by kind: another text for the refusal of a delete
    const char *only_kind = nullptr;                  // its right is demanded even while the list is empty
    bool edits = true, deletes = true;
    bool asks_to_delete = true;
    const char *titles_question_of = ""; // the kind whose question before a delete is titled 提示 in this list
    const char *deleted_notice = nullptr;
    const char *print_question = nullptr; // %1 is the number; null where the list prints no single bill
};

namespace rules {
/// Bills of one kind, also adjustments and production.
extern const list_rules kind_list;
/// The journal's bills by date, and its bills of a party or an item.
extern const list_rules journal, journal_selection;
extern const list_rules cash_list, transfers, quotations, orders, account_transfers, statement;
/// Lines of bills: their bill can only be printed.
extern const list_rules line_history;
}

// The number is "" where the list has no current bill. The kind is read from the books, not from the list.

/// The bill's edit window; null when the operator was told why not.
window *edit_saved_bill(const list_rules &list, const QString &bh);

/// True when the bill is gone.
bool delete_saved_bill(const list_rules &list, const QString &bh);

/// Asks, then opens the print-format chooser, which has the named window print.
void print_saved_bill(const list_rules &list, const QString &bh, const QString &window_class);
