#include "forms/report_window.h"

#include "core/figures/today.h"
#include "forms/list_output.h"
#include "forms/record_form.h"
#include "runtime/window/controls.h"
#include "runtime/window/keys.h"
#include "runtime/window/wait.h"
#include <QKeyEvent>
#include <QRegularExpression>
#include <QScrollBar>
#include <QSplitter>

static QStringList &report_names()
{
    static QStringList all;
    return all;
}

register_report::register_report(const char *class_name, report described, maker make) : record(std::move(described))
{
    report_names().append(class_name);
    register_window_class(class_name, [this, make] { return make ? make(record) : new report_window(record); });
}

QStringList registered_reports() { return report_names(); }

report_window *open_report(const QString &class_name, const arguments &keys)
{
    return qobject_cast<report_window *>(open_window(class_name, keys.isEmpty() ? QString() : as_parameter(keys)));
}

static QDate beginning_of(period days)
{
    const QDate now = today();
    return days == period::this_month ? QDate(now.year(), now.month(), 1) : now;
}

static QDate day_of(const value &argument) { return QDate::fromString(argument.text().left(10), Qt::ISODate); }

report_window::report_window(const report &record)
    : window(record.title), record(record), rows(*record.pages.front().rows), hint(record.hint)
{
    for (const report_page &each : record.pages)
        if (each.lines && !lines)
            lines = std::make_unique<datawindow>(*each.lines);
    lay_out();
    connect_rows();
    set_period(beginning_of(record.days), today());
    turn_to(0);
}

// Layout

void report_window::lay_out()
{
    QLabel *title = title_label(record.title);
    coverage_label.setObjectName("quiet");
    coverage_label.setTextFormat(Qt::PlainText);
    coverage_label.setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    coverage_label.setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    auto *top = new QHBoxLayout;
    top->addWidget(title);
    top->addWidget(&coverage_label, 1);

    auto *all = new QVBoxLayout(this);
    all->addLayout(top);
    all->addLayout(lay_out_conditions());
    auto *grids = new QSplitter(Qt::Vertical);
    grids->setChildrenCollapsible(false);
    grids->setHandleWidth(10);
    grids->addWidget(&rows);
    if (lines)
        grids->addWidget(lines.get());
    grids->setSizes({3000, 2000});
    all->addWidget(grids, 1);
    all->addWidget(&hint);
    all->addLayout(lay_out_actions());

    nothing_found.setText(nothing_found_text);
    nothing_found.setObjectName("quiet");
    (new QVBoxLayout(rows.viewport()))->addWidget(&nothing_found, 0, Qt::AlignCenter);
    nothing_found.hide();
}

static int chooser_width(size_t choosers) { return choosers > 2 ? 130 : choosers == 2 ? 180 : 260; }

QLayout *report_window::lay_out_conditions()
{
    auto *conditions = new QHBoxLayout;
    const auto add = [conditions](const QString &name, QWidget *field, int width) {
        QLabel *label = label_of(field, name);
        label->setObjectName("quiet");
        field->setMinimumWidth(width);
        conditions->addWidget(label);
        conditions->addWidget(field);
    };
    if (record.days != period::none) {
        add("日期(&R)", &first_day, 120);
        add("至", &last_day, 120);
    }
    QStringList views;
    for (const report_page &each : record.pages)
        if (*each.name)
            views.append(each.name);
    view.closed = true;
    view.set_items(views);
    view.set_text(views.value(0));
    if (record.views && views.size() > 1)
        add(record.views, &view, 190);
    if (record.view_chosen)
        connect(&view, &drop_down::committed, this, [this] { record.view_chosen(*this); });
    for (const chooser &each : record.choosers) {
        drop_down *made = fields[each.name] = new drop_down;
        made->set_text(each.first);
        add(each.label, made, chooser_width(record.choosers.size()));
        connect(made, &drop_down::committed, this, [this, &each] { chooser_changed(each); });
    }
    query_button = main_button("查询(&Q)", [this] {
        if (!take_typed())
            return; // the cursor stays in the field that refuses
        query();
        if (rows.row_count() > 0)
            rows.setFocus();
    });
    if (conditions->count() == 0 && !record.keys.empty())
        query_button->hide(); // there is nothing to choose: it queries by its keys when it opens
    conditions->addWidget(query_button);
    conditions->addStretch();
    return conditions;
}

QLayout *report_window::lay_out_actions()
{
    edit_button = button("修改(&M)", [this] { edit_bill(); });
    delete_button = new deleting_button([this] { delete_bill(); });
    print_bill_button = button("打印单据(&B)", [this] {
        printed_bill = current_bill();
        print_saved_bill(*page().bills, printed_bill, class_name());
    });
    // Alt+letter leaves the cursor in its field, and what is typed there may narrow the rows.
    const auto rows_button = [this](const char *caption, auto action) {
        return button(caption, [this, action] {
            if (take_typed())
                action();
        });
    };
    for (QPushButton *each : {edit_button, print_bill_button})
        each->setFocusPolicy(Qt::TabFocus); // a click means the selected bill, whatever is being typed above
    sort_button = rows_button(record.sort_caption, [this] {
        rows.sort(page().button_order);
        rows.go_to(0);
    });
    print_button = rows_button("打印(&P)", [this] { preview_list(rows, heading(), coverage()); });
    excel_button = rows_button("导出 Excel(&E)", [this] { export_with_heading(rows, heading(), coverage()); });
    close_button = button("关闭(&C)", [this] { close(); });
    QList<QWidget *> left{edit_button, delete_button, print_bill_button, sort_button};
    for (const report_button &each : record.buttons)
        left.append(button(each.caption, [this, &each] { each.action(*this); }));
    return button_row(left, {print_button, excel_button, close_button});
}

