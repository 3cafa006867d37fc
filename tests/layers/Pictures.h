#pragma once

#include "platform/layers/CALayer.h"
#include "platform/layers/draw.h"
#include "tests/support/KeptPictures.h"

#include <QImage>

#include <functional>

// Small scenes for the tests of layers.

Ref<CALayer> box(const CGRect& frame, const UIColor& color = {});
Ref<CALayer> picture(const CGRect& frame, const Ref<CGImage>& image);

// A photo to tell its corners by: red, green, blue and white from the top left clockwise, fading into one another.
Ref<CGImage> photo(int width = 200, int height = 200);
Ref<CGImage> star(int size = 200);
Ref<CGImage> stripes(int width, int height, int stripe);

QImage drawn(CALayer& layer, double scale = 1, double time = 0);

// Pictures side by side, kept as one, on a checkered ground so that holes and halos show.
QImage sheet(const char* name, int columns, const std::vector<QImage>& pictures);
