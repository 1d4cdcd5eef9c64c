/*
 * Fills one grid layout of a dialog from top to bottom: a row of six buttons for each skin style
 * up to toolbar, then a row of date pickers, then a row with pictures of two tooltips. The row
 * counter runs on from the first loop and places the parts below it. The finished dialog goes to
 * run_dialog, where the gallery's answerer takes its picture.
 */
#pragma once
// For the gallery: the controls that have more styles than the windows use, in all their styles and states.
#include "runtime/window/date_picker.h"
#include "runtime/window/dialogs.h"
#include "runtime/window/uo_xpbutton.h"
#include <QGridLayout>
#include <QLabel>

inline void show_controls_sheet()
{
    QDialog sheet;
    // The gallery names the picture after this, so it is saved as controls.png.
    sheet.setObjectName("controls");
    auto *grid = new QGridLayout(&sheet);
    const std::pair<const char *, void (*)(uo_xpbutton &)> states[] = {
        {"平常(&N)", [](uo_xpbutton &) {}},
        {"指向", [](uo_xpbutton &shown) { shown.setAttribute(Qt::WA_UnderMouse); }},
        {"按下", [](uo_xpbutton &shown) { shown.setDown(true); }},
        {"禁用", [](uo_xpbutton &shown) { shown.setEnabled(false); }},
        {"默认", [](uo_xpbutton &shown) { shown.setDefault(true); }},
        {"锁定", [](uo_xpbutton &shown) { shown.of_setchecked(true); }}};
    int row = 0;
    for (; row <= int(skin_style::toolbar); ++row) {
        auto *line = new QWidget; // filled before it joins the dialog, which allows one default button only
        auto *across = new QHBoxLayout(line);
        across->setContentsMargins(0, 0, 0, 0);
        for (const auto &[caption, enter] : states) {
            // Odd rows get an icon and even rows none, so neighbouring styles show both forms.
            auto *shown = new uo_xpbutton(caption, skin_style(row), row % 2 ? "Ruler!" : "");
            // Comes before enter, so that the one button that is made the default is the only one
            // to look so.
            shown->setAutoDefault(false);
            enter(*shown);
            across->addWidget(shown, 1);
        }
        grid->addWidget(line, row, 0, 1, 6);
    }
    for (int look = 0; look <= int(picker_style::right_aligned); ++look)
        grid->addWidget(new uo_comctl_datetime(picker_style(look)), row, look);
    for (const auto style : {uo_tooltip::plain, uo_tooltip::balloon}) {
        auto *place = new QLabel;
        grid->addWidget(place, row + 1, 2 * style, 1, 2);
        uo_tooltip tip(place);
        tip.ii_style = style;
        tip.of_create(*place, "显示或隐藏厘米标尺");
        tip.of_relayevent(*place, {});
        // The tooltip is destroyed at the end of this pass, so the label keeps a picture of it.
        place->setPixmap(tip.grab());
    }
    run_dialog(sheet);
}
