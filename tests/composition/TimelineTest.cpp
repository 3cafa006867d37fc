/*
 * Checks how a timeline becomes a composition: clips get start times from their lengths and
 * transitions, time is cut where a range begins or ends, and the generator spreads the items over
 * tracks and names the tracks each slice needs. The helpers make image clips with a timescale of
 * 600 and a transition that matters by its length alone. Laying out writes the start times into
 * the items themselves, so it has to come before the composition is built.
 */
#include "composition/CompositionGenerator.h"
#include "composition/ImageResource.h"
#include "composition/TimeRanges.h"
#include "composition/TrackItem.h"
#include "composition/Transitions.h"
#include "composition/VideoCompositionInstruction.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Error.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"

#include <gtest/gtest.h>

namespace {

// The second number is a length, not an end: range(5, 10) goes from 5 to 15.
CMTimeRange range(double start, double duration) {
    return {CMTime::fromSeconds(start, 600), CMTime::fromSeconds(duration, 600)};
}

struct Overlap final : VideoTransition {
    using VideoTransition::VideoTransition;
    Ref<CIImage> renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>&, double, CGSize) const override {
        return foreground;
    }
};

Ref<TrackItem> clip(double duration, double transition = 0) {
    const auto item = make<TrackItem>(make<ImageResource>(CIImage::empty(), CMTime::fromSeconds(duration, 600)));
    if (transition > 0) item->videoTransition = make<Overlap>(CMTime::fromSeconds(transition, 600));
    return item;
}

// The layout changes the items in place, so the times are read back from them. What it throws goes
// on to the caller.
std::vector<double> starts(const std::vector<Ref<TransitionableVideoProvider>>& channel) {
    Timeline::layOutVideoStartTimes(channel);
    std::vector<double> result;
    for (const auto& item : channel)
        result.push_back(item->startTime.seconds());
    return result;
}

} // namespace

TEST(Timeline, ClipsOverlapByTheirTransitions) {
    EXPECT_EQ(starts({}), std::vector<double>());
    EXPECT_EQ(starts({clip(3, 1)}), std::vector<double>({0}));
    EXPECT_EQ(starts({clip(3, 1), clip(3, 1)}), std::vector<double>({0, 2}));
    // A transition of 4 doesn't fit into a clip of 3 and is left out of account: the next clip
    // starts at 3, not at -1.
    EXPECT_EQ(starts({clip(3, 4), clip(3)}), std::vector<double>({0, 3})) << "longer than a clip";
    EXPECT_EQ(starts({clip(3, 1), clip(2), clip(3)}), std::vector<double>({0, 2, 4}));
    try {
        // Each clip starts 1 - 0.8 = 0.2 after the one before. The third comes at 0.4, while the
        // first still runs until 1.
        starts({clip(1, 0.8), clip(1, 0.8), clip(1)});
        FAIL() << "three clips at once";
    } catch (const Error& error) {
        EXPECT_EQ(error.domain(), u"com.orvane.composition.position");
        EXPECT_TRUE(error.localizedDescription().endsWith(u"t1:{0.00-1.00}, t2:{0.20-1.20}, t3:{0.40-1.40}"));
    }
}

TEST(Timeline, TimeIsCutAtEveryEdge) {
    using Ranges = std::vector<CMTimeRange>;
    // Ranges, then the slices expected. In the first case the edges 0, 5, 10 and 15 give three
    // slices; in the last one the gap from 1 to 2 gives none.
    const std::pair<Ranges, Ranges> cases[] = {
        {{range(0, 10), range(5, 10)}, {range(0, 5), range(5, 5), range(10, 5)}},
        {{range(0, 10), range(2, 3)}, {range(0, 2), range(2, 3), range(5, 5)}},
        {{range(0, 2), range(2, 2)}, {range(0, 2), range(2, 2)}},
        {{range(1, 2), range(1, 2)}, {range(1, 2)}},
        {{range(0, 1), range(2, 1)}, {range(0, 1), range(2, 1)}},
    };
    for (const auto& [ranges, expected] : cases)
        EXPECT_EQ(slices(ranges), expected) << qPrintable(description(ranges[1]));
    EXPECT_TRUE(CMTime(1, 3) >= 0.3333 && 0.3333 <= CMTime(1, 3) && CMTime(1, 3) < 0.4);
}

TEST(CompositionGenerator, ItemsShareTracksWhereTheyCan) {
    const auto timeline = make<Timeline>();
    // Laid out, these run from 0 to 3, 2 to 5 and 4 to 7.
    timeline->videoChannel = {clip(3, 1), clip(3, 1), clip(3)};
    Timeline::layOutVideoStartTimes(timeline->videoChannel);
    const auto at = [](double start) {
        const auto item = clip(1);
        item->startTime = CMTime::fromSeconds(start, 600);
        return item;
    };
    // Not in the order of time.
    timeline->overlays = {at(3), at(0), at(0.5)};
    const auto generator = make<CompositionGenerator>(timeline);
    const auto film = generator->buildComposition();
    std::vector<CMPersistentTrackID> ids;
    for (const auto& track : film->tracks())
        ids.push_back(track->trackID());
    // Two tracks do for the three clips, as the third starts at 4, after the first has ended at 3.
    // The overlays need two more: the one at 0.5 begins before the one at 0 has ended, while the
    // one at 3 finds a track free again.
    EXPECT_EQ(ids, (std::vector<CMPersistentTrackID>{1001, 2001, 2, 3}));
    EXPECT_EQ(film->track(2)->segments().size(), 3U) << "two overlays with a gap between them";

    std::vector<std::pair<CMTimeRange, std::size_t>> seen;
    for (const auto& each : generator->buildVideoComposition()->instructions)
        seen.emplace_back(each->timeRange(), each->requiredSourceTrackIDs().size());
    // From 0.5 to 1 the first clip and two overlays are there, which makes three tracks. From 2 to
    // 3 it is two clips, from 3 to 4 a clip and an overlay: the count stays, but the edge at 3
    // still cuts.
    EXPECT_EQ(seen, (std::vector<std::pair<CMTimeRange, std::size_t>>{{range(0, 0.5), 2},
                                                                      {range(0.5, 0.5), 3},
                                                                      {range(1, 0.5), 2},
                                                                      {range(1.5, 0.5), 1},
                                                                      {range(2, 1), 2},
                                                                      {range(3, 1), 2},
                                                                      {range(4, 1), 2},
                                                                      {range(5, 2), 1}}));
    EXPECT_FALSE(generator->buildAudioMix());

    // The same object comes back until a timeline is set. Setting one drops it, even if it is the
    // timeline it had before.
    EXPECT_EQ(generator->buildComposition(), film);
    generator->setTimeline(timeline);
    EXPECT_NE(generator->buildComposition(), film);
}