QSize report_window::sizeHint() const
{
    int width = std::max(window::sizeHint().width(), 900);
    for (const report_page &each : record.pages)
        width = std::max(width, int(ruler(datastore(*each.rows)).width()) + 90);
    return {std::min(width, 1340), 680};
}

void report_window::connect_rows()
{
    connect(&rows, &datawindow::row_entered, this, &report_window::show_lines);
    connect(&rows, &datawindow::double_clicked, this, [this](int row) {
        if (row >= 0 || !page().opens)
            open_row();
    });
    rows.installEventFilter(this);
}

// The grid would take Enter for a step to the next field.
bool report_window::eventFilter(QObject *watched, QEvent *event)
{
    const bool enter = event->type() == QEvent::KeyPress && is_enter(*static_cast<QKeyEvent *>(event));
    const bool opens = enter && watched == &rows && rows.row_count() > 0 && (page().opens || !edit_button->isHidden());
    if (opens)
        open_row();
    return opens || window::eventFilter(watched, event);
}

// Period and choosers

void report_window::load(const QString &parameter)
{
    keys = from_parameter(parameter);
    if (const QDate first = day_of(keys.value("first")); first.isValid() && record.days != period::none) {
        set_period(first, day_before(keys.take("end").text()));
        keys.remove("first");
    }
    if (keys.contains("view"))
        view.set_text(keys.take("view").text());
    for (const chooser &each : record.choosers) {
        if (each.names)
            field(each.name).set_items(each.names());
        field(each.name).set_text(keys.contains(each.name) ? keys.take(each.name).text() : each.first);
    }
    if (record.opened)
        record.opened(*this);
    else if (!parameter.isEmpty())
        query();
    if (rows.row_count() > 0)
        rows.setFocus();
    else if (!record.choosers.empty() && record.choosers.front().match != matching::filter)
        field(record.choosers.front().name).setFocus();
}

// Opened from its row again, it starts anew. Opened from the menu, it keeps what the operator has chosen.
void report_window::reopen(const QString &parameter)
{
    if (parameter.isEmpty())
        read_again();
    else
        load(parameter);
}

void report_window::set_period(QDate first, QDate last)
{
    first_day.of_setdatetime(first.startOfDay());
    last_day.of_setdatetime(last.startOfDay());
}

arguments report_window::period_arguments() const
{
    if (record.days == period::none)
        return {{"first", keys.value("first", "")}, {"end", keys.value("end", after_all_days)}};
    return {{"first", first_day.date().toString(Qt::ISODate)}, {"end", day_after(last_day.date())}};
}

drop_down &report_window::field(const QString &chooser_name)
{
    return chooser_name == "view" ? view : *fields.at(chooser_name);
}

void report_window::choose(const QString &chooser_name, const QString &text)
{
    field(chooser_name).set_text(text);
    emit field(chooser_name).committed(text, false);
}

void report_window::chooser_changed(const chooser &changed)
{
    const QString text = field(changed.name).text();
    if (changed.match == matching::filter && !text.isEmpty() && !last_arguments.isEmpty()
        && rows.column(changed.name) >= 0)
        narrow(QString("%1 = %2").arg(changed.name, quoted(text)), {{changed.name, text}});
    if (changed.chosen)
        changed.chosen(*this);
}

arguments report_window::field_arguments()
{
    arguments all{{"today", today().toString(Qt::ISODate)}};
    for (const report_key &each : record.keys)
        all[each.name] = "";
    all.insert(keys);
    all.insert(period_arguments());
    for (const chooser &each : record.choosers) {
        if (each.match == matching::filter)
            field(each.name).set_text("");
        const QString text = field(each.name).text();
        all[each.name] = each.match == matching::keyword ? '%' + text + '%' : text;
    }
    return all;
}

// Rows

int report_window::page_named(const QString &name) const
{
    for (size_t at = 0; at < record.pages.size(); ++at)
        if (name == record.pages[at].name && !name.isEmpty())
            return int(at);
    return 0;
}

// Sorting by a hidden cost would betray it.
static bool may_sort(const datastore &rows, const QString &order)
{
    const object *key = rows.shown().find(order.section(' ', 0, 0));
    return !order.isEmpty() && (!key || rows.is_visible(*key));
}

