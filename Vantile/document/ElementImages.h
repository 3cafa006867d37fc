#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <cmath>
#include <functional>

class BlurInfo;
class CIImage;
class FilterInfo;
class ItemAdditionalInfo;
class ItemIdentifiable;
class NoiseInfo;
class UIImage;

// The steps from an item to what is seen of it. They work on copies that nobody else has, so any thread will do.

// The picture of the item with these settings, at that scale. Whoever shows it adds the tint. Taking it on the main
// loop costs little; the work is done when it is called, on any thread and once. Nothing when there is nothing to be
// seen.
std::function<Ref<UIImage>()> picture(const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& settings,
                                      double scale);

// The same in the pixels that the canvas needs, for less time and memory. Its size is that of the whole.
std::function<Ref<UIImage>()> pictureForCanvas(const Ref<ItemIdentifiable>& item,
                                               const Ref<ItemAdditionalInfo>& settings);

struct ElementFilters {
    Ref<BlurInfo> blur;
    Ref<NoiseInfo> noise;
    Ref<FilterInfo> filter;
    // Whether blurred edges fade.
    bool unclamped = true;
    // How many pixels the longer side has on the canvas, at most. Larger pictures get the look that is seen there.
    double canvasSide = HUGE_VAL;

    ElementFilters copy() const;
    bool operator==(const ElementFilters& other) const;
};
Ref<UIImage> applyFilters(const Ref<UIImage>& image, const ElementFilters& filters);
// The same for pictures that are not painted yet. Nothing when no filter is active.
std::function<Ref<CIImage>(const Ref<CIImage>&)> filterPass(const ElementFilters& filters);

// Stickers may move; then their pictures stay as they are.
bool isMoving(const Ref<UIImage>& image);

// With one pixel a point, unless it has more; shrunk, if need be, until no side is longer.
Ref<UIImage> shrunk(const Ref<UIImage>& image, double longestSide);
// How long the longer side of what the canvas shows may be.
double longestCanvasSide(const ItemIdentifiable& item, const ItemAdditionalInfo& settings);
// Of the picture that `shrunk` gives.
CGSize shrunkSize(CGSize whole, double longestSide);
