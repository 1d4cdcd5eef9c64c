#include "xls/workbook/formats.h"

static int built_in(const QString &num_format)
{
    // Those that look alike in every country.
    static const QHash<QString, int> indexes = {{"0", 1},        {"0.00", 2},   {"#,##0", 3},     {"#,##0.00", 4},
                                                {"0%", 9},       {"0.00%", 10}, {"0.00E+00", 11}, {"h:mm", 20},
                                                {"h:mm:ss", 21}, {"@", 49}};
    return indexes.value(num_format);
}

int n_xls_formats::of_get_xf_index(n_xls_format &format)
{
    format.is_num_format = format.of_num_format();
    int &position = positions[format.of_format_key()];
    if (position > 0)
        return position;
    position = int(positions.size());

    int &font = fonts[format.of_font_key()];
    if (font == 0) {
        font = int(fonts.size());
        iblb_fonts += format.of_store_font();
    }
    format.iui_font_index = quint16(font + default_fonts);

    const QString &text = format.is_num_format;
    if (format.iui_num_format == 0 && text.compare("general", Qt::CaseInsensitive) != 0) {
        format.iui_num_format = quint16(built_in(text));
        if (format.iui_num_format == 0) {
            if (!is_num_formats.contains(text))
                is_num_formats += text;
            format.iui_num_format = quint16(is_num_formats.indexOf(text) + first_num_format);
        }
    }
    iblb_xfs += format.of_store_xf(false);
    return position;
}
