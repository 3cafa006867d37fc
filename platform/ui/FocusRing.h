#pragma once

#include "platform/foundation/Token.h"
#include "platform/layers/CALayer.h"

#include <memory>

class UIView;

// The line that tells what the keyboard operates, for as long as the object lives. It goes around the view, or along
// the inside of its edge where the view cuts off what lies beyond.
class FocusRing {
public:
    FocusRing(const UIView& view, double cornerRadius, double lineWidth = 2);
    // Always along the inside, in the colour of the screen.
    static std::unique_ptr<FocusRing> within(const UIView& view, double cornerRadius, const UIColor& color);
    ~FocusRing();
    FocusRing(const FocusRing&) = delete;
    FocusRing& operator=(const FocusRing&) = delete;

private:
    FocusRing(const UIView& view, double cornerRadius, double lineWidth, double reach, const UIColor& color);

    const Ref<CALayer> line;
    Token following;
};
