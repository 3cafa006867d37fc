#include "Vantile/space/SCNPinView.h"

#include "platform/foundation/Logging.h"
#include "platform/scene/ARSCNView.h"
#include "platform/ui/UIImageView.h"

#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

SCNPinView::SCNPinView(const Ref<UIImage>& image, CGSize size)
    : pinBody(make<UIImageView>(image)) {
    pinBody->setFrame({-size.width / 2, -size.height, size.width, size.height});
    pinBody->setContentMode(UIViewContentMode::scaleAspectFit);
    addSubview(pinBody);
    setUserInteractionEnabled(false);
}

const ARSCNView* SCNPinView::scene() const {
    return dynamic_cast<const ARSCNView*>(superview());
}

CGRect SCNPinView::safeRect(const ARSCNView& scene) const {
    const UIEdgeInsets& insets = scene.safeAreaInsets();
    const CGSize size = scene.bounds().size;
    return {insets.left, insets.top, size.width - insets.left - insets.right, size.height - insets.top - insets.bottom};
}

void SCNPinView::refreshPosition() {
    const ARSCNView* view = scene();
    if (!view) return print(u"A pin has no room to stand in."_s);
    const auto& frame = view->session->currentFrame();
    pinBody->setHidden(!targetEntity || !frame);
    if (pinBody->isHidden()) return;
    const CATransform3D& eye = frame->camera->transform;
    const SCNVector3 place = targetEntity->position();
    CGPoint point = view->projectPoint(place);
    const bool isBehind = dot(place - translation(eye), {eye.m31, eye.m32, eye.m33}) > 0;
    if (isBehind) point = point * -1;
    moveTip(point);
}

void SCNPinView::moveTip(CGPoint point) {
    const ARSCNView* view = scene();
    if (!view) return;
    const CGPoint middle{view->bounds().width() / 2, view->bounds().height() / 2};
    // The tip is below: below the middle it points straight at the thing.
    const double angle = std::atan2(point.y - middle.y, point.x - middle.x) - std::numbers::pi / 2;
    setTransform(CGAffineTransform::rotation(angle));
    const CGRect safe = safeRect(*view);
    setCenter({std::clamp(point.x, safe.minX(), std::max(safe.minX(), safe.maxX())),
               std::clamp(point.y, safe.minY(), std::max(safe.minY(), safe.maxY()))});
    if (focusPart == 0) return;

    const double rest = (1 - focusPart) / 2;
    const bool next = safe.insetBy(safe.width() * rest, safe.height() * rest).contains(point);
    if (next == isInFocus) return;
    isInFocus = next;
    if (autoHideOnFocused) setHidden(next);
}
