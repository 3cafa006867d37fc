/*
 * Blurs a picture by a stored strength. `apply` turns the strength into a radius that depends on
 * the picture's extent, lets `blurred` choose the filter for the type, and cuts the result back to
 * that extent. Whatever is inactive, not offered or without a finite radius gives the very same
 * image back.
 */
#include "Vantile/items/BlurInfo.h"

#include "Vantile/items/FilterStrength.h"
#include "platform/filters/Blurs.h"
#include "platform/filters/ColorFilters.h"
#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/Localized.h"

#include <cmath>

namespace {

using enum BlurInfo::BlurType;

// Types that are not offered need a key as well: `tipText` looks up whatever type is held.
constexpr CaseTable<BlurInfo::BlurType, const char*> tipKeys{
    {none, "viewer.tip_none"},          {gaussian, "viewer.tip_blur_gaussian"},
    {disc, "viewer.tip_blur_disc"},     {bokeh, "viewer.tip_blur_bokeh"},
    {motion, "viewer.tip_blur_motion"}, {maskedVariable, "viewer.tip_blur_maskedVariable"},
    {zoom, "viewer.tip_blur_zoom"},     {box, "viewer.tip_blur_box"},
    {bokeh2, "viewer.tip_blur_bokeh2"}};

Ref<CIImage> blurred(BlurInfo::BlurType type, const Ref<CIImage>& image, double radius) {
    switch (type) {
        using enum BlurInfo::BlurType;
    case gaussian:
        return filters::gaussianBlur(image, radius);
    case bokeh:
        return filters::bokehBlur(image, radius);
    case motion:
        return filters::motionBlur(image, radius);
    case box:
        return filters::boxBlur(image, radius);
    // Continues the edges by itself, even if `apply` was told to leave them. A radius of 10
    // becomes 28 here.
    case bokeh2:
        // Lights stand out in a picture that is a little brighter.
        return filters::exposureAdjust(filters::bokehBlur(image->clampedToExtent(), radius * 2.8), 0.2);
    case none:
    case disc:
    case maskedVariable:
    case zoom:
        break;
    }
    return image;
}

} // namespace

Ref<FilterBasicInfo> BlurInfo::copy() const {
    return make<BlurInfo>(*this);
}

QString BlurInfo::tipText() const {
    return localized(QString::fromLatin1(tipKeys[blurType]));
}

Ref<CIImage> BlurInfo::apply(const Ref<CIImage>& image, bool unclamped, double /*fineness*/) const {
    const bool isOffered = std::find(offeredTypes.begin(), offeredTypes.end(), blurType) != offeredTypes.end();
    const CGRect& extent = image->extent();
    const double radius = strengthInPoints(blurValue, extent);
    if (!isActive() || !isOffered || !std::isfinite(radius)) return image;

    // Without the edge pixels repeated outwards, the blur would mix transparency into the borders.
    // A clamped picture has no end, so the crop afterwards is needed.
    const auto source = unclamped ? image : image->clampedToExtent();
    return blurred(blurType, source, radius)->cropped(extent);
}

void BlurInfo::fields(Coder& c) {
    c.required("blurType", blurType);
    c.required("blurValue", blurValue);
}
