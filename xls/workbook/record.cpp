#include "xls/workbook/record.h"

// The length field of the first chunk counts without its header, so that chunk holds 4 bytes less.
void split_record(QByteArray &stream, qsizetype start)
{
    const QByteArray rest = stream.sliced(start + record_limit);
    stream.truncate(start + record_limit);
    qToLittleEndian(u16(record_limit - 4), stream.data() + start + 2);
    for (qsizetype at = 0; at < rest.size(); at += record_limit) {
        const QByteArray chunk = rest.sliced(at, std::min(record_limit, rest.size() - at));
        add_bytes(stream, record_id::continuation, u16(chunk.size()), chunk);
    }
}

void add_beginning(QByteArray &stream, part_of_file part)
{
    constexpr u16 version = 0x0600, build = 6319, year = 1997;
    add_record(stream, record_id::beginning_of_part, version, u16(part), build, year, u32(0x4041), u32(0x0106));
}
