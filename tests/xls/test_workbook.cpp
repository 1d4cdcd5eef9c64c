/*
 * Writes workbooks into a temporary folder, closes them and reads the files back, either as cells
 * with their looks or as raw records in hex. A book is opened with a path, gets its sheets, cells
 * and settings, and has its file in place only after of_close has returned 1. Refusals come back
 * as -1 or a null sheet, and their words to the operator are collected by hands; take_notices
 * hands over those that came since it was last asked. The remaining tests check the parts beneath
 * without a file: digits, sizes, looks, colours and the hash table.
 */
#include "support/operator.h"
#include "support/xls_reader.h"
#include "xls/workbook/colors.h"
#include "xls/workbook/digits.h"
#include "xls/workbook/workbook.h"
#include <QImage>
#include <QTemporaryDir>
#include <sys/resource.h>

class workbook : public testing::Test {
protected:
    QString path(const QString &name = "清单.xls") const { return folder.filePath(name); }

    // Members are destroyed from the last to the first, so a book that a test leaves open is gone
    // before hands and the folder.
    QTemporaryDir folder;
    dialogs_test_hands hands;
    n_xls_workbook book;
};

static n_xls_cell &put(n_xls_worksheet &sheet, int row, int column, const value &v, xls_kind kind = xls_kind::text)
{
    // Rows and columns count from 1 here, so (1, 3) is C1. The cell is returned so that the caller
    // can give it a look or let it reach over its neighbours.
    n_xls_cell &cell = sheet.of_get_cell(row, column);
    sheet.of_set_value(cell, v, kind);
    return cell;
}

