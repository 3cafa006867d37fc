#include "platform/media/AVAsset.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/media/MediaFile.h"

#include <atomic>
#include <mutex>

std::vector<Ref<AVAssetTrack>> AVAsset::tracks(AVMediaType type) const {
    std::vector<Ref<AVAssetTrack>> result = tracks();
    std::erase_if(result, [&](const Ref<AVAssetTrack>& track) { return track->mediaType() != type; });
    return result;
}

Ref<AVAssetTrack> AVAsset::track(CMPersistentTrackID trackID) const {
    for (const Ref<AVAssetTrack>& track : tracks()) {
        if (track->trackID() == trackID) return track;
    }
    return nullptr;
}

namespace {

class FileTrack final : public AVAssetTrack {
public:
    FileTrack(const std::shared_ptr<const MediaFile>& file, const MediaStream& stream)
        : AVAssetTrack(stream.type, stream.index + 1) {
        const CMTimeRange all{CMTime::zero, stream.duration};
        segments_ = {{{all, all}, file, stream.index}};
        preferredTransform_ = stream.preferredTransform;
    }
};

} // namespace

struct AVURLAsset::Contents {
    std::once_flag opened;
    std::vector<Ref<AVAssetTrack>> tracks;
    CMTime duration = CMTime::zero;
    std::optional<Date> creationDate;
    std::optional<Error> error;
    std::atomic<AVKeyValueStatus> status = AVKeyValueStatus::unknown;
    std::atomic<bool> isCancelled = false;
};

AVURLAsset::AVURLAsset(const QUrl& url)
    : url_(url)
    , loaded(std::make_unique<Contents>()) {}

AVURLAsset::~AVURLAsset() = default;

const AVURLAsset::Contents& AVURLAsset::contents() const {
    std::call_once(loaded->opened, [&] {
        try {
            const auto file = MediaFile::at(url_);
            for (const MediaStream& stream : file->streams())
                loaded->tracks.push_back(make<FileTrack>(file, stream));
            loaded->duration = file->duration();
            loaded->creationDate = file->creationDate();
            loaded->status = AVKeyValueStatus::loaded;
        } catch (const Error& error) {
            loaded->error = error;
            loaded->status = AVKeyValueStatus::failed;
        }
    });
    return *loaded;
}

std::vector<Ref<AVAssetTrack>> AVURLAsset::tracks() const {
    return contents().tracks;
}

CMTime AVURLAsset::duration() const {
    return contents().duration;
}

std::optional<Date> AVURLAsset::creationDate() const {
    return contents().creationDate;
}

void AVURLAsset::loadValuesAsynchronously(std::function<void()> completion) {
    loaded->isCancelled = false;
    AVKeyValueStatus untouched = AVKeyValueStatus::unknown;
    loaded->status.compare_exchange_strong(untouched, AVKeyValueStatus::loading);
    DispatchQueue::global(QualityOfService::userInitiated)
        .async([self = Ref(this), completion = std::move(completion)] {
            if (!self->loaded->isCancelled) self->contents();
            completion();
        });
}

void AVURLAsset::cancelLoading() {
    loaded->isCancelled = true;
}

AVKeyValueStatus AVURLAsset::loadingStatus() const {
    const AVKeyValueStatus status = loaded->status;
    return status == AVKeyValueStatus::loading && loaded->isCancelled ? AVKeyValueStatus::cancelled : status;
}

std::optional<Error> AVURLAsset::loadingError() const {
    return loadingStatus() == AVKeyValueStatus::failed ? loaded->error : std::nullopt;
}
