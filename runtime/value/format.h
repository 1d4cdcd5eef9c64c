#pragma once
// Display formats. Screen, paper and Excel use the same texts, so a column looks alike everywhere.
#include "runtime/value/value.h"

/// Shows a value in a format such as "0.00", "#,##0.00", "0.00##" or "yyyy-mm-dd hh:mm". Without a
/// format, and for texts that are no dates, the plain text.
QString formatted(const value &v, const QString &format);

inline constexpr char amount_format[] = "0.00";
inline constexpr char price_format[] = "0.00##";
inline constexpr char quantity_format[] = "0.###";
inline constexpr char whole_format[] = "0";
inline constexpr char date_format[] = "yyyy-mm-dd";
inline constexpr char moment_format[] = "yyyy-mm-dd hh:mm:ss";

/// The length in bytes of code page 936, in which limits and stored passwords count.
QByteArray to_gbk(const QString &text);
QString from_gbk(const QByteArray &bytes);