TEST_F(workbook, shows_others_what_was_written)
{
    ASSERT_EQ(book.of_open(path()), 1);
    n_xls_worksheet &sheet = *book.of_add_worksheet("销售清单");

    const QString longest(32767, u'粮');
    // Each line gives the value, its kind, its format and what must be read back. What doesn't fit
    // its kind stays text, such as 现金 as a number. So do days like 1900-01-31, while 1900-03-01,
    // the first day behind the 29 February that the format wrongly counts in 1900, becomes a date.
    // A day loses its time, a time alone reads as one on 1899-12-31, and CR LF and CR become LF.
    // 32767 characters are the most a cell may hold.
    const std::tuple<value, xls_kind, const char *, QJsonValue> values[] = {
        {"小麦 𠮷", xls_kind::text, "", "小麦 𠮷"},
        {"007", xls_kind::text, "", "007"},
        {12.5, xls_kind::text, "", "12.5"},
        {"一\r\n二\r三\n四", xls_kind::text, "", "一\n二\n三\n四"},
        {longest, xls_kind::text, "", longest},
        {nullptr, xls_kind::number, "0.00", ""},
        {"", xls_kind::text, "", ""},
        {-1234.565, xls_kind::number, "#,##0.00", -1234.565},
        {"12.50", xls_kind::number, "0.00##", 12.5},
        {"现金", xls_kind::number, "0.00", "现金"},
        {"2026-12-26 08:05:30", xls_kind::moment, "yyyy-mm-dd hh:mm:ss", "2026-12-26 08:05:30"},
        {"2026-12-26 08:05:30", xls_kind::day, "yyyy-mm-dd", "2026-12-26 00:00:00"},
        {"1900-03-01", xls_kind::day, "yyyy-mm-dd", "1900-03-01 00:00:00"},
        {"1900-01-31", xls_kind::day, "yyyy-mm-dd", "1900-01-31"},
        {"1753-01-01 00:00:00", xls_kind::moment, "yyyy-mm-dd", "1753-01-01"},
        {"不详", xls_kind::day, "yyyy-mm-dd", "不详"},
        {"18:00:00", xls_kind::time, "hh:mm", "1899-12-31 18:00:00"}};
    int row = 0;
    for (const auto &[v, kind, format, read] : values) {
        n_xls_format look;
        look.of_set_num_format(QString(format));
        put(sheet, ++row, 1, v, kind).inv_format = book.of_shared(look);
    }

    n_xls_format title;
    title.of_set_font("宋体");
    title.of_set_size(16);
    title.of_set_bold(true);
    title.of_set_align("center");
    title.of_set_text_wrap(true);
    n_xls_colors colours(book);
    // The lowest byte is red: 0x563412 is read back as 123456, and 0x00C0FF as FFC000.
    title.of_set_color(colours.of_rgb_to_palette(0x563412));
    title.of_set_bg_color(colours.of_rgb_to_palette(0x00C0FF));
    title.of_set_left(2);
    n_xls_format boxed;
    boxed.of_set_border(1);
    n_xls_cell &area = put(sheet, 1, 3, "标题");
    area.inv_format = book.of_shared(title);
    // The cell reaches over C1:E2, the same area that of_merge_range names below, and the file
    // must list it only once. The texts put into D2 and E2 are dropped, but the box of E2 still
    // draws the right and lower edge of the area.
    area.iui_last_row = 2;
    area.iui_last_col = 5;
    put(sheet, 2, 4, "covered");
    put(sheet, 2, 5, "covered").inv_format = book.of_shared(boxed);
    sheet.of_merge_range(1, 3, 2, 5);
    n_xls_cell &lone = put(sheet, 4, 3, "框");
    lone.inv_format = book.of_shared(boxed);
    // Reaching over D4 is no merge by itself: the list of merged areas read back has only C1:E2.
    lone.iui_last_col = 4;
    put(sheet, 4, 5, "behind");
    // These two count from 0, unlike the cells: column 0 is A, and row 1 is the second. The width
    // becomes 20 * 256 + 184 = 5304 units.
    sheet.of_set_column(0, 20);
    sheet.of_set_row_height(1, 30.25);
    // Texts of many lengths, so that records end everywhere in them.
    n_xls_worksheet &second = *book.of_add_worksheet();
    const auto nth = [](int n) { return QString(n % 23, u'粮') + QString::number(n); };
    for (int n = 1; n <= 3000; ++n)
        put(second, n, 1, nth(n));
    // The last cell the format has, IV65536.
    put(second, 65536, 256, "角");
    ASSERT_EQ(book.of_close(), 1);

    const QJsonObject whole = read_xls(path()), sheets = whole["sheets"].toObject(),
                      read = sheets["销售清单"].toObject();
    // 0208 is a row; 0201, 0203 and 00FD are a blank cell, a number and a text.
    EXPECT_TRUE(whole["order"].toString().contains(QRegularExpression("0208 (0201|0203|00FD) ")))
        << "some programs refuse cells that don't stand directly behind the rows";
    row = 0;
    for (const auto &[v, kind, format, expected] : values) {
        const QJsonObject cell = read["A" + QString::number(++row)].toObject();
        EXPECT_EQ(cell["value"], expected) << row;
        EXPECT_EQ(cell["format"].toString(), *format ? format : "General") << row;
    }
    // The lines are left, right, top, bottom: 2 is the title's own, the two 1 come from the box of
    // E2. Of the alignment, 2 is centred, the next 2 is the bottom, and 1 is wrapping.
    const QJsonObject head{{"value", "标题"},
                           {"format", "General"},
                           {"font", "宋体 16 bold"},
                           {"colour", "123456"},
                           {"fill", "FFC000"},
                           {"lines", QJsonArray{2, 1, 0, 1}},
                           {"align", QJsonArray{2, 2, 1}}};
    EXPECT_EQ(read["C1"], QJsonValue(head));
    EXPECT_EQ(read["C4"]["lines"], QJsonValue(QJsonArray{1, 1, 1, 1}));
    for (const char *covered : {"D1", "E1", "C2", "D2", "E2", "D4"})
        EXPECT_EQ(read[covered]["value"], QJsonValue("")) << covered;
    EXPECT_EQ(read["merged"], QJsonValue(QJsonArray{QJsonValue(QJsonArray{0, 2, 2, 5})}));
    EXPECT_EQ(read["widths"]["0"], QJsonValue(int(20.72 * 256)));
    EXPECT_EQ(read["heights"]["1"], QJsonValue(30.25));
    for (int n = 1; n <= 3000; ++n)
        ASSERT_EQ(sheets["Sheet2"]["A" + QString::number(n)]["value"], QJsonValue(nth(n)));
    EXPECT_EQ(sheets["Sheet2"]["IV65536"]["value"], QJsonValue("角"));
    EXPECT_EQ(hands.take_notices(), QStringList());
}

