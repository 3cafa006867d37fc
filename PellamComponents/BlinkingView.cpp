#include "PellamComponents/BlinkingView.h"

#include <limits>

using namespace Qt::StringLiterals;

BlinkingView::BlinkingView(const CGRect& frame)
    : UIView(frame) {
    setColor({0, 0, 1});
    startBlinkAnimation();
}

void BlinkingView::startBlinkAnimation() {
    CABasicAnimation blink(u"opacity"_s);
    blink.fromValue = 1.0;
    blink.toValue = 0.1;
    blink.timingFunction = CAMediaTimingFunction::easeInEaseOut();
    blink.duration = duration;
    blink.autoreverses = true;
    blink.repeatCount = std::numeric_limits<float>::max();
    blink.preferredFrameRate = 20;
    layer()->add(blink, u"BlinkAnimation"_s);
}
