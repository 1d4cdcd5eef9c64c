// How objects and bands look in a given row. The painter and the export both ask here.
#include "runtime/datawindow/datastore.h"

// Black stands for no background, as does what is no colour.
static QColor as_background(const QColor &colour)
{
    return colour.isValid() && colour != Qt::black ? colour : QColor(Qt::transparent);
}

static void change(appearance &look, trait changing, const value &to)
{
    switch (changing) {
    case trait::format:
        look.format = to.text();
        break;
    case trait::align:
        look.align &= Qt::AlignVertical_Mask;
        look.align |= to.integer() == 1 ? Qt::AlignRight : to.integer() == 2 ? Qt::AlignHCenter : Qt::AlignLeft;
        break;
    case trait::face:
        look.face = to.text();
        break;
    case trait::size:
        look.size = to.real() != 0 ? std::abs(to.real()) : look.size;
        break;
    case trait::bold:
        look.bold = expression::is_true(to);
        break;
    case trait::italic:
        look.italic = expression::is_true(to);
        break;
    case trait::colour:
        look.colour = QColor(to.text());
        break;
    case trait::background:
        look.background = QColor(to.text());
    }
}

appearance datastore::look(const object &shown, int row) const
{
    appearance result = shown;
    for (const auto &[changing, by_row] : shown.traits_by_row)
        if (const value answer = row < 0 ? value() : evaluate(by_row, row); !answer.is_blank())
            change(result, changing, answer);
    result.background = as_background(result.background);
    return result;
}

QColor datastore::background(const band &shown, int row) const
{
    const auto &[constant, by_row] = shown.background;
    const QString name = by_row.isEmpty() || row < 0 ? QString() : evaluate(by_row, row).text();
    return as_background(name.isEmpty() ? constant : QColor(name));
}

std::optional<int> datastore::row_shown(const object &shown, int row) const
{
    const int own = row + shown.row_in_detail - 1;
    if (own == row || (own < row_count() && same_group(row, own, int(current->groups.size()))))
        return own;
    return {};
}
