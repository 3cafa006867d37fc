#include "PellamComponents/CameraButton.h"

#include "platform/foundation/Localized.h"
#include "platform/layers/CAShapeLayer.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double side = 66, ringWidth = 6, duration = 0.4;

CGPath disc() {
    return CGPath::roundedRect({8, 8, 50, 50}, 25);
}

CGPath square() {
    return CGPath::roundedRect({18, 18, 30, 30}, 4);
}

} // namespace

CameraButton::CameraButton()
    : UIButton({0, 0, side, side})
    , ring(make<CAShapeLayer>())
    , inside(make<CAShapeLayer>()) {
    ring->setPath(CGPath::oval({3, 3, 60, 60}));
    ring->setFillColor(UIColor::clear());
    ring->setStrokeColor(UIColor::white());
    ring->setStroke({.lineWidth = ringWidth});
    inside->setPath(disc());
    for (const auto& shape : {ring, inside}) {
        shape->setFrame(bounds());
        layer()->addSublayer(shape);
    }
    showShape();
}

CGSize CameraButton::intrinsicContentSize() const {
    return {side, side};
}

QString CameraButton::accessibilityLabel() const {
    return localized(inProgress ? u"camera.stop"_s : videoCapturing ? u"camera.record"_s : u"camera.photo"_s);
}

void CameraButton::setInProgress(bool isInProgress) {
    if (inProgress == isInProgress) return;
    inProgress = isInProgress;
    const CGPath before = *inside->path();
    inside->setPath(inProgress ? square() : disc());
    animateFrom(before, u"path"_s);
}

void CameraButton::setVideoCapturing(bool isVideoCapturing) {
    videoCapturing = isVideoCapturing;
    setInProgress(false);
    showShape();
    inside->removeAllAnimations();
}

// It gets pale under the finger.
void CameraButton::showShape() {
    const UIColor color = videoCapturing ? UIColor::named(u"systemRed"_s) : UIColor::white();
    inside->setFillColor(color.withAlphaComponent(isHighlighted() ? 0.5 : 1));
}

void CameraButton::stateDidChange() {
    UIButton::stateDidChange();
    const UIColor before = inside->fillColor();
    showShape();
    if (before != inside->fillColor()) animateFrom(before, u"fillColor"_s);
}

void CameraButton::animateFrom(const AnimationValue& before, const QString& keyPath) {
    CABasicAnimation change(keyPath);
    change.fromValue = before;
    change.duration = duration;
    change.timingFunction = CAMediaTimingFunction::easeInEaseOut();
    inside->add(change, keyPath);
}
