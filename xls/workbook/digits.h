#pragma once
// Texts that consist of digits.
#include <QString>

/// A byte for each two digits, and for a last single one. Only 0 to 9 and A to F count; other characters are 0.
QByteArray of_hex(QStringView digits);

// Both look at the text without the blanks around it.
bool of_is_digits(const QString &text);
bool of_ends_with_zero_digits(const QString &text); // any character, then digits of which the last is 0
