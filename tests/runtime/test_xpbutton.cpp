// The skinned button: which image a state shows, where picture and caption stand, and its tip.
#include "runtime/window/uo_xpbutton.h"
#include "support/operator.h"
#include <QHelpEvent>
#include <QTemporaryDir>

namespace {

using enum skin_style;

TEST(skinned_button, a_state_has_its_image_and_caption_colour)
{
    const struct {
        skin_style style;
        button_state state;
        std::optional<int> image;
        bool white;
    } cases[] = {{button, {}, 0, false},
                 {button, {.is_default = true}, 4, true},
                 {button, {.hover = true, .is_default = true}, 3, true},
                 {button, {.pressed = true, .hover = true}, 1, true},
                 {button, {.enabled = false, .pressed = true}, 2, false},
                 {corona, {.hover = true, .checked = true}, 3, false},
                 {devoir, {.hover = true}, 3, true},
                 {devoir, {.is_default = true}, 4, false},
                 {tab, {.hover = true}, 3, true},
                 {tab, {.pressed = true, .hover = true}, 1, false},
                 {flat, {.pressed = true}, {}, false},
                 {toolbar, {.is_default = true}, {}, false},
                 {toolbar, {.hover = true}, 0, false},
                 {toolbar, {.pressed = true, .hover = true}, 1, false},
                 {toolbar, {.pressed = true, .checked = true}, 2, false},
                 {toolbar, {.enabled = false, .checked = true}, {}, false}};
    for (const auto &each : cases) {
        SCOPED_TRACE(&each - cases);
        EXPECT_EQ(skin_image(each.style, each.state), each.image);
        EXPECT_EQ(has_white_caption(each.style, each.state), each.white);
    }
}

TEST(skinned_button, picture_and_caption_have_their_places)
{
    const struct {
        QSize face;
        int picture;
        bool has_caption;
        button_state state;
        face_places places;
    } cases[] = {{{75, 23}, 16, true, {}, {{6, 4}, {19, 0, 56, 23}}},
                 {{75, 23}, 16, false, {}, {{29, 4}, {19, 0, 56, 23}}},
                 {{75, 23}, 16, true, {.pressed = true}, {{7, 5}, {20, 1, 56, 23}}},
                 {{75, 23}, 16, true, {.enabled = false, .pressed = true}, {{7, 5}, {19, 0, 56, 23}}},
                 {{75, 23}, 32, true, {}, {{4, -3}, {35, 0, 40, 23}}},
                 {{100, 40}, 32, true, {}, {{4, 5}, {35, 0, 65, 40}}}};
    for (const auto &each : cases) {
        SCOPED_TRACE(&each - cases);
        const face_places places = places_on_face(each.face, each.picture, each.has_caption, each.state);
        EXPECT_EQ(places.picture, each.places.picture);
        EXPECT_EQ(places.caption, each.places.caption);
    }
    EXPECT_EQ(places_on_face({75, 23}, 0, true, {}).caption, QRect(0, 0, 75, 23));
}

TEST(skinned_button, every_skin_covers_the_face_and_shows_a_press)
{
    for (int style = 0; style <= int(toolbar); ++style) {
        SCOPED_TRACE(style);
        uo_xpbutton shown("", skin_style(style));
        shown.ensurePolished();
        shown.il_backcolor = Qt::magenta;
        shown.resize(200, 50);
        const QImage resting = shown.grab().toImage();
        shown.setDown(true);
        const QImage pressed = shown.grab().toImage();
        EXPECT_NE(pressed, resting);
        EXPECT_EQ(pressed.pixelColor(190, 40) == Qt::magenta, skin_style(style) == flat);
    }
}

TEST(skinned_button, a_bitmap_loses_the_colour_of_its_first_pixel)
{
    const QTemporaryDir folder;
    QImage drawn(16, 16, QImage::Format_RGB32);
    drawn.fill(Qt::magenta);
    drawn.setPixelColor(8, 8, Qt::blue);
    ASSERT_TRUE(drawn.save(folder.filePath("a!.BMP"), "bmp") && drawn.save(folder.filePath("a.bmp.ico")));
    const QImage masked = of_loadpicture(folder.filePath("a!.BMP"), 16).toImage();
    EXPECT_EQ(masked.pixelColor(15, 15).alpha(), 0);
    EXPECT_EQ(masked.pixelColor(8, 8), Qt::blue);
    const QImage icon = of_loadpicture(folder.filePath("a.bmp.ico"), 32).toImage();
    EXPECT_EQ(icon.pixelColor(31, 31), Qt::magenta);
    EXPECT_FALSE(of_loadpicture("Ruler!", 16).isNull());
    for (const char *nothing : {"", "Unknown!", "missing.bmp", "missing.ico", ":/pictures/ruler.svg"})
        EXPECT_TRUE(of_loadpicture(nothing, 16).isNull()) << nothing;
}

TEST(skinned_button, its_tip_stays_until_the_pointer_leaves)
{
    uo_xpbutton shown("标尺");
    shown.setToolTip(QString(50, u'尺'));
    shown.show();
    for (const auto style : {uo_xpbutton::no_tip, uo_xpbutton::plain_tip, uo_xpbutton::balloon_tip}) {
        shown.ii_tipstyle = style;
        QHelpEvent rests(QEvent::ToolTip, {5, 5}, {5, 5});
        QApplication::sendEvent(&shown, &rests);
        ASSERT_EQ(shown.iuo_tip.isVisible(), style != uo_xpbutton::no_tip);
        if (style == uo_xpbutton::no_tip)
            continue;
        EXPECT_EQ(shown.iuo_tip.text(), QString(39, u'尺'));
        EXPECT_EQ(shown.iuo_tip.mask().contains(QPoint(100, 2)), style == uo_xpbutton::plain_tip);
        QEvent leaves(QEvent::Leave);
        QApplication::sendEvent(&shown, &leaves);
        EXPECT_FALSE(shown.iuo_tip.isVisible());
    }
}

}
