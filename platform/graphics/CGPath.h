#pragma once

#include "platform/graphics/Geometry.h"

#include <array>
#include <memory>
#include <utility>
#include <vector>

class Coder;

enum class FillRule { nonZero, evenOdd };
enum class LineCap { butt, round, square };
enum class LineJoin { miter, round, bevel };

struct StrokeStyle {
    double lineWidth = 1;
    LineCap cap = LineCap::butt;
    LineJoin join = LineJoin::miter;
    double miterLimit = 10;
    // Lengths of line and gap in turn. Together with round caps, a line of (almost) nothing is a dot.
    std::vector<double> dash = {};
    double dashPhase = 0;

    bool operator==(const StrokeStyle&) const = default;
};

// Lines and curves exactly as they were given. Copies share their elements until one is changed.
class CGPath {
public:
    struct Element {
        enum Kind : unsigned char { move, line, quadCurve, curve, close };

        Kind kind = move;
        // Control points first, the end point last.
        std::array<CGPoint, 3> points{};

        int pointCount() const { return kind == close ? 0 : kind == curve ? 3 : kind == quadCurve ? 2 : 1; }
        CGPoint end() const { return points[pointCount() - 1]; }
        bool operator==(const Element&) const = default;
    };

    CGPath() = default;
    static CGPath rect(const CGRect& rect);
    static CGPath oval(const CGRect& rect);
    // Always the same elements, whatever the radius, so that two of them can be interpolated.
    static CGPath roundedRect(const CGRect& rect, double cornerRadius);

    void move(CGPoint to);
    void addLine(CGPoint to);
    void addQuadCurve(CGPoint to, CGPoint control);
    void addCurve(CGPoint to, CGPoint control1, CGPoint control2);
    // Clockwise as seen. A line leads from the current point to the start. A sweep of a whole turn is a full circle.
    void addArc(CGPoint center, double radius, double startAngle, double endAngle, bool clockwise);
    void closeSubpath();
    void append(const CGPath& other);

    const std::vector<Element>& elements() const&;
    // A path that is about to go leaves its elements to the loop that walks through them.
    std::vector<Element> elements() && { return std::as_const(*this).elements(); }
    bool isEmpty() const { return elements().empty(); }
    // The start of the subpath after closing; (0, 0) for an empty path.
    CGPoint currentPoint() const;
    // Of the curves themselves. Null for an empty path.
    CGRect boundingBox() const;
    // Of all points, control points too.
    CGRect controlPointBox() const;
    bool contains(CGPoint point, FillRule rule = FillRule::nonZero) const;

    CGPath applying(const CGAffineTransform& transform) const;

    bool operator==(const CGPath& other) const { return elements() == other.elements(); }

private:
    std::vector<Element>& changeable();

    std::shared_ptr<std::vector<Element>> shared;
};

using UIBezierPath = CGPath;

// A list that holds the path as bytes, with a mark of their version.
void code(Coder& c, CGPath& path);
