/*
 * Lets a view be set up in one chained expression. Each method hands a setter, a function or a
 * lambda to `with`, which applies it to the view at once and returns the whole chain. Since
 * `Style` is the deriving class itself, the methods of that class can still follow after any call
 * made here. Steps take effect in the order they are written, so a later one can override an
 * earlier one.
 */
#pragma once

#include "OrvaneKit/ViewEffects.h"
#include "platform/graphics/UIViewContentMode.h"
#include "platform/ui/UIBlurEffect.h"
#include "platform/ui/UIView.h"

// Which corners are round.
enum class Direction { top, bottom };

namespace styling {

// These are no templates, so that `with` can take their addresses.
void roundCorners(UIView& view, double radius, std::optional<Direction> direction);
void roundEnds(UIView& view);
void castShadow(UIView& view);
void addDiagonalGradient(UIView& view, const QString& first, const QString& second);
void addHorizontalGradient(UIView& view, const QString& first, const QString& second);

// What a chain can do with any view. `Style` is the whole chain, which holds the view as `base`.
template <class Style>
class ViewStyle {
public:
    Style backgroundColor(const UIColor& color) const { return with(&UIView::setBackgroundColor, color); }
    Style backgroundColorNamed(const QString& name, double alpha = 1) const {
        // The given alpha replaces the one the colour has: a half clear named colour becomes
        // opaque with the default of 1.
        return backgroundColor(UIColor::named(name).withAlphaComponent(alpha));
    }
    Style tintColor(const UIColor& color) const { return with(&UIView::setTintColor, color); }
    Style tintColorNamed(const QString& name, double alpha = 1) const {
        return tintColor(UIColor::named(name).withAlphaComponent(alpha));
    }
    // Fades the view with all its subviews, unlike the alpha of a background colour.
    Style alpha(double alpha) const { return with(&UIView::setAlpha, alpha); }
    Style hidden(bool isHidden) const { return with(&UIView::setHidden, isHidden); }
    // Later steps can change this again: `round` turns clipping on, and `shadow` turns it off.
    Style clipsToBounds(bool clips) const { return with(&UIView::setClipsToBounds, clips); }
    Style maskView(const Ref<UIView>& mask) const { return with(&UIView::setMask, mask); }

    Style borderWidth(double width) const { return onLayer(&CALayer::setBorderWidth, width); }
    Style borderColor(const UIColor& color) const { return onLayer(&CALayer::setBorderColor, color); }
    // With a direction, and always on buttons, the contents are cut as well.
    Style cornerRadius(double radius, std::optional<Direction> direction = {}) const {
        return with(&styling::roundCorners, radius, direction);
    }
    // Half circles at both ends. The view comes to the origin of its parent.
    Style round() const { return with(&styling::roundEnds); }
    // After `round` this undoes the cut at the ends; before it, `round` clips the shadow away. The
    // last of the two decides.
    Style shadow() const { return with(&styling::castShadow); }
    // Over all that the view holds by now.
    Style blur(UIBlurEffect::Style style = UIBlurEffect::Style::prominent) const { return with(&addBlurView, style); }
    // Behind the contents. Colours are texts such as "#ff8000".
    Style diagonalGradient(const QString& first, const QString& second) const {
        // Runs from the top left to the bottom right corner. The radius of 22 belongs to the
        // gradient layer, and the view keeps its own.
        return with(&styling::addDiagonalGradient, first, second);
    }
    Style horizontalGradient(const QString& first, const QString& second) const {
        // The colours change between a quarter and three quarters of the width: on 200 points from
        // 50 to 150, with plain colour on both sides. The gradient layer has a radius of 16.
        return with(&styling::addHorizontalGradient, first, second);
    }

    // Belongs before `transform`: once a view is turned or scaled, its frame no longer describes
    // its own size, and `bounds` and `center` have to be used.
    Style frame(const CGRect& frame) const { return with(&UIView::setFrame, frame); }
    // A new size grows or shrinks about the centre, which stays where it is.
    Style bounds(const CGRect& bounds) const { return with(&UIView::setBounds, bounds); }
    Style center(CGPoint center) const { return with(&UIView::setCenter, center); }
    // Replaces the transform and does not add to it: after a turn and then a scale, only the scale
    // is left.
    Style transform(const CGAffineTransform& transform) const { return with(&UIView::setTransform, transform); }
    Style autoresizingMask(unsigned mask) const { return with(&UIView::setAutoresizingMask, mask); }
    Style setNeedsLayout() const { return with(&UIView::setNeedsLayout); }
    // Does the waiting layout now, where `setNeedsLayout` only marks it for later. Useful before a
    // step that reads sizes.
    Style layoutIfNeeded() const { return with(&UIView::layoutIfNeeded); }
    Style setNeedsDisplay() const { return with(&UIView::setNeedsDisplay); }
    Style setNeedsDisplayInRect(const CGRect& part) const { return with(&UIView::setNeedsDisplayInRect, part); }
    // Measures the contents as they are now, so it belongs after the steps that change them.
    Style sizeToFit() const { return with(&UIView::sizeToFit); }
    // Of a picture that the view paints, once its size changes.
    Style contentMode(UIViewContentMode mode) const { return with(&UIView::setContentMode, mode); }
    Style autoresizesSubviews(bool resizes) const {
        // `std::invoke` can read a data member through a pointer but not assign to it, hence the
        // lambda here, for `tag` and for the touch flags.
        return with([resizes](UIView& view) { view.autoresizesSubviews = resizes; });
    }
    Style tintAdjustmentMode(UIView::TintAdjustmentMode mode) const {
        return with(&UIView::setTintAdjustmentMode, mode);
    }

