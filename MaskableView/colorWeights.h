#pragma once

#include <QImage>

class UIColor;

// How much each pixel of a picture looks like a colour, as one byte. The lower the strength (0…1), the sooner it is
// another colour.
QImage colorWeights(const QImage& picture, const UIColor& color, double strength);
