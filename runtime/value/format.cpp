/*
 * Turns display formats into the spreadsheet's notation and writes values by them. formatted runs
 * a format through of_excel_format, lets kind_of_format choose, and hands numbers to
 * formatted_number and days or times to formatted_moment; a value that doesn't suit its format
 * keeps its own text. Codes are searched in a copy with the literals blanked out, whose positions
 * match the original. The rest are small helpers for joining, line ends and GBK.
 */
#include "runtime/value/format.h"

#include <QRegularExpression>
#include <QStringConverter>

// Replaces quoted and bracketed text by blanks, so that only the format codes are left, each at its position.
static QString codes_of(QString format)
{
    QChar closing;
    for (QChar &each : format) {
        const bool was_inside = !closing.isNull();
        if (was_inside && each == closing)
            closing = {};
        else if (!was_inside && (each == '"' || each == '['))
            closing = each == '[' ? ']' : '"';
        // The marks themselves are blanked too: 0" kg" becomes a 0 and five blanks.
        if (was_inside || !closing.isNull())
            each = ' ';
    }
    return format;
}

// A format has up to three sections: for positive numbers, for negative ones and for zero.
static QStringList sections_of(const QString &format)
{
    QStringList sections;
    qsizetype at = 0;
    // Split by the blanked copy but cut from the original: 0";";-0 gives 0";" and -0.
    for (const QString &codes : codes_of(format).split(';')) {
        sections += format.mid(at, codes.size());
        at += codes.size() + 1;
    }
    return sections;
}

int of_join_parts(const QStringList &parts, const QString &separator, QString &result)
{
    // On -1 the result stays untouched. An empty separator is allowed, a null one is not; empty
    // parts leave no separator behind.
    if (parts.isEmpty() || separator.isNull())
        return -1;
    QStringList filled = parts;
    filled.removeAll(QString());
    result = filled.join(separator);
    return 1;
}

// In a workbook the separators are always "," and "."; the spreadsheet shows those of the country.
QString of_currency_format(const QLocale &locale)
{
    const QString symbol = locale.currencySymbol();
    // Letters could be read as format codes, so such a symbol is quoted.
    const bool has_letters = std::ranges::any_of(symbol, [](QChar each) { return each.isLetter(); });
    return (has_letters ? '"' + symbol + '"' : symbol) + "#,##0.00";
}

static QTime time_of(const value &v)
{
    return v.text().contains(':') ? QTime::fromString(v.text(), Qt::ISODate) : QTime();
}

static QString general_format(const value &v)
{
    if (v.moment().isValid())
        return v.text().contains(':') ? "dd.mm.yyyy hh:mm" : "dd.mm.yyyy";
    return time_of(v).isValid() ? "hh:mm" : "General";
}

QString of_excel_format(const QString &format, const value &v)
{
    // Without one of these characters there is nothing to translate. The value matters for
    // [general] alone.
    if (std::ranges::none_of(format, [](QChar each) { return QStringView(u"['@;").contains(each); }))
        return format;
    QString result = QString(format).replace('\'', '"');
    if (codes_of(result).contains('@'))
        return "General";
    result.replace("[general]", general_format(v), Qt::CaseInsensitive)
        .replace("[currency]", of_currency_format(), Qt::CaseInsensitive)
        .replace("[shortdate]", "dd.mm.yyyy", Qt::CaseInsensitive)
        .replace("[date]", "dd.mm.yyyy", Qt::CaseInsensitive)
        .replace("[time]", "hh:mm", Qt::CaseInsensitive);
    of_join_parts(sections_of(result).mid(0, 3), ";", result); // Excel would take a fourth for texts
    return result;
}

format_kind kind_of_format(const QString &format)
{
    const QString codes = codes_of(of_excel_format(format));
    // Digit codes win over the others. "m" is not asked for, as it can mean month or minute.
    if (codes.contains('0') || codes.contains('#'))
        return format_kind::number;
    if (codes.contains('y') || codes.contains('d'))
        return codes.contains('h') ? format_kind::moment : format_kind::day;
    return codes.contains('h') ? format_kind::time : format_kind::plain;
}

bool is_date_format(const QString &format)
{
    const format_kind kind = kind_of_format(format);
    return kind == format_kind::day || kind == format_kind::moment;
}

