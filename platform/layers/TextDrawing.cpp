/*
 * Paints a finished text layout at a fixed point; its ink bounds are moved there once, when the
 * drawing is made.
 */
#include "platform/layers/TextDrawing.h"

#include "platform/graphics/TextPainter.h"
#include "platform/graphics/ToQt.h"

#include <QBrush>

TextDrawing::TextDrawing(const TextLayout& layout, CGPoint at)
    : layout(layout)
    , at(at)
    , ink(layout.inkBounds().offsetBy(at.x, at.y)) {}

void TextDrawing::paint(QPainter& painter) const {
    TextPainter letters(painter, brush);
    layout.paint(letters, at);
}
