#pragma once
// The cells of a DataWindow: 16 bytes each, their texts side by side in blocks that are freed together.
#include "runtime/value/value.h"
#include <cstring>
#include <memory_resource>
#include <vector>

/// Null, a number or a UTF-8 text that lives in its row buffer.
class cell {
public:
    bool is_null() const { return kind == null; }
    bool is_text() const { return kind == text; }
    double real() const { return number; }
    QByteArrayView bytes() const { return {characters, qsizetype(size)}; }

    value get() const
    {
        return kind == null ? value() : kind == real_number ? value(number) : value(QString::fromUtf8(bytes()));
    }
    bool operator==(const cell &other) const
    {
        return kind == other.kind
               && (kind == null || (kind == text ? bytes() == other.bytes() : number == other.number));
    }

private:
    friend class row_buffer;
    enum : quint8 { null, real_number, text } kind = null;
    quint32 size = 0;
    union {
        double number = 0;
        const char *characters;
    };
};

/// fresh: added, nothing set yet; filled: added, with values; removed: deleted from the rows.
enum class row_status : quint8 { unchanged, changed, fresh, filled, removed };

struct row {
    cell *cells;
    row_status status;
    quint64 touched; // a bit for each column set since the last save; the last bit covers all further columns
};

inline quint64 bit_of(int column) { return 1ull << std::min(column, 63); }

class row_buffer {
public:
    explicit row_buffer(int columns = 0) : columns(columns) {}

    row add(row_status status)
    {
        auto *cells = static_cast<cell *>(memory->allocate(sizeof(cell) * size_t(columns), alignof(cell)));
        std::uninitialized_default_construct_n(cells, columns);
        return {cells, status, 0};
    }
    void set(cell &target, double real)
    {
        target.kind = cell::real_number;
        target.number = real;
    }
    void set(cell &target, const char *utf8, int size)
    {
        char *copy = static_cast<char *>(memory->allocate(size_t(size), 1));
        std::memcpy(copy, utf8, size_t(size));
        target.kind = cell::text;
        target.size = quint32(size);
        target.characters = copy;
    }
    void set(cell &target, const value &v)
    {
        if (v.is_text()) {
            const QByteArray utf8 = v.text().toUtf8();
            set(target, utf8, int(utf8.size()));
        } else if (v.is_number()) {
            set(target, v.real());
        } else {
            target.kind = cell::null;
        }
    }

private:
    int columns;
    std::unique_ptr<std::pmr::monotonic_buffer_resource> memory =
        std::make_unique<std::pmr::monotonic_buffer_resource>();
};
