// What a layout says shows alike on screen, paper and sheet.
#include "export_test.h"
#include "runtime/datawindow/datawindow.h"
#include "runtime/datawindow/pages.h"

namespace {

const char lines_sql[] = "SELECT * FROM line ORDER BY bh";

class layouts : public export_test {
protected:
    /// Shows the rows in all three ways.
    void show(const definition &shown, const n_cst_dw2excel &converter = {})
    {
        // Screen, paper and sheet come from the same retrieved rows, so they can differ only by
        // how they are drawn. Only the first page is printed. Tests call this before they read the
        // members below.
        datawindow rows(shown);
        rows.retrieve();
        rows.resize(720, 330);
        rows.QWidget::show();
        QApplication::processEvents();
        screen = rows.grab().toImage();
        const pages sheets(rows, {});
        printed = QImage(sheets.size().toSize(), QImage::Format_RGB32);
        // A new QImage has undefined pixels, in which area_of could find a colour that was never
        // painted.
        printed.fill(Qt::white);
        QPainter painter(&printed);
        sheets.draw(painter, 0);
        QFile::remove(path);
        read = exported(rows, converter);
        sheet = read["sheets"]["Sheet1"];
    }
    /// The rectangle around all pixels of a colour.
    static QRect area_of(const QImage &picture, const QColor &colour)
    {
        // Uniting a null rectangle with the first match gives that match. Matches at (3, 4) and
        // (10, 6) give width 8 and height 3; without one the result stays null, with isValid()
        // false. Colours must agree exactly, so blended edges don't count.
        QRect area;
        for (int y = 0; y < picture.height(); ++y)
            for (int x = 0; x < picture.width(); ++x)
                if (picture.pixel(x, y) == colour.rgb())
                    area |= QRect(x, y, 1, 1);
        return area;
    }
    // Each entry holds first row, end row, first column, end column, from 0 and with the ends
    // excluded: [0,1,1,3] is B1:C1.
    QString merged() const { return QJsonDocument(sheet["merged"].toArray()).toJson(QJsonDocument::Compact); }

