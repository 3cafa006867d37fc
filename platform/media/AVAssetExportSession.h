#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"
#include "platform/media/AVFileType.h"

#include <QUrl>

#include <atomic>
#include <functional>
#include <mutex>
#include <optional>
#include <vector>

class AVAsset;
class AVMutableAudioMix;
class AVMutableVideoComposition;
enum class AVAudioTimePitchAlgorithm;

enum class AVAssetExportPreset {
    // H.264 and AAC.
    highestQuality,
    // Not written here, since it takes too long.
    hevcHighestQuality,
    // Pictures and sound as they are in the file.
    passthrough,
    // Sound alone.
    appleM4A,
};

std::vector<AVAssetExportPreset> exportPresetsCompatible(const AVAsset& asset);

enum class AVAssetExportSessionStatus { unknown, waiting, exporting, completed, failed, cancelled };

// Writes a film to a file, once. All is set on the main thread before it starts; editing the film afterwards does not
// disturb it. It keeps itself alive until it has ended.
class AVAssetExportSession final : public Object {
public:
    using Status = AVAssetExportSessionStatus;

    // None when there is nothing to write, or not in this way.
    static Ref<AVAssetExportSession> create(const Ref<AVAsset>& asset, AVAssetExportPreset preset);

    // Nothing may be there yet. After a failure there is nothing either.
    QUrl outputURL;
    AVFileType outputFileType = AVFileType::mov;
    // All of the film by default.
    std::optional<CMTimeRange> timeRange;
    Ref<AVMutableVideoComposition> videoComposition;
    Ref<AVMutableAudioMix> audioMix;
    AVAudioTimePitchAlgorithm audioTimePitchAlgorithm = {};
    bool shouldOptimizeForNetworkUse = false;
    // Threads that make pictures; by default as many as the computer has cores. The file is the same with any number.
    int workers = 0;

    // `handler` is called once, on another thread.
    void exportAsynchronously(std::function<void()> handler);
    void cancelExport();

    // Any thread.
    Status status() const { return status_; }
    std::optional<Error> error() const;
    // 1 only once the file is there.
    double progress() const { return progress_; }

private:
    template <class T, class... Arguments>
    friend Ref<T> make(Arguments&&... arguments);
    AVAssetExportSession(const Ref<AVAsset>& asset, AVAssetExportPreset preset);

    void end(Status status, const std::optional<Error>& error = {});

    const Ref<AVAsset> asset;
    const AVAssetExportPreset preset;
    std::atomic<Status> status_ = Status::unknown;
    std::atomic<double> progress_ = 0;
    std::atomic<bool> isCancelled = false;
    mutable std::mutex lock;
    std::optional<Error> error_;
};
