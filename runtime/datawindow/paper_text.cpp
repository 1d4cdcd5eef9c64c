/*
 * Sets texts with a fixed distance between lines, so that height_on_paper and draw_on_paper count
 * with the same pitch: the first measures how much room a text wants at full size, the second
 * shrinks it in steps until it fits the room it got.
 */
#include "runtime/datawindow/paper_text.h"

#include <QTextLayout>

static constexpr double line_pitch = 1.25; // of the font's size, whatever the font

bool breaks_on_paper(const design &within, const object &shown)
{
    return shown.wrap || (within.style == presentation::grid && !shown.takes_numbers() && !shown.takes_dates());
}

static double width_on_paper(const QString &text, double font_pixels)
{
    // Chinese characters are squares; a guess is enough, since drawing makes room for what it missed.
    double characters = 0;
    // "AB" and one Chinese character at 10 pixels count as (0.6 + 0.6 + 1) * 10 = 22.
    for (const QChar each : text)
        characters += each.unicode() < 0x80 ? 0.6 : 1;
    return characters * font_pixels;
}

// Places the lines from y = 0 downwards and returns the bottom of the last one.
static double lay_out(QTextLayout &layout, double width, Qt::Alignment align, bool breaks)
{
    QTextOption option(align & Qt::AlignHorizontal_Mask);
    option.setWrapMode(breaks ? QTextOption::WrapAtWordBoundaryOrAnywhere : QTextOption::NoWrap);
    layout.setTextOption(option);
    const double pitch = layout.font().pixelSize() * line_pitch;
    double bottom = 0;
    layout.beginLayout();
    for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
        const double top = line.lineNumber() * pitch;
        line.setLineWidth(width);
        line.setPosition({0, top});
        bottom = top + line.height();
    }
    layout.endLayout();
    return bottom;
}

double height_on_paper(const QString &text, double font_pixels, double width)
{
    const double pitch = font_pixels * line_pitch;
    if (!text.contains('\n') && width_on_paper(text, font_pixels) <= width)
        return pitch;
    QFont font;
    font.setPixelSize(qRound(font_pixels));
    // QTextLayout starts a new line at a line separator, not at "\n".
    QTextLayout layout(QString(text).replace('\n', QChar::LineSeparator), font);
    lay_out(layout, width, {}, true);
    return layout.lineCount() * pitch;
}

void draw_on_paper(QPainter &painter, const QString &text, const QFont &font, const QRectF &place, Qt::Alignment align,
                   bool breaks)
{
    if (text.isEmpty() || place.width() <= 0)
        return;
    QFont plain = font;
    plain.setHintingPreference(QFont::PreferNoHinting); // as wide at any zoom as on paper
    QTextLayout layout(breaks ? QString(text).replace('\n', QChar::LineSeparator) : text, plain);
    const double pitch = font.pixelSize() * line_pitch;
    double scale = 1, bottom = 0;
    // The painter is scaled later, so the lines are laid out in a width that is larger by the same
    // factor.
    const auto fits = [&] {
        bottom = lay_out(layout, place.width() / scale, align, breaks);
        return breaks ? layout.lineCount() == 1 || layout.lineCount() * pitch * scale <= place.height() + 1
                      : layout.lineAt(0).naturalTextWidth() * scale <= place.width() + 0.5;
    };
    // fits() stands first so that layout and bottom belong to the final scale. An unbroken text
    // 100 wide in a place of 90 goes to 0.95 and then 0.9025, where 90.25 is within the tolerance.
    while (!fits() && scale > 0.3)
        scale *= 0.95;
    const double free = place.height() - bottom * scale;
    // Without a vertical flag the text is centred; one that is still too tall then sticks out
    // equally above and below.
    const double down = align & Qt::AlignTop ? 0 : align & Qt::AlignBottom ? free : free / 2;
    painter.save();
    painter.translate(place.left(), place.top() + down);
    painter.scale(scale, scale);
    layout.draw(&painter, {});
    painter.restore();
}
