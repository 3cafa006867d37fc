#pragma once

#include "MaskableView/MaskableView.h"

// How a dab of the brush looks.
Ref<UIImage> brushPreview(MaskableView::BrushKind kind, const UIColor& color);
