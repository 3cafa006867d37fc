#pragma once

#include "platform/layers/CALayer.h"

// Glass: shows what is painted behind it, changed by its filters, also through groups that are still open. Without
// filters it cannot be seen.
class CABackdropLayer : public CALayer {
public:
    CABackdropLayer() { values.kind = BackdropValues(); }
};
