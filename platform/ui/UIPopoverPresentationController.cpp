/*
 * Places a bubble beside a source rectangle, with an arrow that points at it. `install` builds the
 * views, and `layOut` works out size, side and place anew each time, so a moved source needs only
 * another layout. `bubble` carries position, scale and opacity, `shape` draws body and arrow as
 * one outline, and `clip` holds the screen's view within the round corners.
 */
#include "platform/ui/UIPopoverPresentationController.h"

#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>

namespace {

constexpr double margin = 8;
constexpr double cornerRadius = 16;
constexpr CGSize arrowSize{28, 12};
constexpr CGSize usualSize{320, 320};
constexpr double smallScale = 0.9;
constexpr double nearlyAll = 48;

// The tip stands at `tip`, on the upper or lower edge of the body.
CGPath bubblePath(const CGRect& body, double tip, bool pointsUp) {
    // The outline runs clockwise from the upper left corner. The arrow is therefore drawn from
    // left to right on the upper edge, but from right to left on the lower one.
    const double half = arrowSize.width / 2, height = arrowSize.height;
    const double edge = pointsUp ? body.minY() : body.maxY(), end = pointsUp ? edge - height : edge + height;
    const double left = body.minX(), right = body.maxX(), top = body.minY(), bottom = body.maxY(), r = cornerRadius;
    CGPath path;
    path.move({left + r, top});
    if (pointsUp) {
        path.addLine({tip - half, edge});
        path.addCurve({tip, end}, {tip - half * 0.45, edge}, {tip - half * 0.3, end});
        path.addCurve({tip + half, edge}, {tip + half * 0.3, end}, {tip + half * 0.45, edge});
    }
    path.addLine({right - r, top});
    path.addQuadCurve({right, top + r}, {right, top});
    path.addLine({right, bottom - r});
    path.addQuadCurve({right - r, bottom}, {right, bottom});
    if (!pointsUp) {
        path.addLine({tip + half, edge});
        path.addCurve({tip, end}, {tip + half * 0.45, edge}, {tip + half * 0.3, end});
        path.addCurve({tip - half, edge}, {tip - half * 0.3, end}, {tip - half * 0.45, edge});
    }
    path.addLine({left + r, bottom});
    path.addQuadCurve({left, bottom - r}, {left, bottom});
    path.addLine({left, top + r});
    path.addQuadCurve({left + r, top}, {left, top});
    path.closeSubpath();
    return path;
}

} // namespace

void UIPopoverPresentationController::setSource(const Ref<UIView>& view, const CGRect& next) {
    source = view;
    rect = next;
    layOutNow();
}

void UIPopoverPresentationController::setBackgroundColor(const UIColor& next) {
    color = next;
    // Before `install` there is no shape yet; the stored colour is used when it is made.
    if (shape) shape->setFillColor(color);
}

void UIPopoverPresentationController::install(const Ref<UIView>& view) {
    shape = make<CAShapeLayer>();
    shape->setFillColor(color);
    shape->setStrokeColor(UIColor::gray(1, 0.14));
    shape->setStroke({.lineWidth = 0.5});
    shape->setShadowOpacity(0.5);
    shape->setShadowOffset({0, 16});
    shape->setShadowRadius(24);
    bubble = make<UIView>(containerView()->bounds());
    bubble->layer()->addSublayer(shape);

    // Clipping has a view of its own, because on the bubble it would cut off the arrow and the
    // shadow.
    clip = make<UIView>();
    clip->setClipsToBounds(true);
    clip->layer()->setCornerRadius(cornerRadius);
    view->setFrame(clip->bounds());
    view->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    clip->addSubview(view);
    bubble->addSubview(clip);
    containerView()->addSubview(bubble);
}

void UIPopoverPresentationController::layOut(const CGRect& room, bool isArrived) {
    // In the container's coordinates. Without a source view an empty rectangle in the middle of
    // the room stands in.
    const CGRect about =
        source ? source->convertTo(containerView().get(), rect) : CGRect(room.midX(), room.midY(), 0, 0);
    CGSize size = presentedViewController()->preferredContentSize();
    if (size.width <= 0 || size.height <= 0) size = usualSize;
    // In a room from 0 to 800 with a source from 300 to 340, there are 292 points above and 452
    // below. A height of 500 wants 512, which fits nowhere, so the larger side below is taken and
    // the height is cut to 440.
    const double above = about.minY() - room.minY() - margin, below = room.maxY() - about.maxY() - margin;
    const double wanted = size.height + arrowSize.height;
    // Below, if there is room or more of it.
    const bool pointsUp = permitted == UIPopoverArrowDirection::any ? below >= wanted || below >= above
                                                                    : permitted == UIPopoverArrowDirection::up;
    size.width = std::min(size.width, room.width() - 2 * margin);
    // The inner maximum keeps the height from going below zero where there is less room than the
    // arrow needs.
    size.height = std::min(size.height, std::max(pointsUp ? below : above, arrowSize.height) - arrowSize.height);

    // Nearly as wide as the screen, it stands in the middle.
    const double middle = room.width() - size.width < nearlyAll ? room.midX() : about.midX();
    // The width has already been cut to the room less both margins, so the upper limit isn't below
    // the lower one, as `clamp` requires.
    const double left = std::clamp(middle - size.width / 2, room.minX() + margin, room.maxX() - margin - size.width);
    const CGRect body({0, pointsUp ? arrowSize.height : 0}, size);
    const double reach = cornerRadius + arrowSize.width / 2;
    // Keeps the arrow off the round corners: 16 + 14 = 30 points from either side, so between 30
    // and 290 at a width of 320. On a body narrower than 60 both limits become 30.
    const double tip = std::clamp(about.midX() - left, reach, std::max(size.width - reach, reach));
    const CGSize whole{size.width, size.height + arrowSize.height};

    // It grows out of the tip of its arrow.
    bubble->layer()->setAnchorPoint({tip / whole.width, pointsUp ? 0.0 : 1.0});
    bubble->setBounds({{}, whole});
    // The centre is where the anchor point lies, so this puts the tip on the edge of the source,
    // and scaling leaves it there.
    bubble->setCenter({left + tip, pointsUp ? about.maxY() : about.minY()});
    bubble->setTransform(isArrived ? CGAffineTransform() : CGAffineTransform::scale(smallScale, smallScale));
    bubble->setAlpha(isArrived ? 1 : 0);
    clip->setFrame(body);
    shape->setFrame({{}, whole});
    shape->setPath(bubblePath(body, tip, pointsUp));
}

Ref<UIView> UIPopoverPresentationController::viewBehind(CGPoint point) const {
    // The first view in the list that finds a hit wins. Views that are gone or in another window
    // are passed over.
    for (const auto& each : passthroughViews) {
        const auto view = each.lock();
        if (!view || view->window() != containerView()->window()) continue;
        if (auto hit = view->hitTest(view->convertFrom(containerView().get(), point))) return hit;
    }
    return nullptr;
}
