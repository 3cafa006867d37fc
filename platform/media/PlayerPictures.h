#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

#include <functional>
#include <memory>

class AVAsset;
class AVMutableVideoComposition;
class CGImage;

// Makes the pictures of a player on the pool: single ones on request, and while the film runs a few ahead of time.
// Belongs to the main thread.
class PlayerPictures {
public:
    // Gets the requested pictures, on the main loop. When requests come faster than pictures, some are left out, but
    // never the last one. None when there is nothing to show at that time.
    using Deliver = std::function<void(const Ref<CGImage>& picture, bool isLast)>;

    // Films larger than `longestSide`, in pixels, are made smaller.
    PlayerPictures(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition, double longestSide,
                   Deliver deliver);
    ~PlayerPictures();

    // The same film put together anew. Its files stay open.
    void setFilm(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition, double longestSide);

    // The right picture for this very time.
    void request(CMTime time);

    // The film runs and is at this time: the newest picture that has become due since the last call, if it is ready.
    // Late ones are left out.
    Ref<CGImage> next(CMTime time);
    // The film stands still.
    void rest();

private:
    struct Film;
    struct Work;
    const std::shared_ptr<Work> work;
};
