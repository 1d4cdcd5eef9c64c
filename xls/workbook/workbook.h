#pragma once
// Writes Excel 97-2003 workbooks: open a file, add a sheet, fill its cells, close.
#include "xls/workbook/formats.h"
#include "xls/workbook/strings.h"
#include "xls/workbook/worksheet.h"
#include <QSaveFile>
#include <array>

class n_xls_workbook {
public:
    /// Takes the file that of_close() will write; until then an older one stays as it is. Like everything
    /// here that may refuse, both tell the operator why and answer -1.
    int of_open(const QString &path);
    int of_close(); // also destroys the sheets
    /// Like of_close(), but returns the failure in place of showing it; "" if the file was written.
    QString write_file();

    /// Without a name the sheet gets a number. A refused name gives no sheet.
    n_xls_worksheet *of_add_worksheet(QString name = {});

    /// What a cell takes as its inv_format: one for all cells that look alike.
    const n_xls_format *of_shared(const n_xls_format &format) { return inv_formats.of_shared(format); }
    int of_add_format(n_xls_format format) { return inv_formats.of_get_xf_index(format); }
    /// Of a format that was added. Others have the default format's index and the position 65535.
    int of_xf_index(const n_xls_format &format) const;
    quint16 of_format_position(const n_xls_format *format) const;
    quint32 of_add_string(const QString &text) { return inv_sst.of_add(text); }

    int of_set_custom_color(int index, int red, int green, int blue);
    void of_set_palette_default();

private:
    friend class n_xls_worksheet;
    QByteArray of_store_workbook();
    void of_store_names(QByteArray &globals) const;

    std::unique_ptr<QSaveFile> file;
    std::vector<std::unique_ptr<n_xls_worksheet>> sheets;
    quint16 active_sheet = 0, first_sheet = 0; // from 0
    n_xls_formats inv_formats;
    n_xls_format default_format;
    n_cst_sst inv_sst;
    std::array<quint32, 56> palette; // 0x00BBGGRR
};

/// Tells the operator why something was refused; -1.
int refuse(const QString &title, const QString &text);
