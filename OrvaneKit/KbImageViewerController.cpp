/*
 * Shows one image in a scroll view that zooms it, and closes by a tap, Esc or a drag that goes far
 * or fast enough. If the source view lies in another view, the constructor measures its place and
 * makes the controller its own transitioning delegate, so that the image flies out of there and
 * back. Layout and zoom are worked out from imageInfo for the size kept in laidOutFor, which also
 * measures the drag. The image must not be null.
 */
#include "OrvaneKit/KbImageViewerController.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/URLSession.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double closingWay = 0.25, closingSpeed = 1000;
// Of the part that a double tap brings near.
constexpr double nearSize = 80;

} // namespace

KbImageViewerController::KbImageViewerController(const KbImageInfo& image,
                                                 const std::optional<KbTransitionInfo>& transition)
    : imageInfo(image)
    , transitionInfo(transition)
    , imageView(make<UIImageView>(image.image)) {
    const auto source = transition ? transition->fromView.lock() : nullptr;
    if (source && source->superview()) {
        convertedRect = source->convertTo(nullptr, source->bounds());
        transitioningDelegate = this;
        // The screen beneath stays in place, to be seen when a drag fades the black.
        setModalPresentationStyle(UIModalPresentationStyle::overFullScreen);
    }
}

void KbImageViewerController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::black());
    scrollView->delegate = this;
    scrollView->showsVerticalScrollIndicator = false;
    scrollView->showsHorizontalScrollIndicator = false;
    scrollView->setAdjustsInsetForSafeArea(false);
    view()->addSubview(scrollView);
    imageView->setContentMode(UIViewContentMode::scaleAspectFit);
    scrollView->addSubview(imageView);
    installGestures();
    fetchImageHD();
}

void KbImageViewerController::viewWillLayoutSubviews() {
    const CGSize screen = view()->bounds().size;
    // A drag or a zoom under way stays as it is.
    if (screen == laidOutFor) return;
    laidOutFor = screen;
    // The zoom is a transform of the image view, so it goes back to 1 before a new frame is set.
    scrollView->setZoomScale(1);
    scrollView->setFrame({{}, screen});
    imageView->setFrame({{}, imageInfo.fittedSize(screen)});
    scrollView->setContentSize(imageView->bounds().size);
    const CGSize image = imageInfo.image->size();
    // An image of 3000 by 2000 on a screen of 1000 by 1000 may grow 3 times, a small one still
    // twice.
    scrollView->maximumZoomScale = std::max({image.width / screen.width, image.height / screen.height, 2.0});
}

void KbImageViewerController::viewDidDisappear(bool) {
    const auto source = transitionInfo ? transitionInfo->fromView.lock() : nullptr;
    // animatorForPresenting has hidden the source, which it does only when there is a
    // convertedRect.
    if (source && convertedRect) source->setAlpha(1);
}

Ref<UIView> KbImageViewerController::viewForZooming(UIScrollView&) {
    return imageView;
}

void KbImageViewerController::fetchImageHD() {
    if (!imageInfo.imageHD) return;
    URLRequest request(*imageInfo.imageHD);
    request.ignoresCaches = true;
    request.timeout = 15;
    // The viewer is held weakly, so a slow reply does not keep a closed one alive. Without a
    // readable image the first one stays.
    URLSession::shared()->dataTask(request, DispatchQueue::main(),
                                   [self = Weak<KbImageViewerController>(this)](const URLReply& reply, const auto&) {
                                       const auto viewer = self.lock();
                                       const auto image = viewer ? UIImage::fromData(reply.data) : nullptr;
                                       // The view alone changes: sizes, zoom limit and flights go
                                       // on from imageInfo.image.
                                       if (image) viewer->imageView->setImage(image);
                                   });
}

// Gestures

void KbImageViewerController::installGestures() {
    const auto twice = make<UITapGestureRecognizer>(this, &KbImageViewerController::doubleTap);
    twice->numberOfTapsRequired = 2;
    const auto once = make<UITapGestureRecognizer>(this, &KbImageViewerController::singleTap);
    // Or the first of two taps would close the screen.
    once->requireToFail(twice);
    scrollView->addGestureRecognizer(once);
    scrollView->addGestureRecognizer(twice);
    if (!transitionInfo || !transitionInfo->canSwipe) return;
    const auto drag = make<UIPanGestureRecognizer>(this, &KbImageViewerController::pan);
    // Of the three recognizers this one alone asks gestureRecognizerShouldBegin, whose cast relies
    // on that.
    drag->delegate = this;
    scrollView->addGestureRecognizer(drag);
}

