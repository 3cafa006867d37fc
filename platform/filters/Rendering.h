#pragma once

#include "platform/filters/Recipe.h"

#include <unordered_map>

namespace filters {

// Works out a part of an image. At first all steps that need their surroundings are done, one after the other, each on
// all cores; then any part can be read, on any thread. Runs of plain steps are done tile by tile while the numbers stay
// in the cache.
class Rendering {
public:
    Rendering(const CIImage& image, const Area& area);

    // In the form that the image has, or in the wanted one.
    Pixels readAny(const CIImage& image, const Area& area, Form wanted) const;
    Pixels read(const CIImage& image, const Area& area, Form form) const;
    Pixels readAll(const CIImage& image, const Area& area, Form form) const;

private:
    std::unordered_map<const CIImage*, Pixels> kept;
};

// Small enough for the nearest cache.
constexpr int tileWidth = 128, tileHeight = 16;

} // namespace filters
