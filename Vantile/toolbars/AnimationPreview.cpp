#include "Vantile/toolbars/AnimationPreview.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "platform/foundation/CADisplayLink.h"

#include <algorithm>
#include <optional>

namespace {

// For what goes on all the time.
constexpr double lookingTime = 2;

} // namespace

AnimationPreview::AnimationPreview(const Ref<EditorModel>& page)
    : page(page) {}

AnimationPreview::~AnimationPreview() {
    rest();
}

void AnimationPreview::play(const BaseAdditionalInfo& item, Part part) {
    rest();
    const double start = item.startTime->seconds(), end = item.endTime->seconds();
    restingTime = item.restingTime(page->currentTime->seconds());
    const double from = part == Part::entrance ? start : part == Part::exit ? item.departure() : restingTime;
    const double to = part == Part::entrance ? item.arrival()
                      : part == Part::exit   ? end
                                             : std::min(from + lookingTime, end);
    link = make<CADisplayLink>([this, from, to, begin = std::optional<double>()](const CADisplayLink& tick) mutable {
        if (!begin) begin = tick.timestamp();
        const double now = from + tick.timestamp() - *begin;
        if (now >= to) return rest();
        page->currentTime = CMTime::fromSeconds(now, 600);
    });
}

void AnimationPreview::rest() {
    if (!link) return;
    std::exchange(link, nullptr)->invalidate();
    page->currentTime = CMTime::fromSeconds(restingTime, 600);
}
