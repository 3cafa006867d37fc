#pragma once

#include "gradients/GradientType.h"
#include "platform/graphics/UIColor.h"

class CALayer;
class QString;

// A new layer without a size: give it a frame, the rest follows. `color` counts for `GradientType::color` only.
Ref<CALayer> gradientLayer(GradientType type, const UIColor& color);

// "Warm Flame"; empty for some.
QString gradientPresetDisplayName(GradientType type);
