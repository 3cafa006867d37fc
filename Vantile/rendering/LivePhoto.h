#pragma once

#include "platform/photos/PHAsset.h"

#include <functional>
#include <optional>

// A photo that moves, as two files of the program's own.
struct LivePhotoResources {
    QUrl pairedImage;
    QUrl pairedVideo;
};

// Copies the two in the background and answers on the main loop: with nothing if one of them is missing or cannot be
// written. Whoever imports them moves them from the cache to where they belong.
void extractLivePhoto(const std::vector<PHAssetResource>& livePhoto,
                      std::function<void(const std::optional<LivePhotoResources>&)> completion);