TEST_F(workbook, writes_its_records_as_the_format_wants_them)
{
    ASSERT_EQ(book.of_open(path()), 1);
    n_xls_worksheet &sheet = *book.of_add_worksheet();
    sheet.of_set_column(3, 10);
    // The later call wins: the range replaces the width 10 of column 3 by 8.43, which is 2342
    // units or 26 09. Showing column 3 again then changes only its last flag, not its width.
    sheet.of_set_column_range(2, 4, 8.43, nullptr, true);
    sheet.of_set_column_hidden(3, false);
    sheet.of_set_row_height(3, 12.3);
    sheet.of_set_row_hidden(3, true);
    // Breaks are written in ascending order, each once and without 0: this leaves 10, 20 and 30,
    // and the columns below 3 and 5.
    for (int row : {30, 10, 30, 0, 20})
        sheet.of_set_hpagebreaks(row);
    for (int column : {5, 3, 5, 0})
        sheet.of_set_vpagebreaks(column);
    sheet.of_set_paper(9);
    sheet.of_fit_to_pages(1, 0);
    // Scale and fitting exclude each other, and the last call counts. The setup record still holds
    // the 1 page of width, but record 0081 is c1 04, without the bit for fitting, so 100 %
    // applies.
    sheet.of_set_print_scale(100);
    sheet.of_set_margins(0.75);
    sheet.of_set_header("粮");
    sheet.of_center_horizontally();
    sheet.of_set_zoom(75);
    sheet.of_freeze_panes(3, 0);
    // The active cell is the corner given first, row 5 and column 3, while the area is stored in
    // ascending order: rows 2 to 5, columns 1 to 3.
    sheet.of_set_selection(5, 3, 2, 1);
    sheet.of_protect("password");
    sheet.of_merge_range(2, 1, 2, 4);
    sheet.of_repeat_rows(0, 1);
    n_xls_worksheet &second = *book.of_add_worksheet();
    // Print areas and repeated rows or columns are stored as built-in names, 06 and 07, with the
    // area ahead of the titles. Rows and columns repeated on one sheet must share one name, in
    // which 10 joins the two areas.
    second.of_set_print_area(0, 0, 9, 3);
    second.of_repeat_rows(0, 1);
    second.of_repeat_columns(0, 2);
    ASSERT_EQ(book.of_close(), 1);

    // Each id stands with the data of its records from both sheets, so one record too many fails
    // as well. Numbers have their low byte first: the row height f5 00 is 245 twentieths of a
    // point, and the header 粮 is ae 7c.
    const std::pair<const char *, QStringList> records[] = {
        {"007D",
         {"02 00 02 00 26 09 0f 00 01 00 00", "03 00 03 00 26 09 0f 00 00 00 00", "04 00 04 00 26 09 0f 00 01 00 00"}},
        {"0208", {"03 00 00 00 00 00 f5 00 00 00 00 00 60 01 0f 00"}},
        {"001B", {"03 00 0a 00 00 00 ff 00 14 00 00 00 ff 00 1e 00 00 00 ff 00"}},
        {"001A", {"02 00 03 00 00 00 ff ff 05 00 00 00 ff ff"}},
        {"0081", {"c1 04", "c1 04"}},
        {"0014", {"01 00 01 ae 7c", "00 00 01"}},
        {"0083", {"01 00", "00 00"}},
        {"0026", {"00 00 00 00 00 00 e8 3f", "00 00 00 00 00 00 e8 3f"}},
        {"00A0", {"4b 00 64 00"}},
        {"0012", {"01 00"}},
        {"0013", {"af 83"}},
        {"00E5", {"01 00 01 00 01 00 00 00 03 00"}},
        {"0041", {"00 00 03 00 03 00 00 00 02 00"}},
        {"001D", {"02 05 00 03 00 00 00 01 00 02 00 05 00 01 03", "03 00 00 00 00 00 00 01 00 00 00 00 00 00 00"}},
        {"023E",
         {"be 06 00 00 00 00 40 00 00 00 00 00 00 00 00 00 00 00",
          "b6 04 00 00 00 00 40 00 00 00 00 00 00 00 00 00 00 00"}},
        {"01AE", {"02 00 01 04"}},
        {"0017", {"02 00 00 00 01 00 01 00 00 00 00 00 00 00"}},
        {"0018",
         {"20 00 00 01 0b 00 01 00 02 00 00 00 00 00 00 06 3b 00 00 00 00 09 00 00 00 03 00",
          "20 00 00 01 0b 00 00 00 01 00 00 00 00 00 00 07 3b 01 00 00 00 01 00 00 00 ff 00",
          "20 00 00 01 1a 00 01 00 02 00 00 00 00 00 00 07 29 17 00 3b 00 00 00 00 ff ff 00 00 02 00 "
          "3b 00 00 00 00 01 00 00 00 ff 00 10"}},
        {"0293", {"00 80 00 ff"}}};
    const QJsonObject read = read_xls(path())["records"].toObject();
    for (const auto &[id, data] : records)
        EXPECT_EQ(read[id], QJsonValue(QJsonArray::fromStringList(data))) << id;
    EXPECT_EQ(read["00A1"][0], QJsonValue("09 00 64 00 01 00 01 00 00 00 02 00 58 02 58 02 "
                                          "00 00 00 00 00 00 e0 3f 00 00 00 00 00 00 e0 3f 01 00"));
    EXPECT_EQ(read["00E0"][0], QJsonValue("06 00 00 00 f5 ff 20 00 00 08 00 00 00 00 00 00 00 00 c0 20"));
    // Entry 15 is the default look of cells, the index that of_xf_index gives for a look it
    // doesn't know; entry 0 is a style, which f5 ff marks.
    EXPECT_EQ(read["00E0"][15], QJsonValue("06 00 00 00 01 00 20 00 00 08 00 00 00 00 00 00 00 00 c0 20"));
}

