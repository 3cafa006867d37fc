#pragma once

#include "platform/foundation/Observed.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVVideoComposition.h"

// Something to be played once. Films that are put together are copied when the playing starts.
class AVPlayerItem final : public Object {
public:
    // The sender is the item. Posted on the main thread.
    static const QString didPlayToEndTimeNotification;
    // Once, when there is a first picture.
    static const QString newAccessLogEntryNotification;

    explicit AVPlayerItem(const Ref<AVAsset>& asset)
        : asset_(asset) {}
    explicit AVPlayerItem(const QUrl& url)
        : AVPlayerItem(make<AVURLAsset>(url)) {}

    const Ref<AVAsset>& asset() const { return asset_; }
    CMTime duration() const { return asset_->duration(); }

    // May be replaced at any time: what is on show is then made anew.
    Observed<Ref<AVMutableVideoComposition>> videoComposition;
    Ref<AVMutableAudioMix> audioMix;
    AVAudioTimePitchAlgorithm audioTimePitchAlgorithm = AVAudioTimePitchAlgorithm::varispeed;

    Observed<bool> isPlaybackLikelyToKeepUp = false;

private:
    const Ref<AVAsset> asset_;
};
