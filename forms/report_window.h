#pragma once
// The one window of all lists and reports: period, choosers, rows, the lines of a bill, and the buttons below.
#include "forms/report.h"
#include "print/bill.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/window/date_picker.h"
#include "runtime/window/drop_down.h"
#include "runtime/window/window.h"
#include <QBoxLayout>
#include <QPushButton>

class report_window : public window, public prints_bill {
    Q_OBJECT
public:
    explicit report_window(const report &record);

    /// The parameter holds keys (as_parameter). Those named like a chooser, `first`, `end` and `view` set their fields.
    void load(const QString &parameter) override;
    void reopen(const QString &parameter) override;
    void printa4() override { print_bill(printed_bill); }
    QSize sizeHint() const override;

    const report &record;

    // What the operator sets
    void set_period(QDate first, QDate last);
    arguments period_arguments() const;
    drop_down &field(const QString &chooser_name);
    /// As if the operator had picked it. "view" is the chooser of views.
    void choose(const QString &chooser_name, const QString &text);

    // What is shown
    /// Shows the chosen view for what the fields say; the given arguments override theirs.
    void query(const arguments &more = {});
    /// The same with any page, such as the bills behind a row. The next query() returns to the chosen view.
    void show_page(int index, const arguments &more = {});
    /// Filters the rows until the next query. The choices that the filter stands for are named above the rows.
    void narrow(const QString &filter, const arguments &choices = {});
    void read_again(); // with the same arguments, filter, order and place
    const report_page &page() const { return record.pages[size_t(page_index)]; }
    const arguments &asked() const { return last_arguments; } // of the rows shown; empty before the first query
    arguments current(const QStringList &columns) const { return arguments_of(rows, rows.current_row(), columns); }
    QString current_bill() const; // "" without one

    /// Above the rows on paper and in Excel: the title, and whose rows of which days they are.
    virtual QString heading() const;
    virtual QString coverage() const;

    uo_comctl_datetime first_day, last_day;
    drop_down view;
    datawindow rows;
    std::unique_ptr<datawindow> lines; // null where no page has any
    hint_line hint;
    QLabel nothing_found;
    QPushButton *query_button, *edit_button, *delete_button, *print_bill_button, *sort_button, *print_button,
        *excel_button, *close_button;

protected:
    virtual void edit_bill();
    virtual void delete_bill();
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void lay_out();
    QLayout *lay_out_conditions();
    QLayout *lay_out_actions();
    void connect_rows();
    void chooser_changed(const chooser &changed);
    arguments field_arguments();
    int page_named(const QString &name) const;
    void turn_to(int index);
    void rows_changed();
    void show_lines();
    void open_row();
    void read_all_again();

    std::map<QString, drop_down *> fields;
    QLabel coverage_label;
    int page_index = 0;
    arguments keys, last_arguments;
    QString filter, printed_bill;
};

/// static const register_report purchases("w_ware_stock_query_dj", {.title = ...});
/// A subclass is named by a third argument: subclass<w_report_in_ex>.
class register_report {
public:
    using maker = report_window *(*)(const report &);
    register_report(const char *class_name, report record, maker make = nullptr);

private:
    const report record;
};

template<class W>
report_window *subclass(const report &record)
{
    return new W(record);
}

/// The class names of all lists and reports.
QStringList registered_reports();

/// Null for a name that is no report's.
report_window *open_report(const QString &class_name, const arguments &keys = {});
