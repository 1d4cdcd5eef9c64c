#include "support/operator.h"
#include "support/xls_reader.h"
#include "xls/workbook/colors.h"
#include "xls/workbook/workbook.h"
#include <QTemporaryDir>
#include <sys/resource.h>

class workbook : public testing::Test {
protected:
    QString path(const QString &name = "清单.xls") const { return folder.filePath(name); }

    QTemporaryDir folder;
    dialogs_test_hands hands;
    n_xls_workbook book;
};

static void put(n_xls_worksheet &sheet, int row, int column, const value &v, xls_kind kind = xls_kind::text, const n_xls_format *format = nullptr)
{
    n_xls_cell &cell = sheet.of_get_cell(row, column);
    sheet.of_set_value(cell, v, kind);
    if (format)
        cell.inv_format = format;
}

TEST_F(workbook, shows_others_what_was_written)
{
    ASSERT_EQ(book.of_open(path()), 1);
    n_xls_worksheet &sheet = *book.of_add_worksheet("销售清单");

    const QString longest(32767, u'粮');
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
        put(sheet, ++row, 1, v, kind, book.of_shared(look));
    }

    n_xls_format title;
    title.of_set_font("宋体");
    title.of_set_size(16);
    title.of_set_bold(true);
    title.of_set_align("center");
    title.of_set_text_wrap(true);
    n_xls_colors colours(book);
    title.of_set_color(colours.of_rgb_to_palette(0x563412));
    title.of_set_bg_color(colours.of_rgb_to_palette(0x00C0FF));
    title.of_set_left(2);
    n_xls_format corner;
    corner.of_set_border(1);
    put(sheet, 1, 3, "标题", xls_kind::text, book.of_shared(title));
    sheet.of_get_cell(1, 3).iui_last_row = 2;
    sheet.of_get_cell(1, 3).iui_last_col = 5;
    put(sheet, 2, 4, "covered");
    put(sheet, 2, 5, "covered", xls_kind::text, book.of_shared(corner));
    sheet.of_merge_range(1, 3, 2, 5);
    sheet.of_set_column(0, 20);
    sheet.of_set_row_height(1, 30.25);
    put(*book.of_add_worksheet(), 65536, 256, "角");
    ASSERT_EQ(book.of_close(), 1);

    const QJsonObject sheets = read_xls(path())["sheets"].toObject(), read = sheets["销售清单"].toObject();
    row = 0;
    for (const auto &[v, kind, format, expected] : values) {
        const QJsonObject cell = read["A" + QString::number(++row)].toObject();
        EXPECT_EQ(cell["value"], expected) << row;
        EXPECT_EQ(cell["format"].toString(), *format ? format : "General") << row;
    }
    const QJsonObject head{{"value", "标题"}, {"format", "General"}, {"font", "宋体 16 bold"}, {"colour", "123456"},
                           {"fill", "FFC000"}, {"lines", QJsonArray{2, 1, 0, 1}}, {"align", QJsonArray{2, 2, 1}}};
    EXPECT_EQ(read["C1"], QJsonValue(head));
    for (const char *covered : {"D1", "E1", "C2", "D2", "E2"})
        EXPECT_EQ(read[covered]["value"], QJsonValue("")) << covered;
    EXPECT_EQ(read["merged"], QJsonValue(QJsonArray{QJsonArray{0, 2, 2, 5}}));
    EXPECT_EQ(read["widths"]["0"], QJsonValue(int(20.72 * 256)));
    EXPECT_EQ(read["heights"]["1"], QJsonValue(30.25));
    EXPECT_EQ(sheets["Sheet2"]["IV65536"]["value"], QJsonValue("角"));
    EXPECT_EQ(hands.take_notices(), QStringList());
}
