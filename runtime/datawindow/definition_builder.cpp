// The builder in which all definitions are written.
#include "runtime/datawindow/definition.h"

definition_builder grid(const QString &name, const QString &sql)
{
    design start;
    start.name = name;
    start.sql = sql;
    start.has_lines = true;
    start.bands = {{band_kind::header, 0, down(32), {}}, {band_kind::detail, 0, down(28), {}}};
    return definition_builder(start);
}

definition_builder form(const QString &name, const QString &sql)
{
    design start;
    start.name = name;
    start.sql = sql;
    start.style = presentation::form;
    return definition_builder(start);
}

static QRect in_units(const QRectF &pixels)
{
    return {across(pixels.x()), down(pixels.y()), across(pixels.width()), down(pixels.height())};
}

static Qt::Alignment natural_alignment(const object &cell)
{
    return cell.takes_numbers() ? Qt::AlignRight : Qt::AlignLeft;
}

static int natural_width(const object &cell)
{
    if (cell.format == QLatin1String(moment_format))
        return 150;
    return cell.takes_dates() ? 96 : cell.takes_numbers() ? 90 : 120;
}

object &definition_builder::add(band_kind kind, object added, int level)
{
    for (band &candidate : parts.bands) {
        if (candidate.kind == kind && candidate.level == level) {
            last_band = kind;
            last_level = level;
            return candidate.objects.emplace_back(std::move(added));
        }
    }
    qFatal("%s has no band for %s", qPrintable(parts.name), qPrintable(added.name));
}

band &definition_builder::current_band()
{
    for (band &candidate : parts.bands)
        if (candidate.kind == last_band && candidate.level == last_level)
            return candidate;
    qFatal("%s: no band yet", qPrintable(parts.name));
}

object &definition_builder::last()
{
    if (current_band().objects.empty())
        qFatal("%s: nothing to modify yet", qPrintable(parts.name));
    return current_band().objects.back();
}

void definition_builder::add_column(object cell, const QString &heading)
{
    const int wide = across(natural_width(cell));
    object title;
    title.name = cell.name + "_t";
    title.text = heading;
    title.align = Qt::AlignHCenter;
    title.place = {next_x, 0, wide, down(32)};
    cell.place = {next_x, 0, wide, down(28)};
    cell.align = natural_alignment(cell);
    add(band_kind::header, title);
    add(band_kind::detail, cell);
    next_x += wide + 1; // columns that touch would be taken for one in a workbook
}

definition_builder &definition_builder::column(const QString &name, const QString &heading, const char *format)
{
    object cell;
    cell.kind = object_kind::column;
    cell.name = name;
    cell.format = format;
    add_column(cell, heading);
    return *this;
}

definition_builder &definition_builder::computed(const QString &name, const QString &heading, const QString &expression,
                                                 const char *format)
{
    object cell;
    cell.kind = object_kind::computed;
    cell.name = name;
    cell.text = expression;
    cell.format = format;
    add_column(cell, heading);
    return *this;
}

static bool belongs_to(const object &entry, const QString &column)
{
    return entry.name == column || entry.name == column + "_t" || entry.name == column + "_total"
           || entry.name == column + "_subtotal";
}

definition_builder &definition_builder::width(int pixels)
{
    const QString name = last().name;
    next_x += across(pixels) - last().place.width();
    for (band &each : parts.bands)
        for (object &entry : each.objects)
            if (belongs_to(entry, name))
                entry.place.setWidth(across(pixels));
    return *this;
}

// The first sum of its kind also adds the band, with the label in the first column.
void definition_builder::add_sum(band_kind kind, int level, const char *ending, const char *label,
                                 const QString &expression)
{
    object sum = last();
    sum.kind = object_kind::computed;
    sum.text = expression;
    sum.name += ending;
    sum.edit = edit_style::none;
    sum.bold = true;
    if (!parts.find_band(kind, level)) {
        const auto is_summary = [](const band &each) { return each.kind == band_kind::summary; };
        parts.bands.insert(std::find_if(parts.bands.begin(), parts.bands.end(), is_summary),
                           {kind, level, down(28), {}});
        const object &first = parts.find_band(band_kind::detail)->objects.front();
        object name;
        name.name = first.name + ending;
        name.text = label;
        name.place = first.place;
        name.bold = true;
        if (name.name != sum.name)
            add(kind, name, level);
    }
    add(kind, sum, level);
    last_band = band_kind::detail; // further modifiers apply to the column, not to its sum
    last_level = 0;
}

definition_builder &definition_builder::total(const QString &expression)
{
    add_sum(band_kind::summary, 0, "_total", "合计",
            expression.isEmpty() ? "sum(" + last().name + " for all)" : expression);
    return *this;
}

definition_builder &definition_builder::subtotal(const QString &expression)
{
    add_sum(band_kind::group_trailer, 1, "_subtotal", "小计",
            expression.isEmpty() ? "sum(" + last().name + " for group 1)" : expression);
    return *this;
}

definition_builder &definition_builder::in(band_kind kind, int height, int level)
{
    while (kind == band_kind::header && parts.find_band(kind, level))
        ++level;
    parts.bands.push_back({kind, level, down(height), {}});
    last_band = kind;
    last_level = level;
    return *this;
}

