#pragma once

#include "platform/ui/UIGestureRecognizer.h"

#include <deque>
#include <limits>

// Fingers that move together. Begins after some points; what it tells is counted from where they came down.
class UIPanGestureRecognizer : public UIGestureRecognizer {
public:
    using UIGestureRecognizer::UIGestureRecognizer;

    int minimumNumberOfTouches = 1;
    int maximumNumberOfTouches = std::numeric_limits<int>::max();
    // A mouse trembles less than a finger. Where each point counts, it may begin sooner.
    double mouseThreshold = 10;

    // In the points of a view; none stands for the window. Coming and going fingers cause no jump.
    CGPoint translationIn(const UIView* view) const;
    void setTranslation(CGPoint translation, const UIView* view);
    // Points a second, over the last tenth of one.
    CGPoint velocityIn(const UIView* view) const;

    CGPoint locationIn(const UIView* view) const override;

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void reset() override;

private:
    struct Sample {
        double time;
        CGPoint place;
    };
    // The middle of the fingers that count.
    CGPoint middle() const;
    void fingersChanged(const UIEvent& event);
    void remember(double time);

    // In the window. Fingers that come or go shift the start along with the middle.
    CGPoint start;
    CGPoint now;
    std::deque<Sample> samples;
    int counted = 0;
};
