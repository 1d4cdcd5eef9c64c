#pragma once
// What differs between the kinds of bills that have lines. A kind stands with its grid and its own rules in the
// library of its window; everything else is written once for all of them.
#include "core/bills/bill_lines.h"

struct bill_header;

/// A bill's grids, in the order of its kind's lines.
using line_grids = std::vector<datastore *>;

/// Whom a bill is made out to. Without a refusal at the first line the field may stay empty.
struct party_kind {
    const char *list;  // 客户 or 供货商
    const char *label; // with its Alt letter
    const char *refusal_at_line = nullptr, *refusal_at_save = nullptr;
};
inline constexpr party_kind a_customer{"客户", "客户名称(&K)", "先选择客户名称!", "先选择客户名称!"};
inline constexpr party_kind a_supplier{"供货商", "供货商(&K)", "先选择供货商!", "先选择供货商!"};

/// The amount that is received or paid with a bill. The table bill_kinds says what it does to the ledgers.
struct money_kind {
    const char *label;
    const char *hint = "";
    const char *open_notice = nullptr, *surplus_notice = nullptr; // when it is below or above the total
    const char *notice_title = "";
};

/// How a bill's total is computed. The expression runs over the bill's last grid.
struct total_rule {
    const char *expression = "sum(zkje for all)";
    int places = 2;
    const char *label = "合计";
};

/// What a save does to the catalogue. Each step includes those before it.
enum class upkeep {
    adds,            // unknown products are added
    attributes,      // known ones take the attributes that were typed
    price,           // and the purchase price that was typed last
    price_even_zero, // even if it is 0
};

/// Whether the operator who changes a saved bill becomes its operator (empname) or its handler (ywy).
enum class editor_role { none, as_operator, as_handler };

struct paper_kind {
    const char *form = "dw_print_bill";
    const char *amount = "zkje";   // or je, where the total is the one before discount
    named_texts headings;          // of columns of dw_print_bill.lines; "" leaves the column out
    const char *signer = "收货人"; // where the bill names no party
};

/// The lines of a stored bill, by number (idbh), in which each column was typed; under spmc all that got their product
/// since the bill was opened. The catalogue learns from these alone: it may have changed since the others were read.
struct typed_lines {
    QString bh;
    QHash<QString, QStringList> in_column;
};

/// Returns a bill's memo with the kind's note about the party written into it.
using memo_rule = QString (*)(const QString &memo, const QString &party);

struct bill_kind {
    const char *types; // as stored
    const char *title;
    const char *new_window;
    const char *edit_window = nullptr; // may be the same class
    std::vector<line_kind> lines;      // one for each grid
    std::optional<party_kind> party;
    std::optional<money_kind> money;
    total_rule total;
    upkeep catalogue = upkeep::adds;
    editor_role editor = editor_role::none;
    const char *fixed_number = nullptr;                                // of a kind that has one bill only
    const char *print_question = nullptr, *reprint_question = nullptr; // null: not asked
    const char *next_question = "是否继续录入新单据?";                 // after a new bill; null: the window closes
    paper_kind paper;
    memo_rule party_entered = nullptr, debt_posted = nullptr;
    QString (*refusal)() = nullptr; // why this operator may not open the window; "" when he may
    bool dated_only = false;        // the window shows no memo and no persons
    /// Of a kind that shares its types with another: whether this saved bill is one of its own.
    bool (*claims)(const QString &bh) = nullptr;
    /// The moment of a bill that is given this day now, where that isn't the clock's time.
    QDateTime (*moment_on)(const QDate &day) = nullptr;
    /// Runs in the save's unit of work before the lines are written, and refuses with a database_error.
    void (*check)(const bill_header &bill, const line_grids &grids) = nullptr;
    /// What the kind alone stores with a bill, within the save's unit of work.
    void (*written)(const typed_lines &lines) = nullptr;

    int sign() const { return lines.front().sign; }
};

void register_kind(const bill_kind &kind);
const std::vector<const bill_kind *> &registered_kinds();

/// The kind whose window edits the bills stored with these types; null for those without lines, such as receipts.
/// The number decides where two kinds share the types.
const bill_kind *find_kind(const QString &types, const QString &bh = {});

/// Rounded as the kind wants; negative on returns.
number total_of(const bill_kind &kind, const line_grids &grids);