    Style layoutMargins(const UIEdgeInsets& margins) const { return with(&UIView::setLayoutMargins, margins); }
    Style preservesSuperviewLayoutMargins(bool preserves) const {
        return with(&UIView::setPreservesSuperviewLayoutMargins, preserves);
    }
    Style insetsLayoutMarginsFromSafeArea(bool insets) const {
        return with(&UIView::setInsetsLayoutMarginsFromSafeArea, insets);
    }

    Style tag(int tag) const {
        return with([tag](UIView& view) { view.tag = tag; });
    }
    // When false, the subviews get no touches either.
    Style userInteractionEnabled(bool isEnabled) const { return with(&UIView::setUserInteractionEnabled, isEnabled); }
    Style multipleTouchEnabled(bool isEnabled) const {
        return with([isEnabled](UIView& view) { view.isMultipleTouchEnabled = isEnabled; });
    }
    Style exclusiveTouch(bool isExclusive) const {
        return with([isExclusive](UIView& view) { view.isExclusiveTouch = isExclusive; });
    }
    // The new view lies above the present subviews, and leaves another parent if it had one.
    Style addSubview(const Ref<UIView>& view) const { return with(&UIView::addSubview, view); }
    Style insertSubviewAbove(const Ref<UIView>& view, const UIView& sibling) const {
        // Capturing by reference works because `with` runs the lambda before it returns. The
        // sibling has to be a subview of this view already.
        return with([&](UIView& self) { self.insertSubviewAbove(view, sibling); });
    }
    Style insertSubviewBelow(const Ref<UIView>& view, const UIView& sibling) const {
        return with([&](UIView& self) { self.insertSubviewBelow(view, sibling); });
    }
    Style bringSubviewToFront(const Ref<UIView>& view) const { return with(&UIView::bringSubviewToFront, view); }
    Style sendSubviewToBack(const Ref<UIView>& view) const { return with(&UIView::sendSubviewToBack, view); }

    // What the platform calls by itself, for who has to repeat it.
    Style layoutSubviews() const { return with(&UIView::layoutSubviews); }
    Style safeAreaInsetsDidChange() const { return with(&UIView::safeAreaInsetsDidChange); }
    Style layoutMarginsDidChange() const { return with(&UIView::layoutMarginsDidChange); }
    Style didAddSubview(const Ref<UIView>& view) const { return with(&UIView::didAddSubview, view); }
    Style willRemoveSubview(const Ref<UIView>& view) const { return with(&UIView::willRemoveSubview, view); }
    Style willMoveToSuperview(UIView* view) const { return with(&UIView::willMoveToSuperview, view); }
    Style didMoveToSuperview() const { return with(&UIView::didMoveToSuperview); }
    Style willMoveToWindow(UIWindow* window) const { return with(&UIView::willMoveToWindow, window); }
    Style didMoveToWindow() const { return with(&UIView::didMoveToWindow); }

protected:
    // Does one thing to the view and goes on with the chain.
    template <class Change, class... Arguments>
    Style with(Change change, const Arguments&... arguments) const {
        // Holds only if `Style` derives from `ViewStyle<Style>`; with another class as the
        // argument the cast is undefined behaviour.
        const Style& chain = static_cast<const Style&>(*this);
        // `&UIView::setAlpha` with 0.5 becomes a member call on the view, and
        // `&styling::roundCorners` a plain call with the view as first argument. Default arguments
        // are lost through a pointer, so a new method must pass every one.
        std::invoke(change, *chain.base, arguments...);
        return chain;
    }
    template <class Change, class Value>
    Style onLayer(Change change, const Value& value) const {
        // Going through `with` keeps one place that finds the view and returns the chain.
        return with([&](UIView& view) { std::invoke(change, *view.layer(), value); });
    }
};

} // namespace styling
