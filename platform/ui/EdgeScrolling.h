#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <functional>

class CADisplayLink;
class UIScrollView;

// Scrolls a list on for as long as a finger rests near an end of what is in sight.
class EdgeScrolling final : public Object {
public:
    // `scrolled` is called after each step.
    EdgeScrolling(UIScrollView& list, std::function<void()> scrolled);
    ~EdgeScrolling() override;

    // Places are in the window.
    void follow(CGPoint finger);
    void stop();

private:
    void step(const CADisplayLink& tick);

    const Weak<UIScrollView> list;
    const std::function<void()> scrolled;
    CGPoint finger;
    Ref<CADisplayLink> link;
};
