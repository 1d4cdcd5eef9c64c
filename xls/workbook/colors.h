#pragma once
// Turns the colours of a report into indexes of the workbook's palette.
#include <QtGlobal>
#include <vector>

class n_xls_workbook;

class n_xls_colors {
public:
    explicit n_xls_colors(n_xls_workbook &workbook) : inv_workbook(workbook) {}

    /// Colours of a report: red in the low byte; from 0x1000000 on those of the system.
    static qint32 of_dw_color_to_rgb(qint32 colour);
    /// 65 stands for no colour, -1 for one that the full palette has no room for.
    int of_rgb_to_palette(qint32 rgb);

private:
    n_xls_workbook &inv_workbook;
    std::vector<qint32> custom; // the n-th has the index 64 - n
};
