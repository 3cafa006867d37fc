#include "PellamFoundation/media/Assets.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVMutableComposition.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double screenScale = 2;

Error assetError(int code, const QString& description) {
    return Error("AVAsset", code, description);
}

Ref<AVMutableComposition> soundOf(const AVAsset& asset) {
    const auto composition = make<AVMutableComposition>();
    for (const Ref<AVAssetTrack>& source : asset.tracks(AVMediaType::audio))
        composition->addMutableTrack(AVMediaType::audio)->insertTimeRange(source->timeRange(), *source, CMTime::zero);
    return composition;
}

using Completion = std::function<void(std::optional<Error>)>;

// Calls back on the main queue.
void exportSound(const Ref<AVMutableComposition>& sound, const CMTimeRange& range, const QUrl& target,
                 Completion completion) {
    const auto session = AVAssetExportSession::create(sound, AVAssetExportPreset::appleM4A);
    if (!session) {
        DispatchQueue::main().async([=] { completion(assetError(2, "Cannot create export session")); });
        return;
    }
    try {
        if (FileManager::fileExists(target)) FileManager::removeItem(target);
    } catch (const Error& error) {
        DispatchQueue::main().async([=] { completion(error); });
        return;
    }
    session->outputURL = target;
    session->outputFileType = AVFileType::m4a;
    session->timeRange = range;
    session->exportAsynchronously([session = session.get(), target, completion = std::move(completion)] {
        std::optional<Error> error = session->error();
        if (!error && FileManager::fileSize(target).value_or(0) == 0) error = assetError(3, "Exported file is empty");
        DispatchQueue::main().async([=] { completion(error); });
    });
}

struct Chunks {
    Ref<AVMutableComposition> sound;
    double duration;
    double length;
    std::vector<AudioChunk> done;
    std::function<void(std::vector<AudioChunk>, std::optional<Error>)> completion;
};

void exportNext(const std::shared_ptr<Chunks>& chunks) {
    const double start = chunks->length * double(chunks->done.size());
    if (start >= chunks->duration) return chunks->completion(std::move(chunks->done), {});
    const CMTime from = CMTime::fromSeconds(start, 1000);
    const CMTime to = CMTime::fromSeconds(std::min(start + chunks->length, chunks->duration), 1000);
    const QUrl target = appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + QString(".m4a"));
    exportSound(chunks->sound, {from, to - from}, target, [=](const std::optional<Error>& error) {
        if (error) return chunks->completion({}, error);
        chunks->done.push_back({start, target});
        exportNext(chunks);
    });
}

} // namespace

CMTime videoDuration(const AVAsset& asset) {
    CMTime end = CMTime::zero;
    for (const Ref<AVAssetTrack>& track : asset.tracks(AVMediaType::video))
        end = std::max(end, track->timeRange().end());
    return std::min(end, asset.duration());
}

CGSize videoSize(const AVAsset& asset) {
    const std::vector<Ref<AVAssetTrack>> tracks = asset.tracks(AVMediaType::video);
    if (tracks.empty()) return {100, 100};
    const CGSize size = applying(tracks[0]->naturalSize(), tracks[0]->preferredTransform());
    return {std::abs(size.width), std::abs(size.height)};
}

double videoNaturalRatio(const AVAsset& asset) {
    const CGSize size = videoSize(asset);
    return size.width / size.height;
}

void generateStillFrame(const Ref<AVAsset>& asset, CGSize maxSize, std::function<void(Ref<UIImage>)> completion) {
    DispatchQueue::global(QualityOfService::userInitiated).async([=] {
        const auto generator = make<AVAssetImageGenerator>(asset);
        generator->appliesPreferredTrackTransform = true;
        generator->maximumSize = maxSize * screenScale;
        Ref<UIImage> image;
        try {
            image = make<UIImage>(generator->copyCGImage(CMTime::zero));
        } catch (const Error&) {
            // No picture is an answer, too.
        }
        DispatchQueue::main().async([=] { completion(image); });
    });
}

void exportAudioTrack(const Ref<AVAsset>& asset, const QUrl& target, Completion completion) {
    if (asset->tracks(AVMediaType::audio).empty()) {
        DispatchQueue::main().async([=] { completion(assetError(1, "No audio tracks found")); });
        return;
    }
    exportSound(soundOf(*asset), {CMTime::zero, asset->duration()}, target, std::move(completion));
}

void exportAudioChunks(const Ref<AVAsset>& asset, double maxDuration,
                       std::function<void(std::vector<AudioChunk>, std::optional<Error>)> completion) {
    const auto chunks = std::make_shared<Chunks>();
    chunks->sound = soundOf(*asset);
    chunks->duration = chunks->sound->duration().seconds();
    chunks->length = std::ceil(chunks->duration / std::max(std::ceil(chunks->duration / maxDuration), 1.0));
    chunks->completion = std::move(completion);
    DispatchQueue::main().async([=] { exportNext(chunks); });
}
