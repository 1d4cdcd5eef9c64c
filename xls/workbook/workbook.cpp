/*
 * Gathers sheets, formats and texts in memory and writes them as one stream when the workbook is
 * closed. of_open() takes the file and of_add_worksheet() hands out sheets to fill. write_file()
 * then has of_store_workbook() close the sheets and build the globals, which hold what the sheets
 * share and where each sheet begins. Closing the sheets comes first, since that adds their formats
 * and texts to the shared tables. The sheets' own records follow the globals in the order of the
 * list.
 */
#include "xls/workbook/workbook.h"

#include "runtime/storage/compound_file.h"
#include "runtime/window/dialogs.h"
#include "xls/workbook/record.h"
#include <QByteArrayList>

int refuse(const QString &title, const QString &text)
{
    message_box(title, text, message_icon::stop);
    return -1;
}

int n_xls_workbook::of_open(const QString &path)
{
    // The default format goes in first, as of_xf_index() falls back on place 1. This precedes the
    // checks, so it happens even when the file is refused.
    inv_formats.of_get_xf_index(default_format);
    n_xls_format link;
    link.of_set_color("blue");
    link.of_set_underline(1);
    of_add_format(link);

    if (path.isEmpty())
        return refuse("提示", "必须指定文件名称!");
    if (file)
        return refuse("提示", "当前文件还没有被保存!");
    auto opened = std::make_unique<QSaveFile>(path);
    if (!opened->open(QIODevice::WriteOnly))
        return refuse("提示", "可能其它程序正在打开该文件!\r\n打开文件失败!");
    // Kept only once it is open: after a failed attempt the member is still empty and of_open()
    // can be called again.
    file = std::move(opened);
    // Until here the palette has no values. Custom colours set before of_open() are overwritten.
    of_set_palette_default();
    return 1;
}

n_xls_worksheet *n_xls_workbook::of_add_worksheet(QString name)
{
    const auto refused = [](const char *why) {
        refuse("Error", why);
        return nullptr;
    };
    if (name.size() > 31)
        return refused("Length of Worksheet name must be less then 31 symbols");
    if (std::any_of(name.begin(), name.end(), [](QChar c) { return QStringView(u":*?/\\").contains(c); }))
        return refused("Invalid worksheet name");
    const int index = int(sheets.size()) + 1;
    if (name.trimmed().isEmpty())
        name = "Sheet" + QString::number(index);
    // Generated names are checked as well: if the first sheet was named "Sheet2", a second one
    // without a name is refused.
    if (std::any_of(sheets.begin(), sheets.end(), [&](const auto &sheet) { return sheet->of_get_name() == name; }))
        return refused("Duplicate worksheet name");
    sheets.push_back(std::make_unique<n_xls_worksheet>(*this, name, index));
    return sheets.back().get();
}

int n_xls_workbook::of_xf_index(const n_xls_format &format) const
{
    // The default_xfs records written ahead of the added formats take the indexes from 0, so place
    // 1 has index default_xfs and place 3 has default_xfs + 2.
    return default_xfs - 1 + std::max(1, inv_formats.of_find_format_key(format.of_format_key()));
}

quint16 n_xls_workbook::of_format_position(const n_xls_format *format) const
{
    return u16(format ? inv_formats.of_find_format_key(format->of_format_key()) : -1);
}

void n_xls_workbook::of_set_palette_default()
{
    constexpr quint32 rgb[] = {0x000000, 0xFFFFFF, 0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00, 0xFF00FF, 0x00FFFF,
                               0x800000, 0x008000, 0x000080, 0x808000, 0x800080, 0x008080, 0xC0C0C0, 0x808080,
                               0x9999FF, 0x993366, 0xFFFFCC, 0xCCFFFF, 0x660066, 0xFF8080, 0x0066CC, 0xCCCCFF,
                               0x000080, 0xFF00FF, 0xFFFF00, 0x00FFFF, 0x800080, 0x800000, 0x008080, 0x0000FF,
                               0x00CCFF, 0xCCFFFF, 0xCCFFCC, 0xFFFF99, 0x99CCFF, 0xFF99CC, 0xCC99FF, 0xFFCC99,
                               0x3366FF, 0x33CCCC, 0x99CC00, 0xFFCC00, 0xFF9900, 0xFF6600, 0x666699, 0x969696,
                               0x003366, 0x339966, 0x003300, 0x333300, 0x993300, 0x993366, 0x333399, 0x333333};
    for (int i = 0; i < 56; ++i)
        of_set_custom_color(i + 8, int(rgb[i] >> 16), int(rgb[i] >> 8 & 0xFF), int(rgb[i] & 0xFF));
}

int n_xls_workbook::of_set_custom_color(int index, int red, int green, int blue)
{
    if (index < 8 || index > 63)
        return refuse("Error", QString("Color index %1 outside range: 8 <= index <= 64").arg(index));
    for (int part : {red, green, blue})
        if (part < 0 || part > 255)
            return refuse("Error", "Color component outside range: 0 <= color <= 255");
    // Red takes the lowest byte, which the little-endian stream writes first: 255, 128, 0 becomes
    // 0x000080FF and the bytes FF 80 00 00.
    palette[size_t(index) - 8] = u32(red) | u32(green) << 8 | u32(blue) << 16;
    return index;
}

int n_xls_workbook::of_close()
{
    const QString failure = write_file();
    return failure.isEmpty() ? 1 : refuse("提示", failure);
}

