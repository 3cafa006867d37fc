#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/Error.h"
#include "platform/media/AVAssetTrack.h"

#include <QUrl>

#include <functional>
#include <optional>
#include <vector>

enum class AVKeyValueStatus { unknown, loading, loaded, failed, cancelled };

// Something that plays: a file, or a composition of pieces of files.
class AVAsset : public Object {
public:
    virtual std::vector<Ref<AVAssetTrack>> tracks() const = 0;
    std::vector<Ref<AVAssetTrack>> tracks(AVMediaType type) const;
    Ref<AVAssetTrack> track(CMPersistentTrackID trackID) const;

    virtual CMTime duration() const = 0;
};

// A film or a sound file. It is opened when something is first asked of it, on whatever thread. One that is missing,
// broken or no film at all has no tracks and lasts no time.
class AVURLAsset final : public AVAsset {
public:
    explicit AVURLAsset(const QUrl& url);
    ~AVURLAsset() override;

    const QUrl& url() const { return url_; }

    using AVAsset::tracks;
    std::vector<Ref<AVAssetTrack>> tracks() const override;
    CMTime duration() const override;
    // When it was recorded, if the file tells.
    std::optional<Date> creationDate() const;

    // Opens the file on the pool and then calls `completion` there, also after `cancelLoading`. Tracks and duration
    // arrive together.
    void loadValuesAsynchronously(std::function<void()> completion);
    void cancelLoading();
    AVKeyValueStatus loadingStatus() const;
    // Why there are no tracks.
    std::optional<Error> loadingError() const;

private:
    struct Contents;
    const Contents& contents() const;

    const QUrl url_;
    const std::unique_ptr<Contents> loaded;
};