// Among the screens of a stack only the first one closes, and only if the stack can.
void KbImageViewerController::singleTap() {
    const auto* stack = navigationController();
    if (stack && (!presentingViewController() || stack->viewControllers().size() > 1)) return;
    dismiss(true);
}

bool KbImageViewerController::keyPressed(const UIKey& key) {
    if (key.code != UIKey::Code::escape) return UIViewController::keyPressed(key);
    singleTap();
    return true;
}

void KbImageViewerController::doubleTap(UITapGestureRecognizer& recognizer) {
    const CGPoint place = recognizer.locationIn(scrollView.get());
    const CGRect whole = {{}, imageInfo.fittedSize(laidOutFor)};
    // Used at scale 1, where points in the scroll view are points in the image view. On a screen
    // 400 wide, 80 points would mean 5 times, but maximumZoomScale is the limit.
    const CGRect part(place.x - nearSize / 2, place.y - nearSize / 2, nearSize, nearSize);
    scrollView->zoomTo(scrollView->zoomScale() == 1 ? part : whole, true);
}

// An enlarged image, and one that reaches beyond the screen, is moved by the same finger.
bool KbImageViewerController::gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) {
    if (scrollView->zoomScale() != 1) return false;
    if (imageInfo.imageMode == KbImageInfo::ImageMode::aspectFit) return true;
    const auto& drag = static_cast<const UIPanGestureRecognizer&>(recognizer);
    // Such an image scrolls, so a drag starts at its left edge and towards the right; other ways
    // are left to scrolling.
    return scrollView->contentOffset().x <= 0 && drag.translationIn(view().get()).x > 0;
}

void KbImageViewerController::pan(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const State state = recognizer.state();
    if (state == State::began) panViewOrigin = scrollView->center();
    if (state == State::began || state == State::changed) {
        scrollView->setCenter(panViewOrigin + recognizer.translationIn(view().get()));
        view()->setBackgroundColor(UIColor::gray(0, 1 - std::min(draggedWay(), 1.0)));
        return;
    }
    const CGPoint speed = recognizer.velocityIn(view().get());
    const bool isThrown = draggedWay() > closingWay || std::hypot(speed.x, speed.y) > closingSpeed;
    // A cancelled drag goes back however far it went.
    if (state == State::ended && isThrown) {
        dismiss(true);
    } else {
        snapBack();
    }
}

double KbImageViewerController::draggedWay() const {
    const CGPoint way = scrollView->center() - panViewOrigin;
    // The larger share counts: 60 by 240 on a screen of 400 by 800 gives 0.15 and 0.3, so 0.3,
    // which is enough to close it.
    return std::max(std::abs(way.x) / laidOutFor.width, std::abs(way.y) / laidOutFor.height);
}

void KbImageViewerController::snapBack() {
    UIView::animate(0.3, [&] {
        scrollView->setCenter(panViewOrigin);
        view()->setBackgroundColor(UIColor::black());
    });
}

// Arriving and leaving

Ref<UIViewControllerAnimatedTransitioning> KbImageViewerController::animatorForPresenting(UIViewController&) {
    // Before the first layout the image view has no frame to fly to.
    view()->layoutIfNeeded();
    const auto source = transitionInfo->fromView.lock();
    if (source) source->setAlpha(0);
    // The constructor sets transitioningDelegate only along with convertedRect, and that needs
    // transitionInfo, so both hold values here and below.
    return flight({*convertedRect, 0}, {imageView->frame(), 1});
}

Ref<UIViewControllerAnimatedTransitioning> KbImageViewerController::animatorForDismissing(UIViewController&) {
    // Starts from where a drag left the image and how black the screen still is, and ends at the
    // place measured by the constructor, even if the source has moved since.
    return flight({scrollView->frame(), view()->backgroundColor().alpha()}, {*convertedRect, 0});
}

Ref<KbImageViewerTransition> KbImageViewerController::flight(const KbImageViewerTransition::Place& from,
                                                             const KbImageViewerTransition::Place& to) const {
    // The source may be gone by now; then the corners are square.
    const auto source = transitionInfo->fromView.lock();
    return make<KbImageViewerTransition>(imageInfo, source ? source->layer()->cornerRadius() : 0,
                                         transitionInfo->duration, from, to);
}
