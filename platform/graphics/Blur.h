#pragma once

#include "platform/graphics/Bitmap.h"

#include <QPointF>

// How far a blur of this sigma reaches, in pixels.
int blurReach(double sigma);
// How far it looks around for a pixel. With less, a part would differ from that part of the whole by a hair.
int blurSight(double sigma);

// A soft copy of the source, moved by `offset`, for the pixels of `area`. A great softness is worked out at a lower
// resolution, so it costs no more than a small one.
struct Blur {
    double sigmaX = 0;
    double sigmaY = 0;
    QPointF offset{};
    // Only the alpha is needed: the rest of the result stays 0.
    bool alphaOnly = false;
    // What lies beyond the source does not count, in place of being clear: the picture keeps its strength up to the
    // edges.
    bool isNormalized = false;

    Bitmap of(const Bitmap& source, const QRect& area) const;
};
