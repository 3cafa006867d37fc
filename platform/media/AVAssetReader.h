#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

#include <QByteArray>

#include <atomic>
#include <memory>
#include <optional>

class AVAssetTrack;
class SoundRenderer;

enum class AVAssetReaderStatus { unknown, reading, completed, cancelled };

struct CMSampleBuffer {
    CMTime time;
    // Whole numbers of 16 bits, the channels next to each other.
    QByteArray bytes;
};

// Reads the sound of one track from front to back, with the rate and the channels that it has. For one thread at a
// time; only cancelling works from any.
class AVAssetReader final : public Object {
public:
    explicit AVAssetReader(const Ref<AVAssetTrack>& track);
    ~AVAssetReader() override;

    // To the sample. All of the track by default.
    CMTimeRange timeRange;

    // The next piece, or nothing at the end.
    std::optional<CMSampleBuffer> copyNextSampleBuffer();
    void cancelReading() { status_ = AVAssetReaderStatus::cancelled; }
    AVAssetReaderStatus status() const { return status_; }

private:
    const Ref<AVAssetTrack> track;
    std::atomic<AVAssetReaderStatus> status_ = AVAssetReaderStatus::unknown;
    std::unique_ptr<SoundRenderer> sound;
    qint64 position = 0;
};