void report_window::turn_to(int index)
{
    page_index = index;
    rows.reset();
    if (&rows.shown() != page().rows)
        rows.use(*page().rows);
    if (lines && page().lines && &lines->shown() != page().lines)
        lines->use(*page().lines);
    if (lines)
        lines->setVisible(page().lines);
    const list_rules *bills = page().bills;
    edit_button->setVisible(bills && bills->edits);
    delete_button->setVisible(bills && bills->deletes);
    print_bill_button->setVisible(bills && bills->print_question);
    sort_button->setVisible(may_sort(rows, page().button_order));
}

void report_window::query(const arguments &more)
{
    if (!take_typed()) // a typed choice may change the view
        return;
    // Further arguments may name days of their own.
    if (more.isEmpty() && last_day.follow_today() && record.days == period::today)
        first_day.follow_today();
    show_page(page_named(view.text()), more);
}

void report_window::show_page(int index, const arguments &more)
{
    if (!take_typed())
        return;
    const report_page &wanted = record.pages.at(size_t(index));
    arguments all = field_arguments();
    all.insert(more);
    if (wanted.before && !wanted.before(*this, all))
        return;
    if (*wanted.name)
        view.set_text(wanted.name);
    turn_to(index);
    last_arguments = all;
    filter.clear();
    {
        std::optional<w_tipsabc> wait;
        if (record.wait)
            wait.emplace(record.wait);
        rows.sort(wanted.order);
        retrieve_by_name(rows, all);
    }
    if (wanted.hint)
        hint.setText(wanted.hint);
    rows.go_to(0);
    rows_changed();
    if (wanted.after)
        wanted.after(*this);
}

void report_window::narrow(const QString &condition, const arguments &choices)
{
    last_arguments.insert(choices);
    filter = condition;
    const QString bh = current_bill();
    rows.filter(filter);
    if (bh.isEmpty() || current_bill() != bh) // the selected bill stays selected, unless it is hidden now
        rows.go_to(0);
    rows_changed();
}

void report_window::read_again()
{
    if (last_arguments.isEmpty() || !SQLCA.connected())
        return;
    const QString bh = current_bill();
    const int row = rows.current_row(), scrolled = rows.verticalScrollBar()->value();
    retrieve_by_name(rows, last_arguments);
    if (!filter.isEmpty())
        rows.filter(filter);
    // A bill may have several rows, and another date may have moved it.
    const bool moved = !bh.isEmpty() && (row >= rows.row_count() || rows.text(row, "bh") != bh);
    const int found = moved ? rows.find_row("bh = " + quoted(bh)) : -1;
    rows.go_to(0); // measures the rows, so that the scroll bar takes its old place
    rows.verticalScrollBar()->setValue(scrolled);
    rows.go_to(found >= 0 ? found : row);
    rows_changed();
}

// A changed bill also changes the lists and totals that stand open behind this one.
void report_window::read_all_again()
{
    for (window *each : open_windows())
        if (auto *open = qobject_cast<report_window *>(each))
            open->read_again();
}

void report_window::rows_changed()
{
    nothing_found.setVisible(rows.row_count() == 0);
    show_lines();
    coverage_label.setText(coverage());
}

void report_window::show_lines()
{
    if (!page().lines)
        return;
    if (const QString bh = current_bill(); bh.isEmpty())
        lines->reset();
    else
        retrieve_by_name(*lines, {{"bh", bh}});
}

QString report_window::heading() const
{
    return *page().name && record.views ? QString("%1（%2）").arg(record.title, page().name) : record.title;
}

QString report_window::coverage() const
{
    static const QRegularExpression letter(R"(\(&.\))");
    QStringList parts;
    const auto add = [&](const char *label, const QString &text) {
        if (label && !text.isEmpty())
            parts.append(QString(label).remove(letter) + "：" + text);
    };
    for (const report_key &each : record.keys)
        add(each.label, last_arguments.value(each.name).text());
    for (const chooser &each : record.choosers) {
        const QString text = last_arguments.value(each.name).text();
        add(each.label, each.match == matching::keyword ? text.mid(1, text.size() - 2) : text);
    }
    const QDate first = day_of(last_arguments.value("first")), last = day_before(last_arguments.value("end").text());
    if (first.isValid() && last.isValid())
        add("日期", first.toString(Qt::ISODate) + (first == last ? "" : " 至 " + last.toString(Qt::ISODate)));
    return parts.join("　");
}

// Bills

QString report_window::current_bill() const
{
    return rows.column("bh") < 0 ? QString() : rows.text(rows.current_row(), "bh");
}

void report_window::open_row()
{
    if (page().opens)
        page().opens(*this);
    else if (!edit_button->isHidden())
        edit_bill();
}

void report_window::edit_bill()
{
    const window *editor = edit_saved_bill(*page().bills, current_bill());
    const auto later_and_once = Qt::ConnectionType(Qt::QueuedConnection | Qt::UniqueConnection);
    if (editor)
        connect(editor, &QObject::destroyed, this, &report_window::read_all_again, later_and_once);
    if (const auto *form = qobject_cast<const record_form *>(editor)) // it may stay open with a next bill
        connect(form, &record_form::stored, this, &report_window::read_all_again, later_and_once);
}

void report_window::delete_bill()
{
    if (delete_saved_bill(*page().bills, current_bill()))
        read_all_again();
    rows.setFocus();
}
