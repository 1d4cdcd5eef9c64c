// Pictures on a sheet: each is an object record that anchors it to cells, followed by its pixels.
#include "xls/workbook/digits.h"
#include "xls/workbook/record.h"
#include "xls/workbook/workbook.h"
#include <QFile>

static constexpr qsizetype file_header = 54;

// What is wrong with a bitmap file, to stand behind its name; "" for a good one.
static QString fault_of(const QByteArray &file)
{
    const auto word = [&](int at) { return qFromLittleEndian<u16>(file.constData() + at); };
    const auto long_word = [&](int at) { return qFromLittleEndian<u32>(file.constData() + at); };
    if (file.size() <= file_header)
        return " doesn't contain enough data";
    if (!file.startsWith("BM"))
        return " doesn't appear to to be a valid bitmap image";
    if (long_word(18) > 65535)
        return ": largest image width supported is 65535";
    if (long_word(22) > 65535)
        return ": largest image height supported is 65535";
    if (word(28) != 24)
        return " isn't a 24bit true color bitmap";
    if (word(26) != 1)
        return ": only 1 plane supported in bitmap image";
    if (long_word(30) != 0)
        return ": compression not supported in bitmap image";
    return long_word(10) < file.size() ? "" : " doesn't contain enough data";
}

static int of_read_bitmap(const QString &path, QSize &size, QByteArray &data)
{
    QFile source(path);
    if (!source.open(QIODevice::ReadOnly))
        return refuse("Error", "Couldn't open " + path);
    const QByteArray file = source.readAll();
    if (file.isEmpty())
        return -1;
    if (const QString fault = fault_of(file); !fault.isEmpty())
        return refuse("Error", path + fault);
    const auto field = [&](int at) { return qFromLittleEndian<qint32>(file.constData() + at); };
    size = {field(18), field(22)};
    add_bytes(data, u32(12), u16(size.width()), u16(size.height()), u16(1), u16(24), file.mid(field(10)));
    return 1;
}

int n_xls_worksheet::of_insert_bitmap(int row, int column, const QString &path, int x, int y, double scale_x,
                                      double scale_y)
{
    QSize size;
    QByteArray data;
    if (of_read_bitmap(path, size, data) != 1)
        return -1;
    bitmaps.push_back({row, column, QRect(x, y, int(size.width() * scale_x), int(size.height() * scale_y)), data});
    return 1;
}

// Adds the row or column in which so many pixels from the start of `first` end, and how far within it, in `parts`.
static void add_edge(QByteArray &anchor, int first, int last, double pixels, int parts, const auto &size_of)
{
    for (; first < last && pixels >= size_of(first); ++first)
        pixels -= size_of(first);
    add_bytes(anchor, u16(first), u16(std::min(pixels / std::max(1.0, size_of(first)), 1.0) * parts));
}

static void of_store_obj_picture(QByteArray &stream, u16 identifier, const QByteArray &anchor)
{
    constexpr u16 picture = 8, options = 0x0614;
    // No macro, no fill, no frame; the picture is a bitmap.
    static const QByteArray rest = of_hex(u"00000000000000000909000008FF0100000009000000000000000000010000000000");
    add_record(stream, record_id::drawing_object, u32(1), picture, identifier, options, anchor, rest);
}

// Only now are the sizes of rows and columns known.
void n_xls_worksheet::of_store_bitmaps()
{
    u16 count = 0;
    for (const bitmap &each : bitmaps) {
        QByteArray anchor;
        for (const QPointF &corner : {QRectF(each.pixels).topLeft(), QRectF(each.pixels).bottomRight()}) {
            add_edge(anchor, each.column, columns - 1, corner.x(), 1024, [this](int at) { return column_pixels(at); });
            add_edge(anchor, each.row, rows - 1, corner.y(), 256, [this](int at) { return row_points(at) * 96 / 72; });
        }
        of_store_obj_picture(inv_data, ++count, anchor);
        add_record(inv_data, record_id::image_data, u16(9), u16(1), u32(each.data.size()), each.data);
    }
}
