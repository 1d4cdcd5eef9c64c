// The memo log: dated notes, as a list and one at a time as a page of text.
#include "forms/list_editor.h"
#include "runtime/value/days.h"
#include "runtime/window/controls.h"
#include "runtime/window/date_picker.h"
#include <QPlainTextEdit>
#include <QTabWidget>

namespace {

// clang-format off
const definition notes = grid("w_demolog.dw_1", R"(
        SELECT id, idbh, rq, demo FROM memo
        WHERE (:first IS NULL OR rq >= :first AND rq < :end) AND cac_name = :cac_name ORDER BY rq, id)")
    .column("rq", "日期", "yyyy-mm-dd hh:mm").width(140)
    .column("demo", "内容").width(600)
    .updates("memo");

const list_kind memo_log{
    .title = "备忘录", .rows = notes,
    .hint = "提示：双击一条记录或按回车键查看、修改内容；增加的记录使用“记录日期”。"};
// clang-format on

class w_demolog : public list_editor {
public:
    w_demolog();

private:
    void read() override { rows.retrieve(nullptr, nullptr); }
    void add() override;
    void fill_new_row(int row) override;
    void remove() override;

    void query();
    void show_note();
    void turn_to(QWidget &page);

    uo_comctl_datetime uo_1, uo_2, uo_3; // of a new note; first and last day of the list
    QTabWidget *tab_1 = new QTabWidget;  // holds the family's grid, so it has to outlive it
    QPlainTextEdit mle_1;
};

const register_window<w_demolog> registered("w_demolog");

w_demolog::w_demolog() : list_editor(memo_log)
{
    tab_1->addTab(&rows, "列表(&L)");
    tab_1->addTab(&mle_1, "内容(&T)");
    mle_1.setTabChangesFocus(true);
    mle_1.setFocusPolicy(Qt::StrongFocus); // scrolling leaves the cursor where it is
    lay_out({.above = button_row({label_of(&uo_2, "日期(&R)"), &uo_2, label_of(&uo_3, "至"), &uo_3,
                                  button("查询(&Q)", [this] { query(); })},
                                 {label_of(&uo_1, "记录日期(&J)"), &uo_1}),
             .body = tab_1});

    const auto open_note = [this](int row) {
        if (row >= 0)
            turn_to(mle_1);
    };
    connect(&rows, &datawindow::double_clicked, this, open_note);
    // Queued: the grid first moves on after Enter, and would take the focus away again.
    connect(&rows, &datawindow::enter_pressed, this, open_note, Qt::QueuedConnection);
    connect(&rows, &datawindow::row_entered, &mle_1, [this] { show_note(); });
    connect(&mle_1, &QPlainTextEdit::textChanged, this, [this] {
        if (rows.current_row() >= 0)
            rows.set(rows.current_row(), "demo", mle_1.toPlainText());
    });
    show_note();
}

void w_demolog::show_note()
{
    const QSignalBlocker not_typed(mle_1);
    mle_1.setReadOnly(rows.current_row() < 0);
    mle_1.setPlainText(rows.text(rows.current_row(), "demo"));
    mle_1.moveCursor(QTextCursor::End);
}

void w_demolog::turn_to(QWidget &page)
{
    show_hint(kind.hint);
    tab_1->setCurrentWidget(&page);
    page.setFocus();
}

void w_demolog::query()
{
    if (!take_typed() || !may_close())
        return;
    if (uo_3.follow_today())
        uo_2.follow_today();
    turn_to(rows);
    rows.retrieve(uo_2.date().startOfDay(), day_after(uo_3.date()));
    show_note();
}

void w_demolog::add()
{
    list_editor::add();
    show_note();
    turn_to(mle_1);
}

void w_demolog::fill_new_row(int row)
{
    uo_1.follow_today();
    rows.set(row, "idbh", row + 1);
    rows.set(row, "rq", uo_1.moment());
}

void w_demolog::remove()
{
    turn_to(rows);
    list_editor::remove();
    show_note();
}

}
