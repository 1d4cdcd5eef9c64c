// Small services that any window may call: numbers as bits, the cipher, centring, the tree of topics.
#include "finance/cipher.h"
#include "finance/numerical.h"
#include "finance/uo_treeview_menu.h"
#include "runtime/window/window.h"
#include "support/texts.h"
#include <QScreen>
#include <gtest/gtest.h>

TEST(numerical, reads_and_writes_digits)
{
    const n_cst_numerical service;
    const QString ones(32, '1');
    const struct {
        std::optional<quint32> value;
        std::optional<QString> hexadecimal, binary;
    } written[] = {
        {0, "0", "0"}, {5, "5", "101"}, {255, "ff", "11111111"}, {4294967295, "ffffffff", ones}, {{}, {}, {}}};
    for (const auto &[value, hexadecimal, binary] : written) {
        EXPECT_EQ(service.of_tohex(value), hexadecimal);
        EXPECT_EQ(service.of_tobinary(value), binary);
        EXPECT_EQ(service.of_binarytohex(binary), hexadecimal);
        EXPECT_EQ(service.of_hextobinary(hexadecimal), binary);
    }
    const struct {
        const char *text;
        std::optional<int> hexadecimal;
        std::optional<quint32> value;
    } read[] = {{"101", 0, 5},
                {"1012", 0, 5},
                {" 1", 0, 0},
                {"", 0, {}},
                {"FF", 1, 255},
                {"1G", 1, 1},
                {"123456789", 1, 591751049},
                {"1", 2, {}},
                {"1", -1, {}},
                {"1", {}, {}}};
    for (const auto &[text, hexadecimal, value] : read)
        EXPECT_EQ(service.of_hextolong(text, hexadecimal), value) << text;
    EXPECT_EQ(service.of_binarytolong("1" + ones), 4294967295);
}

TEST(numerical, combines_bits)
{
    const n_cst_numerical service;
    EXPECT_EQ(service.of_bitand(12, 10), 8);
    EXPECT_EQ(service.of_bitor(12, 10), 14);
    EXPECT_EQ(service.of_bitxor(12, 10), 6);
    EXPECT_EQ(service.of_bitnot(0), 4294967295);
    EXPECT_EQ(service.of_bitand({}, 1), std::nullopt);
}

TEST(cipher, gives_back_what_it_scrambled)
{
    EXPECT_EQ(f_encrypt("ab", ""), QByteArray("a\xc3"));
    EXPECT_EQ(f_encrypt("a", "b"), QByteArray("\xc3"));
    EXPECT_EQ(f_encrypt("粮食", "ab"), f_encrypt("粮食", QString(QChar(97 + 2 * 98 - 255))))
        << "keys of one weighted sum";
    for (const char *text : {"", "abc", "小麦 二等 1.28", "~~~~~~~~~~~~~~~~"})
        for (const char *key : {"", "k", "粮食购销存管理系统", "~~~~~~~~~~~~~~~~~~~~~~~~~~~~~~"})
            EXPECT_EQ(f_decrypt(f_encrypt(text, key), key), text) << key;
    EXPECT_EQ(f_encrypt("abc", {}), "");
    EXPECT_EQ(f_decrypt("abc", {}), "");
}

TEST(windows, stand_in_the_middle_of_the_screen)
{
    QWidget shown;
    for (const QSize size : {QSize(400, 300), QSize(3000, 2000)}) {
        shown.resize(size);
        f_windowcenter(shown);
        EXPECT_LT((shown.geometry().center() - shown.screen()->availableGeometry().center()).manhattanLength(), 3);
    }
}

TEST(treeview_menu, tells_of_a_chosen_topic)
{
    uo_treeview_menu tree;
    int changes = 0;
    QObject::connect(&tree, &uo_treeview_menu::ue_selectionchangend, [&] { ++changes; });
    const QList<QTreeWidgetItem *> found = tree.findItems("*", Qt::MatchWildcard | Qt::MatchRecursive);
    EXPECT_EQ(found.size(), 15);
    tree.setCurrentItem(found.last());
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(found.last()->parent()->text(0), "系统导航");
}
