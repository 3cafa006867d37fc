#pragma once

#include "platform/filters/CIFilter.h"
#include "tests/support/Sheet.h"

#include <QImage>

#include <vector>

// An evening at the lake: sky, sun, hills, grass, skin, and lamps as sharp bright points.
Ref<CGImage> photo(int width = 400, int height = 300);
// A picture to tell its corners by: red, green, blue and yellow from the top left clockwise, around the colour.
Ref<CGImage> marked(const UIColor& color, int width = 200, int height = 300);
Ref<CGImage> plain(const UIColor& color, int width, int height);

// Over the extent of the image, or over a part.
QImage painted(const Ref<CIImage>& image);
QImage painted(const Ref<CIImage>& image, const CGRect& rect);

// A filter's result over the extent of its picture.
QImage filtered(const Ref<CGImage>& image, const char* name,
                std::initializer_list<CIFilter::Parameter> parameters = {});

// The greatest difference of any channel of any pixel; 256 for pictures of different sizes.
int difference(const QImage& a, const QImage& b);
