#include "export_test.h"
#include "forms/list_output.h"
#include "runtime/window/window.h"
#include <QSettings>
#include <random>

namespace {

const char lines_sql[] =
    "SELECT bh, khmc, types, rq, rq AS moment, sl, dj, je, done FROM line ORDER BY khmc, types, rq";

// clang-format off
const definition list = grid("test_export_list", lines_sql)
    .column("bh", "单据编号", whole_format)
    .column("rq", "日期", date_format)
    .column("moment", "时间", moment_format)
    .column("sl", "数量", quantity_format).total()
    .column("dj", "进货价", price_format).width(140).cost().total("max(dj for all)")
    .computed("ratio", "占比", "sl / sum(sl for all)", "0.0%").colour(Qt::black, "if(sl < 0, '#ff0000', '')")
    .column("done", "完成").check();

const definition groups = grid("test_export_groups", lines_sql)
    .column("types", "类别").sparse()
    .column("khmc", "客户名称").sparse()
    .column("je", "金额", amount_format).cost().total()
    .column("bh", "单据编号")
    .grouped({"khmc"}, true)
    .grouped({"types"})
    .in(band_kind::group_header, 28, 1).result("who", "'客户：' + khmc", {0, 0, 230, 28}).bold()
    .in(band_kind::group_trailer, 28, 1).result("sum_1", "sum(je for group 1)", {241, 0, 90, 28}, amount_format).cost()
    .in(band_kind::group_trailer, 28, 2).put("t_2", "小计", {0, 0, 120, 28})
    .result("sum_2", "sum(je for group 2)", {241, 0, 90, 28}, amount_format).cost();

const definition inner = grid("test_export_inner", "SELECT rq, je FROM line WHERE khmc = :khmc ORDER BY rq")
    .column("rq", "日期", date_format).column("je", "金额", amount_format).total();

const definition statement = form("test_export_statement", R"(
        SELECT khmc, sum(sl) AS sl, count(*) AS n FROM line GROUP BY khmc)")
    .in(band_kind::header, 50).put("report_title", "对账单", {100, 8, 200, 30}).size(16).bold()
    .in(band_kind::detail, 150)
    .put("t_1", "客户：", {0, 4, 60, 20}).field("khmc", {60, 4, 160, 20})
    .put("t_2", "数量：", {0, 28, 60, 20}).field("sl", {60, 28, 90, 20}, quantity_format).boxed()
    .put("t_3", "共", {260, 28, 16, 20}).field("n", {280, 28, 30, 20}, whole_format).align(Qt::AlignLeft)
    .report("lines", "test_export_inner", {"khmc"}, {0, 56, 300, 60}).put("t_sign", "签字：", {0, 120, 100, 20});
// clang-format on

TEST_F(export_test, a_list_looks_as_on_the_screen)
{
    QSettings().setValue("columns/test_export_list", QVariantList{60, 96, 150, 90, 140, 90, 0});
    datawindow rows(list);
    rows.resize(1500, 400);
    rows.retrieve();
    const QJsonObject read = exported(rows), sheet = read["sheets"]["Sheet1"].toObject();
    EXPECT_EQ(hands.take_notices(), QStringList("报表已成功导出!文件路径为：" + path));
    EXPECT_EQ(values(read)[0], "A:单据编号 B:日期 C:时间 D:数量 E:进货价 F:占比 G:完成");
    const std::tuple<const char *, QJsonValue, const char *> cells[] = {{"A3", "007", "0"},
                                                                        {"B3", "2026-12-01 00:00:00", date_format},
                                                                        {"C3", "2026-12-01 08:05:30", moment_format},
                                                                        {"D3", 1.5, quantity_format},
                                                                        {"E3", 2.25, price_format},
                                                                        {"F3", 0.15, "0.0%"},
                                                                        {"G3", "√", "General"},
                                                                        {"E4", "", price_format},
                                                                        {"G4", "", "General"},
                                                                        {"D6", 10, "0"},
                                                                        {"E6", 2.25, price_format}};
    for (const auto &[cell, v, format] : cells) {
        EXPECT_EQ(sheet[cell]["value"], v) << cell;
        EXPECT_EQ(sheet[cell]["format"], QJsonValue(format)) << cell;
    }
    EXPECT_TRUE(sheet["D6"]["font"].toString().endsWith(" bold") && !sheet["D5"]["font"].toString().endsWith(" bold"));
    EXPECT_TRUE(sheet["F4"]["colour"] == "FF0000" && sheet["F3"]["colour"] == "000000");
    EXPECT_TRUE(sheet["A1"]["fill"] == "E9EEE9" && sheet["A6"]["fill"] == "E9EEE9" && sheet["A3"]["fill"] == "");
    EXPECT_EQ(sheet["D3"]["lines"], QJsonValue(QJsonArray{1, 1, 1, 1}));
    EXPECT_EQ(sheet["D3"]["align"][0], QJsonValue(3));
    EXPECT_EQ(sheet["heights"]["1"], QJsonValue(21)) << "28 pixels";
    for (const auto &[column, pixels] :
         {std::pair("0", 60), {"4", 140}, {"6", 120}}) // the last doesn't fill the screen
        EXPECT_NEAR(sheet["widths"][column].toDouble() / 256 - 0.72, pixels / 7.0, 0.02) << column;
}

TEST_F(export_test, groups_stand_between_their_headings_and_totals)
{
    datastore rows(groups);
    rows.retrieve();
    const QJsonObject read = exported(rows);
    EXPECT_EQ(values(read), QStringList({"A:类别 B:客户名称 C:金额 D:单据编号", "A:客户：张三",
                                         "A:玉米 B:张三 C:6 D:010", "A:小计 C:6", "C:6", "A:客户：李家屯",
                                         "A:小麦 B:李家屯 C:3.375 D:007", "C:4 D:008", "A:小计 C:7.375",
                                         "A:玉米 B:李家屯 C:5 D:009", "A:小计 C:5", "C:12.375", "A:合计 C:18.375"}));
    const QJsonObject sheet = read["sheets"]["Sheet1"].toObject();
    EXPECT_EQ(sheet["merged"][0], QJsonValue(QJsonArray{1, 2, 0, 2}));
    EXPECT_EQ(sheet["A7"]["lines"], QJsonValue(QJsonArray{1, 1, 1, 0})) << "one cell with the repeated one below";
    EXPECT_EQ(sheet["A8"]["lines"], QJsonValue(QJsonArray{1, 1, 0, 1}));
    EXPECT_EQ(read["records"]["001B"][0], QJsonValue("01 00 05 00 00 00 ff 00")) << "a page for each customer";

    hide_costs();
    QFile::remove(path);
    n_cst_dw2excel once;
    once.of_set_header_repeat(1);
    const QJsonObject without_costs = exported(rows, once);
    EXPECT_EQ(values(without_costs),
              QStringList({"A:类别 B:客户名称 C:单据编号", "A:客户：张三", "A:玉米 B:张三 C:010", "A:小计",
                           "A:小麦 B:李家屯 C:007", "C:008", "A:小计", "A:玉米 B:李家屯 C:009", "A:小计", "A:合计"}));
    EXPECT_EQ(without_costs["records"]["0041"][0], QJsonValue("00 00 02 00 02 00 00 00 02 00"))
        << "two rows of headings stay in view";
}

TEST_F(export_test, a_form_keeps_its_places)
{
    datastore rows(statement);
    rows.retrieve();
    n_cst_dw2excel converter;
    converter.of_set_open_excel(true);
    hands.expect("\n报表已成功导出到< " + path + " >!\n你是否需要现在就打开这个Excel文件?\n\n", no);
    const QJsonObject read = exported(rows, converter), sheet = read["sheets"]["Sheet1"].toObject();
    EXPECT_EQ(values(read),
              QStringList({"A:对账单", "A:客户： B:张三", "A:数量： B:8 D:共 E:1", "A:日期 C:金额",
                           "A:2026-12-04 00:00:00 C:6", "A:合计 C:6", "A:签字：", "A:客户： B:李家屯",
                           "A:数量： B:2 D:共 E:3", "A:日期 C:金额", "A:2026-12-01 00:00:00 C:3.375",
                           "A:2026-12-02 00:00:00 C:4", "A:2026-12-03 00:00:00 C:5", "A:合计 C:12.375", "A:签字："}));
    EXPECT_EQ(sheet["B3"]["lines"], QJsonValue(QJsonArray{1, 1, 1, 1}));
    EXPECT_EQ(sheet["B2"]["lines"], QJsonValue(QJsonArray{0, 0, 0, 0}));
    EXPECT_EQ(hands.take_notices(), QStringList());
}

TEST_F(export_test, places_become_cells)
{
    // Left, top, width and height in pixels; what rows and columns they take.
    struct place {
        QRectF at;
        std::array<int, 4> cells;
    };
    const std::vector<double> rules{0, 100, 200, 300};
    const std::tuple<const char *, std::vector<place>, std::vector<double>> cases[] = {
        {"below each other",
         {{{0, 0, 50, 20}, {1, 1, 1, 1}}, {{0, 20, 50, 20}, {2, 2, 1, 1}}, {{0, 40, 50, 20}, {3, 3, 1, 1}}},
         {}},
        {"beside each other",
         {{{0, 0, 50, 20}, {1, 1, 1, 1}}, {{50, 3, 50, 20}, {1, 1, 2, 2}}, {{0, 30, 100, 20}, {2, 2, 1, 2}}},
         {}},
        {"tall beside a stack",
         {{{0, 0, 50, 70}, {1, 3, 1, 1}},
          {{60, 0, 50, 20}, {1, 1, 2, 2}},
          {{60, 25, 50, 20}, {2, 2, 2, 2}},
          {{60, 50, 50, 20}, {3, 3, 2, 2}}},
         {}},
        {"almost at one edge",
         {{{0, 0, 50, 20}, {1, 1, 1, 2}}, {{6, 30, 50, 20}, {2, 2, 1, 2}}, {{8, 60, 50, 20}, {3, 3, 2, 2}}},
         {}},
        {"too near for a column", {{{0, 0, 10, 20}, {1, 1, 1, 1}}, {{6, 0, 50, 20}, {1, 1, 1, 1}}}, {}},
        {"in the boxes of a table",
         {{{5, 5, 40, 18}, {1, 1, 1, 1}},
          {{5, 30, 90, 18}, {2, 2, 1, 1}},
          {{120, 15, 30, 18}, {1, 2, 2, 2}},
          {{205, 15, 90, 18}, {1, 2, 3, 3}}},
         rules}};
    for (const auto &[name, places, lines] : cases) {
        definition_builder built = form("test_export_places");
        built.in(band_kind::detail, 100);
        for (size_t at = 0; at < places.size(); ++at)
            built.put(QString::number(at), "x", places[at].at);
        for (const double x : lines)
            built.line({x, 0}, {x, 60});
        if (!lines.empty())
            built.line({0, 0}, {300, 0}).line({0, 60}, {300, 60});
        const definition made(built);
        const sheet_layout layout(datastore(made), {});
        for (const sheet_object &each : layout.report.bands[0].objects)
            EXPECT_EQ((std::array{each.rows.first, each.rows.last, each.columns.first, each.columns.last}),
                      places[each.shown->name.toUInt()].cells)
                << name << ' ' << each.shown->name.toStdString();
        for (const sheet_line &each : layout.report.bands[0].lines)
            EXPECT_EQ(each.side == Qt::RightEdge && each.columns.first == 3 && each.rows.last == 2,
                      each.place.left() > 1000)
                << "closes the table";
    }
}

TEST_F(export_test, a_hidden_column_leaves_no_gap)
{
    // clang-format off
    const definition built(grid("test_export_hidden", R"(
            SELECT bh, khmc, time(rq) AS clock, rq FROM line WHERE bh = '007')")
        .column("bh", "单据编号").column("khmc", "客户名称").column("clock", "时间", "hh:mm")
        .column("rq", "几点", "hh:mm").width(2000)
        .in(band_kind::summary, 28).put("note", "备注", {130, 0, 200, 28}));
    // clang-format on
    datastore rows(built);
    rows.retrieve();
    rows.set_visible("khmc", false);
    n_cst_dw2excel converter;
    converter.of_set_paper(setup_of_list(rows).sheet);
    const QJsonObject read = exported(rows, converter), sheet = read["sheets"]["Sheet1"].toObject();
    EXPECT_EQ(values(read),
              QStringList({"A:单据编号 B:时间 C:几点", "A:007 B:1899-12-31 08:05:30 C:2026-12-01 08:05:30", "B:备注"}));
    EXPECT_EQ(sheet["widths"]["2"], QJsonValue(65464)) << "as wide as Excel allows";
    EXPECT_TRUE(read["records"]["00A1"][0].toString().startsWith("09 00 64 00 01 00 01 00 00 00 00 00"))
        << "a wide list gets A4 in landscape";
}

TEST_F(export_test, lines_border_what_they_stand_at)
{
    // clang-format off
    const definition built(form("test_export_lines", "SELECT khmc FROM line WHERE bh = '007'")
        .in(band_kind::detail, 28).field("khmc", {0, 0, 100, 20}).line({0, 24}, {100, 24}).tag("only paper")
        .in(band_kind::summary, 60).line({0, 10}, {100, 10}).line({0, 15}, {0, 50})
        .in(band_kind::footer, 28).put("end", "完", {0, 0, 100, 20}));
    // clang-format on
    datastore rows(built);
    rows.retrieve();
    n_cst_dw2excel without;
    without.of_set_ignore_line_tag(" only paper ");
    for (const bool drawn : {true, false}) {
        QFile::remove(path);
        const QJsonObject read = exported(rows, drawn ? n_cst_dw2excel() : without);
        EXPECT_EQ(values(read), QStringList({"A:李家屯", "A:完"})) << "lines alone take no row";
        EXPECT_EQ(read["sheets"]["Sheet1"]["A1"]["lines"], QJsonValue(QJsonArray{0, 0, 0, int(drawn)}));
    }
}

TEST_F(export_test, options_shape_the_table)
{
    // clang-format off
    const definition built(form("test_export_options", "SELECT types, rq, je, sl FROM line ORDER BY types")
        .in(band_kind::header, 60).put("money_t", "金额", {0, 0, 200, 20}).put("day_t", "日期", {200, 0, 100, 20})
        .put("in_t", "收入", {0, 30, 100, 20}).put("out_t", "支出", {100, 30, 100, 20})
        .in(band_kind::group_header, 28, 1).field("types", {0, 0, 100, 20})
        .in(band_kind::detail, 28).field("je", {0, 0, 100, 20}).field("sl", {100, 0, 100, 20})
        .field("rq", {200, 0, 100, 20}, date_format)
        .in(band_kind::group_trailer, 28, 1).result("sum", "sum(je for group 1)", {0, 0, 100, 20})
        .in(band_kind::summary, 28).put("end", "完", {0, 0, 100, 20}).grouped({"types"}));
    // clang-format on
    datastore rows(built);
    rows.retrieve();
    using converter = n_cst_dw2excel;
    struct {
        const char *name;
        std::function<void(converter &)> choose;
        int rows, first_framed, last_framed, areas, kept_in_view;
    } cases[] = {
        {"none", [](converter &) {}, 11, 0, 0, 1, 0},
        {"grid", [](converter &c) { c.of_set_table_grid(true, "", ""); }, 11, 1, 11, 1, 0},
        {"grid between objects", [](converter &c) { c.of_set_table_grid(true, "in_t", "sum"); }, 11, 2, 10, 1, 0},
        {"closed headings", [](converter &c) { c.of_set_header_start(true, ""); }, 11, 0, 0, 2, 0},
        {"headings from an object on",
         [](converter &c) { c.of_set_header_start(true, " IN_T "), c.of_set_table_grid_flag(true); }, 11, 2, 11, 1, 0},
        {"one group", [](converter &c) { c.of_set_group_breaks(false); }, 9, 0, 0, 1, 0},
        {"headings of the page", [](converter &c) { c.of_set_header_repeat(2); }, 11, 0, 0, 1, 2},
        {"headings of the groups too", [](converter &c) { c.of_set_header_repeat(1); }, 10, 0, 0, 1, 3},
        {"few columns", [](converter &c) { c.of_set_tolerance(0, 500); }, 11, 0, 0, 0, 0}};
    for (const auto &each : cases) {
        QFile::remove(path);
        converter chosen;
        each.choose(chosen);
        const QJsonObject read = exported(rows, chosen), sheet = read["sheets"]["Sheet1"].toObject();
        int count = 0, first = 0, last = 0;
        while (sheet.contains("A" + QString::number(count + 1)))
            if (sheet["A" + QString::number(++count)]["lines"] == QJsonArray{1, 1, 1, 1})
                first = first ? first : count, last = count;
        EXPECT_EQ((std::array{count, first, last}), (std::array{each.rows, each.first_framed, each.last_framed}))
            << each.name;
        EXPECT_EQ(sheet["merged"].toArray().size(), each.areas) << each.name;
        EXPECT_EQ(read["records"]["0041"][0].toString().section(' ', 2, 2).toInt(nullptr, 16), each.kept_in_view)
            << each.name;
    }
}

// Excel takes a file for damaged whose areas overlap.
TEST_F(export_test, cells_never_overlap)
{
    std::mt19937 random(7);
    const auto pick = [&](int from, int to) { return int(random() % unsigned(to - from + 1)) + from; };
    for (int run = 0; run < 500; ++run) {
        definition_builder built = form("test_export_random");
        built.in(band_kind::detail, 120);
        for (int at = 0; at < 12; ++at)
            built.put(QString::number(at), "x",
                      QRectF(pick(0, 40) * 9, pick(0, 9) * 11, pick(2, 30) * 10, pick(16, 40)));
        for (const int x : {0, 100, 220, 400})
            if (run % 2)
                built.line(QPointF(x, 0), QPointF(x, 119)).line(QPointF(0, x / 4), QPointF(400, x / 4));
        const definition made(built);
        const sheet_layout layout(datastore(made), {});
        const std::vector<sheet_object> &objects = layout.report.bands[0].objects;
        for (size_t later = 0; later < objects.size(); ++later)
            for (size_t earlier = 0; earlier < later; ++earlier) {
                const span &rows = objects[later].rows, &columns = objects[later].columns;
                const span &other_rows = objects[earlier].rows, &other_columns = objects[earlier].columns;
                const bool shares_cell = rows.first == other_rows.first && rows.last == rows.first
                                         && columns.first == other_columns.first && columns.last == columns.first;
                ASSERT_TRUE(shares_cell || !rows.meets(other_rows) || !columns.meets(other_columns)) << "run " << run;
            }
    }
}

TEST_F(export_test, failures_leave_the_old_file)
{
    const auto grid_of = [](const char *name, int columns, const char *sql) {
        definition_builder built = grid(name, sql);
        for (int column = 0; column < columns; ++column)
            built.column("c", "c");
        return built;
    };
    const definition wide(grid_of("test_export_wide", 257, "SELECT 1 AS c"));
    const definition high(
        grid_of("test_export_high", 1,
                "WITH RECURSIVE n(c) AS (SELECT 1 UNION ALL SELECT c + 1 FROM n WHERE c < 65536) SELECT c FROM n"));
    const QString question = "文件 " + path + " 已经存在,是否继续?", unwritable = "指定的文件路径不能写入数据,请检查!";
    const std::tuple<const definition &, QString, QMessageBox::StandardButton, QString> cases[] = {
        {list, path, no, ""},
        {wide, path, yes, "报表的列数不能大于256列,生成文件失败!"},
        {high, path, yes, "报表不能大于65536行256列,生成文件失败!"},
        {list, file("missing/清单.xls"), QMessageBox::NoButton, unwritable},
        {list, "", QMessageBox::NoButton, unwritable}};
    QFile old(path);
    ASSERT_TRUE(old.open(QIODevice::ReadWrite) && old.write("old") == 3 && old.flush());
    for (const auto &[shown, to, reply, notice] : cases) {
        datastore rows(shown);
        rows.retrieve();
        if (reply)
            hands.expect(question, reply);
        EXPECT_EQ(n_cst_dw2excel().of_export(rows, to), -1);
        EXPECT_EQ(hands.take_notices().join(""), notice);
        QFile kept(path);
        EXPECT_TRUE(kept.open(QIODevice::ReadOnly) && kept.readAll() == "old") << notice.toStdString();
    }
}

TEST_F(export_test, asks_for_the_file)
{
    const definition notes(
        grid("test_export_notes", "SELECT bh FROM line WHERE bh = '007'").column("bh", "单据编号").editable());
    datawindow rows(notes);
    rows.retrieve();
    rows.QWidget::show();
    rows.setFocus();
    QApplication::processEvents();
    type("0071");
    const auto choose = [&](int answer) {
        return [this, answer](QDialog &dialog) {
            auto &files = dynamic_cast<QFileDialog &>(dialog);
            EXPECT_TRUE(files.selectedFiles().value(0).endsWith("/收入-支出.xls"));
            EXPECT_EQ(files.findChild<QLineEdit *>("fileNameEdit")->completer(), nullptr) << "it garbles pinyin";
            files.selectFile(path);
            return answer;
        };
    };
    hands.expect("请选择输出到文件名:", choose(QDialog::Rejected));
    export_to_excel(rows, "收入/支出");
    EXPECT_TRUE(hands.take_notices().isEmpty() && !QFile::exists(path));
    hands.expect("请选择输出到文件名:", choose(QDialog::Accepted));
    export_to_excel(rows, "收入/支出");
    EXPECT_EQ(values(read_xls(path)), QStringList({"A:单据编号", "A:0071"})) << "as it is typed";
    for (const char *name : {"12.26", "清单.xlsx"}) {
        hands.expect("请选择输出到文件名:", choosing_file(file(name)));
        export_to_excel(rows, "收入/支出");
        EXPECT_TRUE(QFile::exists(file(name) + ".xls")) << name;
    }
}

using export_windows = account_set_test;

TEST_F(export_windows, give_out_prices_and_tell_the_time)
{
    SQLCA.execute("INSERT INTO product (cac_name, spmc, spsj1) VALUES (:cac_name, '小麦', 1.25)");
    window frame("");
    window::frame = &frame;
    window *prices = open_window("w_xls"), *clock = open_window("w_timer");
    EXPECT_TRUE(clock->windowFlags() & Qt::WindowStaysOnTopHint);
    EXPECT_TRUE(QTime::fromString(clock->findChild<QLabel *>()->text(), "HH:mm:ss").isValid());

    const QString path = file("价目表.xls");
    hands.expect("请选择输出到文件名:", choosing_file(path));
    button_in(*prices, "导出").click();
    EXPECT_EQ(hands.take_notices(), QStringList("报表已成功导出!文件路径为：" + path));
    const QJsonObject read = read_xls(path), sheet = read["sheets"]["Sheet1"].toObject();
    EXPECT_TRUE(sheet["A2"]["value"] == "小麦" && sheet["F2"]["value"] == 1.25);
}

}
