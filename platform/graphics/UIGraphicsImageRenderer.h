#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <functional>

class CGContext;
class UIImage;

// Pixels of a point on the screen.
constexpr double screenScale = 2;

class UIGraphicsImageRenderer {
public:
    explicit UIGraphicsImageRenderer(CGSize size, double scale = screenScale, bool opaque = false);

    // Nothing for a size without area or beyond all measure.
    Ref<UIImage> image(const std::function<void(CGContext&)>& draw) const;

private:
    CGSize size;
    double scale;
    bool opaque;
};
