#pragma once

#include "platform/graphics/Geometry.h"

class CALayer;
class UIView;

// How the points of one view lie in another. Nothing around them may have perspective, as folders and pages never do.
CGAffineTransform wayBetween(const UIView& from, const UIView& to);
CGAffineTransform wayBetween(const CALayer& from, const CALayer& to);
// How an item is turned and sized there.
CATransform3D lookWithin(const UIView& item, const UIView& around);
