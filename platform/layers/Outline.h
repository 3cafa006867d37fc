#pragma once

#include "platform/layers/Digest.h"
#include "platform/layers/LayerValues.h"

#include <QRect>
#include <QTransform>

#include <array>

// A rectangle, perhaps with round corners, as a transform carries it onto the target: how much of each pixel it covers.
class Outline {
public:
    Outline(const CGRect& rect, const QTransform& toTarget, double cornerRadius = 0,
            unsigned corners = CornerMask::all);

    // Moves upright edges to whole pixels: layers side by side then neither overlap nor leave a seam. What is thinner
    // than a pixel and a half stays soft, or it might vanish; hairlines only move into one row of pixels.
    void snap();

    // All pixels that it touches.
    const QRect& area() const { return touched; }
    // Whether the outline covers each pixel of its area fully.
    bool isAligned() const { return aligned; }
    // Whether the other one lies within this one, round corners aside.
    bool contains(const Outline& other) const;

    // The pixels of a row that it touches, and among them those that it covers fully.
    struct Span {
        int begin, end;
        int solidBegin, solidEnd;

        // Of two outlines that both cut. `inner` must lie in this one.
        Span within(const Span& inner) const;
    };
    Span span(int y, int begin, int end) const;
    // 0…1
    double coverage(int x, int y) const;

    const Digest& digest() const { return key; }

private:
    // Rises from 0 to 1 while a pixel moves across the edge into the rectangle.
    struct Edge {
        double perX, perY, offset;

        double at(double x, double y) const { return perX * x + perY * y + offset; }
    };
    static Edge edge(double perX, double perY, double offset);
    static void narrow(const Edge& edge, int y, double least, int& begin, int& end);
    // Leaves what lies within the arcs of the round corners.
    void narrowToArcs(int y, int& begin, int& end) const;

    // Left, right, top, bottom.
    std::array<Edge, 4> sides{};
    // Lines that cut off the round corners: what lies within is covered fully.
    std::array<Edge, 4> chords{};
    QTransform toRect;
    CGRect rect;
    double radius = 0;
    unsigned corners = 0;
    // In the rectangle's plane, the square of how near to the middle of a round corner all is covered, and from where
    // on nothing is. Only unless it is seen in perspective.
    double coveredWithin = -1, clearBeyond = 1e300;
    std::array<CGPoint, 4> points{};
    QRect touched;
    bool isUpright = false;
    bool aligned = false;
    bool isWhole = true;
    Digest key;
};
