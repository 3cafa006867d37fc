#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QByteArray>

#include <atomic>
#include <functional>
#include <memory>
#include <optional>

class AVAsset;
class AVAssetTrack;
class AVMutableVideoComposition;
class CVPixelBuffer;

enum class AVAssetReaderStatus { unknown, reading, completed, cancelled };

struct CMSampleBuffer {
    CMTime time;
    // Of sound: whole numbers of 16 bits, the channels next to each other.
    QByteArray bytes;
    // Of a film.
    Ref<CVPixelBuffer> imageBuffer;
};

// Reads a track from front to back: its sound, with the rate and the channels that it has, or its pictures as they are
// stored. For one thread at a time; only cancelling works from any.
class AVAssetReader final : public Object {
public:
    explicit AVAssetReader(const Ref<AVAssetTrack>& track);
    // Reads what the composition makes of all video tracks.
    AVAssetReader(const Ref<AVAsset>& asset, const Ref<AVMutableVideoComposition>& composition);
    ~AVAssetReader() override;

    // To the sample; of pictures, all that are seen within. All of the track by default.
    CMTimeRange timeRange;
    // Pictures are made in this size, without one in their own.
    CGSize pictureSize;

    // The next piece, or nothing at the end.
    std::optional<CMSampleBuffer> copyNextSampleBuffer();
    void cancelReading() { status_ = AVAssetReaderStatus::cancelled; }
    // Goes on with another range, also after the end. The file stays open.
    void reset(const CMTimeRange& range);
    AVAssetReaderStatus status() const { return status_; }

private:
    class Samples;
    class Sound;
    class StoredPictures;
    class ComposedPictures;

    std::function<std::unique_ptr<Samples>()> open;
    std::atomic<AVAssetReaderStatus> status_ = AVAssetReaderStatus::unknown;
    std::unique_ptr<Samples> samples;
};