TEST_F(workbook, keeps_a_rare_character_whole_at_the_end_of_a_record)
{
    // The record ends within a text, or right behind the count of one.
    const QStringList cases[] = {{QString(4105, 'a') + "𠮷z"}, {QString(4104, 'a'), "𠮷z"}};
    // A record holds 8224 bytes, and the rare character takes two units of two bytes. In the first
    // case 8 bytes of counts and 3 before the text leave room for 4106 units: 4105 letters and
    // half the character. In the second, 8 + 3 + 8208 + 3 = 8222 leaves 2 bytes, again half of it.
    // Both times the whole character must move to the next record.
    for (const QStringList &texts : cases) {
        n_xls_workbook each;
        ASSERT_EQ(each.of_open(path()), 1);
        n_xls_worksheet &sheet = *each.of_add_worksheet();
        for (int row = 1; row <= texts.size(); ++row)
            put(sheet, row, 1, texts[row - 1]);
        ASSERT_EQ(each.of_close(), 1);
        const QJsonObject read = read_xls(path());
        EXPECT_EQ(read["sheets"]["Sheet1"]["A" + QString::number(texts.size())]["value"], QJsonValue(texts.last()));
    }
}

TEST_F(workbook, anchors_bitmaps_to_cells_and_refuses_other_files)
{
    QImage picture(100, 60, QImage::Format_RGB888);
    picture.fill(QColor(0x2a6e4e));
    const QString name = path("标志.bmp");
    ASSERT_TRUE(picture.save(name));
    ASSERT_EQ(book.of_open(path()), 1);
    n_xls_worksheet &sheet = *book.of_add_worksheet();
    EXPECT_EQ(sheet.of_insert_bitmap(2, 1, name), 1);
    EXPECT_EQ(sheet.of_insert_bitmap(9, 0, name, 70, 17, 0.5, 0.5), 1);
    // The height is set after the pictures were inserted and still counts, so the anchors must be
    // worked out later than that.
    sheet.of_set_row_height(2, 30); // 40 pixels; other rows have 17, columns 61

    QFile file(name);
    ASSERT_TRUE(file.open(QIODevice::ReadWrite));
    const QByteArray good = file.readAll();
    // Changes one byte in a copy, so that each refused file has a single fault.
    const auto with = [&](int at, char byte) { return QByteArray(good).replace(at, 1, &byte, 1); };
    // Offsets 20 and 24 are the third bytes of width and height, so a 1 there adds 65536 to the
    // size. The first 54 bytes are just the headers, without a pixel.
    const std::pair<QByteArray, const char *> refused[] = {
        {good.left(54), " doesn't contain enough data"},
        {with(0, 'b'), " doesn't appear to to be a valid bitmap image"},
        {with(20, 1), ": largest image width supported is 65535"},
        {with(24, 1), ": largest image height supported is 65535"},
        {with(28, 32), " isn't a 24bit true color bitmap"},
        {with(26, 2), ": only 1 plane supported in bitmap image"},
        {with(30, 1), ": compression not supported in bitmap image"}};
    for (const auto &[bytes, why] : refused) {
        // Shrinking a file doesn't move the position, which reading left at the end; without seek
        // the bytes would land behind a gap. The flush lets the sheet see them while the file is
        // still open here.
        ASSERT_TRUE(file.resize(0) && file.seek(0) && file.write(bytes) > 0 && file.flush());
        EXPECT_EQ(sheet.of_insert_bitmap(0, 0, name), -1);
        EXPECT_EQ(hands.take_notices(), QStringList(name + why));
    }
    EXPECT_EQ(sheet.of_insert_bitmap(0, 0, name + "x"), -1);
    EXPECT_EQ(hands.take_notices(), QStringList("Couldn't open " + name + "x"));
    ASSERT_EQ(book.of_close(), 1);

    const QJsonObject read = read_xls(path());
    const QJsonValue objects = read["records"]["005D"], pixels = read["records"]["007F"];
    // The 60 pixels of height fill row 2 with 40 and row 3 with 17, and 3 remain for row 4: 3 / 17
    // of 256 is 45, stored as 2d.
    EXPECT_EQ(objects[0], QJsonValue("01 00 00 00 08 00 01 00 14 06 01 00 00 00 02 00 00 00 02 00 8d 02 04 00 2d 00 "
                                     "00 00 00 00 00 00 00 00 09 09 00 00 08 ff 01 00 00 00 09 00 00 00 "
                                     "00 00 00 00 00 00 01 00 00 00 00 00"));
    // The offset 70 passes column 0 with its 61 pixels, and 17 passes exactly row 9, so the
    // picture starts in column 1 and row 10. At half size its 30 pixels end 13 into row 11: 13 /
    // 17 of 256 is 195, or c3.
    EXPECT_EQ(objects[1].toString().mid(18, 59), "02 00 14 06 01 00 96 00 0a 00 00 00 01 00 dd 03 0b 00 c3 00");
    EXPECT_EQ(pixels.toArray().size(), 2);
    // The size 5c 46 is 18012: 12 bytes of header and 100 * 60 * 3 of pixels. The scale of the
    // second picture changes only its anchor.
    EXPECT_TRUE(
        pixels[1].toString().startsWith("09 00 01 00 5c 46 00 00 0c 00 00 00 64 00 3c 00 01 00 18 00 4e 6e 2a"));
}

