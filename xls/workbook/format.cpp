#include "xls/workbook/format.h"

#include "runtime/value/format.h"
#include "xls/workbook/record.h"
#include <QHash>

xls_colour::xls_colour(const QString &name)
{
    static const QHash<QString, int> names = {
        {"black", 8},    {"white", 9},    {"red", 10},    {"lime", 11}, {"blue", 12},  {"yellow", 13},
        {"magenta", 14}, {"fuchsia", 14}, {"aqua", 15},   {"cyan", 15}, {"brown", 16}, {"green", 17},
        {"navy", 18},    {"purple", 20},  {"silver", 22}, {"gray", 23}, {"grey", 23},  {"orange", 53}};
    index = names.value(name.trimmed().toLower(), none);
}

static int set_within(qint16 &field, int n, int last)
{
    if (n < 0 || n > last)
        return -1;
    field = qint16(n);
    return 1;
}

int n_xls_format::of_set_script(int code) { return set_within(ii_script, code, 2); }
int n_xls_format::of_set_pattern(int pattern) { return set_within(ii_pattern, pattern, 18); }
int n_xls_format::of_set_rotation(int degrees) { return set_within(ii_rotation, degrees, degrees == 255 ? 255 : 180); }

int n_xls_format::of_set_align(const QString &name)
{
    static const QHash<QString, int> across = {{"left", 1}, {"centre", 2},  {"center", 2}, {"right", 3},
                                               {"fill", 4}, {"justify", 5}, {"merge", 6},  {"equal_space", 7}};
    static const QHash<QString, int> down = {{"top", 0},    {"vcentre", 1},  {"vcenter", 1},
                                             {"bottom", 2}, {"vjustify", 3}, {"vequal_space", 4}};
    const QString wanted = name.trimmed().toLower();
    if (across.contains(wanted))
        of_set_text_h_align(across[wanted]);
    else if (down.contains(wanted))
        of_set_text_v_align(down[wanted]);
    else
        return -1;
    return 1;
}

QByteArray n_xls_format::of_store_font() const
{
    const u16 options = u16(2 * ii_italic + 8 * ii_strikeout + 16 * ii_outline + 32 * ii_shadow);
    const QString name = is_font_name.left(255);
    QByteArray record;
    add_record(record, record_id::font, u16(ii_size * 20), options, iui_color, iui_bold, u16(ii_script),
               u8(ii_underline), u8(ii_font_family), u8(ii_font_charset), u8(0), u8(name.size()), u8(1), name);
    return record;
}

QByteArray n_xls_format::of_store_xf(bool style) const
{
    const bool aligned = ii_text_h_align != 0 || ii_text_v_align != 2 || ii_text_wrap != 0;
    const bool lined = ii_bottom != 0 || ii_top != 0 || ii_left != 0 || ii_right != 0;
    const bool filled = ii_fg_color != 64 || ii_bg_color != 65 || ii_pattern != 0;
    const bool guarded = ii_hidden != 0 || ii_locked != 1;
    const int used =
        4 * (iui_num_format != 0) + 8 * (iui_font_index != 0) + 16 * aligned + 32 * lined + 64 * filled + 128 * guarded;

    // A fill of one colour is a solid pattern in that colour, whichever of the two was set.
    int ground = ii_bg_color == xls_colour::none ? 65 : ii_bg_color;
    int figure = ii_fg_color == xls_colour::none ? 64 : ii_fg_color;
    int pattern = ii_pattern;
    if (pattern <= 1 && ground != 65 && figure == 64)
        figure = ground, ground = 64, pattern = 1;
    else if (pattern <= 1 && ground == 65 && figure != 64)
        ground = 64, pattern = 1;

    const auto line_colour = [](int style, int colour) {
        return u32(style == 0 ? 0 : colour == xls_colour::none ? 64 : colour);
    };
    const u32 sides = u32(ii_left) | u32(ii_right) << 4 | u32(ii_top) << 8 | u32(ii_bottom) << 12
                      | line_colour(ii_left, ii_left_color) << 16 | line_colour(ii_right, ii_right_color) << 23;
    const u32 ends =
        line_colour(ii_top, ii_top_color) | line_colour(ii_bottom, ii_bottom_color) << 7 | u32(pattern) << 26;

    constexpr u8 codes[] = {0, 255, 90, 180};
    QByteArray record;
    add_record(record, record_id::cell_format, iui_font_index, iui_num_format,
               u16(style ? 0xFFF5 : ii_locked + 2 * ii_hidden),
               u8(ii_text_h_align + 8 * ii_text_wrap + 16 * ii_text_v_align + 128 * ii_text_justlast),
               ii_rotation < 4 ? codes[ii_rotation] : u8(ii_rotation), u8(0), u8(used), sides, ends,
               u16(figure + 128 * ground));
    return record;
}

QString n_xls_format::of_num_format() const
{
    const QString text = is_num_format.trimmed();
    const bool is_plain = text.isEmpty() || text == "?" || text == "!";
    return is_plain ? "General" : is_num_format;
}

// Numbers of a key stand side by side, each at least as wide as given; a text stands behind its length.
static QString digits(int n, int width) { return QString::number(n).rightJustified(width, '0'); }
static QString counted(const QString &text) { return digits(int(to_gbk(text).size()), 3) + text; }

QString n_xls_format::of_font_key() const
{
    QString key = counted(is_font_name) + digits(ii_size, 4) + digits(ii_script, 2) + digits(ii_underline, 2)
                  + digits(ii_strikeout, 2) + digits(iui_bold, 3) + digits(ii_outline, 2) + digits(ii_font_family, 4)
                  + digits(ii_font_charset, 6) + digits(ii_shadow, 2) + digits(iui_color, 3) + digits(ii_italic, 1);
    return key.replace(' ', '_');
}

QString n_xls_format::of_format_key() const
{
    QString key = digits(iui_num_format, 5) + counted(of_num_format()) + digits(ii_hidden, 1) + digits(ii_locked, 1)
                  + digits(ii_text_h_align, 2) + digits(ii_text_wrap, 1) + digits(ii_text_v_align, 2)
                  + digits(ii_text_justlast, 2) + digits(ii_rotation, 3);
    for (int n : {ii_fg_color, ii_bg_color, ii_pattern, ii_bottom, ii_top, ii_left, ii_right, ii_bottom_color,
                  ii_top_color, ii_left_color, ii_right_color})
        key += digits(n, 3);
    key += digits(ii_key_mark, 1) + of_font_key();
    return key.replace(' ', '_');
}

size_t qHash(const n_xls_format &format, size_t seed)
{
    static_assert(std::has_unique_object_representations_v<n_xls_format_numbers>);
    const n_xls_format_numbers &numbers = format;
    return qHashBits(&numbers, sizeof numbers, qHashMulti(seed, format.is_num_format, format.is_font_name));
}
