#include "Vantile/toolbars/VerticalSliderView.h"

#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>

namespace {

constexpr double trackWidth = 20, thumbSize = 22;

} // namespace

VerticalSliderView::VerticalSliderView(const CGRect& frame)
    : SliderComponent(frame)
    , track(make<CAShapeLayer>())
    , fill(make<CAShapeLayer>())
    , filled(make<CALayer>())
    , thumb(make<UIView>(CGRect(0, 0, thumbSize, thumbSize))) {
    track->setFillColor(UIColor::gray(70 / 255.0, 0.8));
    fill->setFillColor(UIColor::gray(1, 0.8));
    filled->setBackgroundColor(UIColor::white());
    fill->setMask(filled);
    thumb->setBackgroundColor(UIColor::white());
    thumb->layer()->setCornerRadius(thumbSize / 2);
    thumb->setUserInteractionEnabled(false);
    layer()->addSublayer(track);
    layer()->addSublayer(fill);
    addSubview(thumb);
}

void VerticalSliderView::didInit() {
    SliderComponent::didInit();
    addGestureRecognizer(make<UITapGestureRecognizer>(this, &VerticalSliderView::touched));
    addGestureRecognizer(make<UIPanGestureRecognizer>(this, &VerticalSliderView::touched));
}

void VerticalSliderView::updateUI(bool animated) {
    UIView::animate(animated ? animationDuration : 0, [this] { layOut(); });
}

// The thumb stays inside at both ends.
void VerticalSliderView::layOut() {
    const CGRect wedge((bounds().width() - trackWidth) / 2, thumbSize / 2, trackWidth, bounds().height() - thumbSize);
    CGPath path;
    path.move({0, 0});
    path.addLine({trackWidth / 2, wedge.height()});
    path.addLine({trackWidth, 0});
    path.addLine({0, 0});
    for (const auto& shape : {track, fill}) {
        shape->setFrame(wedge);
        shape->setPath(path);
    }
    const double height = wedge.height() * std::clamp(currentPercent.get(), 0.0, 1.0);
    filled->setFrame({0, wedge.height() - height, trackWidth, height});
    thumb->setCenter({wedge.midX(), wedge.maxY() - height});
}

void VerticalSliderView::touched(UIGestureRecognizer& gesture) {
    const double way = bounds().height() - thumbSize;
    if (way <= 0) return;
    const double part = std::clamp((gesture.locationIn(this).y - thumbSize / 2) / way, 0.0, 1.0);
    follow(gesture, maxValue - part * (maxValue.get() - minValue.get()));
    using State = UIGestureRecognizer::State;
    const State state = gesture.state();
    if (state == State::began || state == State::changed) return;
    sendActions(UIControlEvents::editingDidEnd);
    if (state == State::ended) UISelectionFeedbackGenerator().selectionChanged();
}
