#include "PhotoEditorKit/tappedSubject.h"

#include "platform/filters/Blurs.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/ColorFilters.h"
#include "platform/foundation/Error.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/VNGenerateForegroundInstanceMaskRequest.h"

namespace {

// So that no rim of the thing is left out, as a part of the longer side.
constexpr double growth = 0.004;

// Its number; 0 is the ground.
int thingAt(const VNInstanceMaskObservation& things, CGPoint point) {
    const QImage labels = things.instanceMask()->image()->pixels();
    return labels.constScanLine(
        std::clamp(int(point.y * labels.height()), 0,
                   labels.height() - 1))[std::clamp(int(point.x * labels.width()), 0, labels.width() - 1)];
}

} // namespace

Ref<UIImage> tappedSubject(const Ref<CGImage>& picture, CGPoint point) {
    const VNImageRequestHandler handler(picture);
    const auto request = make<VNGenerateForegroundInstanceMaskRequest>();
    try {
        handler.perform({request});
    } catch (const Error&) {
        return nullptr;
    }
    if (request->results().empty()) return nullptr;
    const auto& things = *request->results().front();
    const int thing = thingAt(things, point);
    if (thing == 0) return nullptr;

    const auto mask = make<CIImage>(things.scaledMask({thing}, handler)->image());
    const double radius = growth * std::max(picture->width(), picture->height());
    const Ref<CIImage> grown = filters::morphologyMaximum(filters::maskToAlpha(mask), radius);
    const Ref<CGImage> painted = CIContext().createCGImage(grown, mask->extent());
    return painted ? make<UIImage>(painted) : nullptr;
}