TEST_F(workbook, finds_the_formats_that_were_added)
{
    ASSERT_EQ(book.of_open(path()), 1);
    n_xls_format amounts;
    amounts.of_set_num_format(QString("0.00"));
    // 15 and 65535 are the answers for a look that isn't known yet; once it is added, an index and
    // a position of its own take their place.
    EXPECT_TRUE(book.of_xf_index(amounts) == 15 && book.of_format_position(&amounts) == 65535);
    book.of_add_format(amounts);
    EXPECT_TRUE(book.of_xf_index(amounts) == 17 && book.of_format_position(&amounts) == 3);
    EXPECT_EQ(book.of_format_position(nullptr), 65535);
}

TEST(xls_digits, are_told_from_other_texts)
{
    // Blanks around digits are ignored, but an empty text has none, and a lone 0 doesn't count as
    // ending with zero. of_hex takes pairs from the left without trimming, and what is no digit or
    // capital A to F counts as 0: " 120 " is read as " 1", "20" and " ", giving 01 20 00.
    const std::tuple<QString, bool, bool, const char *> cases[] = {
        {" 120 ", true, true, "012000"}, {"", false, false, ""},       {"0A1", false, false, "0a01"},
        {"ff", false, false, "00"},      {"x10", false, true, "0100"}, {"0", true, false, "00"},
        {"105", true, false, "1005"}};
    for (const auto &[text, digits, zero, bytes] : cases)
        EXPECT_EQ(std::tuple(of_is_digits(text), of_ends_with_zero_digits(text), of_hex(text).toHex()),
                  std::tuple(digits, zero, QByteArray(bytes)))
            << text.toStdString();
}