QString n_xls_workbook::write_file()
{
    if (!file)
        return {};
    QByteArrayList stream{of_store_workbook()};
    QString failure;
    for (const auto &sheet : sheets) {
        // The order, head before data and sheet after sheet, is the one from which
        // of_store_workbook() worked out the positions.
        stream << sheet->inv_head << sheet->inv_data;
        if (!sheet->failure.isEmpty())
            failure = sheet->failure;
    }
    // commit() alone would take a file whose last bytes found no room.
    if (failure.isEmpty() && !(write_compound_file(*file, "Workbook", stream) && file->flush() && file->commit()))
        failure = "写入文件失败,原来的文件没有改变!\r\n请检查磁盘空间,以及该文件是否正被其它程序打开。";
    // Without a commit, dropping the QSaveFile discards what was written and leaves the old file.
    // The sheets go in either case, so pointers from of_add_worksheet() are dead from here.
    file.reset();
    sheets.clear();
    return failure;
}

QByteArray n_xls_workbook::of_store_workbook()
{
    if (sheets.empty())
        of_add_worksheet();
    if (active_sheet == 0)
        sheets.front()->of_select();
    u16 selected = 0;
    for (const auto &sheet : sheets) {
        selected += sheet->ib_selected;
        sheet->of_close();
    }

    QByteArray globals;
    add_beginning(globals, part_of_file::workbook);
    add_record(globals, record_id::code_page, u16(1200));
    add_record(globals, record_id::workbook_window, u16(0), u16(0), u16(9660), u16(5490), u16(0x0038), active_sheet,
               first_sheet, selected, u16(600));
    add_record(globals, record_id::date_system, u16(0));

    globals += default_format.of_store_font().repeated(default_fonts) + inv_formats.iblb_fonts;
    for (int i = 0; i < inv_formats.is_num_formats.size(); ++i) {
        const QString &text = inv_formats.is_num_formats[i];
        add_record(globals, record_id::number_format, u16(i + first_num_format), u16(text.size()), u8(1), text);
    }
    globals += default_format.of_store_xf(true).repeated(default_xfs) + inv_formats.iblb_xfs;
    add_record(globals, record_id::style, u16(0x8000), u8(0), u8(0xFF));
    QByteArray colours;
    for (u32 colour : palette)
        add_bytes(colours, colour);
    add_record(globals, record_id::palette, u16(palette.size()), colours);
    // The globals begin the stream, so their size so far is also the position of the texts in the
    // whole stream.
    globals += inv_sst.of_store_sst(u32(globals.size()));
    globals += inv_sst.of_store_extsst();

    // Where each sheet begins is known when the globals are complete.
    const qsizetype list = globals.size();
    for (const auto &sheet : sheets)
        add_record(globals, record_id::sheet, u32(0), u16(0), u8(sheet->is_name.size()), u8(1), sheet->is_name);
    // The names lengthen the globals, so they must be in before the first sheet's position is
    // taken.
    of_store_names(globals);
    add_record(globals, record_id::end_of_part);
    qsizetype entry = list, position = globals.size();
    for (const auto &sheet : sheets) {
        // Replaces the 0 written above; 4 skips the record's header. An entry is 12 bytes plus 2
        // for each unit of the name, 24 for "Sheet1". Whoever changes the fields of that record
        // must change the 12 too.
        qToLittleEndian(u32(position), globals.data() + entry + 4);
        entry += 12 + 2 * sheet->is_name.size();
        position += sheet->inv_head.size() + sheet->inv_data.size();
    }
    return globals;
}

// The areas that a sheet prints and repeats on each page are names with a formula.
void n_xls_workbook::of_store_names(QByteArray &globals) const
{
    const u16 count = u16(sheets.size());
    add_record(globals, record_id::referenced_workbook, count, u16(0x0401));
    QByteArray references;
    // The sheets are listed backwards: of three, sheet 0 is entry 2, which the formulas below find
    // as count - 1 - sheet.
    for (u16 sheet = count; sheet-- > 0;)
        add_bytes(references, u16(0), sheet, sheet);
    add_record(globals, record_id::sheet_references, count, references);

    constexpr u8 print_area = 6, print_titles = 7, area = 0x3B, both = 0x29, joined = 0x10;
    const auto reference = [&](u16 sheet, int first_row, int last_row, int first_column, int last_column) {
        QByteArray formula;
        add_bytes(formula, area, u16(count - 1 - sheet), u16(first_row), u16(last_row), u16(first_column),
                  u16(last_column));
        return formula;
    };
    const auto name = [&](u16 sheet, u8 code, const QByteArray &formula) {
        add_record(globals, record_id::name, u16(0x0020), u8(0), u8(1), u16(formula.size()), sheet, u16(sheet + 1),
                   u32(0), u8(0), code, formula);
    };
    for (u16 i = 0; i < count; ++i)
        if (const auto &printed = sheets[i]->print_area)
            name(i, print_area,
                 reference(i, printed->first_row, printed->last_row, printed->first_column, printed->last_column));
    // Repeated columns span the rows 0 to 65535, repeated rows the columns 0 to 255.
    constexpr int last_row = n_xls_worksheet::rows - 1, last_column = n_xls_worksheet::columns - 1;
    for (u16 i = 0; i < count; ++i) {
        QByteArray formula;
        if (const auto &columns = sheets[i]->title_columns)
            formula += reference(i, 0, last_row, columns->first, columns->second);
        if (const auto &rows = sheets[i]->title_rows)
            formula += reference(i, rows->first, rows->second, 0, last_column);
        // Each area takes 11 bytes, so two and the joining byte make 23, the length that the head
        // gives without its own 3 bytes. The joining byte comes last because an operator follows
        // its operands.
        if (sheets[i]->title_columns && sheets[i]->title_rows) {
            QByteArray head;
            add_bytes(head, both, u16(formula.size() + 1));
            formula = head + formula + char(joined);
        }
        if (!formula.isEmpty())
            name(i, print_titles, formula);
    }
}
