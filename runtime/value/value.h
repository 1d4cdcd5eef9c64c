#pragma once
// What a cell of a row, an argument of a query or the result of an expression holds.
#include "runtime/value/number.h"
#include <QDateTime>
#include <variant>

/// Nothing, a number or a text. Dates are texts "yyyy-MM-dd HH:mm:ss", in the database too.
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

    QString text() const; // nothing is "", a number its plain text
    number num() const;   // nothing stays nothing, a text that is no number is 0
    double real() const;  // as num(), nothing is 0
    int integer() const { return int(real()); }
    QDateTime moment() const; // invalid when it is no date
    bool is_blank() const { return text().isEmpty(); }

    bool operator==(const value &other) const = default; // nothing equals nothing here

private:
    std::variant<std::monostate, double, QString> held;
};

/// Plain text of a number as it stands in cells: no grouping, no trailing zeros, 15 digits.
QString plain_text(double real);

/// Reads "yyyy-MM-dd HH:mm:ss" and what operators and older rows write for it: parts missing, "/" for "-".
QDateTime parse_moment(const QString &text);
