#include "runtime/window/uo_xpbutton.h"

#include <QBitmap>
#include <QHelpEvent>
#include <QImageReader>
#include <QPainter>
#include <qdrawutil.h>

namespace {

struct skin {
    const char *name;
    int height, width; // of one image
    int corner;        // is never stretched
};

// In the order of skin_style.
// clang-format off
constexpr skin skins[] = {
    {"corona",   25, 90, 5},
    {"platinum", 21, 18, 5},
    {"homested", 21, 18, 5},
    {"darkred",  21, 18, 5},
    {"blue",     21, 18, 5},
    {"button",   29, 40, 3},
    {"button1",  24, 90, 4},
    {"msn",      27, 36, 4},
    {"devoir",   24, 33, 9},
    {nullptr,     0,  0, 0},
    {"tab",      22, 99, 5},
    {"toolbar",  37, 39, 5}};
// clang-format on

}

std::optional<int> skin_image(skin_style style, button_state state)
{
    if (style == skin_style::flat)
        return {};
    if (style != skin_style::toolbar)
        return !state.enabled ? 2 : state.pressed ? 1 : state.hover ? 3 : state.is_default ? 4 : 0;
    if (state.checked)
        return state.enabled ? std::optional(2) : std::nullopt;
    if (state.pressed || state.hover)
        return state.pressed ? 1 : 0;
    return {};
}

bool has_white_caption(skin_style style, button_state state)
{
    switch (style) {
    case skin_style::button:
        return (state.hover && state.enabled) || state.is_default;
    case skin_style::devoir:
        return state.hover && state.enabled;
    case skin_style::tab:
        return state.hover && !state.pressed;
    default:
        return false;
    }
}

face_places places_on_face(QSize face, int picture_size, bool has_caption, button_state state)
{
    const int beside_caption = picture_size < 20 ? 22 - picture_size : 4;
    face_places places{
        {has_caption ? beside_caption : (face.width() - picture_size) / 2, (face.height() - picture_size + 2) / 2},
        {{0, 0}, face}};
    if (picture_size)
        places.caption.setLeft(picture_size + 3);
    if (state.pressed)
        places.picture += {1, 1};
    if (state.pressed && state.enabled)
        places.caption.translate(1, 1);
    return places;
}

QPixmap of_loadpicture(const QString &name, int size)
{
    const QString lower = name.toLower();
    const bool is_icon = lower.contains(".ico");
    if (!is_icon && !lower.contains(".bmp"))
        return lower.contains('!') ? QPixmap(":/pictures/" + lower.section('!', 0, 0) + ".svg") : QPixmap();
    QImageReader file(name);
    file.setScaledSize({size, size});
    QPixmap loaded = QPixmap::fromImageReader(&file);
    if (!is_icon && !loaded.isNull())
        loaded.setMask(loaded.createMaskFromColor(loaded.toImage().pixelColor(0, 0)));
    return loaded;
}

uo_xpbutton::uo_xpbutton(const QString &caption, skin_style style, const QString &picture, int picture_size)
    : QPushButton(caption), ii_skinstyle(style), is_picture(picture), ii_picturesize(picture_size)
{
    setAttribute(Qt::WA_Hover);
    ue_init();
}

void uo_xpbutton::ue_init()
{
    const char *name = skins[int(ii_skinstyle)].name;
    strip = name ? QPixmap(QString(":/skins/%1.svg").arg(name)) : QPixmap();
    picture = of_loadpicture(is_picture, ii_picturesize);
    updateGeometry();
    update();
}

void uo_xpbutton::of_setchecked(bool checked)
{
    setCheckable(true);
    setChecked(checked);
}

QSize uo_xpbutton::sizeHint() const
{
    const QSize plain = QPushButton::sizeHint();
    return picture.isNull() ? plain
                            : QSize(plain.width() + ii_picturesize, std::max(plain.height(), ii_picturesize + 8));
}

bool uo_xpbutton::event(QEvent *event)
{
    if (event->type() != QEvent::ToolTip)
        return QPushButton::event(event);
    if (ii_tipstyle != no_tip) {
        iuo_tip.ii_style = ii_tipstyle == balloon_tip ? uo_tooltip::balloon : uo_tooltip::plain;
        iuo_tip.of_create(*this, toolTip());
        iuo_tip.of_relayevent(*this, static_cast<QHelpEvent *>(event)->pos());
    }
    return true;
}

void uo_xpbutton::paintEvent(QPaintEvent *)
{
    const button_state state{isEnabled(), isDown(), isEnabled() && underMouse(), isDefault(), isChecked()};
    const face_places places = places_on_face(size(), picture.isNull() ? 0 : ii_picturesize, !text().isEmpty(), state);
    QPainter painter(this);
    of_drawskin(painter, state);
    if (!picture.isNull())
        painter.drawPixmap(QRect(places.picture, QSize(ii_picturesize, ii_picturesize)),
                           state.enabled ? picture : QIcon(picture).pixmap(picture.size(), QIcon::Disabled));
    draw_caption(painter, state, places.caption);
    if (hasFocus() && (ib_focusrect || ii_skinstyle == skin_style::platinum)) {
        painter.setPen(QPen(painter.pen().color(), 1, Qt::DotLine));
        painter.drawRect(rect().adjusted(4, 4, -5, -5));
    }
}

void uo_xpbutton::of_drawskin(QPainter &painter, button_state state) const
{
    painter.fillRect(rect(), il_backcolor);
    if (const std::optional<int> image = skin_image(ii_skinstyle, state)) {
        const skin &cut = skins[int(ii_skinstyle)];
        const QMargins corners(cut.corner, cut.corner, cut.corner, cut.corner);
        qDrawBorderPixmap(&painter, rect(), corners, strip, {*image * cut.width, 0, cut.width, cut.height}, corners,
                          {Qt::RepeatTile, Qt::StretchTile});
    } else if (state.pressed || state.hover) {
        qDrawShadePanel(&painter, rect(), QPalette(il_backcolor), state.pressed);
    }
}

void uo_xpbutton::draw_caption(QPainter &painter, button_state state, const QRect &place) const
{
    const auto write = [&](const QColor &colour, const QRect &where) {
        painter.setPen(colour);
        painter.drawText(where, Qt::AlignCenter | Qt::TextSingleLine | Qt::TextShowMnemonic, text());
    };
    if (!state.enabled)
        write(Qt::white, place.translated(1, 1)); // embossed
    write(state.enabled && has_white_caption(ii_skinstyle, state) ? Qt::white : palette().color(QPalette::ButtonText),
          place);
}