// What stands in the way, and what the operator reads then.
TEST_F(workbook, leaves_the_old_file_where_it_fails)
{
    const auto write_old = [&] {
        QFile old(path());
        return old.open(QIODevice::WriteOnly) && old.write("old") == 3;
    };
    const auto full_disk = [](bool full) {
        // Writing past the limit raises SIGXFSZ, which would end the process; ignored, it lets the
        // write fail with an error, as on a full disk. Only the soft limit is lowered, so it can
        // be raised again afterwards.
        signal(SIGXFSZ, full ? SIG_IGN : SIG_DFL);
        rlimit limit;
        getrlimit(RLIMIT_FSIZE, &limit);
        limit.rlim_cur = full ? 1000 : limit.rlim_max;
        setrlimit(RLIMIT_FSIZE, &limit);
    };
    const QString beyond = "报表不能大于65536行256列,生成文件失败!";
    const std::pair<std::function<void(n_xls_worksheet &)>, QString> cases[] = {
        {[](auto &sheet) { put(sheet, 65537, 1, "x"); }, beyond},
        {[](auto &sheet) { put(sheet, 1, 257, "x"); }, beyond},
        {[](auto &sheet) { sheet.of_set_row_height(65536, 15); }, beyond},
        {[](auto &sheet) { put(sheet, 3, 2, QString(32768, u'粮')); }, "第3行第2列的文字超过32767个字,生成文件失败!"},
        {[&](auto &) { full_disk(true); },
         "写入文件失败,原来的文件没有改变!\n请检查磁盘空间,以及该文件是否正被其它程序打开。"}};
    for (const auto &[fail, notice] : cases) {
        ASSERT_TRUE(write_old());
        n_xls_workbook failing;
        ASSERT_EQ(failing.of_open(path()), 1);
        fail(*failing.of_add_worksheet());
        // An ASSERT here would return before full_disk(false) and leave the limit on for the tests
        // that follow.
        EXPECT_EQ(failing.of_close(), -1);
        full_disk(false);
        EXPECT_EQ(hands.take_notices(), QStringList(notice));
        QFile old(path());
        EXPECT_TRUE(old.open(QIODevice::ReadOnly) && old.readAll() == "old") << notice.toStdString();
        // No half-written file may stay beside the old one.
        EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files), QStringList("清单.xls"));
    }
}

TEST_F(workbook, refuses_with_a_reason)
{
    const QString locked = "可能其它程序正在打开该文件!\n打开文件失败!", percent = " outside range: 10-400";
    EXPECT_EQ(book.of_open(""), -1);
    EXPECT_EQ(book.of_open(folder.path()), -1);
    EXPECT_EQ(book.of_open(path("missing/清单.xls")), -1);
    // Closing without an open file succeeds and says nothing: there are four notices for the four
    // refusals.
    EXPECT_EQ(book.of_close(), 1);
    EXPECT_EQ(book.of_open(path()), 1);
    EXPECT_EQ(book.of_open(path()), -1);
    EXPECT_EQ(hands.take_notices(), QStringList({"必须指定文件名称!", locked, locked, "当前文件还没有被保存!"}));

    n_xls_worksheet *sheet = book.of_add_worksheet(QString(31, u'粮'));
    ASSERT_NE(sheet, nullptr);
    // A blank name is replaced by one with the sheet's number, so this sheet takes Sheet2 and the
    // same name below is a duplicate.
    EXPECT_EQ(book.of_add_worksheet("  ")->of_get_name(), "Sheet2");
    for (const QString &name : {QString(32, u'粮'), QString("a/b"), QString("a\\b"), QString("Sheet2")})
        EXPECT_EQ(book.of_add_worksheet(name), nullptr);
    EXPECT_EQ(hands.take_notices(),
              QStringList({"Length of Worksheet name must be less then 31 symbols", "Invalid worksheet name",
                           "Invalid worksheet name", "Duplicate worksheet name"}));

    EXPECT_TRUE(sheet->of_set_print_scale(9) == -1 && sheet->of_set_print_scale(400) == 1
                && sheet->of_set_zoom(401) == -1);
    EXPECT_TRUE(sheet->of_set_header(QString(254, u'粮')) == 1 && sheet->of_set_footer(QString(255, u'粮')) == -1);
    // The index is checked first: the call with 7 and 300 reports only its index.
    EXPECT_TRUE(book.of_set_custom_color(7, 0, 0, 300) == -1 && book.of_set_custom_color(63, 0, 0, 256) == -1);
    EXPECT_EQ(hands.take_notices(), QStringList({"Print scale scale" + percent, "Zoom factor" + percent,
                                                 "Footer string must be less than 255 characters",
                                                 "Color index 7 outside range: 8 <= index <= 64",
                                                 "Color component outside range: 0 <= color <= 255"}));
}

