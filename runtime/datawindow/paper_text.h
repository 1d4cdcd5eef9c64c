#pragma once
// Texts on paper. None is cut off: it takes more lines, or a smaller font where it can't be broken.
#include "runtime/datawindow/definition.h"
#include <QFont>
#include <QPainter>

/// In a grid every text but numbers and dates may take more lines; on a form only one that wraps.
bool breaks_on_paper(const design &within, const object &shown);
/// How tall a text is in a cell of this width.
double height_on_paper(const QString &text, double font_pixels, double width);

void draw_on_paper(QPainter &painter, const QString &text, const QFont &font, const QRectF &place, Qt::Alignment align,
                   bool breaks);
