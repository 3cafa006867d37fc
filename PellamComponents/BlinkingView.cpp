#include "PellamComponents/BlinkingView.h"

#include <limits>

BlinkingView::BlinkingView(const CGRect& frame)
    : UIView(frame) {
    setColor({0, 0, 1});
    startBlinkAnimation();
}

void BlinkingView::startBlinkAnimation() {
    CABasicAnimation blink(QStringLiteral("opacity"));
    blink.fromValue = 1.0;
    blink.toValue = 0.1;
    blink.timingFunction = CAMediaTimingFunction::easeInEaseOut();
    blink.duration = duration;
    blink.autoreverses = true;
    blink.repeatCount = std::numeric_limits<float>::max();
    blink.preferredFrameRate = 20;
    layer()->add(blink, QStringLiteral("BlinkAnimation"));
}
