#pragma once

#include "platform/vision/MLFeatureProvider.h"

// The engine "subject". "input1" holds a picture of any size as [1, 3, height, width]: red, green and blue, each less
// its mean and divided by its deviation over many photos. The answer "2169" tells for each point, from 0 to 1, how much
// of it belongs to the subject. Throws when nothing stands out.
Ref<MLFeatureProvider> subjectModel(const MLFeatureProvider& input);
