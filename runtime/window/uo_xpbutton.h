#pragma once
// A push button that paints its face from a skin: a strip with one image for each state.
#include "runtime/window/uo_tooltip.h"
#include <QPushButton>
#include <optional>

enum class skin_style { corona, platinum, homested, darkred, blue, button, button1, msn, devoir, flat, tab, toolbar };

struct button_state {
    bool enabled = true, pressed = false, hover = false, is_default = false, checked = false;
};

/// Which image of the strip shows a state, from 0 on; null for the flat face.
std::optional<int> skin_image(skin_style style, button_state state);
bool has_white_caption(skin_style style, button_state state);

struct face_places {
    QPoint picture;
    QRect caption; // it is centred in here
};
/// The picture's size is 0 where there is none.
face_places places_on_face(QSize face, int picture_size, bool has_caption, button_state state);

/// An .ico or .bmp file, or a stock picture such as "Ruler!"; a null pixmap for anything else. The colour of a bitmap's
/// first pixel becomes transparent.
QPixmap of_loadpicture(const QString &name, int size);

class uo_xpbutton : public QPushButton {
    Q_OBJECT
    Q_PROPERTY(QColor il_backcolor MEMBER il_backcolor)
public:
    enum tip_style { no_tip, plain_tip, balloon_tip };

    explicit uo_xpbutton(const QString &caption, skin_style style = skin_style::corona, const QString &picture = {},
                         int picture_size = 16);

    void ue_init(); // loads skin and picture again, after their fields have changed
    void of_setchecked(bool checked);
    QSize sizeHint() const override;

    skin_style ii_skinstyle;
    QString is_picture;
    int ii_picturesize;
    tip_style ii_tipstyle = plain_tip; // of toolTip()
    bool ib_focusrect = true;
    QColor il_backcolor = Qt::white; // of the flat face and behind the skin's rounded corners
    uo_tooltip iuo_tip{this};

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void of_drawskin(QPainter &painter, button_state state) const;
    void draw_caption(QPainter &painter, button_state state, const QRect &place) const;

    QPixmap strip, picture;
};
