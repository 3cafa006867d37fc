#pragma once

#include "platform/foundation/Token.h"
#include "platform/layers/CALayer.h"

class UIView;

// The yellow line that tells what the keyboard operates, for as long as the object lives. It goes around the view, or
// along the inside of its edge where the view cuts off what lies beyond.
class FocusRing {
public:
    FocusRing(const UIView& view, double cornerRadius, double lineWidth = 2);
    ~FocusRing();
    FocusRing(const FocusRing&) = delete;
    FocusRing& operator=(const FocusRing&) = delete;

private:
    const Ref<CALayer> line;
    Token following;
};
