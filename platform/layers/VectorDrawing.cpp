/*
 * Draws a shared vector image into one fixed rectangle, which also serves as its bounds.
 */
#include "platform/layers/VectorDrawing.h"

#include "platform/graphics/VectorImage.h"

VectorDrawing::VectorDrawing(std::shared_ptr<const VectorImage> image, const CGRect& rect)
    : image(std::move(image))
    , rect(rect) {}

void VectorDrawing::paint(QPainter& painter) const {
    image->draw(painter, rect);
}
