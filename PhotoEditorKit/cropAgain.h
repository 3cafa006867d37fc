#pragma once

#include "PhotoEditorKit/model/CropState.h"
#include "platform/foundation/Object.h"

class CGImage;
class UIImage;

// All on the main thread.

// The largest frame of that shape, over the middle of a photo.
CropState filledFrame(CGSize photo, double ratio);

// What was done to a crop, done once more without a person. Both give nothing for crops from long ago, which don't say
// in what room they were measured.

// The same part of another photo of that size.
Ref<UIImage> croppedAgain(const Ref<CGImage>& photo, const CropState& state);
// The whole photo, with all that was changed in its crop. `before` and `after` are the crop.
Ref<CGImage> withChangedCrop(const Ref<CGImage>& photo, const Ref<CGImage>& before, const Ref<CGImage>& after,
                             const CropState& state);