// Digits behind the point: "0" always stand, "#" only when needed.
static QString digits_of(const number &n, const QString &mask)
{
    const QString places = mask.section('.', 1);
    const QString digits = round(n, int(places.count('0') + places.count('#'))).text();
    // For 1234.5 and #,##0.00 the mask has three zeros, two of them behind the point, so at least
    // one digit stands before it; the result is 1,234.50. The number must not be negative, or its
    // sign would count as a digit.
    QString whole = digits.section('.', 0, 0).rightJustified(mask.count('0') - places.count('0'), '0');
    const QString fraction = digits.section('.', 1).leftJustified(places.count('0'), '0');
    if (mask.contains(','))
        for (qsizetype at = whole.size() - 3; at > 0; at -= 3)
            whole.insert(at, ',');
    return fraction.isEmpty() ? whole : whole + '.' + fraction;
}

// What stands before or behind the digits, without its quotes and without codes in brackets.
static QString literal(QString text)
{
    // A bracketed match leaves the group empty, so it vanishes.
    static const QRegularExpression marks(R"re("([^"]*)"|\[[^\]]*\])re");
    return text.isEmpty() ? text : text.replace(marks, "\\1");
}

static QString formatted_number(const number &n, const QString &format)
{
    const QStringList sections = sections_of(format);
    const int chosen = n < 0 && sections.size() > 1 ? 1 : n == 0 && sections.size() > 2 ? 2 : 0;
    const QString &section = sections[chosen], codes = codes_of(section);
    const qsizetype behind = std::max(codes.lastIndexOf('0'), codes.lastIndexOf('#')) + 1;
    // A section without digit codes is all text: 0;-0;"none" shows none for zero.
    if (behind == 0)
        return literal(section);
    qsizetype first = 0;
    while (!QStringView(u"0#.").contains(codes[first]))
        ++first;
    // 0.25 by 0% shows 25%. The sign is dropped here because a negative section brings its own: -5
    // by 0;(0) shows (5).
    const QString digits = digits_of(abs(codes.contains('%') ? n * 100 : n), codes.mid(first, behind - first));
    // Comma and point sort before "0" and pass too, so -0.001 by 0.00 shows 0.00 without a minus.
    const bool shows_zero = std::ranges::all_of(digits, [](QChar each) { return each <= '0'; });
    const QString sign = n < 0 && chosen == 0 && !shows_zero ? "-" : "";
    return sign + literal(section.left(first)) + digits + literal(section.mid(behind));
}

static QString formatted_moment(const QDateTime &moment, const QString &format)
{
    // dd.mm.yyyy hh:mm becomes dd.MM.yyyy HH:mm; "h" turns into "H" last, since the search for the
    // minute needs the small one.
    QStringList parts = format.split('"'); // every second one is a literal
    // Here "m" is the month, but the minute behind "h:".
    for (qsizetype at = 0; at < parts.size(); at += 2)
        parts[at] = moment.toString(parts[at].replace('m', 'M').replace("h:MM", "h:mm").replace('h', 'H'));
    return parts.join("");
}

QString formatted(const value &v, const QString &format)
{
    if (format.isEmpty() || v.is_null())
        return v.text();
    const QString spelled_out = of_excel_format(format, v);
    const format_kind kind = kind_of_format(spelled_out);
    if (kind == format_kind::number && v.is_number())
        return formatted_number(v.num(), spelled_out);
    if (kind == format_kind::number || kind == format_kind::plain)
        return v.text();
    // The date merely carries the time; a time format has no codes for day or year.
    const bool only_time = kind == format_kind::time && time_of(v).isValid();
    const QDateTime moment = only_time ? QDateTime(QDate(2000, 1, 1), time_of(v)) : v.moment();
    return moment.isValid() ? formatted_moment(moment, spelled_out) : v.text();
}

QString with_plain_line_ends(QString text)
{
    // Pairs go first, or each would become two line ends.
    return text.contains('\r') ? text.replace("\r\n", "\n").replace('\r', '\n') : text;
}

QByteArray to_gbk(const QString &text)
{
    QStringEncoder encoder("GBK");
    return encoder(text);
}

QString from_gbk(const QByteArray &bytes)
{
    QStringDecoder decoder("GBK");
    return decoder(bytes);
}
