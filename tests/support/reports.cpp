#include "support/reports.h"

static QString cell_text(const value &held)
{
    if (held.is_number())
        return round(held.num(), 4).text();
    const QString text = held.text();
    return text.isEmpty() ? "-" : text.startsWith("2026-") ? text.mid(5, 5) : text;
}

QStringList rows_of(const datastore &shown, const QString &columns)
{
    QStringList rows;
    for (int row = 0; row < shown.row_count(); ++row) {
        QStringList cells;
        for (const QString &column : columns.split(' '))
            cells.append(cell_text(shown.evaluate(column, row)));
        rows.append(cells.join(' '));
    }
    return rows;
}

void story_test::SetUp()
{
    account_set_test::SetUp();
    story::enter();
}

void story_test::TearDown()
{
    today_stand_in = {};
    account_set_test::TearDown();
}

report_window &story_test::open(const QString &name, const story::days &days, const arguments &keys)
{
    report_window *shown = open_report(name, keys);
    if (!shown)
        throw std::invalid_argument("no report is named " + name.toStdString());
    if (days.first.isValid()) {
        shown->set_period(days.first, days.last);
        shown->query_button->click();
    }
    return *shown;
}

TEST_P(story_figures, stand_in_the_report)
{
    const figures_case &wanted = GetParam();
    for (const auto &[question, button] : wanted.answers)
        hands.expect(question, button);
    report_window &shown = open(wanted.window, {}, wanted.keys);
    if (wanted.days.first.isValid())
        shown.set_period(wanted.days.first, wanted.days.last);
    for (const auto &[name, text] : wanted.choices.asKeyValueRange())
        shown.field(name).set_text(text.text());
    if (wanted.then)
        wanted.then(shown);
    else
        shown.query_button->click();
    QStringList rows = rows_of(shown.rows, wanted.columns);
    if (wanted.some_rows)
        rows.removeIf([&](const QString &row) { return !wanted.rows.contains(row); });
    EXPECT_EQ(rows, wanted.rows);
    EXPECT_EQ(hands.take_notices(), QStringList());
}
