#pragma once

#include "OrvaneKit/KbImageInfo.h"
#include "platform/ui/UIViewControllerTransitioning.h"

#include <functional>

class UIView;

// The image flies between its place among other things and the screen that shows it alone.
class KbImageViewerTransition final : public Object, public UIViewControllerAnimatedTransitioning {
public:
    struct Place {
        CGRect frame;
        // Of the black behind the image.
        double darkness;
    };

    KbImageViewerTransition(const KbImageInfo& image, double cornerRadius, double duration, const Place& from,
                            const Place& to)
        : image(image)
        , cornerRadius(cornerRadius)
        , duration(duration)
        , from(from)
        , to(to) {}

    void animateTransition(const Ref<UIViewControllerContextTransitioning>& context) override;

private:
    const KbImageInfo image;
    const double cornerRadius;
    const double duration;
    const Place from, to;
};
