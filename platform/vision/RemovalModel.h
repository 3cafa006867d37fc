#pragma once

#include "platform/vision/MLFeatureProvider.h"

// The engine "removal". "image" holds a picture and "mask" is white where something has to go; it may have another
// size, and so may "spared", if given, which is white where all stays. "original", if given, is the picture before
// anything was taken out of it. The answer "output" is the picture without it.
Ref<MLFeatureProvider> removalModel(const MLFeatureProvider& input);
