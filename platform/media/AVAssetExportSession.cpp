#include "platform/media/AVAssetExportSession.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVError.h"
#include "platform/media/AVVideoComposition.h"
#include "platform/media/FilmExport.h"

#include <new>
#include <thread>

std::vector<AVAssetExportPreset> exportPresetsCompatible(const AVAsset& asset) {
    std::vector<AVAssetExportPreset> presets;
    if (!asset.tracks().empty()) presets = {AVAssetExportPreset::highestQuality, AVAssetExportPreset::passthrough};
    if (!asset.tracks(AVMediaType::audio).empty()) presets.push_back(AVAssetExportPreset::appleM4A);
    return presets;
}

Ref<AVAssetExportSession> AVAssetExportSession::create(const Ref<AVAsset>& asset, AVAssetExportPreset preset) {
    for (const AVAssetExportPreset possible : exportPresetsCompatible(*asset)) {
        if (preset == possible) return make<AVAssetExportSession>(asset, preset);
    }
    return nullptr;
}

AVAssetExportSession::AVAssetExportSession(const Ref<AVAsset>& asset, AVAssetExportPreset preset)
    : asset(asset)
    , preset(preset) {}

std::optional<Error> AVAssetExportSession::error() const {
    const std::lock_guard guard(lock);
    return error_;
}

void AVAssetExportSession::cancelExport() {
    isCancelled = true;
}

void AVAssetExportSession::exportAsynchronously(std::function<void()> handler) {
    status_ = Status::waiting;
    const FilmExport::Settings settings{.url = outputURL,
                                        .type = outputFileType,
                                        .range = timeRange,
                                        .pitch = audioTimePitchAlgorithm,
                                        .hasPictures = preset != AVAssetExportPreset::appleM4A,
                                        .hasIndexInFront = shouldOptimizeForNetworkUse,
                                        .workers = workers,
                                        .isCancelled = isCancelled,
                                        .progress = progress_};
    auto film = std::make_unique<FilmExport>(*asset, videoComposition, audioMix, settings);
    std::shared_ptr<const MediaFile> copied;
    if (preset == AVAssetExportPreset::passthrough && as<AVURLAsset>(asset) && !timeRange && !videoComposition &&
        !audioMix)
        copied = asset->tracks()[0]->segments()[0].file;

    std::thread([self = Ref(this), film = std::move(film), settings, copied, handler = std::move(handler)]() mutable {
        self->status_ = Status::exporting;
        try {
            if (!copied || !copyPackets(*copied, settings)) film->run();
            self->progress_ = 1;
            self->end(Status::completed);
        } catch (const Error& error) {
            self->end(self->isCancelled ? Status::cancelled : Status::failed, error);
        } catch (const std::bad_alloc&) {
            self->end(Status::failed, AVError::make(AVError::exportFailed, "out of memory"));
        }
        film = nullptr;
        handler();
        // Layers and whatever the handler holds belong to the main thread, and so does their end.
        DispatchQueue::main().async([self = std::move(self), handler = std::move(handler)] {});
    }).detach();
}

void AVAssetExportSession::end(Status status, const std::optional<Error>& error) {
    {
        const std::lock_guard guard(lock);
        error_ = error;
    }
    status_ = status;
}
