#pragma once

#include "platform/foundation/Object.h"

class CGImage;
struct CropState;
class UIImage;

// What was done to a crop, done once more without a person. Both give nothing for crops from long ago, which don't say
// in what room they were measured. On the main thread.

// The same part of another photo of that size.
Ref<UIImage> croppedAgain(const Ref<CGImage>& photo, const CropState& state);
// The whole photo, with all that was changed in its crop. `before` and `after` are the crop.
Ref<CGImage> withChangedCrop(const Ref<CGImage>& photo, const Ref<CGImage>& before, const Ref<CGImage>& after,
                             const CropState& state);
