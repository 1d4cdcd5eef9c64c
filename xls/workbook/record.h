#pragma once
// The records of which a workbook consists: an id, the length of the data, the data.
#include <QByteArray>
#include <QString>
#include <QtEndian>
#include <cstring>

using u8 = quint8;
using u16 = quint16;
using u32 = quint32;

/// The most data that a record takes; the rest goes on in records of their own.
constexpr qsizetype record_limit = 8224;
constexpr u16 continue_id = 0x003C;

namespace record_parts {
constexpr qsizetype size(const std::integral auto &n) { return sizeof n; }
constexpr qsizetype size(double) { return sizeof(double); }
inline qsizetype size(const QByteArray &bytes) { return bytes.size(); }
inline qsizetype size(QStringView text) { return text.size() * 2; }

inline void put(char *to, std::integral auto n) { qToLittleEndian(n, to); }
inline void put(char *to, double real) { qToLittleEndian(real, to); }
inline void put(char *to, const QByteArray &bytes) { std::memcpy(to, bytes.constData(), size_t(bytes.size())); }
inline void put(char *to, QStringView text)
{
    if (!text.isEmpty()) // a null text has no address to copy from
        qToLittleEndian<char16_t>(text.utf16(), text.size(), to);
}
}

/// Adds numbers, each as wide as its type, texts as UTF-16 and bytes as they are.
template<class... part>
void add_bytes(QByteArray &stream, const part &...parts)
{
    qsizetype at = stream.size();
    stream.resize(at + (record_parts::size(parts) + ...));
    char *to = stream.data() + at;
    ((record_parts::put(to, parts), to += record_parts::size(parts)), ...);
}

/// Cuts the record that begins there and ends the stream.
void split_record(QByteArray &stream, qsizetype start);

template<class... part>
void add_record(QByteArray &stream, u16 id, const part &...parts)
{
    const qsizetype start = stream.size(), length = (record_parts::size(parts) + ... + 0);
    add_bytes(stream, id, u16(length), parts...);
    if (length + 4 > record_limit)
        split_record(stream, start);
}

enum class part_of_file : u16 { workbook = 0x0005, sheet = 0x0010 };
void add_beginning(QByteArray &stream, part_of_file part);
