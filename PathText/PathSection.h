#pragma once

#include "platform/graphics/CGPath.h"

#include <variant>
#include <vector>

// A place on a line or curve, and where it leads from there.
struct PathTangent {
    // Along the section, 0…1.
    double t = 0;
    CGPoint point;
    // In radians; 0 leads to the right.
    double angle = 0;

    bool operator==(const PathTangent&) const = default;
};

struct PathLineSection {
    CGPoint start, end;
};

struct PathQuadCurveSection {
    CGPoint p0, p1, p2;
};

struct PathCurveSection {
    CGPoint p0, p1, p2, p3;
};

using PathSection = std::variant<PathLineSection, PathQuadCurveSection, PathCurveSection>;

// In their order, those without length too. Closing a path is a line, a gap between two parts is nothing.
std::vector<PathSection> sections(const CGPath& path);

PathTangent tangentAt(const PathSection& section, double t);

// How a walk along a section ended: there, or behind its end after so much of the way.
using PathSectionStep = std::variant<PathTangent, double>;
PathSectionStep advance(const PathSection& section, double distance, const PathTangent& from);
