#pragma once
// The texts of a workbook's cells: each stands in the file once, and the cells hold its number.
#include "xls/workbook/hash_table.h"
#include <QStringList>

class n_cst_sst {
public:
    quint32 of_add(const QString &text); // its number, from 0

    /// The records SST and EXTSST; the second tells where in the workbook's stream every so many texts begin.
    QByteArray of_store_sst(quint32 stream_position);
    QByteArray of_store_extsst() const;

private:
    struct bucket {
        quint32 stream_pos;
        quint16 record_offset;
    };
    n_cst_unicode_hash_long inv_hash; // positions from 1
    QStringList strings;
    quint32 iul_total = 0;
    int ii_bucket_size = 8;
    std::vector<bucket> istr_buckets;
};
