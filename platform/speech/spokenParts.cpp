#include "platform/speech/spokenParts.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Error.h"
#include "platform/speech/VoiceNetwork.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr std::size_t samplesIn(double seconds) {
    return std::size_t(seconds * VoiceNetwork::sampleRate);
}

// A voice has to be this clear to begin, and may become a little less so.
constexpr float beginning = 0.5f, goingOn = 0.35f;
constexpr std::size_t longPause = samplesIn(0.3);
// Somebody who speaks on and on is cut at a shorter pause, so that the words come bit by bit.
constexpr std::size_t longPart = samplesIn(12), shortPause = samplesIn(0.1);
constexpr std::size_t shortest = samplesIn(0.25);
// Soft sounds at both ends of a word belong to it.
constexpr std::size_t margin = samplesIn(0.1);

} // namespace

std::vector<SoundPart> spokenParts(const std::vector<float>& sound, const std::function<bool()>& isCancelled) {
    const auto file = Bundle::main().url(u"voice.bin"_s, {}, u"speech"_s);
    if (!file) throw Error(u"Speech"_s, 1, u"The program's resources lack speech/voice.bin."_s);
    VoiceNetwork network(*file);

    std::vector<float> padded(VoiceNetwork::before);
    padded.insert(padded.end(), sound.begin(), sound.end());
    padded.resize(padded.size() + VoiceNetwork::step);

    std::vector<SoundPart> parts;
    std::size_t start = 0, end = 0; // of the voice that is heard; none while they are equal
    const auto finish = [&] {
        if (end - start >= shortest) {
            const std::size_t earliest = parts.empty() ? 0 : parts.back().end;
            parts.push_back(
                {std::max(start - std::min(start, margin), earliest), std::min(end + margin, sound.size())});
        }
        start = end;
    };
    for (std::size_t now = 0; now < sound.size() && !isCancelled(); now += VoiceNetwork::step) {
        const float certainty = network.hear(&padded[now]);
        if (start == end && certainty > beginning) start = end = now;
        const bool isHeard = start != end || certainty > beginning;
        if (isHeard && certainty > goingOn) end = std::min(now + VoiceNetwork::step, sound.size());
        const std::size_t silence = now - std::min(now, end);
        if (start != end && silence > (end - start > longPart ? shortPause : longPause)) finish();
    }
    if (start != end) finish();
    return parts;
}
