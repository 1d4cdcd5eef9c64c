#pragma once
// Operators' passwords: the older stored form, and the salted hash that takes its place.
#include <QString>
#include <optional>

/// The older form: Base64 over GBK bytes, except that a 6-bit value of 0 writes no character.
class nvo_encrypt {
public:
    QString of_encode(const QString &text) const;
    std::optional<QString> of_decode(const QString &text) const; // null if the text is not ASCII
};

/// Checks a typed password for an operator's name, whatever set he belongs to. A match in the older form
/// is stored anew as a hash.
bool check_password(const QString &empname, const QString &typed);
bool is_without_password(const QString &empname); // false for a name that nobody has
/// Into every entry of the name; "" clears it.
void set_password(const QString &empname, const QString &typed);
