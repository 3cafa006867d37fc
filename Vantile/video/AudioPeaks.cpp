#include "Vantile/video/AudioPeaks.h"

#include "Vantile/video/ThumbnailStore.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetReader.h"
#include "platform/media/AVAssetTrack.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

using Completion = std::function<void(const AudioPeaks&)>;

struct Entry {
    AudioPeaks peaks;
    // For the end of the reading that is under way.
    std::vector<Completion> waiting;
};

// On the main loop.
std::map<QString, Entry>& entries() {
    static auto& all = *new std::map<QString, Entry>;
    return all;
}

std::vector<float> readPeaks(const Ref<AVAssetTrack>& track, const CMTimeRange& range) {
    // Long films have more, or they would show steps.
    constexpr double least = 2000, perSecond = 30;
    const double seconds = range.duration.seconds();
    const auto count = std::size_t(std::max(least, std::ceil(seconds * perSecond)));
    const double samples = std::max(track->sampleRate() * track->channels() * seconds, 1.0);
    const auto endOf = [&](std::size_t peak) {
        return peak + 1 < count ? qint64(std::ceil(samples * double(peak + 1) / double(count)))
                                : std::numeric_limits<qint64>::max();
    };

    std::vector<float> peaks(count);
    AVAssetReader reader(track);
    reader.timeRange = range;
    std::size_t peak = 0;
    qint64 place = 0;
    while (const auto buffer = reader.copyNextSampleBuffer()) {
        const auto* sample = reinterpret_cast<const qint16*>(buffer->bytes.constData());
        const auto* const end = sample + buffer->bytes.size() / qsizetype(sizeof(qint16));
        while (sample != end) {
            while (endOf(peak) <= place)
                ++peak;
            const auto* const partEnd = sample + std::min<qint64>(end - sample, endOf(peak) - place);
            place += partEnd - sample;
            int loudest = 0;
            for (; sample != partEnd; ++sample)
                loudest = std::max(loudest, std::abs(int(*sample)));
            peaks[peak] = std::max(peaks[peak], float(loudest));
        }
    }
    if (const float loudest = *std::ranges::max_element(peaks); loudest > 0) {
        for (float& each : peaks)
            each /= loudest;
    }
    return peaks;
}

AudioPeaks peaksOrNothing(const Ref<AVAssetTrack>& track, const CMTimeRange& range) {
    try {
        return std::make_shared<const std::vector<float>>(readPeaks(track, range));
    } catch (const Error&) {
        return nullptr;
    }
}

} // namespace

void loadAudioPeaks(const Ref<AVAsset>& asset, const CMTimeRange& range, Completion completion) {
    const auto tracks = asset->tracks(AVMediaType::audio);
    if (tracks.empty()) return completion(nullptr);

    const QString key = u"%1#%2#%3"_s.arg(ThumbnailStore::identity(*asset))
                            .arg(qint64(range.start.seconds() * 1000))
                            .arg(qint64(range.duration.seconds() * 1000));
    Entry& entry = entries()[key];
    if (entry.peaks) return completion(entry.peaks);
    entry.waiting.push_back(std::move(completion));
    if (entry.waiting.size() > 1) return;
    DispatchQueue::global(QualityOfService::userInitiated).async([asset, range, key, track = tracks.front()] {
        const AudioPeaks peaks = peaksOrNothing(track, range);
        DispatchQueue::main().async([asset, key, peaks] {
            const std::vector<Completion> waiting = std::exchange(entries()[key].waiting, {});
            // What failed may be asked for again. Only files are known by a name that lasts.
            if (peaks && as<AVURLAsset>(asset))
                entries()[key].peaks = peaks;
            else
                entries().erase(key);
            for (const Completion& each : waiting)
                each(peaks);
        });
    });
}
