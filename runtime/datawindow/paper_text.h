#pragma once
// Texts on paper. They stand whole: in more lines, or smaller where they can't be broken.
#include <QFont>
#include <QPainter>

/// How tall a text is in a cell of this width.
double height_on_paper(const QString &text, double font_pixels, double width);

void draw_on_paper(QPainter &painter, const QString &text, const QFont &font, const QRectF &place, Qt::Alignment align,
                   bool breaks);
