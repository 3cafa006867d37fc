#pragma once

#include "platform/layers/CALayer.h"

#include <QImage>

#include <functional>

class CADisplayLink;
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
    struct Item {
        QImage picture;
        CGRect frame;
        Ref<CALayer> layer;
        double phase = 0;

        void show() const;
    };

    void updateTimer();
    void tick();

    // From the oldest to the newest.
    std::vector<Item> items;
    Ref<CADisplayLink> timer;
    double lastTick = 0;
};
