#pragma once

#include "platform/graphics/Geometry.h"

#include <optional>

class UIView;

// Places the subviews that have pins.
void placePinnedSubviews(UIView& view);

// What a view asks for: the measures of its pins, or else its intrinsic size, where the width may be given.
CGSize wantedSize(const UIView& view, std::optional<double> givenWidth = {});
