// Where the fields, grids and buttons of a bill window stand.
#include "forms/bill_window.h"

#include "runtime/window/controls.h"
#include <QGridLayout>

static QLabel *label(const QString &text, QWidget *of)
{
    QLabel *made = label_of(of, text);
    made->setObjectName("quiet");
    made->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    return made;
}

void bill_window::lay_out()
{
    QLabel *title = title_label(kind.title);
    bill_number.setObjectName("quiet");
    hint.setMinimumHeight(36);
    auto *below = new QHBoxLayout;
    below->addWidget(&hint, 1);
    below->addWidget(&tip);

    auto *all = new QVBoxLayout(this);
    all->setSpacing(12);
    all->addLayout(button_row({title}, {&bill_number}));
    all->addLayout(header_fields());
    for (size_t grid = 0; grid < grids.size(); ++grid) {
        if (*kind.lines[grid].title)
            all->addWidget(label_of(&lines(grid), kind.lines[grid].title));
        all->addWidget(&lines(grid), 1);
    }
    all->addLayout(below);
    all->addLayout(bottom_row());

    // In the order in which a bill is written: header, lines, money, save.
    QList<QWidget *> order{&party, &date, &account, &memo, &operator_name, &handler};
    for (const auto &grid : grids)
        order.append(grid.get());
    order.append({&paid, &save_button, &close_button, &add_button, &delete_button});
    order.removeIf([](QWidget *field) { return !field->parentWidget(); });
    for (qsizetype at = 1; at < order.size(); ++at)
        setTabOrder(order[at - 1], order[at]);
}

// Two grids share the height of a small screen, six lines each.
QSize bill_window::sizeHint() const { return window::sizeHint().boundedTo({QWIDGETSIZE_MAX, 732}); }

QLayout *bill_window::header_fields()
{
    std::vector<std::pair<const char *, QWidget *>> fields;
    if (kind.party)
        fields.push_back({kind.party->label, &party});
    fields.push_back({"日期(&R)", &date});
    if (kind.money)
        fields.push_back({"资金帐户(&Z)", &account});
    else if (kind.party)
        fields.push_back({}); // the place stays empty, so that the others stand where they do on trade bills
    if (!kind.dated_only)
        fields.insert(fields.end(), {{"备注(&B)", &memo}, {"操作员", &operator_name}, {"经办人", &handler}});

    const int across = fields.size() > 4 ? 3 : 4;
    auto *places = new QGridLayout;
    places->setHorizontalSpacing(10);
    for (int at = 0; const auto &[text, field] : fields) {
        const int row = at / across, column = 2 * (at % across);
        ++at;
        if (!field)
            continue;
        places->addWidget(label(text, field), row, column);
        places->addWidget(field, row, column + 1);
        places->setColumnStretch(column + 1, field == &memo ? 3 : 2);
    }
    if (kind.dated_only)
        places->setColumnStretch(2, 12); // keeps the date as narrow as on other bills
    return places;
}

// Where all amounts are hidden as costs, their total would give them away.
static bool shows_amounts(const datastore &grid, const line_kind &kind)
{
    return std::ranges::any_of(std::array{kind.amount, "zkje"}, [&grid](const char *name) {
        const object *column = grid.shown().find(name);
        return column && grid.is_visible(*column);
    });
}

QLayout *bill_window::bottom_row()
{
    total.setObjectName("total");
    total.setText("-123456789.00");
    total.setMinimumWidth(total.sizeHint().width()); // or a longer one would push the save button away from its click
    paid.setFixedWidth(110);
    save_button.setProperty("main", true);
    actions = new QHBoxLayout;
    actions->addWidget(&add_button);
    actions->addWidget(&delete_button);

    auto *row = new QHBoxLayout;
    row->setSpacing(12);
    row->addLayout(actions);
    row->addStretch();
    if (kind.money || shows_amounts(*grids.back(), kind.lines.back())) {
        row->addWidget(label(kind.total.label, nullptr));
        row->addWidget(&total);
        row->addSpacing(16);
    }
    if (kind.money) {
        row->addWidget(label(QString(kind.money->label) + "(&P)", &paid));
        row->addWidget(&paid);
        row->addSpacing(16);
    }
    row->addWidget(&save_button);
    row->addWidget(&close_button);
    return row;
}

QPushButton *bill_window::add_action(const QString &caption, std::function<void()> action)
{
    auto *made = new single_click_button(std::move(action), caption);
    actions->addWidget(made);
    return made;
}
