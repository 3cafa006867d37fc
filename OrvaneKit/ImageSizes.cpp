/*
 * Measures and resizes pictures while keeping their proportions. The two aspect functions share
 * sizeIn and differ in the ratio they choose.
 */
#include "OrvaneKit/ImageSizes.h"

#include "PellamFoundation/Images.h"
#include "platform/ui/UIImageView.h"

#include <algorithm>
#include <limits>

namespace {

template <class Choice>
CGSize sizeIn(const UIImageView& view, Choice choose) {
    const CGSize image = view.image() ? view.image()->size() : CGSize();
    // No image, or an empty one, ends here, before its sides divide anything.
    if (image.width <= 0 || image.height <= 0) return {};
    const CGSize frame = view.frame().size;
    // An image of 200 by 100 in a frame of 100 by 100 has ratios 0.5 and 1: fit gives 100 by 50,
    // fill 200 by 100.
    return image * choose(frame.width / image.width, frame.height / image.height);
}

} // namespace

bool hasSize(const UIImage& image) {
    return image.size().width > 0 && image.size().height > 0;
}

Ref<UIImage> resizedToFit(const Ref<UIImage>& image, CGSize target) {
    constexpr double any = std::numeric_limits<double>::infinity();
    const CGSize size = image->size();
    // The infinite side sets no limit, so the other decides: 300 by 400 into 100 by 100 becomes 75
    // by 100. A square counts as upright.
    return resizedByDrawing(image, size.height >= size.width ? CGSize(any, target.height) : CGSize(target.width, any));
}

CGSize aspectFitImageSize(const UIImageView& view) {
    return sizeIn(view, [](double across, double down) { return std::min(across, down); });
}

CGSize aspectFillImageSize(const UIImageView& view) {
    return sizeIn(view, [](double across, double down) { return std::max(across, down); });
}
