#pragma once

#include "platform/photos/PHAsset.h"

#include <functional>
#include <memory>
#include <optional>

// A photo that moves, as two files of the program's own.
struct LivePhotoResources {
    QUrl pairedImage;
    QUrl pairedVideo;
    // What nobody has moved to where it belongs goes with the last one who knows it.
    std::shared_ptr<const void> leftover;
};

// Copies the two in the background and answers on the main loop: with nothing if one of them is missing, cannot be
// written or is of a kind that nobody knows.
void extractLivePhoto(const std::vector<PHAssetResource>& livePhoto,
                      std::function<void(const std::optional<LivePhotoResources>&)> completion);
