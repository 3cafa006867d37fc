/*
 * Draws still or moving pictures over a film frame. An ImageOverlayItem asks its resource for a
 * picture, lets its configuration place it and composites it over the source. The group hands the
 * result of one provider to the next, which is why their order in the vector decides what lies on
 * top.
 */
#include "composition/ImageOverlayItem.h"

#include "composition/ImageResource.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/UUID.h"

#include <algorithm>

ImageOverlayItem::ImageOverlayItem(const Ref<ImageResource>& resource)
    : identifier(uuidString())
    , resource(resource) {
    videoConfiguration->contentMode = BaseContentMode::custom;
    videoConfiguration->frame = CGRect({}, resource->size);
}

CMTime ImageOverlayItem::duration() const {
    return resource->scaledDuration();
}

// The member-wise copy still shares resource and configuration, so both are replaced by copies of
// their own. The identifier stays the same as the original's.
Ref<ImageOverlayItem> ImageOverlayItem::copy() const {
    const auto copy = make<ImageOverlayItem>(*this);
    copy->resource = as<ImageResource>(resource->copy());
    copy->videoConfiguration = videoConfiguration->copy();
    return copy;
}

Ref<CIImage> ImageOverlayItem::applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) {
    // The resource counts from the start of the item, whereas the configuration below gets the
    // film's time along with the item's range.
    const Ref<CIImage> picture = resource->frameImage(time - startTime, renderSize);
    if (!picture) return source;
    return videoConfiguration->applyEffect(picture, {.time = time, .renderSize = renderSize, .timeRange = timeRange()})
        ->composited(source);
}

bool ImageOverlayItem::isReadInOrder() const {
    return resource->isReadInOrder();
}

Ref<CIImage> ImageCompositionGroupProvider::applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) {
    Ref<CIImage> picture = source;
    for (const Ref<ImageCompositionProvider>& provider : imageCompositionProviders) {
        if (provider->timeRange().contains(time)) picture = provider->applyEffect(picture, time, renderSize);
    }
    // Runs after the loop and regardless of time ranges, so it receives the finished stack.
    const auto& last = passingThroughVideoCompositionProvider;
    return last ? last->applyEffect(picture, time, renderSize) : picture;
}

bool ImageCompositionGroupProvider::isReadInOrder() const {
    const auto& last = passingThroughVideoCompositionProvider;
    // One provider that needs order is enough to bind the whole group, even at times when it is
    // not shown.
    return (last && last->isReadInOrder()) ||
           std::ranges::any_of(imageCompositionProviders, [](const auto& each) { return each->isReadInOrder(); });
}