TEST(xls_sizes, are_those_of_the_format)
{
    // From 1 character on a width is 256 units each plus 184: 10 gives 2744. Units are kept in 16
    // bits, so 256 gives 65720 - 65536 = 184.
    const std::pair<double, int> widths[] = {{0, 0},       {0.25, 115},  {0.5, 230},      {0.99, 456}, {1, 440},
                                             {1.5, 568},   {8, 2232},    {8.43, 2342},    {10, 2744},  {12.5, 3384},
                                             {100, 25784}, {255, 65464}, {255.27, 65533}, {255.28, 0}, {256, 184}};
    for (const auto &[characters, units] : widths)
        EXPECT_EQ(n_xls_worksheet::of_col_width_units(characters), units) << characters;
    // A point has 20 twips, rounded to steps of 5: 12.3 is 246 and becomes 245, 12.4 is 248 and
    // becomes 250.
    const std::pair<double, int> heights[] = {{12.3, 245}, {12.4, 250}, {12.9, 260}, {12.75, 255},
                                              {15, 300},   {0.1, 0},    {0.125, 5},  {409.5, 8190}};
    for (const auto &[points, twips] : heights)
        EXPECT_EQ(n_xls_worksheet::of_row_height_twips(points), twips) << points;
}

TEST_F(workbook, keeps_each_look_once)
{
    const auto look = [](const QString &font, const QString &num_format, int ground) {
        n_xls_format format;
        format.of_set_font(font);
        format.of_set_num_format(num_format);
        format.of_set_bg_color(ground);
        return format;
    };
    n_xls_formats formats;
    // New fonts count from 6 and own number formats from 164, while known ones such as #,##0.00
    // keep their fixed number. A blank format equals an empty one, so the second look is the first
    // again. A look that is already there gets only its position; its font and number format are
    // not filled in and stay 0.
    const std::tuple<n_xls_format, int, int, int> cases[] = {// position, font, number format
                                                             {look("宋体", "", 10), 1, 6, 0},
                                                             {look("宋体", " ", 10), 1, 0, 0},
                                                             {look("宋体", "#,##0.00", 10), 2, 6, 4},
                                                             {look("宋体", "0.00##", 10), 3, 6, 164},
                                                             {look("黑体", "yyyy-mm-dd", 10), 4, 7, 165},
                                                             {look("黑体", "0.00##", 11), 5, 7, 164},
                                                             {look("宋体", "general", 11), 6, 6, 0},
                                                             {look("宋体", "0.00##", 10), 3, 0, 0}};
    // Taken by value, because of_get_xf_index writes into the look and the table is const.
    for (auto [format, position, font, num_format] : cases) {
        EXPECT_EQ(formats.of_get_xf_index(format), position);
        EXPECT_EQ(format.iui_font_index, font) << position;
        EXPECT_EQ(format.iui_num_format, num_format) << position;
    }
    EXPECT_EQ(formats.is_num_formats, QStringList({"0.00##", "yyyy-mm-dd"}));
    EXPECT_EQ(formats.of_shared(look("宋体", "0", 9)), formats.of_shared(look("宋体", "0", 9)));

    n_xls_format times;
    times.of_set_font("Times New Roman");
    times.of_set_size(12);
    // The key puts the length before the name, 015, and turns blanks into underscores.
    EXPECT_EQ(times.of_font_key(), "015Times_New_Roman001200000040000000000000000327670");
    EXPECT_TRUE(
        times.of_format_key().startsWith("00000007General0100002000000640650000000000000000640640640640015Times"));
}

