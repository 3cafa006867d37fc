#pragma once

#include "platform/graphics/Geometry.h"
#include "platform/graphics/UIColor.h"
#include "platform/layers/CALayer.h"
#include "platform/ui/Pin.h"
#include "platform/ui/UIResponder.h"
#include "platform/ui/UIViewAnimation.h"

#include <QString>

#include <memory>
#include <optional>
#include <vector>

class CGContext;
class UIGestureRecognizer;
class UIInteraction;
class UIViewController;
enum class UIViewContentMode : int;

// What follows a change of the parent's size; the bits add up. With none a view keeps its place and size.
namespace UIViewAutoresizing {
constexpr unsigned flexibleLeftMargin = 1, flexibleWidth = 2, flexibleRightMargin = 4;
constexpr unsigned flexibleTopMargin = 8, flexibleHeight = 16, flexibleBottomMargin = 32;
constexpr unsigned flexibleSize = flexibleWidth | flexibleHeight;
} // namespace UIViewAutoresizing

// A rectangle on the screen that shows something, holds other views and takes touches. It is seen through its layer.
class UIView : public UIResponder {
public:
    // The layer may be of any kind.
    explicit UIView(const CGRect& frame = {}, const Ref<CALayer>& layer = nullptr);
    ~UIView() override;

    const Ref<CALayer>& layer() const { return ownLayer; }

    // Place. With a transform the frame is the upright box around the view. Whoever has to follow every change
    // overrides the setters of frame and bounds: they are also what autoresizing, pins and layouts call.
    CGRect frame() const;
    virtual void setFrame(const CGRect& frame);
    const CGRect& bounds() const { return ownLayer->bounds(); }
    virtual void setBounds(const CGRect& bounds);
    // Where the anchor point of the layer lies in the superview.
    CGPoint center() const { return ownLayer->position(); }
    void setCenter(CGPoint center);
    CGAffineTransform transform() const { return ownLayer->transform().affine(); }
    void setTransform(const CGAffineTransform& transform) { setTransform3D(CATransform3D::from(transform)); }
    void setTransform3D(const CATransform3D& transform);

    // Between any two views, also through turns and perspective. No view stands for the window.
    CGPoint convertTo(const UIView* view, CGPoint point) const;
    CGPoint convertFrom(const UIView* view, CGPoint point) const;
    CGRect convertTo(const UIView* view, const CGRect& rect) const;
    CGRect convertFrom(const UIView* view, const CGRect& rect) const;

    // Tree. A view has one place: adding it here takes it from wherever it was.
    UIView* superview() const { return parent; }
    // From back to front.
    const std::vector<Ref<UIView>>& subviews() const { return children; }
    void addSubview(const Ref<UIView>& view) { insertSubview(view, children.size()); }
    void insertSubview(const Ref<UIView>& view, std::size_t index);
    void insertSubviewAbove(const Ref<UIView>& view, const UIView& sibling);
    void insertSubviewBelow(const Ref<UIView>& view, const UIView& sibling);
    void bringSubviewToFront(const Ref<UIView>& view);
    void sendSubviewToBack(const Ref<UIView>& view);
    virtual void removeFromSuperview();
    // The view itself counts.
    bool isDescendantOf(const UIView& view) const;
    UIWindow* window() const override { return ownWindow; }
    virtual void didAddSubview(const Ref<UIView>&) {}
    virtual void willRemoveSubview(const Ref<UIView>&) {}
    virtual void willMoveToSuperview(UIView*) {}
    virtual void didMoveToSuperview() {}
    virtual void willMoveToWindow(UIWindow*) {}
    virtual void didMoveToWindow() {}

    int tag = 0;
    // This view or the first below it with the tag.
    Ref<UIView> viewWithTag(int tag);

    // Look.
    double alpha() const { return ownLayer->opacity(); }
    void setAlpha(double alpha);
    bool isHidden() const { return ownLayer->isHidden(); }
    virtual void setHidden(bool isHidden);
    const UIColor& backgroundColor() const { return ownLayer->backgroundColor(); }
    virtual void setBackgroundColor(const UIColor& color);
    bool clipsToBounds() const { return ownLayer->masksToBounds(); }
    void setClipsToBounds(bool clips) { ownLayer->setMasksToBounds(clips); }
    // Inherited from the superview until it is set.
    UIColor tintColor() const;
    void setTintColor(const std::optional<UIColor>& color);
    virtual void tintColorDidChange() {}
    // Dimmed: grey, for this view and all below, whatever tint they have. Automatic: as the superview.
    enum class TintAdjustmentMode { automatic, normal, dimmed };
    void setTintAdjustmentMode(TintAdjustmentMode mode);
    // Only the alpha of the mask counts. It lies in the bounds as a subview would.
    const Ref<UIView>& mask() const { return masking; }
    void setMask(const Ref<UIView>& mask);

