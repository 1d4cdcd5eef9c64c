#include "runtime/storage/compound_file.h"

#include <QDataStream>

// The file is a row of sectors; an allocation table tells for each which one follows it. Streams shorter
// than the cutoff lie in a stream of their own, cut into small sectors with a table of their own.
static constexpr quint32 sector = 512, small_sector = 64, cutoff = 4096;
static constexpr quint32 entries = sector / 4;    // of a table, in one sector
static constexpr quint32 entries_in_header = 109; // sectors of the allocation table that the header lists
static constexpr quint32 is_list = 0xFFFFFFFC, is_table = 0xFFFFFFFD, chain_end = 0xFFFFFFFE, unused = 0xFFFFFFFF;

static constexpr quint32 parts(quint64 size, quint32 of) { return quint32((size + of - 1) / of); }

static void fill(QDataStream &out, quint32 count, quint32 with)
{
    while (count-- > 0)
        out << with;
}

// A chain of sectors that stand side by side.
static void chain(QDataStream &out, quint32 first, quint32 count)
{
    for (quint32 i = 1; i < count; ++i)
        out << first + i;
    if (count > 0)
        out << chain_end;
}

static void directory_entry(QDataStream &out, const QString &name, quint8 kind, quint32 child, quint32 first,
                            quint64 size)
{
    for (int i = 0; i < 32; ++i)
        out << quint16(i < name.size() ? name[i].unicode() : 0);
    out << quint16(name.isEmpty() ? 0 : 2 * name.size() + 2) << kind << quint8(1);
    out << unused << unused << child; // no neighbours
    fill(out, 9, 0);                  // class, state, times
    out << first << size;
}

namespace {
/// Which sectors hold what. In order: the stream, the table of small sectors, the directory, the allocation table,
/// and the lists of those of its sectors that the header has no room for.
struct sector_plan {
    explicit sector_plan(quint64 size) : size(size)
    {
        while (tables * entries < table + tables + lists) {
            ++tables;
            lists = tables > entries_in_header ? parts(tables - entries_in_header, entries - 1) : 0;
        }
    }

    void write_header(QDataStream &out) const;
    void write_directory(QDataStream &out, const QString &stream) const;
    void write_allocation_table(QDataStream &out) const;

    const quint64 size; // of the stream
    const bool is_small = size < cutoff;
    const quint32 data = parts(size, sector), small_table = is_small && size > 0; // numbers of sectors
    const quint32 directory = data + small_table, table = directory + 1;          // first sectors
    quint32 tables = 0, lists = 0;                                                // numbers of sectors
};
}

void sector_plan::write_header(QDataStream &out) const
{
    out << quint64(0xE11AB1A1E011CFD0) << quint64(0) << quint64(0);
    out << quint16(0x3E) << quint16(3) << quint16(0xFFFE) << quint16(9) << quint16(6);
    out << quint16(0) << quint32(0) << quint32(0);
    out << tables << directory << quint32(0) << cutoff;
    out << (small_table ? data : chain_end) << small_table << (lists ? table + tables : chain_end) << lists;
    for (quint32 i = 0; i < entries_in_header; ++i)
        out << (i < tables ? table + i : unused);
}

void sector_plan::write_directory(QDataStream &out, const QString &stream) const
{
    const quint32 first = size > 0 ? 0 : chain_end;
    if (is_small)
        directory_entry(out, "Root Entry", 5, 1, first, quint64(parts(size, small_sector)) * small_sector);
    else
        directory_entry(out, "Root Entry", 5, 1, chain_end, 0);
    directory_entry(out, stream, 2, unused, first, size);
    directory_entry(out, {}, 0, unused, 0, 0);
    directory_entry(out, {}, 0, unused, 0, 0);
}

void sector_plan::write_allocation_table(QDataStream &out) const
{
    chain(out, 0, data);
    chain(out, data, small_table);
    chain(out, directory, 1);
    fill(out, tables, is_table);
    fill(out, lists, is_list);
    fill(out, tables * entries - (table + tables + lists), unused);

    for (quint32 list = 0, next = entries_in_header; list < lists; ++list) {
        for (quint32 i = 0; i < entries - 1; ++i, ++next)
            out << (next < tables ? table + next : unused);
        out << (list + 1 < lists ? table + tables + list + 1 : chain_end);
    }
}

bool write_compound_file(QIODevice &file, const QString &stream, const QByteArrayList &chunks)
{
    quint64 size = 0;
    for (const QByteArray &chunk : chunks)
        size += quint64(chunk.size());
    const sector_plan plan(size);
    QDataStream out(&file);
    out.setByteOrder(QDataStream::LittleEndian);
    plan.write_header(out);
    for (const QByteArray &chunk : chunks)
        out.writeRawData(chunk.constData(), int(chunk.size()));
    const QByteArray rest(qsizetype(plan.data * quint64(sector) - size), '\0');
    out.writeRawData(rest.constData(), int(rest.size()));
    if (plan.small_table) {
        const quint32 used = parts(size, small_sector);
        chain(out, 0, used);
        fill(out, entries - used, unused);
    }

    plan.write_directory(out, stream);
    plan.write_allocation_table(out);
    return out.status() == QDataStream::Ok;
}
