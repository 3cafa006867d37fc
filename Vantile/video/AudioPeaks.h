#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"

#include <functional>
#include <memory>
#include <vector>

class AVAsset;

// How loud a piece of a film is, in even steps from its beginning to its end. The loudest is 1.
using AudioPeaks = std::shared_ptr<const std::vector<float>>;

// Reads them in the background, once for each piece of a file. `completion` is called on the main queue, or at once
// when they are known; with nothing when there is no sound, or none that can be read.
void loadAudioPeaks(const Ref<AVAsset>& asset, const CMTimeRange& range,
                    std::function<void(const AudioPeaks&)> completion);
