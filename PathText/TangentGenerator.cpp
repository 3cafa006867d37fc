/*
 * Finds places on a path by their distance from its start, going on section by section from the
 * last place found.
 */
#include "PathText/TangentGenerator.h"

TangentGenerator::TangentGenerator(const CGPath& path)
    : sections(::sections(path)) {}

std::optional<PathTangent> TangentGenerator::tangent(double location) {
    for (; section < sections.size(); ++section) {
        const auto& current = sections[section];
        const PathTangent from = lastTangent ? *lastTangent : tangentAt(current, 0);
        const PathSectionStep step = advance(current, location - lastLocation, from);
        if (const auto* reached = std::get_if<PathTangent>(&step)) {
            lastTangent = *reached;
            // For a location before the last one the place stays the same, so its distance must
            // not shrink either.
            lastLocation = std::max(location, lastLocation);
            return lastTangent;
        }
        lastLocation += std::get<double>(step);
        lastTangent.reset();
    }
    if (sections.empty()) return std::nullopt;
    return tangentAt(sections.back(), 1);
}
