#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QUrl>

#include <functional>
#include <optional>
#include <vector>

class AVAsset;
class UIImage;

// How long there is something to see: no longer than the asset, though its sound may be. Zero without pictures.
CMTime videoDuration(const AVAsset& asset);

// Of the first video track, upright. 100 x 100 without one.
CGSize videoSize(const AVAsset& asset);
double videoNaturalRatio(const AVAsset& asset);

// One upright picture of the film, no larger than `maxSize` in points. Nothing when there is none. `completion` is
// called on the main queue.
void generateStillFrame(const Ref<AVAsset>& asset, CGSize maxSize, std::function<void(Ref<UIImage>)> completion);

// All the sound of an asset, without its pictures, in place of whatever is at the target. `completion` is called on the
// main queue, with what went wrong.
void exportAudioTrack(const Ref<AVAsset>& asset, const QUrl& target,
                      std::function<void(std::optional<Error>)> completion);

struct AudioChunk {
    double start;
    QUrl url;
};
// The sound in parts of at most `maxDuration` seconds, in the temporary folder. All but the last have the same length
// in whole seconds. None, without an error, when the asset has no sound. `completion` is called on the main queue.
void exportAudioChunks(const Ref<AVAsset>& asset, double maxDuration,
                       std::function<void(std::vector<AudioChunk>, std::optional<Error>)> completion);