TEST(xls_format, takes_colours_alignments_and_codes)
{
    // 3 is moved up by 8 to 11, while 8 to 63 stand as they are. Names are read without regard to
    // case or outer blanks. What lies outside or is empty becomes 0x7FFF, the automatic colour.
    const std::pair<xls_colour, int> colours[] = {{3, 11},      {8, 8},         {63, 63},       {64, 0x7FFF},
                                                  {-1, 0x7FFF}, {"  Red ", 10}, {"orange", 53}, {"", 0x7FFF}};
    for (const auto &[colour, index] : colours)
        EXPECT_EQ(int(colour), index);
    n_xls_format format;
    EXPECT_TRUE(format.of_set_align("Centre") == 1 && format.of_set_align("vcenter") == 1
                && format.of_set_align("aside") == -1);
    EXPECT_TRUE(format.ii_text_h_align == 2 && format.ii_text_v_align == 1);
    // A refused value leaves the one set before.
    EXPECT_TRUE(format.of_set_pattern(18) == 1 && format.of_set_pattern(19) == -1 && format.ii_pattern == 18);
    EXPECT_TRUE(format.of_set_rotation(255) == 1 && format.of_set_rotation(181) == -1 && format.of_set_script(3) == -1);
}

TEST_F(workbook, gives_a_report_its_colours)
{
    ASSERT_EQ(book.of_open(path()), 1);
    n_xls_colors colours(book);
    const std::pair<int, int> fixed[] = {{0x20000000, 65}, {0, 8},       {0xFFFFFF, 9},
                                         {0xFF, 10},       {0xFF00, 11}, {0xFF0000, 12}};
    for (const auto &[rgb, index] : fixed)
        EXPECT_EQ(colours.of_rgb_to_palette(rgb), index);
    // New colours fill the palette from 63 downwards; 51 of them reach 13, just above the fixed
    // places. The next one gets -1, but a colour already there is still found.
    for (int n = 0; n < 51; ++n)
        EXPECT_EQ(colours.of_rgb_to_palette(0x123456 + n), 63 - n);
    EXPECT_EQ(colours.of_rgb_to_palette(0x654321), -1);
    EXPECT_EQ(colours.of_rgb_to_palette(0x123457), 62);
    EXPECT_EQ(n_xls_colors::of_dw_color_to_rgb(0x08000005), 0xFFFFFF);
}

TEST(hash_table, finds_texts_as_it_grows)
{
    // Hashes are unsigned 32-bit numbers: 2247192443 would not fit a signed one.
    const std::pair<QByteArray, quint32> hashes[] = {
        {"abc", 112371}, {"", 0}, {"\xFF", 262}, {"abcdefghij", 2247192443}, {"jcqktm", 108407481}};
    for (const auto &[key, hash] : hashes)
        EXPECT_EQ(n_cst_hash_long::of_hash_value(key), hash);
    EXPECT_EQ(n_cst_unicode_hash_long::of_hash_value("a"), 3301u);

    n_cst_unicode_hash_long table;
    for (quint32 n = 1; n <= 1000; ++n)
        table.of_put_long(QString::number(n), n);
    // Putting a known key replaces its value, so after the removal of 8 the 1000 keys are 999.
    table.of_put_long("7", 4'000'000'000);
    table.of_remove("8");
    EXPECT_EQ(table.of_get_size(), 1024);
    EXPECT_TRUE(table.of_get_long("7") == 4'000'000'000 && table.of_get_long("1000") == 1000u && !table.of_exists("8"));
    EXPECT_EQ(table.of_get_keys().size(), 999u);

    // The size wanted is rounded up to a power of two: 33 gives 64.
    const std::pair<int, int> sizes[] = {{16, 16},  {17, 32},     {32, 32},          {33, 64},
                                         {65, 128}, {1000, 1024}, {1048576, 2097152}};
    for (const auto &[wanted, size] : sizes) {
        n_cst_hash_long reserved;
        reserved.of_reserve(wanted);
        EXPECT_EQ(reserved.of_get_size(), size) << wanted;
    }
    n_cst_hash_long limited;
    limited.of_set_max_size(3);
    // A refused call leaves the table at the 16 places it starts with.
    EXPECT_TRUE(limited.of_reserve(40) == -1 && limited.of_get_size() == 16);
}
