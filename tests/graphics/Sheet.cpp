/*
 * Lets tests paint texts below one another on a picture with two pixels to a unit and hands it to
 * keep when the sheet goes.
 */
#include "tests/graphics/Sheet.h"

#include "tests/support/KeptPictures.h"

Sheet::Sheet(const char* name, int width, int height, const UIColor& ground)
    : name(name)
    , pixels(width * 2, height * 2, QImage::Format_ARGB32_Premultiplied)
    , painting(std::make_unique<CGContext>(pixels, 2)) {
    pixels.fill(ground.premultipliedPixel());
}

Sheet::~Sheet() {
    // The context paints on these pixels, so it has to end before they are kept.
    painting.reset();
    keep(name, pixels);
}

void Sheet::add(const NSAttributedString& text, const TextLayout::Options& options, double x) {
    add(TextLayout(text, options), x);
}

void Sheet::add(const TextLayout& layout, double x) {
    layout.draw(*painting, {x, y});
    y += layout.usedRect().maxY() + 8;
}
