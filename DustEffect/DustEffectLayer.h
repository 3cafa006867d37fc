#pragma once

#include "platform/layers/CALayer.h"

#include <functional>

class CADisplayLink;
class DustCloud;
class UIImage;

// Pictures that are handed in blow away as dust. They wait while the layer cannot be seen.
class DustEffectLayer final : public CALayer {
public:
    ~DustEffectLayer() override;

    // The frame is that in which the picture stood.
    void addItem(const Ref<UIImage>& image, const CGRect& frame);

    // At 1 a picture takes four seconds.
    double animationSpeed = 1;
    // The last one has gone.
    std::function<void()> becameEmpty;

protected:
    void didEnterShownTree() override { updateTimer(); }
    void didLeaveShownTree() override { updateTimer(); }

private:
    void updateTimer();
    void tick();

    // From the oldest to the newest.
    std::vector<Ref<DustCloud>> items;
    Ref<CADisplayLink> timer;
    double lastTick = 0;
};
