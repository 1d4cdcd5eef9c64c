#pragma once
#include <QString>
#include <optional>

/// Numbers of 32 bits as hexadecimal and binary texts, and their bits. A null argument gives null.
class n_cst_numerical {
public:
    using bits = std::optional<quint32>;
    using text = std::optional<QString>;

    text of_tohex(bits value) const { return written(value, 16); }
    text of_tobinary(bits value) const { return written(value, 2); }
    /// Reads up to the first character that is no digit; of a longer text the last 32 bits count.
    bits of_binarytolong(const text &digits) const { return read(digits, 2); }
    bits of_hextolong(const text &digits, std::optional<int> hexadecimal) const; // 1, or 0 for a binary text
    text of_binarytohex(const text &digits) const { return of_tohex(of_binarytolong(digits)); }
    text of_hextobinary(const text &digits) const { return of_tobinary(of_hextolong(digits, 1)); }

    bits of_bitand(bits a, bits b) const { return a && b ? bits(*a & *b) : bits(); }
    bits of_bitor(bits a, bits b) const { return a && b ? bits(*a | *b) : bits(); }
    bits of_bitxor(bits a, bits b) const { return a && b ? bits(*a ^ *b) : bits(); }
    bits of_bitnot(bits a) const { return a ? bits(~*a) : bits(); }

private:
    static text written(bits value, int base);
    static bits read(const text &digits, int base);
};
