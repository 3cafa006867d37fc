#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

#include <map>

class AVAsset;
class UIImage;

// The small pictures of one film, by the time that they show. Strips that show the same file share them. Main loop.
class ThumbnailStore final : public Object {
public:
    // In quarters of a second of the film.
    using TimeKey = qint64;
    static TimeKey timeKey(CMTime time);

    ~ThumbnailStore() override;

    void insert(const Ref<UIImage>& image, TimeKey key) { images[key] = image; }
    bool contains(TimeKey key) const { return images.contains(key); }
    // Whether there is one at most so far away.
    bool containsNear(TimeKey key, TimeKey distance) const;
    // Of two that are equally near, the earlier one. Nothing as long as there is none.
    Ref<UIImage> imageNear(TimeKey key) const;

    static Ref<ThumbnailStore> storeFor(const Ref<AVAsset>& asset);
    static void clearCache();

    // Tells files apart, also one that has taken the place of another.
    static QString identity(const AVAsset& asset);

private:
    std::map<TimeKey, Ref<UIImage>> images;
};
