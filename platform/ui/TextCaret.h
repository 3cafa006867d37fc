#pragma once

#include "platform/foundation/NotificationCenter.h"
#include "platform/layers/CALayer.h"

// The line where the next letter will stand. It blinks for as long as somebody may be about to type, and comes to rest
// when another window has the keyboard or nothing was done for a while.
class TextCaret final : public Object {
public:
    static constexpr double width = 2;

    TextCaret();

    const Ref<CALayer>& layer() const { return line; }
    void show(const CGRect& place, const UIColor& color);
    void hide();

private:
    void begin();
    void beat(int count, unsigned row);
    void activityChanged(const Notification&);

    const Ref<CALayer> line = make<CALayer>();
    // Tells a late beat that others have begun.
    unsigned latestRow = 0;
};
