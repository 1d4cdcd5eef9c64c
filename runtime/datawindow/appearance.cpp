// How objects and bands look in a given row. The painter and the export both ask here.
#include "runtime/datawindow/datastore.h"

// Black stands for no background, as does what is no colour.
static QColor as_background(const QColor &colour)
{
    // QColor leaves an unknown name invalid, so a misspelt colour ends up transparent too.
    return colour.isValid() && colour != Qt::black ? colour : QColor(Qt::transparent);
}

// Overwrites one trait of a look that starts out as the definition's. Blank answers don't get
// here, because look() drops them and so leaves the constant trait standing.
static void change(appearance &look, trait changing, const value &to)
{
    switch (changing) {
    case trait::format:
        look.format = to.text();
        break;
    case trait::align:
        // Only the horizontal flags are cleared, so the vertical alignment survives. 1 is right, 2
        // is centre, and other numbers, 0 among them, are left.
        look.align &= Qt::AlignVertical_Mask;
        look.align |= to.integer() == 1 ? Qt::AlignRight : to.integer() == 2 ? Qt::AlignHCenter : Qt::AlignLeft;
        break;
    case trait::face:
        look.face = to.text();
        break;
    case trait::size:
        // The sign is dropped, so -9 gives 9, and an answer of 0 keeps the size that the look
        // already has.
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
    // Starts from the constant look; a negative row turns the answers blank and returns just that.
    appearance result = shown;
    for (const auto &[changing, by_row] : shown.traits_by_row)
        if (const value answer = row < 0 ? value() : evaluate(by_row, row); !answer.is_blank())
            change(result, changing, answer);
    // Done last, so that it covers the constant background as well as one that the row chose.
    result.background = as_background(result.background);
    return result;
}

QColor datastore::background(const band &shown, int row) const
{
    const auto &[constant, by_row] = shown.background;
    // An empty answer, or no row to ask about, falls back to the constant colour.
    const QString name = by_row.isEmpty() || row < 0 ? QString() : evaluate(by_row, row).text();
    return as_background(name.isEmpty() ? constant : QColor(name));
}

std::optional<int> datastore::row_shown(const object &shown, int row) const
{
    // row_in_detail counts from 1: in the band drawn for row 4, an object with 3 there shows row 4
    // + 3 - 1 = 6.
    const int own = row + shown.row_in_detail - 1;
    // The bounds check must come before same_group(), which reads cells unchecked. The level is
    // the number of groups, so the later row has to agree in the innermost group as well.
    if (own == row || (own < row_count() && same_group(row, own, int(current->groups.size()))))
        return own;
    return {};
}

void datastore::set_visible(const QString &name, bool visible)
{
    // This can hide an object but not reveal one that the definition hides: is_visible() still
    // asks the definition afterwards.
    visibility[name] = visible;
    data_changed();
}

void datastore::set_caption(const QString &name, const QString &text)
{
    captions[name] = text;
    data_changed();
}

bool datastore::is_visible(const object &entry, int row) const
{
    // Comes before the window's own settings, so set_visible() can't bring back a concealed
    // object.
    if (conceals && conceals(entry))
        return false;
    // A heading and a total go with their column.
    for (const char *ending : {"", "_t", "_total", "_subtotal"})
        if (entry.name.endsWith(QLatin1String(ending))
            && !visibility.value(entry.name.chopped(qsizetype(strlen(ending))), true))
            return false;
    // Without a row the constant decides, even where an expression exists.
    return entry.visible.by_row.isEmpty() || row < 0 ? entry.visible.constant
                                                     : expression::is_true(evaluate(entry.visible.by_row, row));
}

const QString &datastore::caption(const object &entry) const
{
    // The reference returned points into `captions` or into the object itself, so it must not be
    // kept across set_caption() or use().
    const auto changed = captions.constFind(entry.name);
    return changed != captions.constEnd() ? *changed : entry.text;
}

QString datastore::display(const object &entry, int row, int page, int pages) const
{
    // look() evaluates the traits that depend on the row, so it is skipped where there are none.
    const QString format = entry.traits_by_row.empty() ? entry.format : look(entry, row).format;
    // Comes before the check of the row, because a computed object can be evaluated with row -1,
    // as for a page number.
    if (entry.kind == object_kind::computed)
        return formatted(evaluate(entry.text, row, page, pages), format);
    if (entry.kind != object_kind::column)
        return caption(entry);
    if (row < 0 || row >= row_count())
        return {};
    if (entry.edit == edit_style::check)
        return text(row, entry.name) == "Y" ? "√" : "";
    return formatted(get(row, entry.name), format);
}

bool datastore::repeats(const object &entry, int row) const
{
    const int levels = int(current->groups.size());
    // The first row of an innermost group shows its cells even if they equal those above.
    if (!entry.sparse || row <= 0 || (levels > 0 && group_begins(row, levels)))
        return false;
    const std::vector<object> &cells = current->find_band(band_kind::detail)->objects;
    return std::all_of(cells.begin(), cells.end(), [&](const object &each) {
        // The cell itself counts too. With sparse columns A and B and the rows (x, 1), (x, 2), (y,
        // 2), A stays empty in the second row, but B is shown in the third: its 2 repeats, yet A
        // to its left has changed.
        const bool counts = each.sparse && each.place.x() <= entry.place.x() && is_visible(each);
        return !counts || display(each, row) == display(each, row - 1);
    });
}
