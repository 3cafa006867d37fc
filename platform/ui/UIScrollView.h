#pragma once

#include "platform/ui/ScrollMotion.h"
#include "platform/ui/UIView.h"

class CADisplayLink;
class UIPanGestureRecognizer;
class UIPinchGestureRecognizer;
class UIScrollView;

// A drag goes: will begin dragging, did scroll …, will end dragging, did end dragging, and if the contents glide on:
// did scroll …, did end decelerating.
class UIScrollViewDelegate {
public:
    virtual void scrollViewDidScroll(UIScrollView&) {}
    virtual void scrollViewWillBeginDragging(UIScrollView&) {}
    // The velocity is in points a millisecond. The contents come to rest at the target, which may be changed.
    virtual void scrollViewWillEndDragging(UIScrollView&, CGPoint /*velocity*/, CGPoint& /*targetContentOffset*/) {}
    virtual void scrollViewDidEndDragging(UIScrollView&, bool /*willDecelerate*/) {}
    virtual void scrollViewDidEndDecelerating(UIScrollView&) {}
    // Also when a touch or another offset cuts the animation short.
    virtual void scrollViewDidEndScrollingAnimation(UIScrollView&) {}
    // The keys have reached that part of the contents. Where their place means something, such as a time, the delegate
    // brings the part into sight and says so.
    virtual bool scrollViewBringsIntoSight(UIScrollView&, const CGRect& /*part*/) { return false; }

    // The room around the contents is another, by the view itself or by a bar that lies over it.
    virtual void scrollViewDidChangeAdjustedContentInset(UIScrollView&) {}

    virtual Ref<UIView> viewForZooming(UIScrollView&) { return nullptr; }
    virtual void scrollViewWillBeginZooming(UIScrollView&) {}
    virtual void scrollViewDidZoom(UIScrollView&) {}
    virtual void scrollViewDidEndZooming(UIScrollView&, double /*scale*/) {}

protected:
    ~UIScrollViewDelegate() = default;
};

// Shows a part of larger contents, which a finger moves. The offset is the origin of the bounds.
class UIScrollView : public UIView {
public:
    enum class DecelerationRate { normal, fast };
    enum class KeyboardDismissMode { none, onDrag, interactive };

    explicit UIScrollView(const CGRect& frame = {});
    ~UIScrollView() override;

    Weak<UIScrollViewDelegate> delegate;

    // An offset that is set is never corrected. Each change tells the delegate at once.
    CGPoint contentOffset() const { return bounds().origin; }
    void setContentOffset(CGPoint offset, bool animated = false);
    // Contents before the part in view have become so much longer: the same stays in view, also in the middle of a
    // movement.
    void followContents(CGPoint growth);
    void scrollRectToVisible(const CGRect& rect, bool animated);
    // The nearest offset at which a finger could leave the contents.
    CGPoint withinContents(CGPoint offset) const;
    CGSize contentSize() const { return contents; }
    virtual void setContentSize(CGSize size);

    // Room around the contents into which a person can scroll. Bars that lie over the view add to it.
    const UIEdgeInsets& contentInset() const { return insets; }
    virtual void setContentInset(const UIEdgeInsets& insets);
    UIEdgeInsets adjustedContentInset() const;
    bool adjustsInsetForSafeArea() const { return adjustsForSafeArea; }
    void setAdjustsInsetForSafeArea(bool adjusts);

    bool isScrollEnabled() const;
    // Off in the middle of a drag ends that.
    void setScrollEnabled(bool isEnabled);
    bool isPagingEnabled = false;
    // Whether the contents yield a little beyond their ends, and whether they do so when they fit.
    bool bounces = true;
    bool alwaysBounceVertical = false;
    bool alwaysBounceHorizontal = false;
    DecelerationRate decelerationRate = DecelerationRate::normal;
    KeyboardDismissMode keyboardDismissMode = KeyboardDismissMode::none;
    bool showsVerticalScrollIndicator = true;
    bool showsHorizontalScrollIndicator = true;

    // A finger is down; it has moved the contents; they glide on after it.
    bool isTracking() const;
    bool isDragging() const { return dragging; }
    bool isDecelerating() const { return activity == Activity::decelerating; }
    const Ref<UIPanGestureRecognizer>& panGestureRecognizer() const { return pan; }

    // Zoom, if the delegate has a view for it.
    double minimumZoomScale = 1;
    double maximumZoomScale = 1;
    double zoomScale() const { return zoom; }
    // Tells nobody.
    void setZoomScale(double scale);
    void zoomTo(const CGRect& rect, bool animated);

    // Whether a drag in this direction has any effect.
    bool canMoveAcross() const;
    bool canMoveDown() const;
    // For the wheel, which is a drag without a finger.
    bool canScrollBy(CGPoint change) const;
    void scrollByWheel(CGPoint change);
    void endWheel();

    void setBounds(const CGRect& bounds) override;
    void setFrame(const CGRect& frame) override;
    void safeAreaInsetsDidChange() override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;
    // A finger that stops moving contents does nothing else. The second of two taps stops nothing.
    Ref<UIView> hitTest(CGPoint point) override;

protected:
    // Subviews lie in the contents, which keep clear of bars as a whole.
    UIEdgeInsets safeAreaForSubviews() const override { return {}; }

private:
    enum class Activity { none, decelerating, animating };
    class Pan;

    CGPoint lowestOffset() const;
    CGPoint highestOffset() const;
    void moveTo(CGPoint offset);
    // Keeps the contents in view, and at their beginning if they were there.
    void rangeMayHaveChanged();
    void roomMayHaveChanged();

    // Says whether it has caught moving contents.
    bool fingerCameDown(const UIView& hit);
    void panned(UIPanGestureRecognizer& recognizer);
    void beginDragging();
    void endDragging(CGPoint velocity);
    CGPoint resisted(CGPoint offset) const;
    void run(Activity activity, const ScrollMotion& across, const ScrollMotion& down);
    void step(double time);
    void stop();

    void pinched(UIPinchGestureRecognizer& recognizer);
    void zoomAround(CGPoint place, double scale);

    void placeIndicators();
    void showIndicators();
    void hideIndicators();

    Ref<UIPanGestureRecognizer> pan;
    Ref<UIPinchGestureRecognizer> pinch;
    CGSize contents;
    UIEdgeInsets insets;
    // Of which the delegate has heard.
    UIEdgeInsets latestRoom;
    // As last seen.
    CGPoint lowest, highest;
    bool adjustsForSafeArea = true;

    bool dragging = false;
    bool isWheeling = false;
    // The offset from which the finger's way counts.
    CGPoint dragStart;

    Activity activity = Activity::none;
    Ref<CADisplayLink> link;
    double started = 0;
    ScrollMotion motionAcross, motionDown;
    bool isStepping = false;

    double zoom = 1;
    Ref<CALayer> verticalIndicator, horizontalIndicator;
};
