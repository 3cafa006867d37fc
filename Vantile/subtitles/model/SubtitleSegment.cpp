#include "Vantile/subtitles/model/SubtitleSegment.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/UIImage.h"

Ref<UIImage> icon(SubtitleSegmentBreakMode mode) {
    switch (mode) {
    case SubtitleSegmentBreakMode::breakLine:
        return UIImage::named("subtitlesBrakeModeLineIcon");
    case SubtitleSegmentBreakMode::breakPage:
        return UIImage::named("subtitlesBrakeModePageIcon");
    case SubtitleSegmentBreakMode::auto_:
    case SubtitleSegmentBreakMode::noBreak:
        break;
    }
    return nullptr;
}

SubtitleSegment::SubtitleSegment(QString substring, double timestamp, double duration,
                                 SubtitleSegmentBreakMode breakMode)
    : id(uuidString())
    , substring(std::move(substring))
    , timestamp(timestamp)
    , endTimestamp(timestamp + duration)
    , breakMode(breakMode) {}

Ref<SubtitleSegment> SubtitleSegment::copy() const {
    return make<SubtitleSegment>(*this);
}

void SubtitleSegment::fields(Coder& c) {
    c.required("id", id);
    c.required("substring", substring);
    c.required("timestamp", timestamp);
    c.required("endTimestamp", endTimestamp);
    c.lenient("customBreakMode", customBreakMode);
    c.lenient("oversize", supersize);
    c.lenient("emphasize", emphasize);
    if (c.isReading() || !clipID.isEmpty()) c.lenient("clip", clipID);
}

bool SubtitleSegment::operator==(const SubtitleSegment& other) const {
    return substring == other.substring && timestamp == other.timestamp;
}

void spreadOverlappingSegments(const std::vector<Ref<SubtitleSegment>>& segments) {
    // Less is a rounding error between two words that follow each other.
    constexpr double noticeable = 1e-6;
    for (std::size_t first = 0; first < segments.size();) {
        const double start = segments[first]->timestamp;
        double end = segments[first]->endTimestamp;
        std::size_t next = first + 1;
        for (; next < segments.size() && segments[next]->timestamp < end - noticeable; ++next)
            end = std::max(end, segments[next]->endTimestamp);

        const std::size_t count = next - first;
        if (count > 1) {
            const double step = (end - start) / double(count);
            for (std::size_t i = 0; i < count; ++i) {
                segments[first + i]->timestamp = start + double(i) * step;
                segments[first + i]->endTimestamp = segments[first + i]->timestamp + step;
            }
        }
        first = next;
    }
}
