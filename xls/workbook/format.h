#pragma once
// How a cell looks, and the records that a workbook makes of it.
#include <QByteArray>
#include <QString>

/// Index of a colour: 8 to 63 are the workbook's palette; 0 to 7 mean its first eight. What is no colour,
/// also by name, leaves the choice to the program that shows the workbook.
class xls_colour {
public:
    static constexpr int none = 0x7FFF;
    xls_colour(int index) : index(index < 0 || index > 63 ? none : index < 8 ? index + 8 : index) {}
    xls_colour(const QString &name);
    xls_colour(const char *name) : xls_colour(QString::fromUtf8(name)) {}
    operator int() const { return index; }

private:
    int index;
};

/// The numbers of a format, apart from its texts because they are hashed as bytes.
struct n_xls_format_numbers {
    quint16 iui_font_index = 0; // given by the workbook
    quint16 iui_num_format = 0; // of a built-in format; 0 leaves it to the text
    qint16 ii_size = 10;        // points
    quint16 iui_bold = 400;     // 700 is bold
    qint16 ii_italic = 0;
    quint16 iui_color = xls_colour::none;
    qint16 ii_underline = 0;
    qint16 ii_strikeout = 0;
    qint16 ii_outline = 0;
    qint16 ii_shadow = 0;
    qint16 ii_script = 0; // 1 above, 2 below the line
    qint16 ii_font_family = 0;
    qint16 ii_font_charset = 0;
    qint16 ii_hidden = 0;
    qint16 ii_locked = 1;
    qint16 ii_text_h_align = 0; // 1 left, 2 centre, 3 right
    qint16 ii_text_wrap = 0;
    qint16 ii_text_v_align = 2; // 0 top, 1 centre, 2 bottom
    qint16 ii_text_justlast = 0;
    qint16 ii_rotation = 0;
    qint16 ii_fg_color = 64; // the system's text colour
    qint16 ii_bg_color = 65; // and its ground: no fill
    qint16 ii_pattern = 0;
    qint16 ii_bottom = 0; // lines: 1 thin, 2 medium, 3 dashed, 4 dotted, 5 thick
    qint16 ii_top = 0;
    qint16 ii_left = 0;
    qint16 ii_right = 0;
    qint16 ii_bottom_color = 64;
    qint16 ii_top_color = 64;
    qint16 ii_left_color = 64;
    qint16 ii_right_color = 64;
    qint16 ii_key_mark = 0; // keeps apart what looks alike

    bool operator==(const n_xls_format_numbers &) const = default;
};

class n_xls_format : public n_xls_format_numbers {
public:
    QString is_num_format; // "" is "General"
    QString is_font_name = "Arial";

    void of_set_font(const QString &name) { is_font_name = name; }
    void of_set_size(int points) { ii_size = qint16(points); }
    void of_set_bold(bool on) { iui_bold = on ? 700 : 400; }
    void of_set_italic(bool on) { ii_italic = on; }
    void of_set_underline(int style) { ii_underline = qint16(style); }
    void of_set_strikeout(bool on) { ii_strikeout = on; }
    void of_set_outline(bool on) { ii_outline = on; }
    int of_set_script(int code);
    void of_set_color(xls_colour colour) { iui_color = quint16(colour); }

    void of_set_num_format(int built_in) { iui_num_format = quint16(built_in); }
    void of_set_num_format(const QString &text) { is_num_format = text, iui_num_format = 0; }
    void of_set_hidden(bool on) { ii_hidden = on; }
    void of_set_locked(bool on) { ii_locked = on; }

    int of_set_align(const QString &name);
    void of_set_text_h_align(int code) { ii_text_h_align = qint16(code); }
    void of_set_text_v_align(int code) { ii_text_v_align = qint16(code); }
    void of_set_text_wrap(bool on) { ii_text_wrap = on; }
    void of_set_text_justlast() { ii_text_justlast = 1; }
    void of_set_merge() { of_set_text_h_align(6); }
    int of_set_rotation(int degrees); // 91 to 180 turn clockwise, 255 stacks the letters

    void of_set_fg_color(xls_colour colour) { ii_fg_color = qint16(colour); }
    void of_set_bg_color(xls_colour colour) { ii_bg_color = qint16(colour); }
    int of_set_pattern(int pattern);

    void of_set_left(int style) { ii_left = qint16(style); }
    void of_set_right(int style) { ii_right = qint16(style); }
    void of_set_top(int style) { ii_top = qint16(style); }
    void of_set_bottom(int style) { ii_bottom = qint16(style); }
    void of_set_border(int style) { ii_left = ii_right = ii_top = ii_bottom = qint16(style); }
    void of_set_left_color(xls_colour colour) { ii_left_color = qint16(colour); }
    void of_set_right_color(xls_colour colour) { ii_right_color = qint16(colour); }
    void of_set_top_color(xls_colour colour) { ii_top_color = qint16(colour); }
    void of_set_bottom_color(xls_colour colour) { ii_bottom_color = qint16(colour); }
    void of_set_border_color(xls_colour colour)
    {
        ii_left_color = ii_right_color = ii_top_color = ii_bottom_color = qint16(colour);
    }
    void of_set_key_mark() { ii_key_mark = 1; }

    QByteArray of_store_font() const;
    QByteArray of_store_xf(bool style) const; // a cell's otherwise
    QString of_num_format() const;            // never empty
    QString of_font_key() const;              // fonts with equal keys share a record,
    QString of_format_key() const;            // and so do formats

    bool operator==(const n_xls_format &) const = default;
};

size_t qHash(const n_xls_format &format, size_t seed = 0);
