#pragma once
// Display formats. Screen, paper and Excel use the same texts, so a column looks alike everywhere.
#include "runtime/value/value.h"
#include <QLocale>

/// Shows a value in a format such as "0.00", "#,##0.00;(#,##0.00)", "0.00##' kg'", "[currency]" or
/// "yyyy-mm-dd hh:mm". Without a format, and for texts that are no dates, the plain text.
QString formatted(const value &v, const QString &format);

/// The format as Excel writes it, which is also what formatted() goes by: "[general]", "[currency]", "[date]",
/// "[shortdate]", "[time]" and "@" spelled out, literals in double quotes. "[general]" depends on the value.
QString of_excel_format(const QString &format, const value &v = {});
QString of_currency_format(const QLocale &locale = {});
/// Joins the parts that are not empty and returns 1. Without parts, or with a null separator, it returns -1 and leaves
/// the result untouched.
int of_join_parts(const QStringList &parts, const QString &separator, QString &result);

enum class format_kind { plain, number, day, moment, time };
format_kind kind_of_format(const QString &format);
bool is_date_format(const QString &format); // of a day or a moment

inline constexpr char amount_format[] = "0.00";
inline constexpr char price_format[] = "0.00##";
inline constexpr char quantity_format[] = "0.###";
inline constexpr char whole_format[] = "0";
inline constexpr char date_format[] = "yyyy-mm-dd";
inline constexpr char moment_format[] = "yyyy-mm-dd hh:mm:ss";

/// Turns "\r\n" and a lone "\r" into "\n".
QString with_plain_line_ends(QString text);

/// Code page 936. Length limits count its bytes, and the older form of passwords is made from them.
QByteArray to_gbk(const QString &text);
QString from_gbk(const QByteArray &bytes);
