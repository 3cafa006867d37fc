#pragma once

#include "PhotoEditorKit/model/AdjustmentValues.h"
#include "platform/foundation/Object.h"

class CIImage;

// What would make the photo look better.
AdjustmentValues::Values autoValues(const Ref<CIImage>& image);
