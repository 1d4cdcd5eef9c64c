#pragma once
// What a DataWindow shows: its query, its bands with their objects, how its cells are edited.
// Definitions are objects of static storage; each is found by its name.
#include "runtime/value/format.h"
#include <QColor>
#include <QMarginsF>
#include <QRect>
#include <QStringList>
#include <vector>

// Layout units, in which definitions are measured whatever the font and the screen: a character of
// 7 pixels is 30 across, a point is 4.9 down. Paper and Excel are made from them.
constexpr double units_across = 30 / 7.0; // a pixel of 1/96 inch
constexpr double units_down = 4.9 * 0.75;
constexpr int across(double pixels) { return int(pixels * units_across + 0.5); }
constexpr int down(double pixels) { return int(pixels * units_down + 0.5); }

enum class presentation { grid, form }; // a table with headings; objects at free places
enum class band_kind { header, group_header, detail, group_trailer, summary, footer };
enum class object_kind { text, column, computed, line, picture, report };
enum class edit_style { none, text, list, check };

/// A property that is either constant or computed for each row by an expression.
template<class T>
struct varying {
    T constant{};
    QString by_row;
};

/// How a text is shown, on screen, paper and sheet alike.
struct appearance {
    QString format; // of the value; also tells whether a cell takes numbers, dates or texts
    Qt::Alignment align = Qt::AlignLeft;
    QString face;       // "" is the font of the surroundings
    double size = 9.75; // points; 13 pixels on the screen
    bool bold = false;
    bool italic = false;
    QColor colour{0x23, 0x29, 0x2a};
    QColor background = Qt::transparent;
};

/// The parts of an appearance that an expression may decide by row. It gives a text for format, face and the colours
/// ("#ff0000"), points for size, a condition for bold and italic, and 0 left, 1 right or 2 centre for align.
/// Null and "" leave the object's own.
enum class trait { format, align, face, size, bold, italic, colour, background };

struct object : appearance {
    object_kind kind = object_kind::text;
    QString name;
    QRect place;  // layout units, within the band
    QString text; // caption, expression, picture file, or name of the nested definition
    QString tag;  // a free mark; the export can leave out lines by it
    bool wrap = false;
    bool boxed = false;
    bool cost = false;   // hidden where the operator may not see costs
    bool sparse = false; // empty where it repeats the row above
    varying<bool> visible{true, {}};
    std::vector<std::pair<trait, QString>> traits_by_row;
    int row_in_detail = 1; // which of the band's rows it shows

    Qt::PenStyle pen_style = Qt::SolidLine; // of a line
    int pen_width = down(1);

    QStringList arguments; // columns whose values a nested report is retrieved with

    edit_style edit = edit_style::none;
    QString locked;      // no editing in rows where this expression holds
    QString list;        // definition of the drop-down list
    QString list_column; // the column of that list that is shown and stored
    std::vector<value> list_arguments;
    QStringList choices; // a fixed list, in place of a definition
    bool closed = false; // the cell takes only what its list offers

    bool takes_numbers() const { return kind_of_format(format) == format_kind::number; }
    bool takes_dates() const { return is_date_format(format); }
    bool is_title() const { return name == "report_title"; }
};

struct band {
    band_kind kind;
    int level = 0; // of a group, from 1
    int height = 0;
    std::vector<object> objects;
    varying<QColor> background{Qt::transparent, {}};
    int rows = 1;            // of data, side by side in a detail band
    int title_height = 0;    // of a grid's header: the part above the table
    bool has_levels = false; // of a grid's header: it has a title or several levels of headings
};

struct group {
    QStringList columns; // a new group begins where one of them changes
    bool new_page = false;
};

struct paper {
    QSizeF millimetres{210, 297};
    bool landscape = false;
    QMarginsF margins{12, 12, 12, 12};
};

