/*
 * Places the clips of a channel one after another, each starting before the end of the previous
 * one by the length of that one's transition. One template serves video and audio, and a member
 * pointer tells it which transition to read. Start times are written as it goes, so after a throw
 * the clips up to the failing one have already moved.
 */
#include "composition/Timeline.h"

#include "composition/TimeRanges.h"
#include "composition/Transitions.h"
#include "platform/foundation/Error.h"

using namespace Qt::StringLiterals;

namespace {

QString inSeconds(const CMTimeRange& range) {
    return QString::asprintf("{%.2f-%.2f}", range.start.seconds(), range.end().seconds());
}

template <class Provider, class Transition>
void layOut(const std::vector<Ref<Provider>>& channel, Ref<Transition> Provider::* transition) {
    CMTime position = CMTime::zero, overlap = CMTime::zero;
    for (std::size_t i = 0; i < channel.size(); ++i) {
        Provider& clip = *channel[i];
        clip.startTime = position - overlap;
        // No more than two clips may play at once. Clips of 4, 3 and 4 seconds with transitions of
        // 2 seconds start at 0, 2 and 3, so the third would begin before the first ends at 4.
        if (i > 1 && channel[i - 2]->timeRange().end() > clip.startTime) {
            throw Error(u"com.orvane.composition.position"_s, 0,
                        u"Provider don't have enough time for transition. t1:%1, t2:%2, t3:%3"_s.arg(
                            inSeconds(channel[i - 2]->timeRange()), inSeconds(channel[i - 1]->timeRange()),
                            inSeconds(clip.timeRange())));
        }
        position = clip.timeRange().end();
        const Ref<Transition>& next = clip.*transition;
        // The last clip has nothing to overlap with, so its transition doesn't count.
        const bool isPossible = next && i + 1 < channel.size() && next->duration <= clip.duration() &&
                                next->duration <= channel[i + 1]->duration();
        overlap = isPossible ? next->duration : CMTime::zero;
    }
}

} // namespace

void Timeline::layOutVideoStartTimes(const std::vector<Ref<TransitionableVideoProvider>>& channel) {
    layOut(channel, &TransitionableVideoProvider::videoTransition);
}

void Timeline::layOutAudioStartTimes(const std::vector<Ref<TransitionableAudioProvider>>& channel) {
    layOut(channel, &TransitionableAudioProvider::audioTransition);
}
