/*
 * Draws a ring on a view from two layers, a coloured line and a thin dark edge inside it, which
 * follow the view's bounds. The public constructor works out the corner radius and whether the
 * ring has room outside, within() settles for a reach of 0, and both end in the private
 * constructor. There reach is how far the ring stands out from the bounds; negative lies inside.
 */
#include "platform/ui/FocusRing.h"

#include "platform/ui/UIScrollView.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double gap = 2;

// Whether something cuts off what lies around the view, wherever the contents have been scrolled to.
bool isCutOff(const UIView& view, double reach) {
    constexpr double far = 1e9;
    if (view.clipsToBounds()) return true;
    const CGRect around = view.bounds().insetBy(-reach, -reach);
    for (const UIView* above = view.superview(); above; above = above->superview()) {
        if (!above->clipsToBounds()) continue;
        const auto* scrolling = dynamic_cast<const UIScrollView*>(above);
        // The nearest ancestor that clips decides; those farther out are not asked.
        if (!scrolling) return !above->bounds().contains(view.convertTo(above, around));
        const CGPoint first = scrolling->withinContents({-far, -far}), last = scrolling->withinContents({far, far});
        const CGSize room = scrolling->bounds().size;
        // Offsets from 0 to 600 in a room 400 high give 1000 that can come into sight.
        const CGRect seen(first, {last.x - first.x + room.width, last.y - first.y + room.height});
        return !seen.contains(view.convertTo(above, around));
    }
    return false;
}

// Many are clear, and have their shape from what fills them.
double seenRadius(const UIView& view) {
    for (const auto& child : view.subviews()) {
        const CGSize all = view.bounds().size, size = child->bounds().size;
        // Only a child that fills the view to within 1 each way lends it its shape.
        if (child->isHidden() || std::abs(all.width - size.width) > 1 || std::abs(all.height - size.height) > 1)
            continue;
        const double radius = child->layer()->cornerRadius();
        if (const double found = radius > 0 ? radius : seenRadius(*child); found > 0) return found;
    }
    return 0;
}

} // namespace

FocusRing::FocusRing(const UIView& view, double cornerRadius, double lineWidth)
    : FocusRing(view, cornerRadius > 0 ? cornerRadius : seenRadius(view), lineWidth,
                // A border of its own lies above everything in the view.
                isCutOff(view, gap + lineWidth) ? -view.layer()->borderWidth() : gap + lineWidth,
                UIColor::named(u"systemYellow"_s)) {}

std::unique_ptr<FocusRing> FocusRing::within(const UIView& view, double cornerRadius, const UIColor& color) {
    return std::unique_ptr<FocusRing>(new FocusRing(view, cornerRadius, 2, 0, color));
}

FocusRing::FocusRing(const UIView& view, double cornerRadius, double lineWidth, double reach, const UIColor& color)
    : line(make<CALayer>()) {
    line->setBorderWidth(lineWidth);
    line->setBorderColor(color);
    // A line of 2 around a radius of 8 has a reach of 4, so its radius is 12 and that of the edge
    // 10. Inside a border wider than the radius the sum is negative, hence the floor.
    line->setCornerRadius(std::max(cornerRadius + reach, 0.0));
    // On yellow and on white.
    const auto edge = make<CALayer>();
    edge->setBorderWidth(1);
    edge->setBorderColor(UIColor::gray(0, 0.7));
    edge->setCornerRadius(std::max(cornerRadius + reach - lineWidth, 0.0));
    line->addSublayer(edge);
    // Above the subviews.
    line->setZPosition(1);
    view.layer()->addSublayer(line);
    following = view.layer()->boundsPublisher().sink([line = line, edge, reach, lineWidth](const CGRect& bounds) {
        line->setFrame(bounds.insetBy(-reach, -reach));
        // Measured from the line's bounds, so the line's frame has to be set first.
        edge->setFrame(line->bounds().insetBy(lineWidth, lineWidth));
    });
}

FocusRing::~FocusRing() {
    // The view's layer holds the line too, so dropping our reference alone would leave it there.
    line->removeFromSuperlayer();
}