    QImage screen, printed;
    QJsonValue read, sheet;
};

TEST_F(layouts, fonts_and_backgrounds_follow_the_row)
{
    // clang-format off
    const definition looks(grid("test_looks", lines_sql)
        .column("khmc", "客户名称").face("DejaVu Serif").italic().by_row(trait::face, "if(sl > 5, 'DejaVu Sans', '')")
        .column("sl", "数量", "0.0").by_row(trait::size, "if(sl < 0, -14, 0)").by_row(trait::bold, "sl < 0")
            .by_row(trait::italic, "sl > 5").by_row(trait::align, "if(sl < 0, 2, 1)")
            .by_row(trait::format, "if(sl < 0, '0.000', '')")
            .by_row(trait::background, "if(sl < 0, '#ffd0d0', '#000000')")
        .column("bh", "单据编号").background(QColor(0xd0e0ff))
        .band_background(Qt::transparent, "if(types = '玉米', '#fff0b0', '')"));
    // clang-format on
    show(looks);
    const QString usual = QApplication::font().family();
    // An expression that yields '', 0 or '#000000' leaves the look as it was. In B3 sl is
    // negative, so -14 becomes 14 points. Alignment 2 arrives in the sheet as 2, centred, and 1 as
    // 3, right. In row 5 the band's colour shows in A and B, while C keeps its column's own.
    const std::tuple<const char *, QString, int, const char *, const char *> cells[] = {
        {"A2", "DejaVu Serif 10 italic", 1, "General", ""},
        {"A5", "DejaVu Sans 10 italic", 1, "General", "FFF0B0"},
        {"B2", usual + " 10", 3, "0.0", ""},
        {"B3", usual + " 14 bold", 2, "0.000", "FFD0D0"},
        {"B5", usual + " 10 italic", 3, "0.0", "FFF0B0"},
        {"C5", usual + " 10", 1, "General", "D0E0FF"}};
    for (const auto &[cell, font, align, format, fill] : cells) {
        const QJsonValue found = sheet[cell];
        EXPECT_EQ(QJsonValue(QJsonArray{found["font"], found["align"][0], found["format"], found["fill"]}),
                  QJsonValue(QJsonArray{font, align, format, fill}))
            << cell;
    }
    for (const QImage &picture : {screen, printed}) {
        // The column's colour must run on through the banded row, because a column's background
        // lies over that of its band.
        const QRect cell = area_of(picture, 0xffd0d0), band = area_of(picture, 0xfff0b0),
                    column = area_of(picture, 0xd0e0ff);
        EXPECT_TRUE(cell.isValid() && cell.bottom() < band.top() && band.left() < cell.left());
        EXPECT_TRUE(column.top() < cell.top() && column.bottom() >= band.bottom());
    }
    const QRect band = area_of(printed, 0xfff0b0);
    // The band's own colour has a grey of 235, so a value below 160 on this strip means that
    // something dark crosses it.
    int darkest = 255;
    for (int y = band.top(); y <= band.bottom(); ++y)
        darkest = std::min(darkest, qGray(printed.pixel(band.left() + 100, y)));
    EXPECT_LT(darkest, 160) << "the line between two coloured rows stays";
}

TEST_F(layouts, formats_show_the_same_digits)
{
    // clang-format off
    const definition formats(grid("test_formats", "SELECT column1 AS n, '2026-12-01 08:05:30' AS rq "
                                                  "FROM (VALUES (10 / 3.0), (0.125), (40), (-2.9999), (4.0005), (-2.04))")
        .column("n", "数量", "0.###").computed("share", "占比", "n", "0.#%").computed("kg", "重量", "n", "0.##' kg';(0.##)")
        .computed("money", "金额", "n", "[currency]").column("rq", "时间", "[general]").width(150)
        .computed("water", "水分", "n", "0.#'%';(0.###)").computed("dust", "杂质", "n", "0.##'%'"));
    // clang-format on
    show(formats);
    // Digits depend on the value: 40 and -2.9999 have no decimals once rounded to three places, so
    // their format shrinks to 0, while 0.125 keeps 0.#% as 12.5%. F7 is -2.04 and follows the
    // negative section, whose places show the .04 that 0.# would round away. In G7 the quoted % is
    // plain text; as a percent, -204 would have no decimals to keep.
    const std::pair<const char *, QString> cells[] = {{"A2", "0.###"},
                                                      {"A4", "0"},
                                                      {"A5", "0"},
                                                      {"A6", "0.###"},
                                                      {"B3", "0.#%"},
                                                      {"B4", "0%"},
                                                      {"C2", R"(0.##" kg";(0.##))"},
                                                      {"C5", R"(0" kg";(0))"},
                                                      {"D2", of_currency_format()},
                                                      {"E2", "dd.mm.yyyy hh:mm"},
                                                      {"F7", R"f(0.#"%";(0.###))f"},
                                                      {"G7", R"(0.##"%")"}};
    for (const auto &[cell, format] : cells)
        EXPECT_EQ(sheet[cell]["format"], QJsonValue(format)) << cell;
    EXPECT_TRUE(sheet["A5"]["value"] == -2.9999 && sheet["D4"]["value"] == 40);
}

TEST_F(layouts, a_ruled_heading_keeps_its_tiers_and_its_pens)
{
    // clang-format off
    const definition ruled(form("test_ruled", lines_sql)
        .in(band_kind::header, 61)
        .put("name_t", "品名", {5, 22, 90, 16}).put("sales_t", "销售", {105, 7, 190, 16}).align(Qt::AlignHCenter)
        .put("sl_t", "数量", {105, 37, 90, 16}).put("je_t", "金额", {205, 37, 90, 16})
        .line({0, 0}, {300, 0}, Qt::SolidLine, 3).line({100, 30}, {300, 30}, Qt::DashLine, 3)
        .line({0, 60}, {300, 60}, Qt::SolidLine, 2)
        .line({0, 0}, {0, 60}).line({100, 0}, {100, 60}).line({200, 30}, {200, 60}, Qt::DotLine)
        .line({300, 0}, {300, 60})
        .in(band_kind::detail, 24).field("types", {5, 2, 90, 20}).field("sl", {105, 2, 90, 20}, quantity_format)
        .field("je", {205, 2, 90, 20}, amount_format).line({0, 23}, {300, 23}).visible("sl < 0"));
    // clang-format on
    show(ruled);
    // The line at y 30 splits the header into two rows, but it starts at x 100, so 品名 keeps one
    // cell over both.
    EXPECT_EQ(values(read.toObject()).mid(0, 3),
              QStringList({"A:品名 B:销售", "B:数量 C:金额", "A:小麦 B:1.5 C:3.375"}));
    EXPECT_EQ(merged(), "[[0,1,1,3],[0,2,0,1]]");
    // The order is left, right, top, bottom; 1 is thin, 2 medium, 3 dashed, 4 dotted, 5 thick. The
    // solid line of width 3 gives 5 at the top. The dashed line is the lower edge of B1 and isn't
    // repeated as the upper edge of C2.
    EXPECT_EQ(sheet["B1"]["lines"], QJsonValue(QJsonArray{1, 1, 5, 3}));
    EXPECT_EQ(sheet["C2"]["lines"], QJsonValue(QJsonArray{4, 1, 0, 2}));
    // The line's condition is judged for each row: 007 in row 3 has 1.5 and no line, 008 in row 4
    // has one.
    EXPECT_TRUE(sheet["A3"]["lines"][3] == 0 && sheet["A4"]["lines"][3] == 1) << "only the return is underlined";
    const QRect ink = area_of(printed, Qt::black);
    EXPECT_EQ(area_of(printed.copy(ink.left() + 100, ink.top(), 1, 10), Qt::black).height(), 3) << "thick on paper too";
}

TEST_F(layouts, a_title_and_levels_of_headings_stand_over_a_grid)
{
    // clang-format off
    const definition stacked(grid("test_stacked", lines_sql)
        .column("types", "品名").column("sl", "数量", quantity_format).column("je", "金额", amount_format).total()
        .in(band_kind::header, 40).put("report_title", "销售汇总", {0, 0, 10, 40}).size(15).bold()
            .align(Qt::AlignHCenter).band_background(QColor(0xfff0b0))
        .in(band_kind::header, 28).put("sales", "销售", {0, 0, 0, 28}).over("sl", "je")
            .align(Qt::AlignHCenter).background(QColor(0xd0e0ff)));
    // clang-format on
    show(stacked);
    EXPECT_EQ(values(read.toObject()).mid(0, 4),
              QStringList({"A:销售汇总", "A:品名 B:销售", "B:数量 C:金额", "A:小麦 B:1.5 C:3.375"}));
    // A1:C1 is the title, B2:C2 the level over sl and je. No level stands over 品名, so its heading
    // fills A2:A3.
    EXPECT_EQ(merged(), "[[0,1,0,3],[1,2,1,3],[1,3,0,1]]");
    EXPECT_EQ(sheet["A1"]["lines"], QJsonValue(QJsonArray{0, 0, 0, 0})) << "the title is no part of the table";
    EXPECT_EQ(sheet["B2"]["lines"], QJsonValue(QJsonArray{1, 1, 1, 1}));
    EXPECT_TRUE(sheet["A1"]["fill"] == "FFF0B0" && sheet["A2"]["fill"] != "FFF0B0");
    for (const QImage &picture : {screen, printed}) {
        const QRect title = area_of(picture, 0xfff0b0), level = area_of(picture, 0xd0e0ff);
        EXPECT_TRUE(title.isValid() && title.bottom() < level.top() && title.left() + 100 < level.left());
    }
}

TEST_F(layouts, lines_above_a_list_stay_out_of_its_table)
{
    n_cst_dw2excel converter;
    // The empty entry gets no row: two titles are written, and the heading follows in row 3.
    converter.of_set_title({"对账单", "", "2026年12月"});
    converter.of_set_header_repeat(2);
    show(grid("test_titled", lines_sql).column("khmc", "客户名称").column("bh", "单据编号"), converter);
    EXPECT_EQ(values(read.toObject()).mid(0, 4),
              QStringList({"A:对账单", "A:2026年12月", "A:客户名称 B:单据编号", "A:李家屯 B:007"}));
    EXPECT_TRUE(sheet["A2"]["lines"][0] == 0 && sheet["A3"]["lines"][0] == 1);
    // The record begins with the columns and rows held in view, low byte first: none and 3, two
    // titles and the heading.
    EXPECT_TRUE(read["records"]["0041"][0].toString().startsWith("00 00 03 00")) << "they stay in view";
}

TEST_F(layouts, rows_stand_side_by_side_within_their_group_and_each_group_has_its_page)
{
    // clang-format off
    const definition labels(form("test_labels", lines_sql).grouped({"khmc"}, true)
        .in(band_kind::group_header, 24, 1).field("khmc", {0, 0, 100, 20}).bold()
        .in(band_kind::detail, 24).field("bh", {0, 0, 100, 20})
        .field("bh", {100, 0, 100, 20}).row_in_detail(2).background(QColor(0xd0e0ff))
        .in(band_kind::group_trailer, 24, 1).result("sum", "sum(sl for group 1)", {0, 0, 100, 20}));
    // clang-format on
    show(labels);
    // The field with row_in_detail(2) shows the next row of the same group, so 007 and 008 share a
    // line. 009 stays alone, since 010 belongs to the next group.
    EXPECT_EQ(values(read.toObject()),
              QStringList({"A:李家屯", "A:007 B:008", "A:009", "A:2", "A:张三", "A:010", "A:8"}));
    // One break, before row index 4: the first group takes rows 1 to 4, and 张三 opens row 5.
    EXPECT_EQ(read["records"]["001B"][0], QJsonValue("01 00 04 00 00 00 ff 00"));
    // An empty neighbour painted beside 009 would stretch the area to 24 + 20 = 44.
    for (const QImage &picture : {screen, printed})
        EXPECT_NEAR(area_of(picture, 0xd0e0ff).height(), 20, 1) << "only one row has a neighbour";
}

TEST_F(layouts, a_text_of_three_lines_is_seen_from_its_beginning)
{
    // The breaks are LF and CR LF, and the pair counts as one, which makes three lines. The new bh
    // still sorts behind 009, so its row stays the fifth.
    SQLCA.run_script(
        "UPDATE line SET khmc = '李家屯' || char(10) || '粮食' || char(13, 10) || '合作社' WHERE bh = '007';"
        "UPDATE line SET types = '一等白麦，水分十二，杂质不过一成，装袋过磅' WHERE bh = '008';"
        "UPDATE line SET bh = '前期应收款金额：12345.60 , 累计应收款金额：23456.70' WHERE bh = '010'");
    show(grid("test_lines", lines_sql)
             .column("khmc", "客户名称")
             .column("types", "类别")
             .wrap()
             .column("bh", "单据编号"));
    // align[2] is the wrapping. A text with breaks gets it even though its column was not given
    // wrap(); the name of one line below doesn't.
    EXPECT_TRUE(sheet["A2"]["align"][2] == 1 && sheet["A3"]["align"][2] == 0);
    EXPECT_GE(sheet["heights"]["1"].toDouble(), 3 * 13);
    EXPECT_GE(sheet["heights"]["2"].toDouble(), 3 * 13);
    EXPECT_EQ(sheet["heights"]["3"], QJsonValue(21));
    EXPECT_TRUE(sheet["C4"]["align"][2] == 0 && sheet["C5"]["align"][2] == 1) << "as on paper";
    EXPECT_GE(sheet["heights"]["4"].toDouble(), 2 * 13);
}

TEST_F(layouts, zoom_is_the_scale_of_paper_and_sheet)
{
    show(grid("test_zoom", lines_sql).column("bh", "单据编号").width(400).background(QColor(0xd0e0ff)).zoom(50));
    EXPECT_TRUE(read["records"]["00A1"][0].toString().startsWith("09 00 32 00"));
    // The bytes are 0x04C1, in which the bit for fitting to the page, 0x0100, is not set.
    EXPECT_EQ(read["records"]["0081"][0], QJsonValue("c1 04")) << "fitting to the page would overrule it";
    EXPECT_NEAR(area_of(printed, 0xd0e0ff).width(), 200, 2);
}

}
