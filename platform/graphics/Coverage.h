#pragma once

#include "platform/graphics/CGPath.h"

#include <QImage>
#include <QRect>

#include <array>
#include <span>

class QBrush;
class QPainter;

// How much of each pixel filled outlines cover, to the last digit. Made for letters: hundreds of small outlines at
// once, ten times as fast as a painter fills them. Outlines of one direction that overlap are one shape.
class Coverage {
public:
    explicit Coverage(const QRect& pixels);
    ~Coverage();
    Coverage(const Coverage&) = delete;
    Coverage& operator=(const Coverage&) = delete;

    void add(const CGPath& path, const CGAffineTransform& toPixels);
    // The area in one premultiplied colour. A picture that lives no longer than this object.
    QImage filled(std::uint32_t color);

private:
    // A colour at every alpha.
    using Shades = std::array<std::uint32_t, 256>;

    void addLine(CGPoint from, CGPoint to);
    template <std::size_t count>
    void sumRows(std::size_t first, const Shades& shades);

    // Fresh memory costs more than the letters that are painted on it, so each thread keeps a little.
    struct Memory {
        // From each pixel to its right neighbour.
        std::vector<float> changes;
        std::vector<std::uint32_t> pixels;
    };
    static Memory& kept();

    const QRect area;
    const std::size_t stride;
    Memory memory;
};

// An outline, a box around it, and its place on the painter.
struct PlacedShape {
    const CGPath& path;
    const CGRect& box;
    CGAffineTransform place;
};

// All the shapes as one, like QPainter::fillPath.
void fill(QPainter& painter, std::span<const PlacedShape> shapes, const QBrush& brush);
