#pragma once
// A datastore that shows itself and lets the operator edit it.
#include "runtime/datawindow/painter.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/line_edit.h"
#include <QAbstractScrollArea>
#include <QHeaderView>
#include <QStandardItemModel>

/// A grid with headings, row numbers and fixed totals, or a form. The current cell's editor is always
/// open, so that Chinese input has a field to type into. Enter and Tab walk the cells.
class datawindow : public QAbstractScrollArea, public datastore, public typed_field {
    Q_OBJECT
public:
    explicit datawindow(const definition &shown, QWidget *parent = nullptr);
    explicit datawindow(const QString &name, QWidget *parent = nullptr) : datawindow(definition::named(name), parent) {}
    ~datawindow() override;

    void use(const definition &shown); // another layout; drops the rows

    int current_row() const { return row; } // -1 without rows
    QString current_column() const;
    void go_to(int row, const QString &column = {});
    /// Stores the typed text in its cell and raises item_changed. False if the cell can't take the text: the cursor
    /// then stays there, whatever tries to move it.
    bool accept_text() override;

    std::vector<int> widths() const override; // as dragged, whatever the size of the window
    QSize sizeHint() const override;

    /// For a list in which Enter leads from the last cell to this button. Tab passes the end there too, or it would
    /// lead to the button that discards all, and Escape leads back.
    void ends_at(QWidget &save);
    /// The cells at which keys don't stop on their way from another row or field.
    std::function<bool(int row, const QString &column)> passes_over;
    bool tab_ends_row = false; // Tab in any cell of the last row, or in none, passes the end, as on bills
    /// After a retrieve or a deletion no cell is current until the operator goes into one. What he types for a new row
    /// would else take the place of what stands in another.
    bool waits = false;

signals:
    void item_changing(int row, const QString &column); // as item_changed, but before the value is in the row
    void item_changed(int row, const QString &column);  // by the operator; the value is in the row already
    void item_retyped(int row, const QString &column);  // he typed the text that stood there
    void enter_pressed(int row, const QString &column); // after item_changed, before the cursor moves on
    void cell_entered(int row, const QString &column);
    void row_entered(int row);                    // also when rows came, went or moved; -1 when none is left
    void end_passed(bool by_tab);                 // past the last cell, or by Tab from none; may add a row
    void clicked(int row, const QString &object); // -1 and "" beside the rows
    void double_clicked(int row, const QString &object);
    void pointed_at(int row, const QString &object);

protected:
    void data_changed() override;
    bool event(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    struct hit {
        int row = -1;
        int cell = -1; // index among the detail's objects
    };
    const std::vector<object> &cells() const;
    bool is_grid() const { return shown().style == presentation::grid; }
    bool is_editable(int row, int cell) const;
    bool is_passed_over(int row, int cell) const { return passes_over && passes_over(row, name_at({row, cell})); }
    int first_editable(int in_row) const; // -1 without one
    ruler places() const;                 // of the columns as they fill the window
    const flow &laid_out() const;
    int wanted_width(int column) const;       // as dragged, or else as designed; 0 when hidden
    QRectF place_of(int row, int cell) const; // in the viewport
    hit hit_at(QPoint at) const;
    QString name_at(const hit &found) const { return found.cell < 0 ? QString() : cells()[size_t(found.cell)].name; }

    void build_heading();
    int row_with(const void *cells) const;    // -1 if it is gone
    std::optional<hit> pressed_on(QPoint at); // null if that row is gone
    void follow_row();                        // finds the current row again after the rows changed
    void set_current_row(int to_row);
    void announce_row(); // raises row_entered, once for each change of row
    void lay_out();
    void update_all_parts();
    void size_columns(int room);
    void column_dragged(int column, int width);
    void write_headings();
    void scroll_to_row();
    bool move_in_list(int key); // where no editor takes Home, End, Left and Right
    void move_to(int row, int cell);
    void move_on(int step, bool by_tab);
    bool passes_end(bool by_tab); // true if that added a row
    void leave(bool forward);
    void move_rows(int step);
    void select_row(int to_row); // as a whole
    bool toggle_check_mark();    // false unless the current cell is an editable check mark
    int cell_to_begin() const;   // of the current row, before the operator has gone into one; -1 if he has to
    bool asks_for_cell();        // false unless it waits for the operator to go into one
    void pass_focus_on(Qt::FocusReason reason);
    void keep_cursor(const QEvent *press);
    bool handle_key(QKeyEvent *event);
    QWidget *editor_for(int cell);
    void load_editor();
    line_edit &input(); // of the current cell's editor
    void paint_numbers(QPainter &painter) const;
    void paint_levels(QPainter &painter) const;
    void paint_totals(QPainter &painter) const;

    int row = -1;
    int cell = -1;
    /// What the mouse is being pressed on. What was being typed is taken before the press arrives here, which may add,
    /// remove or narrow the rows.
    std::optional<hit> aimed;
    const void *aimed_row = nullptr; // its cells
    bool missed = false;             // the last press hit no cell: the row was gone, or a list's arrow lay there
    hit left_by_enter;               // just now, with a new text: Escape leads back there
    int cell_before = -1;            // `waits` took the cursor out of it, and keys lead back into its column
    const void *followed = nullptr;  // the current row's cells
    bool row_announced = true;
    bool row_moved = false; // by a retrieve, sort or filter, and not yet brought into sight
    bool layout_pending = false;
    mutable std::optional<flow> cached_flow; // until the rows change
    QVariantList dragged;                    // a width for each column, 0 where the operator left it alone
    const QObject *save_button = nullptr;    // of ends_at()
    bool is_dragging = false;                // the edge of a column
    QHeaderView heading{Qt::Horizontal, this};
    QStandardItemModel headings;
    QWidget *numbers; // beside and below the viewport
    QWidget *totals;
    QWidget *levels; // covers the heading where that has a title or several levels
    line_edit line;
    drop_down choice;
    QWidget *editor = nullptr; // the one that lies over the current cell
    QString loaded;            // its text when it was laid there
    const void *loaded_row = nullptr;
};
