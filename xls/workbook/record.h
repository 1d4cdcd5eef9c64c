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

namespace record_id {
constexpr u16 end_of_part = 0x000A;
constexpr u16 protect = 0x0012;
constexpr u16 password = 0x0013;
constexpr u16 page_header = 0x0014;
constexpr u16 page_footer = 0x0015;
constexpr u16 sheet_references = 0x0017;
constexpr u16 name = 0x0018;
constexpr u16 vertical_breaks = 0x001A;
constexpr u16 horizontal_breaks = 0x001B;
constexpr u16 selection = 0x001D;
constexpr u16 date_system = 0x0022;
constexpr u16 left_margin = 0x0026;
constexpr u16 right_margin = 0x0027;
constexpr u16 top_margin = 0x0028;
constexpr u16 bottom_margin = 0x0029;
constexpr u16 print_headers = 0x002A;
constexpr u16 print_gridlines = 0x002B;
constexpr u16 font = 0x0031;
constexpr u16 continuation = 0x003C;
constexpr u16 workbook_window = 0x003D;
constexpr u16 panes = 0x0041;
constexpr u16 code_page = 0x0042;
constexpr u16 default_column_width = 0x0055;
constexpr u16 drawing_object = 0x005D;
constexpr u16 column = 0x007D;
constexpr u16 image_data = 0x007F;
constexpr u16 sheet_options = 0x0081;
constexpr u16 gridlines_changed = 0x0082;
constexpr u16 centre_across = 0x0083;
constexpr u16 centre_down = 0x0084;
constexpr u16 sheet = 0x0085;
constexpr u16 palette = 0x0092;
constexpr u16 zoom = 0x00A0;
constexpr u16 page_setup = 0x00A1;
constexpr u16 cell_format = 0x00E0;
constexpr u16 merged_cells = 0x00E5;
constexpr u16 shared_texts = 0x00FC;
constexpr u16 text_cell = 0x00FD;
constexpr u16 shared_text_index = 0x00FF;
constexpr u16 referenced_workbook = 0x01AE;
constexpr u16 dimensions = 0x0200;
constexpr u16 blank_cell = 0x0201;
constexpr u16 number_cell = 0x0203;
constexpr u16 row = 0x0208;
constexpr u16 sheet_window = 0x023E;
constexpr u16 style = 0x0293;
constexpr u16 number_format = 0x041E;
constexpr u16 beginning_of_part = 0x0809;
}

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

/// Splits the stream's last record, which begins at `start`, into chunks within the limit.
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
