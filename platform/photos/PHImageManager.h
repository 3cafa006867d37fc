#pragma once

#include "platform/foundation/MemoryCache.h"
#include "platform/photos/PHAsset.h"

#include <atomic>
#include <functional>
#include <map>
#include <memory>

class CGImage;
class UIImage;

using PHImageRequestID = int;

enum class PHImageContentMode { aspectFit, aspectFill };

// Makes the pictures of assets, small or large, and remembers the small ones. Belongs to the main thread and answers
// there, later.
class PHImageManager {
public:
    static PHImageManager& default_();

    // At most of that size in pixels, or as large as needed to fill it; without a size a thumbnail. Numbers are above
    // 0.
    using Completion = std::function<void(const Ref<UIImage>& image)>;
    PHImageRequestID requestImage(const Ref<PHAsset>& asset, CGSize targetSize, PHImageContentMode mode,
                                  Completion completion);
    // There will be no answer.
    void cancelImageRequest(PHImageRequestID request);

    // Makes pictures before somebody asks for them.
    void startCachingImages(const std::vector<Ref<PHAsset>>& assets, CGSize targetSize, PHImageContentMode mode);

private:
    static Ref<CGImage> picture(const PHAsset& asset, CGSize targetSize, PHImageContentMode mode);

    struct Request {
        Completion completion;
        std::shared_ptr<std::atomic<bool>> isCancelled;
    };

    std::map<PHImageRequestID, Request> waiting;
    PHImageRequestID last = 0;
    MemoryCache<Ref<CGImage>> pictures{2000, 100'000'000};
};
