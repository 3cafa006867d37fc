#pragma once

#include "PathText/PathSection.h"

#include <optional>

// Walks along a path: asked for places that lie further and further from its start, it goes on from the last one.
class TangentGenerator {
public:
    explicit TangentGenerator(const CGPath& path);

    // Behind the end of the path it is the end. Nothing for a path without lines.
    std::optional<PathTangent> tangent(double location);

private:
    const std::vector<PathSection> sections;
    std::size_t section = 0;
    // Nothing until the section is entered.
    std::optional<PathTangent> lastTangent;
    double lastLocation = 0;
};