definition_builder &definition_builder::put(const QString &name, const QString &caption, QRectF place)
{
    object text;
    text.name = name;
    text.text = caption;
    text.place = in_units(place);
    add(last_band, text, last_level);
    return *this;
}

definition_builder &definition_builder::field(const QString &name, QRectF place, const char *format)
{
    object cell;
    cell.kind = object_kind::column;
    cell.name = name;
    cell.format = format;
    cell.place = in_units(place);
    cell.align = natural_alignment(cell);
    add(last_band, cell, last_level);
    return *this;
}

definition_builder &definition_builder::result(const QString &name, const QString &expression, QRectF place,
                                               const char *format)
{
    field(name, place, format);
    last().kind = object_kind::computed;
    last().text = expression;
    return *this;
}

definition_builder &definition_builder::line(QPointF from, QPointF to, Qt::PenStyle style, int pixels)
{
    object drawn;
    drawn.kind = object_kind::line;
    drawn.pen_style = style;
    drawn.pen_width = down(pixels);
    drawn.place = in_units(QRectF(from, to));
    add(last_band, drawn, last_level);
    return *this;
}

definition_builder &definition_builder::picture(const QString &name, QRectF place, const QString &file)
{
    put(name, file, place);
    last().kind = object_kind::picture;
    return *this;
}

definition_builder &definition_builder::report(const QString &name, const QString &definition_name,
                                               const QStringList &arguments, QRectF place)
{
    put(name, definition_name, place);
    last().kind = object_kind::report;
    last().arguments = arguments;
    return *this;
}

definition_builder &definition_builder::editable()
{
    last().edit = edit_style::text;
    return *this;
}

definition_builder &definition_builder::list(const QString &definition_name, const QString &list_column)
{
    last().edit = edit_style::list;
    last().list = definition_name;
    last().list_column = list_column.isEmpty() ? last().name : list_column;
    return *this;
}

definition_builder &definition_builder::list_arguments(const std::vector<value> &arguments)
{
    last().list_arguments = arguments;
    return *this;
}

definition_builder &definition_builder::closed()
{
    last().closed = true;
    return *this;
}

definition_builder &definition_builder::choices(const QStringList &values)
{
    last().edit = edit_style::list;
    last().choices = values;
    return closed();
}

definition_builder &definition_builder::check()
{
    last().edit = edit_style::check;
    return *this;
}
definition_builder &definition_builder::locked(const QString &by_row)
{
    last().locked = by_row;
    return *this;
}

definition_builder &definition_builder::cost()
{
    const QString name = last().name;
    for (band &each : parts.bands)
        for (object &entry : each.objects)
            if (belongs_to(entry, name))
                entry.cost = true;
    return *this;
}

definition_builder &definition_builder::sparse()
{
    last().sparse = true;
    return *this;
}
definition_builder &definition_builder::bold()
{
    last().bold = true;
    return *this;
}
definition_builder &definition_builder::italic()
{
    last().italic = true;
    return *this;
}
definition_builder &definition_builder::face(const QString &family)
{
    last().face = family;
    return *this;
}
definition_builder &definition_builder::size(double points)
{
    last().size = points;
    return *this;
}
definition_builder &definition_builder::wrap()
{
    last().wrap = true;
    return *this;
}
definition_builder &definition_builder::boxed()
{
    last().boxed = true;
    return *this;
}
definition_builder &definition_builder::align(Qt::Alignment to)
{
    last().align = to;
    return *this;
}
definition_builder &definition_builder::colour(const QColor &constant, const QString &by_row)
{
    last().colour = constant;
    return by_row.isEmpty() ? *this : this->by_row(trait::colour, by_row);
}
definition_builder &definition_builder::background(const QColor &constant)
{
    last().background = constant;
    return *this;
}
definition_builder &definition_builder::by_row(trait changing, const QString &expression)
{
    last().traits_by_row.emplace_back(changing, expression);
    return *this;
}
definition_builder &definition_builder::over(const QString &first_column, const QString &last_column)
{
    const object *left = parts.find(first_column), *right = parts.find(last_column);
    if (!left || !right)
        qFatal("%s lacks a column under %s", qPrintable(parts.name), qPrintable(last().name));
    last().place.setLeft(left->place.left());
    last().place.setRight(right->place.right());
    return *this;
}
definition_builder &definition_builder::row_in_detail(int row)
{
    last().row_in_detail = row;
    current_band().rows = std::max(current_band().rows, row);
    return *this;
}
definition_builder &definition_builder::visible(const QString &by_row)
{
    last().visible.by_row = by_row;
    return *this;
}
definition_builder &definition_builder::tag(const QString &mark)
{
    last().tag = mark;
    return *this;
}

definition_builder &definition_builder::band_background(const QColor &constant, const QString &by_row)
{
    current_band().background = {constant, by_row};
    return *this;
}
definition_builder &definition_builder::zoom(int percent)
{
    parts.zoom = percent;
    return *this;
}
definition_builder &definition_builder::grouped(const QStringList &columns, bool new_page)
{
    parts.groups.push_back({columns, new_page});
    return *this;
}
definition_builder &definition_builder::updates(const QString &table)
{
    parts.update_table = table;
    return *this;
}
