#pragma once

#include "platform/graphics/TextLayout.h"
#include "platform/layers/LayerDrawing.h"

// Laid out text on a layer: sharp at every size. Patterns in its colours begin at the top left of the layer.
class TextDrawing final : public LayerDrawing {
public:
    TextDrawing(const TextLayout& layout, CGPoint at);

    CGRect bounds() const override { return ink; }
    void paint(QPainter& painter) const override;

private:
    const TextLayout layout;
    const CGPoint at;
    const CGRect ink;
};
