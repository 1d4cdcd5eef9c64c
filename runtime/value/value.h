#pragma once
// What a cell of a row, an argument of a query or the result of an expression holds.
#include "runtime/value/number.h"
#include <QDateTime>
#include <variant>

/// Null, a number or a text. Dates are texts "yyyy-MM-dd HH:mm:ss", in the database too.
class value {
public:
    value() = default;
    value(std::nullptr_t) {}
    value(bool) = delete;
    value(std::integral auto whole) : held(double(whole)) {}
    value(double real) : held(real) {}
    value(const number &n);
    value(QString text) : held(std::move(text)) {}
    value(const char *text) : held(QString::fromUtf8(text)) {}
    value(const QDateTime &moment);
    value(const QDate &day);

    bool is_null() const { return std::holds_alternative<std::monostate>(held); }
    bool is_number() const { return std::holds_alternative<double>(held); }
    bool is_text() const { return std::holds_alternative<QString>(held); }

    QString text() const; // "" for null; a number without grouping or trailing zeros
    number num() const;   // null stays null; 0 for a text that is not a number
    double real() const;  // like num(), but 0 for null
    int integer() const { return int(real()); }
    QDateTime moment() const; // invalid unless it is a date
    bool is_blank() const { return text().isEmpty(); }

    bool operator==(const value &other) const = default; // unlike numbers, two nulls are equal

private:
    std::variant<std::monostate, double, QString> held;
};

/// Reads "yyyy-MM-dd HH:mm:ss" and what operators and older rows write for it: parts missing, "/" for "-".
QDateTime parse_moment(const QString &text);
