/*
 * Runs an embedded Python script over a workbook and hands its findings to the tests as one JSON
 * object. read_xls passes the script and the path to run_python, which starts the interpreter,
 * waits for it and parses what it printed. The script goes over the file twice: through xlrd for
 * cells, formats and sizes, and as raw records of the Workbook stream. A script that fails before
 * printing shows up as a failed expectation with its error text, and the caller gets an empty
 * object.
 */
#pragma once
// Reads workbooks as others do, with the Python library xlrd.
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QProcess>
#include <gtest/gtest.h>

// The value is wrapped in an array because a JSON document of Qt has an array or an object at its
// top, not a bare number or text.
inline void PrintTo(const QJsonValue &json, std::ostream *out)
{
    *out << QJsonDocument({json}).toJson().left(1000).constData();
}

/// Runs a script, which prints JSON.
inline QJsonObject run_python(const QString &script, const QString &argument)
{
    QProcess python;
    python.start("/usr/bin/python3", {"-c", script, argument});
    python.waitForFinished();
    EXPECT_EQ(python.exitCode(), 0) << python.readAllStandardError().constData();
    return QJsonDocument::fromJson(python.readAllStandardOutput()).object();
}

/// {"sheets": {NAME: {"A1": {"value", "format", "font" ...} ..., "merged", "widths" ...} ...},
///  "records": {ID: [HEX ...] ...}, "order": "ID ID ..."}
inline QJsonObject read_xls(const QString &path)
{
    // Logs go to stderr, as stdout must carry nothing but the JSON. The keys of widths and heights
    // count from 0 and become texts, such as "0". A raw record is a 2-byte kind and a 2-byte size,
    // then its data: after a size of 8 the loop moves on by 12.
    return run_python(R"(
import json, struct, sys, xlrd
from xlrd.compdoc import CompDoc

path = sys.argv[1]
book = xlrd.open_workbook(path, formatting_info=True, ragged_rows=True, logfile=sys.stderr)

def rgb(index):
    colour = book.colour_map.get(index)
    return '%02X%02X%02X' % colour if colour else ''

def cell(sheet, row, column):
    read, xf = sheet.cell(row, column), book.xf_list[sheet.cell_xf_index(row, column)]
    font, border, ground = book.font_list[xf.font_index], xf.border, xf.background
    value = read.value
    if read.ctype == xlrd.XL_CELL_DATE:
        value = xlrd.xldate_as_datetime(value, 0).isoformat(' ')
    return {
        'value': value, 'format': book.format_map[xf.format_key].format_str,
        'font': '%s %g' % (font.name, font.height / 20) + ' bold' * (font.weight >= 700) + ' italic' * font.italic,
        'colour': rgb(font.colour_index), 'fill': rgb(ground.pattern_colour_index) if ground.fill_pattern else '',
        'lines': [border.left_line_style, border.right_line_style, border.top_line_style, border.bottom_line_style],
        'align': [xf.alignment.hor_align, xf.alignment.vert_align, xf.alignment.text_wrapped]}

sheets = {}
for sheet in book.sheets():
    sheets[sheet.name] = {xlrd.cellname(r, c): cell(sheet, r, c)
                          for r in range(sheet.nrows) for c in range(sheet.row_len(r))}
    sheets[sheet.name].update(
        merged=sorted(sheet.merged_cells),
        widths={c: info.width for c, info in sheet.colinfo_map.items()},
        heights={r: info.height / 20 for r, info in sheet.rowinfo_map.items()})

records, order, at = {}, [], 0
with open(path, 'rb') as file:
    stream = CompDoc(file.read()).get_named_stream('Workbook')
while at < len(stream):
    kind, size = struct.unpack_from('<HH', stream, at)
    records.setdefault('%04X' % kind, []).append(stream[at + 4:at + 4 + size][:100].hex(' '))
    order.append('%04X' % kind)
    at += 4 + size
json.dump({'sheets': sheets, 'records': records, 'order': ' '.join(order)}, sys.stdout)
)",
                      path);
}
