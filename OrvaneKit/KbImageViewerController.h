#pragma once

#include "OrvaneKit/KbImageViewerTransition.h"
#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UIViewController.h"

class UIImageView;
class UIPanGestureRecognizer;
class UITapGestureRecognizer;

// Where the image of a viewer comes from.
struct KbTransitionInfo {
    // The image grows out of this view and goes back there.
    Weak<UIView> fromView;
    double duration = 0.2;
    // Whether the image can be thrown off the screen.
    bool canSwipe = true;
};

// One image on a black screen. Two fingers or a double tap enlarge it; a tap or Esc closes the
// screen.
class KbImageViewerController final : public UIViewController,
                                      public UIScrollViewDelegate,
                                      public UIGestureRecognizerDelegate,
                                      public UIViewControllerTransitioningDelegate {
public:
    // Without a view to come from, the screen arrives and goes like any other.
    explicit KbImageViewerController(const KbImageInfo& image,
                                     const std::optional<KbTransitionInfo>& transition = std::nullopt);

    void viewWillLayoutSubviews() override;
    void viewDidDisappear(bool animated) override;
    bool keyPressed(const UIKey& key) override;

    Ref<UIView> viewForZooming(UIScrollView&) override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;
    Ref<UIViewControllerAnimatedTransitioning> animatorForPresenting(UIViewController&) override;
    Ref<UIViewControllerAnimatedTransitioning> animatorForDismissing(UIViewController&) override;

protected:
    void viewDidLoad() override;

private:
    void installGestures();
    void fetchImageHD();
    void singleTap();
    void doubleTap(UITapGestureRecognizer& recognizer);
    void pan(UIPanGestureRecognizer& recognizer);
    // In parts of the screen.
    double draggedWay() const;
    void snapBack();
    Ref<KbImageViewerTransition> flight(const KbImageViewerTransition::Place& from,
                                        const KbImageViewerTransition::Place& to) const;

    const KbImageInfo imageInfo;
    const std::optional<KbTransitionInfo> transitionInfo;
    // In the window; none if the screen arrives like any other.
    std::optional<CGRect> convertedRect;
    const Ref<UIScrollView> scrollView = make<UIScrollView>();
    const Ref<UIImageView> imageView;
    CGSize laidOutFor;
    CGPoint panViewOrigin;
};
