#pragma once
// The formats of a workbook: each look, font and number format stands in the file once.
#include "xls/workbook/format.h"
#include <QHash>
#include <QStringList>
#include <unordered_set>

class n_xls_formats {
public:
    /// The format's position, from 1; gives it the indexes of its font and its number format.
    int of_get_xf_index(n_xls_format &format);
    int of_find_format_key(const QString &key) const { return positions.value(key, -1); }

    /// One shared copy for all equal formats. It lives as long as the workbook.
    const n_xls_format *of_shared(const n_xls_format &format) { return &*shared.insert(format).first; }

    // What the file takes in this order, behind the records of the default format.
    QByteArray iblb_fonts;
    QStringList is_num_formats;
    QByteArray iblb_xfs;

private:
    struct hash {
        size_t operator()(const n_xls_format &format) const { return qHash(format); }
    };
    std::unordered_set<n_xls_format, hash> shared;
    QHash<QString, int> positions, fonts;
};

// How many records of the default format stand before those of the registry. No font has the index 4.
constexpr int default_fonts = 5, default_xfs = 15;
constexpr int first_num_format = 164;
