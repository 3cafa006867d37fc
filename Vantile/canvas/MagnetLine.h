#pragma once

#include "platform/graphics/Geometry.h"

#include <optional>
#include <vector>

// Across or down the canvas.
struct Extent {
    double min;
    double max;

    double middle() const { return (min + max) / 2; }
};
inline Extent horizontalExtent(const CGRect& rect) {
    return {rect.minX(), rect.maxX()};
}
inline Extent verticalExtent(const CGRect& rect) {
    return {rect.minY(), rect.maxY()};
}

// A line with which one part of a dragged item can be aligned.
struct MagnetLine {
    enum class Part { start, middle, end };

    Part part;
    double place;    // in the space of the item
    double onCanvas; // where the line shows
    bool isOfElement;
};

// With which parts of other elements: 1 is the left or upper edge, 2 the middle, 4 the right or lower edge. Settings of
// the editor.
unsigned horizontalMagnetAlignment();
unsigned verticalMagnetAlignment();

// The middle of the canvas and its margins, which are parts of its length.
std::vector<MagnetLine> canvasLines(double length, double startInset, double endInset);
// The element is given in the space of the item and on the canvas.
std::vector<MagnetLine> elementLines(Extent element, Extent onCanvas, unsigned alignment);

struct CaughtLine {
    MagnetLine line;
    double way; // from where the item is now
};
// The first line that the item passes when it moves by `step`. Touching a line is not enough.
std::optional<CaughtLine> lineCrossed(const std::vector<MagnetLine>& lines, Extent item, double step);

// How long lines of elements hold that usually do so for that long. On a full page it is less, so that all together
// they take no more than half of its length.
double elementHold(const std::vector<MagnetLine>& lines, double length, double usual);