/// The contents of a definition, which can be copied while it is being built.
struct design {
    QString name;
    QString sql;
    presentation style = presentation::grid;
    std::vector<band> bands;   // in the order of the page
    std::vector<group> groups; // outermost first
    QString update_table;      // "" is read-only
    bool has_lines = false;    // vertical and horizontal lines between the cells, on paper
    int zoom = 100;            // percent, on paper and on the printed sheet; 100 fits the paper's width

    const band *find_band(band_kind kind, int level = 0) const;
    const object *find(const QString &object_name) const;
};

class definition : public design {
public:
    definition(const class definition_builder &built); // registers it under its name
    definition(const definition &) = delete;
    ~definition();

    /// Aborts the program with a message if no definition has the name.
    static const definition &named(const QString &name);
    static const QHash<QString, const definition *> &all();
};

/// Builds a definition; each modifier applies to the object added last.
class definition_builder {
public:
    explicit definition_builder(design start) : parts(std::move(start)) {}
    operator design() const { return parts; }

    // Grids: columns from left to right, with heading, cell and, if asked for, a total below.
    definition_builder &column(const QString &name, const QString &heading, const char *format = "");
    definition_builder &computed(const QString &name, const QString &heading, const QString &expression,
                                 const char *format = "");
    definition_builder &width(int pixels);
    definition_builder &total(const QString &expression = {});
    definition_builder &subtotal(const QString &expression = {}); // below each of the outermost groups

    // Forms and reports: bands first, then what stands in them. Places are in pixels of 1/96 inch.
    // Further headers stand above a grid's headings, the first on top. Down to the one with a "report_title"
    // they are its title; the others are levels of headings.
    definition_builder &in(band_kind kind, int height, int level = 0);
    definition_builder &put(const QString &name, const QString &caption, QRectF place);
    definition_builder &field(const QString &name, QRectF place, const char *format = "");
    definition_builder &result(const QString &name, const QString &expression, QRectF place, const char *format = "");
    definition_builder &line(QPointF from, QPointF to, Qt::PenStyle style = Qt::SolidLine, int pixels = 1);
    definition_builder &picture(const QString &name, QRectF place, const QString &file = {});
    definition_builder &report(const QString &name, const QString &definition_name, const QStringList &arguments,
                               QRectF place);

    definition_builder &editable(); // typed text, number or date
    definition_builder &list(const QString &definition_name, const QString &list_column = {});
    definition_builder &list_arguments(const std::vector<value> &arguments);
    definition_builder &closed();                           // of a list: only its values
    definition_builder &choices(const QStringList &values); // a closed list of fixed values
    definition_builder &check();                            // "Y" or "N"
    definition_builder &locked(const QString &by_row);
    definition_builder &cost();
    definition_builder &sparse();
    definition_builder &bold();
    definition_builder &italic();
    definition_builder &face(const QString &family);
    definition_builder &size(double points);
    definition_builder &wrap();
    definition_builder &boxed();
    definition_builder &align(Qt::Alignment to);
    definition_builder &colour(const QColor &constant, const QString &by_row = {});
    definition_builder &background(const QColor &constant);
    definition_builder &by_row(trait changing, const QString &expression);
    definition_builder &over(const QString &first_column, const QString &last_column); // of a grid
    definition_builder &row_in_detail(int row); // from 1: the band then shows so many rows side by side
    definition_builder &visible(const QString &by_row);
    definition_builder &tag(const QString &mark);

    definition_builder &band_background(const QColor &constant, const QString &by_row = {});
    definition_builder &zoom(int percent);
    definition_builder &grouped(const QStringList &columns, bool new_page = false);
    definition_builder &updates(const QString &table);

private:
    object &add(band_kind kind, object added, int level = 0);
    object &last();
    band &current_band();
    void add_column(object cell, const QString &heading);
    void add_sum(band_kind kind, int level, const char *ending, const char *label, const QString &expression);

    design parts;
    band_kind last_band = band_kind::detail;
    int last_level = 0;
    int next_x = 0; // where the next grid column starts
};

definition_builder grid(const QString &name, const QString &sql = {});
definition_builder form(const QString &name, const QString &sql = {});