    // Paints the contents, before the picture for which `setNeedsDisplay` asked and again after each change of size. A
    // view that paints asks in its constructor for the first time.
    virtual void draw(CGContext&, const CGRect&) {}
    // For views that put something else on their layer than a painted picture.
    virtual void display();
    void setNeedsDisplay();
    // Only what lies there is painted anew.
    void setNeedsDisplayInRect(const CGRect& part);
    // A painted picture is kept when the size changes, and fills the new one or stands in it like this.
    virtual void setContentMode(UIViewContentMode mode);

    // Layout. `layoutSubviews` runs once at the end of a turn in which the size or the origin of the bounds, the
    // subviews or a pin have changed, or it was asked for; not when a view merely moves. Parents come first.
    virtual void layoutSubviews() {}
    // Whether `layoutSubviews` places a subview by the size that it asks for, and leaves no room for a hidden one. Its
    // pins then only tell its size.
    virtual bool arranges(const UIView& /*subview*/) const { return false; }
    void setNeedsLayout();
    // Lays out at once, beginning with the highest view that waits for it.
    void layoutIfNeeded();

    unsigned autoresizingMask() const { return resizing; }
    void setAutoresizingMask(unsigned mask) { resizing = mask; }
    // Whether the masks of the subviews count.
    bool autoresizesSubviews = true;

    // Pins hold an edge or the middle at that of the superview, or a width or height at a measure: pin(Anchor::left,
    // 16), pin(Anchor::right, -16), pin(Anchor::height, 44). With a second view any two anchors. Pinned views are
    // placed just before `layoutSubviews` of their superview; a missing size is the intrinsic one.
    Ref<Pin> pin(Anchor own, double constant = 0);
    Ref<Pin> pin(Anchor own, const UIView& other, Anchor theirs, double constant = 0);
    void pinToEdges(const UIEdgeInsets& insets = {});
    // To those of the superview.
    void pinToMargins();
    void removePins();
    const std::vector<Ref<Pin>>& pins() const { return ownPins; }

    // The size that the contents ask for; a measure of which they think nothing is `noIntrinsicMetric`.
    static constexpr double noIntrinsicMetric = -1;
    virtual CGSize intrinsicContentSize() const { return {noIntrinsicMetric, noIntrinsicMetric}; }
    // Of contents whose lines break where the width ends.
    virtual double intrinsicHeight(double /*width*/) const { return intrinsicContentSize().height; }
    void invalidateIntrinsicContentSize();
    // The best size within one that is offered: that of the bounds, if the view does not know better.
    virtual CGSize sizeThatFits(CGSize) const { return bounds().size; }
    void sizeToFit();

    // How far bars and the like reach over the view.
    const UIEdgeInsets& safeAreaInsets() const { return safeArea; }
    virtual void safeAreaInsetsDidChange() {}
    // What is covered here beside what the superview tells: for controllers.
    void setAdditionalSafeAreaInsets(const UIEdgeInsets& insets);

    // Room that contents leave at the edges: 8 points if nobody says otherwise, and what bars cover. Who preserves the
    // margins of the superview also keeps as far from its edges as other contents there.
    UIEdgeInsets layoutMargins() const;
    void setLayoutMargins(const UIEdgeInsets& margins);
    void setPreservesSuperviewLayoutMargins(bool preserves);
    void setInsetsLayoutMarginsFromSafeArea(bool insets);
    virtual void layoutMarginsDidChange() {}

    // Touches.
    // Off: the view hears only of the first finger on it. Recognisers hear of all.
    bool isMultipleTouchEnabled = true;
    // While a finger is on this view, no other gets one, nor does this one while others have some.
    bool isExclusiveTouch = false;
    bool isUserInteractionEnabled() const { return takesTouches; }
    void setUserInteractionEnabled(bool isEnabled) { takesTouches = isEnabled; }
    // The foremost view under a point of this one that takes touches there.
    virtual Ref<UIView> hitTest(CGPoint point);
    // A view may claim more than its bounds, or nothing at all.
    virtual bool pointInside(CGPoint point) const { return bounds().contains(point); }

