#include "platform/media/AVAssetReader.h"

#include "platform/media/AVAssetTrack.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/SoundRenderer.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int blockSize = 16384;

} // namespace

AVAssetReader::AVAssetReader(const Ref<AVAssetTrack>& track)
    : timeRange(track->timeRange())
    , track(track) {}

AVAssetReader::~AVAssetReader() = default;

std::optional<CMSampleBuffer> AVAssetReader::copyNextSampleBuffer() {
    const SoundFormat format{int(track->sampleRate()), track->channels()};
    const auto place = [&](CMTime time) { return qint64(std::llround(time.seconds() * format.sampleRate)); };
    auto fresh = AVAssetReaderStatus::unknown;
    if (status_.compare_exchange_strong(fresh, AVAssetReaderStatus::reading)) {
        sound = std::make_unique<SoundRenderer>(std::vector{track}, nullptr, format);
        position = place(timeRange.start);
    }
    if (status_ != AVAssetReaderStatus::reading) return std::nullopt;

    const int count = int(std::min<qint64>(place(timeRange.end()) - position, blockSize));
    if (count <= 0) {
        auto reading = AVAssetReaderStatus::reading;
        status_.compare_exchange_strong(reading, AVAssetReaderStatus::completed);
        return std::nullopt;
    }
    const float* samples = sound->read(position, count);
    CMSampleBuffer buffer{{position, format.sampleRate}, QByteArray(qsizetype(count) * format.channels * 2, 0)};
    auto* target = reinterpret_cast<qint16*>(buffer.bytes.data());
    for (int i = 0; i < count * format.channels; ++i)
        target[i] = qint16(std::clamp(std::lrint(samples[i] * 32768), -32768L, 32767L));
    position += count;
    return buffer;
}
