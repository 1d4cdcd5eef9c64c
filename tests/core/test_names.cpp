#include "core/directories/names.h"
#include "support/account_set.h"

namespace {

class renaming : public samples_test {
protected:
    void SetUp() override
    {
        samples_test::SetUp();
        // What the samples may lack, and another set that uses the same names.
        SQLCA.run_script(R"(
            INSERT INTO account_sets (cac_name) VALUES ('二分公司');
            INSERT INTO warehouse (cac_name, mdmc) VALUES ('二分公司', '一号仓'), ('二分公司', '新名');
            INSERT INTO bill (cac_name, bh, types) VALUES ('默认帐套', 'T1', '库存调拨');
            INSERT INTO bill_line (cac_name, bh, types, spmc, splb, ggdw, mdmc, mdmc2, sl) VALUES
                ('默认帐套', 'T1', '库存调拨', '小麦 二等', '原粮', '斤', '一号仓', '二号仓', 70),
                ('默认帐套', 'T1', '库存调拨', '小麦 二等', '原粮', '斤', '二号仓', '一号仓', 20);
            INSERT INTO account_transfer (cac_name, bh, account_out, account_in, money_je) VALUES
                ('默认帐套', 'T2', '现金', '农业银行', 300), ('默认帐套', 'T3', '农业银行', '现金', 100);
            INSERT INTO barcode (cac_name, sptm, spmc, splb, spdw) VALUES ('默认帐套', '1', '小麦 二等', '原粮', '斤');
            INSERT INTO recipe_line (cac_name, spmcfl, spmc, splb, spdw) VALUES
                ('默认帐套', '特一粉 25kg', '小麦 二等', '原粮', '斤'), ('默认帐套', '小麦 二等', '玉米', '原粮', '斤');)");
    }

    /// Every column of every table in which the set has this text.
    static QStringList places_of(const QString &name)
    {
        QStringList found;
        for (const record &each : SQLCA.all("SELECT t.name, c.name FROM sqlite_master t, pragma_table_info(t.name) c "
                                            "WHERE t.type = 'table' AND t.sql LIKE '%cac_name%' ORDER BY 1, 2"))
            if (SQLCA.first(QString("SELECT 1 FROM %1 WHERE %2 = ? AND cac_name = :cac_name")
                                .arg(each[0].text(), each[1].text()),
                            name))
                found.append(each[0].text() + '.' + each[1].text());
        return found;
    }

    /// Stock and balances, a line each.
    static QStringList figures()
    {
        QStringList lines;
        for (const char *query :
             {"SELECT spmc || '|' || mdmc || '|' || splb, sum(sl) FROM stock_on_hand",
              "SELECT khmc, sum(ready_money) FROM receivable", "SELECT khmc, sum(ready_money) FROM payable",
              "SELECT itemmc, sum(ready_money) FROM money_move"})
            for (const record &each : SQLCA.all(QString(query) + " WHERE cac_name = :cac_name GROUP BY 1"))
                lines.append(each[0].text() + '=' + each[1].text());
        return sorted(lines);
    }
    static QStringList sorted(QStringList lines)
    {
        lines.sort();
        return lines;
    }
};

TEST_F(renaming, leaves_the_old_name_nowhere_and_the_figures_as_they_were)
{
    const std::pair<directory, QString> cases[] = {
        {directory::warehouse, "一号仓"},   {directory::unit, "斤"},
        {directory::category, "原粮"},      {directory::money_account, "现金"},
        {directory::party, "李家屯粮油店"}, {directory::product, "小麦 二等"}};
    for (const auto &[of, old_name] : cases) {
        SCOPED_TRACE(old_name.toStdString());
        const QString new_name = "新'" + old_name;
        const QStringList places = places_of(old_name), expected = figures().replaceInStrings(old_name, new_name);
        ASSERT_GT(places.size(), 2);
        rename_entry(of, old_name, new_name, rename_reach::everywhere);
        EXPECT_EQ(places_of(old_name), QStringList());
        EXPECT_EQ(places_of(new_name), places);
        EXPECT_EQ(figures(), sorted(expected));
    }
    EXPECT_TRUE(SQLCA.first("SELECT 1 FROM warehouse WHERE cac_name = '二分公司' AND mdmc = '一号仓'"));
}

TEST_F(renaming, can_keep_to_the_directory)
{
    rename_entry(directory::warehouse, "一号仓", "新名", rename_reach::directory_only);
    EXPECT_EQ(places_of("新名"), QStringList("warehouse.mdmc"));
    rename_entry(directory::product, "小麦 二等", "冬麦", rename_reach::directory_only);
    EXPECT_EQ(places_of("冬麦"),
              QStringList({"barcode.spmc", "product.spmc", "recipe_line.spmc", "recipe_line.spmcfl"}));
}

TEST_F(renaming, to_a_listed_name_merges_entries_and_stock)
{
    const char *stock = "SELECT sum(sl) FROM stock_on_hand WHERE mdmc IN (?, ?) AND cac_name = :cac_name";
    const value both = SQLCA.get(stock, "一号仓", "二号仓");
    rename_entry(directory::warehouse, "一号仓", "二号仓", rename_reach::everywhere);
    EXPECT_EQ(places_of("一号仓"), QStringList());
    EXPECT_EQ(SQLCA.get("SELECT count(*) FROM warehouse WHERE mdmc = '二号仓' AND cac_name = :cac_name").integer(), 1);
    EXPECT_EQ(SQLCA.get(stock, "二号仓", "二号仓"), both);
}

TEST_F(renaming, is_whole_or_not_at_all)
{
    refuse_writes("UPDATE OF mdmc2 ON bill_line");
    EXPECT_THROW(rename_entry(directory::warehouse, "一号仓", "新名", rename_reach::everywhere), database_error);
    EXPECT_EQ(places_of("新名"), QStringList());
}

}
