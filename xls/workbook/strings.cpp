/*
 * Keeps one copy of each text that cells use and writes the table of them. While cells are stored,
 * of_add() numbers each new text from 0 and counts repeats too. When the last text is in,
 * of_store_sst() writes the table, cut into records within the limit, and notes where every so
 * many texts begin. of_store_extsst() turns these notes into a record, so it must run afterwards.
 */
#include "xls/workbook/strings.h"

#include "xls/workbook/record.h"

quint32 n_cst_sst::of_add(const QString &text)
{
    ++iul_total;
    quint32 &position = inv_hash.of_put(text);
    // 0 marks a text that is new. The position kept is one higher than the number returned: the
    // first text keeps 1 and yields 0.
    if (position == 0) {
        strings += text;
        position = quint32(strings.size());
    }
    return position - 1;
}

QByteArray n_cst_sst::of_store_sst(quint32 stream_position)
{
    // Readers expect few buckets, and 8 texts or more in each.
    ii_bucket_size = std::max(8, int(strings.size() / 128) + 1);
    istr_buckets.clear();

    QByteArray stream;
    qsizetype record = 0;
    const auto begin_record = [&](u16 id) {
        record = stream.size();
        add_bytes(stream, id, u16(0));
    };
    const auto end_record = [&] { qToLittleEndian(u16(stream.size() - record - 4), stream.data() + record + 2); };
    const auto room = [&] { return record + 4 + record_limit - stream.size(); };

    begin_record(record_id::shared_texts);
    add_bytes(stream, iul_total, u32(strings.size()));
    for (int i = 0; i < strings.size(); ++i) {
        const QString &text = strings[i];
        // The count and a first character stay together.
        const int first_units = text.isEmpty() ? 0 : text.front().isHighSurrogate() ? 2 : 1;
        if (room() < 3 + 2 * first_units) {
            end_record();
            begin_record(record_id::continuation);
        }
        // Noted after a possible change of record, so both positions point into the record that
        // really holds the text.
        if (i % ii_bucket_size == 0)
            istr_buckets.push_back({stream_position + quint32(stream.size()), quint16(stream.size() - record)});
        add_bytes(stream, u16(text.size()), u8(1));
        for (qsizetype written = 0;;) {
            // A fresh continuation has 8223 bytes left behind its first one, so 4111 units fit and
            // one byte stays free.
            qsizetype chunk = std::min(text.size() - written, room() / 2);
            // Readers decode each record by itself: a character of two units stays whole.
            if (written + chunk < text.size() && text[written + chunk - 1].isHighSurrogate())
                --chunk;
            add_bytes(stream, QStringView(text).sliced(written, chunk));
            written += chunk;
            if (written == text.size())
                break;
            end_record();
            begin_record(record_id::continuation);
            add_bytes(stream, u8(1));
        }
    }
    end_record();
    return stream;
}

QByteArray n_cst_sst::of_store_extsst() const
{
    QByteArray buckets;
    for (const bucket &b : istr_buckets)
        add_bytes(buckets, b.stream_pos, b.record_offset, u16(0));
    QByteArray record;
    add_record(record, record_id::shared_text_index, u16(ii_bucket_size), buckets);
    return record;
}
