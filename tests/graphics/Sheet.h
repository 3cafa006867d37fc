#pragma once

#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextLayout.h"

#include <QImage>

// A picture to look at, written to build/pictures when it is done. Texts go below one another.
class Sheet {
public:
    Sheet(const char* name, int width, int height, const UIColor& ground = UIColor(0.11, 0.11, 0.12));
    ~Sheet();

    CGContext& context() { return *painting; }
    const QImage& image() const { return pixels; }
    // Where the next text goes; it moves down by the height of each.
    double y = 16;
    void add(const NSAttributedString& text, const TextLayout::Options& options = {}, double x = 16);
    void add(const TextLayout& layout, double x = 16);

private:
    const char* name;
    QImage pixels;
    std::unique_ptr<CGContext> painting;
};
