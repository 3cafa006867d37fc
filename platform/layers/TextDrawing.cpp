#include "platform/layers/TextDrawing.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/TextPainter.h"
#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIImage.h"

#include <QBrush>

namespace {

QBrush brush(const UIColor& color) {
    if (!color.isPattern()) return toQt(color);
    const auto tile = upright(color.patternImage());
    QBrush tiles(tile->cgImage()->pixels());
    tiles.setTransform(QTransform::fromScale(1 / tile->scale(), 1 / tile->scale()));
    return tiles;
}

} // namespace

TextDrawing::TextDrawing(const TextLayout& layout, CGPoint at)
    : layout(layout)
    , at(at)
    , ink(layout.inkBounds().offsetBy(at.x, at.y)) {}

void TextDrawing::paint(QPainter& painter) const {
    TextPainter letters(painter, brush);
    layout.paint(letters, at);
}
