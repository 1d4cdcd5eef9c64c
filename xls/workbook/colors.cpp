#include "xls/workbook/colors.h"

#include "xls/workbook/workbook.h"
#include <algorithm>

static constexpr qint32 transparent = 0x20000000;

qint32 n_xls_colors::of_dw_color_to_rgb(qint32 colour)
{
    if (colour <= 0xFFFFFF || colour == transparent)
        return colour;
    switch (colour) {
    case 0x04000000:
        return 0xC8D0D4; // buttons
    case 0x10000000:
        return 0x808080; // ground behind windows
    case 0x08000000 + 5:
        return 0xFFFFFF; // ground of windows
    default:
        return 0;
    }
}

int n_xls_colors::of_rgb_to_palette(qint32 rgb)
{
    switch (rgb) {
    case transparent:
        return 65;
    case 0:
        return 8;
    case 0xFFFFFF:
        return 9;
    case 0x0000FF:
        return 10;
    case 0x00FF00:
        return 11;
    case 0xFF0000:
        return 12;
    }
    // The palette is filled from its end, down to the fixed colours above.
    constexpr int last = 63, first = 13;
    auto found = std::find(custom.begin(), custom.end(), rgb);
    if (found == custom.end()) {
        if (custom.size() == last - first + 1)
            return -1;
        found = custom.insert(found, rgb);
        inv_workbook.of_set_custom_color(last - int(found - custom.begin()), rgb & 0xFF, rgb >> 8 & 0xFF,
                                         rgb >> 16 & 0xFF);
    }
    return last - int(found - custom.begin());
}