    void addGestureRecognizer(const Ref<UIGestureRecognizer>& recognizer);
    void removeGestureRecognizer(const Ref<UIGestureRecognizer>& recognizer);
    const std::vector<Ref<UIGestureRecognizer>>& gestureRecognizers() const { return recognizers; }
    // Asked before a recogniser of this view begins.
    virtual bool gestureRecognizerShouldBegin(const UIGestureRecognizer&) { return true; }
    // True for an enabled control: recognisers of taps above it do not get its touches.
    virtual bool keepsTaps() const { return false; }
    // False for what is dragged itself, such as a slider: no scroll view above it takes the touch.
    virtual bool yieldsToScrolling() const { return true; }

    // Opens the menu for a point, if there is one: by the right button.
    virtual bool openMenu(CGPoint point);

    void addInteraction(const Ref<UIInteraction>& interaction);
    void removeInteraction(const Ref<UIInteraction>& interaction);
    const std::vector<Ref<UIInteraction>>& interactions() const { return ownInteractions; }

    // What the view is called, and what it holds: for those who cannot see it, and for tests.
    virtual QString accessibilityLabel() const { return label; }
    void setAccessibilityLabel(const QString& name) { label = name; }
    virtual QString accessibilityValue() const { return {}; }

    // Changes to frame, bounds, centre, transform, alpha and background within `changes` are shown as a movement from
    // what is on screen now. `completion` hears whether it ran to its end. Touches go through meanwhile.
    static void animate(double duration, const std::function<void()>& changes,
                        std::function<void(bool finished)> completion = {});
    static void animate(const UIViewAnimation& how, const std::function<void()>& changes,
                        std::function<void(bool finished)> completion = {});
    // `changes` calls `addKeyframe` with times in parts of the duration. Each of them runs along the curve.
    static void animateKeyframes(const UIViewAnimation& how, const std::function<void()>& changes,
                                 std::function<void(bool finished)> completion = {});
    static void addKeyframe(double relativeStart, double relativeDuration, const std::function<void()>& changes);
    // The old look of the view melts into the new one.
    static void crossDissolve(const Ref<UIView>& view, double duration, const std::function<void()>& changes,
                              std::function<void(bool finished)> completion = {});
    static void performWithoutAnimation(const std::function<void()>& changes);
    static bool areAnimationsEnabled();
    static void setAnimationsEnabled(bool areEnabled);

    // A picture of a part of the view as it looks now, as a view of its own.
    Ref<UIView> snapshotView() { return snapshotView(bounds()); }
    Ref<UIView> snapshotView(const CGRect& rect);

    UIResponder* nextResponder() const override;

protected:
    // What the subviews learn of it.
    virtual UIEdgeInsets safeAreaForSubviews() const { return safeArea; }

private:
    friend class UIViewController;
    friend class UIWindow;

    void place(const CGRect& bounds, CGPoint center);
    void resizeWithParent(CGSize before, CGSize now);
    void enterWindow(UIWindow* window);
    void layOutTree();
    void layOut();
    void updateSafeArea();
    void tellTint();
    void tellTintMode();
    bool isTintDimmed() const;
    struct Margins;
    Margins& ownMargins();
    void marginsMayHaveChanged();

    Ref<CALayer> ownLayer;
    UIView* parent = nullptr;
    std::vector<Ref<UIView>> children;
    UIWindow* ownWindow = nullptr;
    // Whose root view this is.
    UIViewController* controller = nullptr;

    std::vector<Ref<Pin>> ownPins;
    UIEdgeInsets safeArea, additionalSafeArea;
    std::unique_ptr<Margins> roomAtEdges;
    std::optional<UIColor> tint;
    TintAdjustmentMode tintMode = TintAdjustmentMode::automatic;
    Ref<UIView> masking;
    std::vector<Ref<UIGestureRecognizer>> recognizers;
    std::vector<Ref<UIInteraction>> ownInteractions;
    QString label;
    unsigned resizing = 0;
    bool takesTouches = true;
    bool needsLayout = true;
    // A view further up the tree waits for its layout.
    bool holdsLayout = false;
    bool paints = false;
    bool keepsPicture = false;
    // What of it is out of date, if not all.
    std::unique_ptr<CGRect> stale;
    bool isAllStale = true;
};
