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
    const CMTime now = page->currentTime;
    const double resting = item.restingTime(now.seconds());
    // To the very same moment, or what begins there would be gone.
    restingTime = resting == now.seconds() ? now : CMTime::fromSeconds(resting, 1000);
    const double from = part == Part::entrance ? start : part == Part::exit ? item.departure() : resting;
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
    page->currentTime = restingTime;
}
